/*
 * Lets phones find, connect to and talk with simulated padlocks. openRadio takes a web socket and
 * gives it a set of plugin methods; a message names a method, and the reply carries the same id.
 * Events such as scan results, notifications and lost links go out without an id. The state of a
 * padlock's link sits beside its record in running, and both the plugin and byHand change it, so a
 * link should end through drop.
 */
import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocketServer, type WebSocket } from 'ws'
import { boot, type Firmware } from './firmware'
import { macOf, padlocks, type Padlock } from './store'

/**
 * The air between phones and padlocks. Each phone holds a web socket, over which `radio.browser.js` passes on the calls
 * of the Bluetooth plugin; a phone that goes away loses its links.
 */

interface Running {
  firmware: Firmware
  /** A padlock serves one phone, and does not advertise meanwhile. */
  phone?: WebSocket
  /**
   * Set by startNotifications and cleared by drop, so a phone has to ask again after each new
   * connection.
   */
  notifies?: boolean
}

/** By record, so that a reset of the records forgets it too. */
const running = new WeakMap<Padlock, Running>()

/**
 * Boots the firmware at first use, even for a padlock that is switched off, since isConnected
 * comes through here too.
 */
function runningOf(padlock: Padlock): Running {
  if (!running.has(padlock)) running.set(padlock, { firmware: boot(padlock) })
  return running.get(padlock)!
}

const fire = (phone: WebSocket, event: string, data?: object) => phone.send(JSON.stringify({ event, data }))

function notify(padlock: Padlock, value?: Buffer) {
  // An answer is lost without an error when there is no phone, when it has not asked for
  // notifications, or when the padlock is mute.
  const { phone, notifies, firmware } = runningOf(padlock)
  if (!phone || !notifies || !value || padlock.defect === 'mute') return
  const event = ['notification', macOf(padlock.name), firmware.service, firmware.notifyId].join('|')
  fire(phone, event, { value: value.toString('hex') })
}

function drop(padlock: Padlock) {
  const now = runningOf(padlock)
  // The phone must be told before the link is cleared below, as its socket is known only from
  // there.
  if (now.phone) fire(now.phone, `disconnected|${macOf(padlock.name)}`)
  now.firmware.onDisconnect?.()
  Object.assign(now, { phone: undefined, notifies: false })
}

function switchOff(padlock: Padlock) {
  drop(padlock)
  padlock.isOn = false
  // Last, because drop still needs the running firmware for onDisconnect. The next use boots a new
  // one, so what the old one held in memory is gone.
  running.delete(padlock)
}

/** What a person, or bad luck, does to a padlock. */
export const byHand = {
  // With an empty battery the padlock stays off; after flat it needs charge first, and then
  // switchOn.
  switchOn: (padlock: Padlock) => void (padlock.isOn = padlock.battery > 0),
  switchOff,
  shut(padlock: Padlock) {
    // Set before onShut is called, so the firmware finds the shackle closed if it looks at the
    // record.
    padlock.isOpen = false
    notify(padlock, runningOf(padlock).firmware.onShut())
  },
  drop,
  flat(padlock: Padlock) {
    padlock.battery = 0
    switchOff(padlock)
  },
  charge: (padlock: Padlock) => void (padlock.battery = 100),
}

export const isConnected = (padlock: Padlock) => !!runningOf(padlock).phone

/** The advertisement as it goes over the air: its flags, and the name. */
const rawOf = (name: string) => Buffer.from([2, 1, 6, name.length + 1, 9, ...Buffer.from(name), 0, 0]).toString('hex')

function advertise(phone: WebSocket) {
  padlocks.rows.forEach((padlock, at) => {
    // A connected padlock vanishes from the scan of all phones, including the one that holds it.
    if (!padlock.isOn || isConnected(padlock)) return
    // The first two bytes, low byte first, become the key of manufacturerData, and the rest its
    // value in hex. Bytes 34 12 ab would give the key 4660 with 'ab'. The signal strength below
    // depends on the position in the list and stays between -48 and -77: the fourth padlock has
    // -51.
    const { advertisement, service } = runningOf(padlock).firmware
    fire(phone, 'onScanResult', {
      device: { deviceId: macOf(padlock.name), name: padlock.name },
      localName: padlock.name,
      uuids: [service],
      rssi: -48 - ((at * 11) % 30),
      manufacturerData: { [advertisement.readUInt16LE()]: advertisement.toString('hex', 2) },
      rawAdvertisement: rawOf(padlock.name),
    })
  })
  // a plant is full of other things that advertise
  for (const [deviceId, name, rssi] of [
    ['5A:11:0C:77:E2:9B', 'GAS-MSG-07', -70],
    ['7C:02:9D:41:AA:30', 'sg-meter-12', -81],
  ] as const)
    fire(phone, 'onScanResult', { device: { deviceId, name }, rssi, rawAdvertisement: rawOf(name) })
  // One device has no name at all, so a client must not count on there being one.
  fire(phone, 'onScanResult', { device: { deviceId: '6E:40:B1:02:C8:15' }, rssi: -88 })
}

