/*
 * Drives one SG padlock from a log-style screen: a scan fills the device list, the selected device
 * is linked, its characteristics are looked up, and a token is requested, without which `send`
 * refuses the other commands. Requests and answers take separate paths. `send` encrypts a frame
 * and writes it, while `receive` gets notifications, decrypts them and merges what they say into
 * the state. Both paths share the token, the pending command and the reply timer, which
 * `forgetLink` resets together with the link. Asynchronous steps compare `link` with their own
 * copy before touching shared state, since the connection may have been replaced while they
 * waited.
 */
import { onScopeDispose, shallowReactive } from 'vue'
import { tip } from '@/kit/action/tip'
import { now } from '@/kit/dates'
import { discover, errorCodes, failureOf, Link, startBluetooth, type FoundDevice } from '@/platform/bluetooth'
import { decryptBlock, encryptBlock } from './aes'
import { ab2hex, hexToBytes } from './bytes'
import { askToAllow, obstacleOf, obstacles } from './obstacles'
import { loadPhoneSettings, type PhoneSettings } from './settings'
import * as sg from './sg'

const MAX_LOGS = 100
const SCAN_TIME = 10_000
const CONNECT_TIMEOUT = 15_000
/** A padlock with another key answers nothing at all. */
const REPLY_TIMEOUT = 5000

const commandLines: Record<sg.Command, string> = {
  token: '正在获取令牌...',
  open: '正在开锁...',
  close: '正在关锁...',
  state: '正在查询状态...',
  battery: '正在获取电量...',
  time: '正在同步时间...',
}

const withCode = (error: unknown) => `${failureOf(error).message} (errCode: ${errorCodes[failureOf(error).reason]})`

