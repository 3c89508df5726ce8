import { BleClient, type BleService, type ScanResult } from '@capacitor-community/bluetooth-le'
import { platform } from './system'

export type { BleCharacteristic as Characteristic, BleService as Service } from '@capacitor-community/bluetooth-le'

// Its one queue would let a connection that hangs hold up every later call, and send what waited after its screen has
// closed. Scans and each link queue their own calls instead.
BleClient.disableQueue()

/** Why a call failed, with the number that service staff know it by. */
export const errorCodes = {
  off: 10000,
  denied: 10001,
  locationOff: 10002,
  timeout: 10003,
  notFound: 10004,
  notConnected: 10006,
  other: 10008,
  unsupported: 10009,
}
export type Reason = keyof typeof errorCodes

export class BluetoothFailure extends Error {
  constructor(
    readonly reason: Reason,
    message: string = reason,
  ) {
    super(message)
  }
}

/** The plugin tells its failures in words only. */
const wordings: [RegExp, Reason][] = [
  [/permission/i, 'denied'],
  [/unsupported|not (supported|available|implemented)/i, 'unsupported'],
  [/timeout/i, 'timeout'],
  [/device not found/i, 'notFound'],
  [/not connected/i, 'notConnected'],
]

export function failureOf(error: unknown): BluetoothFailure {
  if (error instanceof BluetoothFailure) return error
  const message = String((error as Error | undefined)?.message ?? error)
  return new BluetoothFailure(wordings.find(([words]) => words.test(message))?.[1] ?? 'other', message)
}

export interface FoundDevice {
  deviceId: string
  /** What the phone calls it: after a connection an iPhone takes its inner name, which it doesn't advertise. */
  name?: string
  /** The name that it advertises. */
  localName?: string
  RSSI?: number
  /** The services that it advertises. */
  serviceIds?: string[]
  /** The manufacturer's field whole, with its two company bytes. */
  advertisement: Uint8Array
}

const bytesOf = (view: DataView) => new Uint8Array(view.buffer, view.byteOffset, view.byteLength)
const ignore = () => {}

const COMPLETE_NAME = 9

/** An advertisement is a row of fields, each with its length first and then its type. */
function advertisedName(raw?: DataView): string | undefined {
  const bytes = raw ? bytesOf(raw) : new Uint8Array()
  for (let at = 0, length; (length = bytes[at]); at += length + 1)
    if (bytes[at + 1] === COMPLETE_NAME) return new TextDecoder().decode(bytes.subarray(at + 2, at + length + 1))
  return undefined
}

export function foundDevice(result: ScanResult): FoundDevice {
  const { device, localName, rssi, uuids, manufacturerData = {}, rawAdvertisement } = result
  const [field] = Object.entries(manufacturerData)
  // the plugin splits the first two bytes off as a number; on the air the low one comes first
  const bytes = field ? [Number(field[0]) & 0xff, Number(field[0]) >> 8, ...bytesOf(field[1])] : []
  return {
    deviceId: device.deviceId,
    name: device.name,
    // Android fills both names with its own, and may know none yet
    localName: advertisedName(rawAdvertisement) || localName,
    RSSI: rssi,
    serviceIds: uuids,
    advertisement: Uint8Array.from(bytes),
  }
}

function makeQueue() {
  let last: Promise<unknown> = Promise.resolve()
  return <T>(call: () => Promise<T>) => {
    const done = last.then(call)
    last = done.catch(ignore)
    return done
  }
}

let initialized: Promise<void> | undefined

/** Asks for what the phone has to allow. Returns whether Bluetooth is switched on. */
export async function startBluetooth(): Promise<boolean> {
  if (platform === 'android' && (await BleClient.isLocationEnabled().catch(ignore)) === false)
    throw new BluetoothFailure('locationOff')
  // only once: on iOS a second start forgets every device and link
  initialized ??= BleClient.initialize({ androidNeverForLocation: true }).catch((error) => {
    initialized = undefined
    throw error
  })
  await initialized
  return BleClient.isEnabled()
}

const inScanOrder = makeQueue()
let scanner: AbortSignal | undefined
/** When the last five scans were started, the newest first. */
let starts: number[] = []

/** Android refuses a sixth start within 30 s, and tells nobody. */
async function waitForTurn() {
  const turn = platform === 'android' && starts[4] ? starts[4] + 31_000 : 0
  if (turn > Date.now()) await new Promise((resolve) => setTimeout(resolve, turn - Date.now()))
}

