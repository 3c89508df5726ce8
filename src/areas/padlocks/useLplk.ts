import { onScopeDispose, shallowReactive } from 'vue'
import { tip } from '@/kit/action/tip'
import { discover, Link, startBluetooth, type FoundDevice } from '@/platform/bluetooth'
import type { Ccm } from './aes'
import { ab2hex } from './bytes'
import {
  cipherOf,
  defaultConfig,
  isLplk,
  openFrame,
  profileOf,
  RANDOM_BYTES,
  readReply,
  type LockConfig,
  type Profile,
  type Reading,
} from './lplk'
import { askToAllow, obstacleOf, obstacles } from './obstacles'
import { loadPhoneSettings, type PhoneSettings } from './settings'

/** What a screen decides for itself. */
interface Screen {
  /** Whether a padlock in range is listed. */
  accepts?(device: FoundDevice): boolean
  onListed?(device: FoundDevice): void
  /** Nothing means that the padlock is not connected. */
  configOf(device: FoundDevice): Promise<LockConfig | undefined> | LockConfig
}

/** Everything that belongs to one connection, so that nothing of it can be taken for the next padlock's. */
interface Connection {
  link: Link
  cipher: Ccm
  profile?: Profile
  notifyReady?: boolean
}

export type Lplk = ReturnType<typeof useLplk>