/** Drives one SG padlock step by step, and writes every step into a log. */
export function useSgConsole() {
  // Only assignments to these top-level properties are tracked, so the lists below are replaced by
  // new arrays and not changed in place.
  const state = shallowReactive({
    obstacle: '',
    deviceId: '',
    devices: [] as FoundDevice[],
    selectedDeviceId: '',
    isConnected: false,
    isConnecting: false,
    scanMode: 'all' as 'all' | 'filter',
    hasToken: false,
    battery: 0,
    lockStatus: '未知',
    /** Newest first. */
    logs: [] as { id: number; text: string }[],
  })

  // Unset until `initBluetooth` has loaded it. `send` and `receive` read it unchecked, which works
  // because a scan lists nothing before initialisation has succeeded.
  let settings: Pick<PhoneSettings, 'sgKey' | 'sgOpenPassword'>
  let scan: AbortController | undefined
  let link: Link | undefined
  let target: { serviceId: string; writeUUID?: string } | undefined
  let token: Uint8Array | undefined
  // Tells `readReply` how to take a 050D reply: as the result of a close command, or as a plain
  // state report.
  let pendingCommand: sg.Pending = ''
  let scanTimer: number | undefined
  let replyTimer: number | undefined
  let lastLogId = 0
  let isClosed = false

  function addLog(text: string) {
    state.logs = [{ id: ++lastLogId, text: `[${now().slice(11)}] ${text}` }, ...state.logs].slice(0, MAX_LOGS)
  }

  // Clears `link` at once without waiting for the close, so steps still running for the old link
  // see that it is no longer theirs.
  function forgetLink() {
    void link?.close()
    link = target = token = undefined
    pendingCommand = ''
    clearTimeout(replyTimer)
    Object.assign(state, { isConnected: false, isConnecting: false, hasToken: false, battery: 0, lockStatus: '未连接' })
  }

  async function initBluetooth() {
    addLog('正在初始化蓝牙适配器...')
    try {
      settings = await loadPhoneSettings('sgKey', 'sgOpenPassword')
      if (isClosed) return false
      state.obstacle = (await startBluetooth()) ? '' : obstacles.off
    } catch (error) {
      // The result below depends on this text being empty, so an error that is no known obstacle
      // falls back on its own message.
      state.obstacle = obstacleOf(error) || failureOf(error).message
      if (!isClosed) askToAllow(error)
    }
    if (isClosed) return false
    if (state.obstacle === obstacles.off) tip.alert(obstacles.off, 2000)
    // With no scan yet, the comparison is undefined === false, which gives false.
    const isScanning = scan?.signal.aborted === false
    if (state.obstacle) addLog(`蓝牙初始化失败: ${state.obstacle}`)
    else ['蓝牙初始化成功', `可用: true, 发现: ${isScanning}`, '蓝牙事件监听已注册'].forEach(addLog)
    return !state.obstacle
  }

  function list(device: FoundDevice) {
    if (!sg.isSg(device) || (state.scanMode === 'filter' && !sg.advertisesLock(device))) return
    const known = state.devices.find(({ deviceId }) => deviceId === device.deviceId)
    if (known) return void (state.devices = state.devices.map((one) => (one === known ? device : one)))
    state.devices = [...state.devices, device]
    addLog(`发现: ${sg.nameOf(device)} (${device.RSSI ?? '--'}dBm)`)
  }

  // Holds the latest attempt, so a scan requested while the page is still initialising waits for
  // that attempt and does not start a second one.
  let started = Promise.resolve(false)
  const start = () => (started = initBluetooth())

  async function scanDevices() {
    Object.assign(state, { devices: [], selectedDeviceId: '' })
    addLog('开始扫描设备...')
    // A scan that is still running keeps its controller; an aborted one cannot be used again. Each
    // failure below aborts, so the next call gets a new one.
    const mine = !scan || scan.signal.aborted ? (scan = new AbortController()) : scan
    // whatever stood in the way may have been put right since
    if (!((await started) || (await start()))) return mine.abort()
    try {
      await discover(list, mine.signal)
    } catch (error) {
      if (mine.signal.aborted) return
      mine.abort()
      addLog(`扫描失败: ${failureOf(error).message}`)
      return tip.toast('扫描失败')
    }
    if (mine.signal.aborted) return
    addLog('扫描已启动...')
    // Scanning again at 6 seconds reuses the controller, and the first timer would otherwise stop
    // the renewed scan 4 seconds later.
    clearTimeout(scanTimer)
    scanTimer = window.setTimeout(() => {
      mine.abort()
      addLog(`扫描已停止，共发现 ${state.devices.length} 个设备`)
    }, SCAN_TIME)
    mine.signal.addEventListener('abort', () => clearTimeout(scanTimer))
  }

  function selectDevice(device: FoundDevice) {
    state.selectedDeviceId = device.deviceId
    addLog(`选中: ${sg.nameOf(device) || '未命名'}`)
  }

  /** Tries a step every second, for as long as the link lasts. */
  async function persist<T>(mine: Link, starts: string, failed: string, step: () => Promise<T>): Promise<T> {
    // There is no limit on attempts. The loop ends when the step succeeds, or when the wait inside
    // the catch block rejects, which nothing here intercepts.
    for (;;) {
      addLog(starts)
      try {
        return await step()
      } catch (error) {
        if (!mine.isEnded) addLog(`${failed}: ${failureOf(error).message}`)
        await mine.wait(1000)
      }
    }
  }

  /** Finds the service and its characteristics, listens, and asks for a token. Throws only when the link has ended. */
  async function prepare(mine: Link) {
    const services = await persist(mine, '正在获取服务列表...', '获取服务失败', mine.services)
    addLog(`发现 ${services.length} 个服务`)
    for (const { uuid } of services) addLog(`  服务: ${uuid}`)
    const own = sg.lockServiceOf(services)
    addLog(own ? `✓ 找到目标服务: ${own.uuid}` : '✗ 未找到FEE7服务，列出所有服务特征值')
    const service = own ?? services[0]
    if (!service) return
    if (own) await mine.wait(500)

    addLog('正在获取特征值...')
    addLog(`发现 ${service.characteristics.length} 个特征值`)
    for (const { uuid, properties: can } of service.characteristics) {
      addLog(`  特征: ${uuid}`)
      addLog(`    读取:${can.read} 写入:${can.write} 通知:${can.notify} 指示:${can.indicate}`)
    }
    const { write, notify } = sg.characteristicsOf(service.characteristics)
    if (write.own) addLog(`✓ 写入特征: ${write.own}`)
    if (notify.own) addLog(`✓ 通知特征: ${notify.own}`)
    if (!write.own || !notify.own) addLog('未找到36F5/36F6，使用备选方案')
    if (!write.own && write.first) addLog(`使用写入特征: ${write.first}`)
    if (!notify.own && notify.first) addLog(`使用通知特征: ${notify.first}`)
    // The write characteristic may be missing here: listening still goes ahead, and `send` reports
    // the gap.
    target = { serviceId: service.uuid, writeUUID: write.own ?? write.first }
    const readUUID = notify.own ?? notify.first
    if (!readUUID) return addLog('✗ 未找到可通知的特征值')

    await mine.wait(500)
    // Listening has to come before the token request, because the token arrives as a notification.
    await persist(mine, '正在启用数据通知...', '启用通知失败', () => mine.listen(service.uuid, readUUID, receive))
    addLog('✓ 数据通知已启用')
    await mine.wait(1000)
    await send('token')
  }

  async function connect(deviceId: string) {
    if (link) addLog('先断开之前的连接...')
    if (link) forgetLink()
    addLog(`正在连接: ${deviceId}`)
    scan?.abort()
    const mine = (link = new Link(deviceId, () => {
      addLog('连接状态: 已断开')
      tip.toast('连接已断开')
      forgetLink()
    }))
    Object.assign(state, { deviceId, isConnecting: true })
    await mine.connect(CONNECT_TIMEOUT).catch((error) => {
      // Another connection or a disconnect has taken over, so its state must not be reset here.
      // The error is still thrown, to skip the steps below.
      if (link !== mine) throw error
      const { reason } = failureOf(error)
      addLog(`✗ 连接失败: ${withCode(error)}`)
      tip.toast(reason === 'timeout' ? '连接超时，请靠近设备' : reason === 'notFound' ? '设备不存在' : '连接失败')
      forgetLink()
      state.deviceId = ''
      throw error
    })
    state.isConnected = true
    addLog('连接状态: 已连接')
    addLog('✓ 连接成功!')
    await mine.wait(1000)
    await prepare(mine)
    // Stays true throughout `prepare`, although `isConnected` is already true, which keeps
    // `connectDevice` from preparing the same link twice.
    if (link === mine) state.isConnecting = false
  }

  async function connectDevice() {
    const deviceId = state.selectedDeviceId
    if (!deviceId) return tip.toast('请先选择设备')
    try {
      // The await keeps a rejection inside this try. Choosing the linked padlock again skips
      // connecting and, once the earlier preparation has ended, repeats it, which also requests a
      // new token.
      if (link?.deviceId !== deviceId) return await connect(deviceId)
      if (state.isConnected) tip.toast('已连接该设备')
      if (!state.isConnecting) await prepare(link)
    } catch {
      // the link has ended, and whoever ended it has said so
    }
  }

  function disconnectDevice() {
    addLog('正在断开连接...')
    forgetLink()
    addLog('已断开连接')
    Object.assign(state, { deviceId: '', selectedDeviceId: '' })
  }

  // One timer serves all commands, so a new command restarts the wait. Running out only reports
  // the silence and leaves the link up.
  function expectReply() {
    clearTimeout(replyTimer)
    replyTimer = window.setTimeout(() => {
      const text = token ? '蓝牙锁无响应' : '蓝牙锁无响应，请检查密钥'
      addLog(`✗ ${text}`)
      tip.toast(text)
    }, REPLY_TIMEOUT)
  }

  async function send(command: sg.Command) {
    const mine = link
    if (command !== 'token' && !token) return tip.toast('请先获取令牌')
    if (!mine || !state.isConnected) return tip.toast('请先连接设备')
    addLog(commandLines[command])
    if (!target?.writeUUID) return addLog('✗ 写入特征值未设置')
    // Set before the write, as is the reply timer, because the answer may arrive before the write
    // resolves.
    if (command === 'open' || command === 'close') pendingCommand = command
    // The token request carries no token, so an empty array will do. An open frame fills the block
    // exactly: 3 bytes of header, 6 of password, 4 of token and 3 at the end make 16.
    const plain = sg.commandFrame(command, token ?? new Uint8Array(), settings.sgOpenPassword, new Date())
    const frame = encryptBlock(hexToBytes(settings.sgKey), plain)
    addLog(`发送: ${ab2hex(frame).toUpperCase()}`)
    expectReply()
    try {
      await mine.write(target.serviceId, target.writeUUID, frame)
      addLog('✓ 发送成功')
    } catch (error) {
      if (link !== mine) return
      clearTimeout(replyTimer)
      addLog(`✗ 发送失败: ${withCode(error)}`)
      tip.toast('发送失败')
      // Other write failures keep the link, so the command can be sent again.
      if (failureOf(error).reason !== 'notConnected') return
      addLog('连接已断开，请重新连接')
      forgetLink()
    }
  }

  function receive(value: Uint8Array) {
    addLog('收到数据通知')
    addLog(`收到数据(Hex): ${ab2hex(value)}`)
    // Counted in hex digits: 20 bytes are logged as 40. A longer value is still read from its
    // first 16 bytes, a shorter one is dropped.
    if (value.length !== 16) addLog(`数据长度异常: ${value.length * 2} (期望32)`)
    if (value.length < 16) return
    const plain = decryptBlock(hexToBytes(settings.sgKey), value.slice(0, 16))
    addLog(`解密数据: ${sg.withoutSecrets(plain, token, settings.sgOpenPassword)}`)
    const outcome = sg.readReply(plain, pendingCommand)
    clearTimeout(replyTimer)
    outcome.logs.forEach(addLog)
    tip.toast(outcome.toast)
    // A reply carries only some of these fields, and the others keep their last value. A battery
    // level of 0 is still taken, since only a missing value falls through.
    token = outcome.token ?? token
    state.hasToken = !!token
    state.battery = outcome.battery ?? state.battery
    state.lockStatus = outcome.lockStatus ?? state.lockStatus
    if (outcome.endsPending) pendingCommand = ''
    // Without a token `send` would only show a message asking for one, so the follow-up query is
    // skipped.
    if (outcome.asksState && token) void send('state')
  }

  onScopeDispose(() => {
    // An initialisation still waiting at this moment checks the flag when it resumes and stops
    // there.
    isClosed = true
    scan?.abort()
    forgetLink()
  })

  addLog('页面加载完成')
  void start()

  // `start` is handed out under this name so that a retry from the screen also becomes the attempt
  // that scans wait for.
  return { state, initBluetooth: start, scanDevices, selectDevice, connectDevice, disconnectDevice, send }
}