interface Options {
  deviceId?: string
  service?: string
  characteristic?: string
  /**
   * Bytes in hex, as in the answers and notifications going back.
   */
  value?: string
  timeout?: number
}

/** Fails after the plugin's time-out, without keeping the server from stopping. */
const timeOut = (message: string, milliseconds: number) =>
  new Promise<never>((_, reject) => setTimeout(() => reject(new Error(message)), milliseconds).unref())

/** The plugin's methods for one phone, with the plugin's own words for what fails. */
function pluginOf(phone: WebSocket): Record<string, (options: Options) => unknown> {
  let scan: NodeJS.Timeout | undefined
  const stopLEScan = () => clearInterval(scan)
  // Worked out from the padlocks each time instead of being kept in a list, so a link ended by
  // hand is gone here at once.
  const linked = () => padlocks.rows.filter((padlock) => runningOf(padlock).phone === phone)
  phone.on('close', () => {
    stopLEScan()
    linked().forEach(drop)
  })

  // Finds the padlock only among those linked to this phone. With a role it also insists that
  // service and characteristic are the firmware's own, so writing to the notify characteristic
  // fails.
  function need({ deviceId, service, characteristic }: Options, role?: 'writeId' | 'notifyId') {
    const padlock = linked().find(({ name }) => macOf(name) === deviceId)
    if (!padlock) throw new Error('Not connected to device.')
    const { firmware } = runningOf(padlock)
    if (role && (service !== firmware.service || characteristic !== firmware[role]))
      throw new Error('Characteristic not found.')
    return { padlock, firmware }
  }

  return {
    stopLEScan,
    requestLEScan() {
      // A second request replaces the first scan; otherwise the earlier timer would go on with
      // nothing left to stop it.
      stopLEScan()
      scan = setInterval(() => advertise(phone), 200).unref()
    },
    connect({ deviceId, timeout = 10_000 }) {
      const padlock = padlocks.rows.find(({ name }) => macOf(name) === deviceId)
      // Must come before the next check, which would take the phone's own link for a foreign one
      // and let the call time out.
      if (padlock && linked().includes(padlock)) return undefined
      // An unknown, switched-off, occupied or hanging padlock looks the same to the phone: silence
      // until the time-out, ten seconds unless it asks for another.
      if (!padlock?.isOn || isConnected(padlock) || padlock.defect === 'hangs')
        return timeOut('Connection timeout.', timeout)
      return void (runningOf(padlock).phone = phone)
    },
    // An id that is not linked to this phone is passed over without an error.
    disconnect: ({ deviceId }) =>
      linked()
        .filter(({ name }) => macOf(name) === deviceId)
        .forEach(drop),
    getServices(options) {
      // Reading is optional in the firmware, and the notify characteristic announces it only where
      // the firmware has it.
      const { service, writeId, notifyId, read } = need(options).firmware
      const none = { read: false, write: false, writeWithoutResponse: false, notify: false, indicate: false }
      const characteristics = [
        { uuid: notifyId, properties: { ...none, notify: true, read: !!read }, descriptors: [] },
        { uuid: writeId, properties: { ...none, write: true }, descriptors: [] },
      ]
      const genericAccess = { uuid: '00001800-0000-1000-8000-00805f9b34fb', characteristics: [] }
      return { services: [genericAccess, { uuid: service, characteristics }] }
    },
    startNotifications: (options) => void (runningOf(need(options, 'notifyId').padlock).notifies = true),
    read(options) {
      const { padlock, firmware } = need(options, 'notifyId')
      if (!firmware.read || padlock.defect === 'mute') throw new Error('Reading characteristic failed.')
      return { value: firmware.read().toString('hex') }
    },
    write(options) {
      const { padlock, firmware } = need(options, 'writeId')
      const answer = firmware.write(Buffer.from(options.value ?? '', 'hex'))
      // Put off so that the reply to the write goes out before the notification with the
      // firmware's answer. The link is looked at again then, so a phone dropped in between gets
      // nothing.
      setImmediate(() => notify(padlock, answer))
    },
  }
}

/**
 * Has no port of its own: whoever receives the HTTP upgrade must pass it to openRadio.
 */
const server = new WebSocketServer({ noServer: true })

export function openRadio(request: IncomingMessage, socket: Duplex, head: Buffer) {
  server.handleUpgrade(request, socket, head, (phone) => {
    const plugin = pluginOf(phone)
    phone.on('error', () => phone.terminate())
    phone.on('message', async (message) => {
      // Declared outside the try so that a failure can be answered under the call's id. If the
      // message is not valid JSON the id stays undefined and is left out of the reply.
      let id: unknown
      try {
        const call = JSON.parse(String(message))
        id = call.id
        // Waiting here turns a rejected promise, such as a time-out, into an error reply, as
        // happens with an unknown method too. Messages do not wait for one another, so other calls
        // are answered while a connect still hangs.
        phone.send(JSON.stringify({ id, result: await plugin[call.method]!(call.options ?? {}) }))
      } catch (error) {
        phone.send(JSON.stringify({ id, error: (error as Error).message }))
      }
    })
  })
}
