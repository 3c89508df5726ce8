import type { Characteristic, FoundDevice, Service } from '@/platform/bluetooth'
import { encryptBlock, seal, unseal, type Ccm } from './aes'
import { ab2hex, formatMac, hexToBytes, toBlock } from './bytes'
import type { PhoneSettings } from './settings'

/** The protocol of the LPLK padlocks. It has one command, open; a padlock is shut by hand. */

export interface LockConfig {
  name: string
  /** 8 hex digits; without one the default open code is sent. */
  openCode?: string
}

export const defaultConfig: LockConfig = { name: '默认策略' }

export const getDeviceName = (device: FoundDevice) => device.localName || device.name || '未命名设备'
export const isLplk = (device: FoundDevice) => getDeviceName(device).toUpperCase().startsWith('LPLK')

export const getParsedMac = ({ advertisement }: FoundDevice) =>
  advertisement.length >= 15 ? formatMac(ab2hex(advertisement.subarray(9, 15))) : ''

const normalizeName = (name = '') => name.trim().toUpperCase()
const normalizeKey = (key = '') => String(key).replaceAll(':', '').toUpperCase()

/** Without a target every device matches. */
export const matchesTarget = (device: FoundDevice, target: string) =>
  !target || [device.name, device.localName].some((name) => name && normalizeName(name) === normalizeName(target))

/** The first test padlock that names the device by its id, one of its names or its MAC. */
export function resolveLockConfig(device: FoundDevice, testLocks?: PhoneSettings['lplkTestLocks']): LockConfig {
  const names = [device.deviceId, device.name, device.localName, getParsedMac(device)]
  const keys = new Set(names.filter(Boolean).map(normalizeKey))
  return testLocks?.find(({ match }) => match.some((key) => keys.has(normalizeKey(key)))) ?? defaultConfig
}

/** An advertisement begins with so many random bytes, from which both sides derive the nonce. */
export const RANDOM_BYTES = 4

export function nonceOf(key: Uint8Array, advertisement: Uint8Array): Uint8Array {
  const encrypted = encryptBlock(key, toBlock(advertisement.subarray(0, RANDOM_BYTES)))
  return Uint8Array.from([8, 7, 11, 5, 2, 10, 4, 14, 0, 6, 13, 9], (at) => encrypted[at]!)
}

/** What seals and opens the frames of a connection that starts from this advertisement. */
export function cipherOf(
  settings: Pick<PhoneSettings, 'lplkKey' | 'lplkAssociatedData'>,
  advertisement: Uint8Array,
): Ccm {
  const key = hexToBytes(settings.lplkKey)
  return { key, nonce: nonceOf(key, advertisement), associatedData: hexToBytes(settings.lplkAssociatedData) }
}

export const openFrame = (cipher: Ccm, openCode: string) =>
  seal(cipher, toBlock([0x01, 0x6e, 0x04, ...hexToBytes(openCode)]))

export interface Reading {
  isOpen: boolean
  /** The state byte as two hex digits. */
  lockStatus: string
  /** The battery, in percent. */
  lockPower: number
}

/** Returns nothing for a reply that does not verify or holds no state: neither may pass for "shut". */
export function readReply(cipher: Ccm, value: Uint8Array): Reading | undefined {
  const [, , , state, lockPower = 0] = unseal(cipher, value) ?? []
  return state === undefined ? undefined : { isOpen: state === 0x6f, lockStatus: ab2hex([state]), lockPower }
}

const SERVICE = '0000CCD0-0000-1000-8000-00805F9B34FB'
const READ = '0000CCD1-0000-1000-8000-00805F9B34FB'
const WRITE = '0000CCD2-0000-1000-8000-00805F9B34FB'

export interface Profile {
  serviceId: string
  writeId: string
  /** False for a characteristic that only takes writes without a response. */
  withResponse: boolean
  readId: string
  /** Nothing where the padlock tells its state only when it is asked. */
  notifyId?: string
}

export function profileOf(services: Service[]): Profile | undefined {
  const service = services.find(({ uuid }) => normalizeKey(uuid) === SERVICE)
  const pick = (uuid: string, can: (properties: Characteristic['properties']) => boolean) =>
    service?.characteristics.find((one) => normalizeKey(one.uuid) === uuid) ??
    service?.characteristics.find((one) => can(one.properties))
  const write = pick(WRITE, (can) => can.write || can.writeWithoutResponse)
  const read = pick(READ, (can) => can.read)
  const notify = pick(READ, (can) => can.notify || can.indicate)
  if (!service || !write || !read) return undefined
  return {
    serviceId: service.uuid,
    writeId: write.uuid,
    withResponse: write.properties.write || !write.properties.writeWithoutResponse,
    readId: read.uuid,
    notifyId: notify?.properties.notify || notify?.properties.indicate ? notify.uuid : undefined,
  }
}
