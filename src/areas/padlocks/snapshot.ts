import { getDeviceName, getParsedMac, type Reading } from './lplk'
import type { Lplk } from './useLplk'

/** The connected padlock at the moment of a confirmation. */
export interface LockInfoSnapshot {
  deviceId: string
  name: string
  mac: string
  rssi?: number
  nonce: string
  lockConfigName: string
  lockStatusHex: string
  lockStatusText: string
  /** "1" open, "2" shut. */
  lockStatus: '1' | '2'
  lockPower: number
  processText: string
  timestamp: number
}

export const lockStatusText = (reading?: Reading) => (!reading ? '未知' : reading.isOpen ? '开' : '关')

/** Returns nothing unless a padlock is connected and has told its state over this connection. */
export function getLockInfoSnapshot(state: Lplk['state']): LockInfoSnapshot | undefined {
  const { connectedDevice: device, reading } = state
  if (!device || !state.bleReady || !reading) return undefined
  // it may be about to spring open
  if (state.isOpening && !reading.isOpen) return undefined
  return {
    deviceId: device.deviceId,
    name: getDeviceName(device),
    mac: getParsedMac(device),
    rssi: device.RSSI,
    nonce: state.nonce,
    lockConfigName: state.currentLockConfig.name,
    lockStatusHex: reading.lockStatus.toUpperCase(),
    lockStatusText: lockStatusText(reading),
    lockStatus: reading.isOpen ? '1' : '2',
    lockPower: reading.lockPower,
    processText: state.processText,
    timestamp: Date.now(),
  }
}