/** Finds LPLK padlocks, connects to one, reads it and opens it. After `cleanupBle` it sends nothing more. */
export function useLplk(screen: Screen) {
  const state = shallowReactive({
    processText: '待初始化',
    /** What keeps this phone from every padlock. */
    obstacle: '',
    deviceList: [] as FoundDevice[],
    testLocks: undefined as PhoneSettings['lplkTestLocks'],
    activeDeviceId: '',
    connectedDevice: undefined as FoundDevice | undefined,
    currentLockConfig: defaultConfig,
    nonce: '',
    /** The last reply of the last connection. It is current only while `bleReady`. */
    reading: undefined as Reading | undefined,
    bleReady: false,
    isScanning: false,
    isConnecting: false,
    /** An open frame is out, and the read that follows it has not ended. */
    isOpening: false,
    isClosing: false,
  })

  let settings: Omit<PhoneSettings, 'sgKey' | 'sgOpenPassword'>
  let starting: Promise<boolean> | undefined
  let scan: AbortController | undefined
  let current: Connection | undefined
  /** Counts disconnections: a connection that was still being looked up at one is not made. */
  let disconnections = 0
  /** What each padlock has advertised last, until a connection has used it. */
  const heard = new Map<string, { device: FoundDevice; at: number }>()

  function fail(status: string, toast?: string) {
    if (state.isClosing) return
    state.processText = status
    tip.toast(toast)
  }

  async function start() {
    try {
      settings = await loadPhoneSettings('lplkKey', 'lplkDefaultOpenCode', 'lplkAssociatedData', 'lplkTestLocks')
      state.testLocks = settings.lplkTestLocks
      if (state.isClosing) return false
      const isOn = await startBluetooth()
      state.obstacle = isOn ? '' : obstacles.off
      if (isOn && !current) state.processText = '蓝牙初始化成功'
      return !state.isClosing
    } catch (error) {
      state.obstacle = obstacleOf(error)
      if (!state.isClosing && !askToAllow(error)) fail('蓝牙初始化失败', '初始化失败')
      return false
    }
  }

  const initBle = () => (starting ??= start().finally(() => (starting = undefined)))

  function list(report: FoundDevice) {
    const known = state.deviceList.find(({ deviceId }) => deviceId === report.deviceId)
    // iOS also reports a device between its packets, without its name or the manufacturer's field
    const device = { ...report, localName: report.localName || known?.localName }
    if (known && !report.advertisement.length) device.advertisement = known.advertisement
    if (!isLplk(device) || screen.accepts?.(device) === false) return
    if (report.advertisement.length >= RANDOM_BYTES) heard.set(device.deviceId, { device, at: Date.now() })
    // a row keeps its place: it must not move away under a finger
    state.deviceList = known
      ? state.deviceList.map((one) => (one === known ? device : one))
      : [...state.deviceList, device]
    screen.onListed?.(device)
  }

  function endScan() {
    scan?.abort()
    scan = undefined
    state.isScanning = false
  }

  /** Listens for padlocks, or goes on listening. */
  async function search() {
    const { signal } = (scan ??= new AbortController())
    try {
      await discover(list, signal)
      if (!signal.aborted) state.isScanning = true
    } catch (error) {
      if (signal.aborted) return
      endScan()
      throw error
    }
  }

  async function startScan() {
    state.deviceList = state.connectedDevice ? [state.connectedDevice] : []
    const { signal } = (scan ??= new AbortController())
    if (!(await initBle())) return endScan()
    if (signal.aborted) return
    try {
      await search()
      if (!signal.aborted) state.processText = '扫描中...'
    } catch {
      fail('开启扫描失败', '扫描失败')
    }
  }

  function stopScan() {
    endScan()
    state.processText = '已停止扫描'
  }

  function forgetLink() {
    const link = current?.link
    current = undefined
    Object.assign(state, { connectedDevice: undefined, bleReady: false, isOpening: false })
    return link?.close()
  }

  function handleValue({ cipher }: Connection, value: Uint8Array) {
    const reading = readReply(cipher, value)
    if (reading) Object.assign(state, { reading, processText: reading.isOpen ? '开锁成功' : '开锁未成功' })
    else state.processText = '状态解析失败'
  }

  async function enableNotify(connection: Connection, { serviceId, notifyId }: Profile) {
    if (connection.notifyReady || !notifyId) return
    try {
      await connection.link.listen(serviceId, notifyId, (value) => handleValue(connection, value))
      connection.notifyReady = true
    } catch {
      // the read still brings the state, and the next one tries again
    }
  }

  async function readCurrent(connection: Connection, { silent = false, retries = 1 }) {
    const { link, profile } = connection
    if (!profile) return void (silent || tip.toast('蓝牙服务未就绪'))
    for (let attempt = 1; !link.isEnded; attempt++) {
      try {
        if (attempt > 1) await link.wait(250)
        await enableNotify(connection, profile)
        const value = await link.read(profile.serviceId, profile.readId)
        if (!link.isEnded) handleValue(connection, value)
        return
      } catch (error) {
        if (attempt < retries || link.isEnded) continue
        console.warn('读取状态失败：', (error as Error).message)
        // what it said before may no longer be true
        state.reading = undefined
        return fail('读取状态失败', silent ? undefined : '读取失败')
      }
    }
  }

  /**
   * A padlock wakes with other random bytes than it had before it slept, so a connection starts from what it says now.
   * Returns nothing when it stays silent.
   */
  async function hear({ deviceId }: FoundDevice, isCalledOff: () => boolean) {
    const isAwake = () => Date.now() - (heard.get(deviceId)?.at ?? 0) < 3000
    try {
      if (!isAwake()) await search()
    } catch {
      return undefined
    }
    for (let waits = 0; !isAwake(); waits++) {
      if (waits === 100 || isCalledOff()) return undefined
      await new Promise((resolve) => setTimeout(resolve, 100))
    }
    return heard.get(deviceId)!.device
  }

  async function makeLink(device: FoundDevice, currentLockConfig: LockConfig) {
    const link = new Link(device.deviceId, () => {
      void forgetLink()
      state.processText = '连接已断开'
      // it may have fallen asleep, and is found as soon as it wakes
      search().catch(() => {})
    })
    const connection: Connection = (current = { link, cipher: cipherOf(settings, device.advertisement) })
    Object.assign(state, {
      currentLockConfig,
      activeDeviceId: device.deviceId,
      nonce: ab2hex(connection.cipher.nonce),
      reading: undefined,
    })
    try {
      await link.connect()
      state.connectedDevice = device
      endScan()
      heard.delete(device.deviceId)
      await link.wait(600)
      const profile = (connection.profile = profileOf(await link.services()))
      if (!profile) throw new Error('Not the profile of an LPLK padlock')
      Object.assign(state, { bleReady: true, processText: '连接成功，读取状态中...' })
      await enableNotify(connection, profile)
      await link.wait(300)
      await readCurrent(connection, { silent: true, retries: 3 })
    } catch {
      // whoever has ended the link has said so
      if (current !== connection) return
      void forgetLink()
      fail('连接失败', '连接失败')
    }
  }

  async function connect(device: FoundDevice, isCalledOff: () => boolean) {
    if (current && current.link.deviceId !== device.deviceId) {
      Object.assign(state, { activeDeviceId: '', processText: '切换设备中，正在断开旧连接...' })
      await forgetLink()
      await new Promise((resolve) => setTimeout(resolve, 250))
      if (isCalledOff()) return
    }
    if (!current && device.advertisement.length < RANDOM_BYTES) return tip.toast('广播数据不足')
    const config = await screen.configOf(device)
    if (!config || isCalledOff()) return
    if (!current) {
      state.processText = '连接中...'
      const awake = await hear(device, isCalledOff)
      if (isCalledOff()) return
      return awake ? makeLink(awake, config) : fail('连接失败', '连接失败')
    }
    Object.assign(state, { currentLockConfig: config, processText: '已连接该设备，读取状态中...' })
    await readCurrent(current, { silent: true, retries: 2 })
  }

  /** Connects to a padlock; the connected one is read again. */
  async function connectDevice(device: FoundDevice) {
    if (state.isConnecting || state.isOpening || state.isClosing) return
    state.isConnecting = true
    const before = disconnections
    try {
      await connect(device, () => before !== disconnections)
    } finally {
      if (before === disconnections) state.isConnecting = false
    }
  }

  function disconnectCurrent() {
    disconnections++
    if (state.activeDeviceId || state.isConnecting) state.processText = '已断开连接'
    Object.assign(state, { activeDeviceId: '', isConnecting: false })
    void forgetLink()
  }

  /** Returns a function that tells whether the connection of this moment still stands. */
  function captureConnection() {
    const connection = current
    return () => !!connection && connection === current
  }

  /** Opens the connected padlock. `onSent` runs as the frame leaves: a write that fails may still have arrived. */
  async function writeOpenCommand(onSent?: () => void) {
    const connection = current
    if (!connection?.profile) return tip.toast('蓝牙未就绪')
    if (state.isOpening) return
    const { link, cipher, profile } = connection
    Object.assign(state, { isOpening: true, reading: undefined, processText: '开锁指令写入中...' })
    try {
      const frame = openFrame(cipher, state.currentLockConfig.openCode || settings.lplkDefaultOpenCode)
      onSent?.()
      await link.write(profile.serviceId, profile.writeId, frame, profile.withResponse)
      if (!state.reading) state.processText = '指令已发送，读取状态中...'
      await link.wait(1600)
      await readCurrent(connection, { retries: 1 })
    } catch {
      if (connection !== current) return
      state.reading = undefined
      fail('写入开锁指令失败', '开锁失败')
    } finally {
      if (connection === current) state.isOpening = false
    }
  }

  function cleanupBle() {
    state.isClosing = true
    endScan()
    disconnectCurrent()
  }

  onScopeDispose(cleanupBle)

  return {
    state,
    initBle,
    startScan,
    stopScan,
    connectDevice,
    disconnectCurrent,
    captureConnection,
    writeOpenCommand,
    cleanupBle,
  }
}