async function endScan() {
  scanner = undefined
  await BleClient.stopLEScan().catch(ignore)
}

/**
 * Reports every advertisement until `stop` is aborted. The phone has one scan: a new one takes the place of the last.
 * Asked again with the same `stop`, a scan goes on, unless it may have died unseen, as it does with Bluetooth.
 */
export function discover(onFound: (device: FoundDevice) => void, stop: AbortSignal): Promise<void> {
  stop.addEventListener('abort', () =>
    inScanOrder(async () => {
      if (scanner === stop) await endScan()
    }),
  )
  return inScanOrder(async () => {
    // with Bluetooth off, Android starts a scan that never finds anything
    if (!(await BleClient.isEnabled())) throw new BluetoothFailure('off', '蓝牙未开启')
    if (scanner === stop && Date.now() - starts[0]! < 10_000) return
    await waitForTurn()
    if (stop.aborted) return
    // an iPhone refuses a second scan, and ends the first
    if (scanner) await endScan()
    await BleClient.requestLEScan({ allowDuplicates: true, scanMode: 2 }, (result) => {
      if (!stop.aborted) onFound(foundDevice(result))
    })
    scanner = stop
    starts = [Date.now(), ...starts].slice(0, 5)
  })
}

/** The link that each device belongs to, and the last disconnection of each. */
const owners = new Map<string, Link>()
const disconnections = new Map<string, Promise<void>>()

function disconnect(deviceId: string) {
  const done = BleClient.disconnect(deviceId).catch(ignore)
  disconnections.set(deviceId, done)
  return done
}

/** One connection to one device. Once it has ended it sends nothing, reports nothing, and its open calls fail at once. */
export class Link {
  isEnded = false
  private end = ignore
  private readonly ended = new Promise<void>((resolve) => (this.end = resolve))
  private readonly inOrder = makeQueue()

  constructor(
    readonly deviceId: string,
    /** The device has ended the link. */
    private readonly onDrop: () => void,
  ) {}

  private call<T>(run: () => Promise<T>): Promise<T> {
    const gone = (): never => {
      throw new BluetoothFailure('notConnected', '连接已断开')
    }
    return Promise.race([this.inOrder(async () => (this.isEnded ? gone() : run())), this.ended.then(gone)])
  }

  private finish() {
    this.isEnded = true
    this.end()
    if (owners.get(this.deviceId) === this) owners.delete(this.deviceId)
  }

  async connect(timeout?: number) {
    const { deviceId } = this
    void owners.get(deviceId)?.close()
    owners.set(deviceId, this)
    // the end of an earlier link to this device must not be taken for the end of this one
    await this.call(async () => disconnections.get(deviceId))
    let isMade = false
    const dropped = () => {
      if (!isMade || this.isEnded) return
      this.finish()
      this.onDrop()
    }
    await this.call(async () => {
      await BleClient.connect(deviceId, dropped, timeout ? { timeout } : undefined)
      isMade = true
      // iOS cannot call off a connection that is under way, and a connected padlock is lost to every other phone
      if (!owners.has(deviceId)) void disconnect(deviceId)
    })
  }

  /** Waits for as long as the link lasts. */
  wait = (milliseconds: number) =>
    Promise.race([new Promise((resolve) => setTimeout(resolve, milliseconds)), this.ended]).then(() => {
      if (this.isEnded) throw new BluetoothFailure('notConnected', '连接已断开')
    })

  services = (): Promise<BleService[]> => this.call(() => BleClient.getServices(this.deviceId))

  read = (service: string, characteristic: string) =>
    this.call(async () => bytesOf(await BleClient.read(this.deviceId, service, characteristic)))

  write = (service: string, characteristic: string, bytes: Uint8Array, withResponse = true) =>
    this.call(() => {
      const value = new DataView(Uint8Array.from(bytes).buffer)
      return BleClient[withResponse ? 'write' : 'writeWithoutResponse'](this.deviceId, service, characteristic, value)
    })

  listen = (service: string, characteristic: string, onValue: (bytes: Uint8Array) => void) =>
    this.call(() =>
      BleClient.startNotifications(this.deviceId, service, characteristic, (value) => {
        if (!this.isEnded) onValue(bytesOf(value))
      }),
    )

  /** Never fails. */
  async close() {
    if (this.isEnded) return
    this.finish()
    await disconnect(this.deviceId)
  }
}
