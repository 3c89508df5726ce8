import type { Characteristic, FoundDevice, Service } from '@/platform/bluetooth'
import { ab2hex, toBlock } from './bytes'

/** The protocol of the SG padlocks, before encryption: every frame is one block, and all but the first carry a token. */

const holds = (uuid: string, short: string) => uuid.replaceAll('-', '').toUpperCase().includes(short)

export const nameOf = (device: FoundDevice) => (device.localName || device.name || '').trim()
export const isSg = (device: FoundDevice) => /^sg/i.test(nameOf(device))

/** Whether a device advertises the padlocks' service, which tells them from other things that are called SG. */
export const advertisesLock = ({ serviceIds = [], advertisement }: FoundDevice) =>
  serviceIds.some((uuid) => holds(uuid, 'FEE7')) ||
  advertisement.some((byte, at) => byte === 0xfe && advertisement[at + 1] === 0xe7)

export const lockServiceOf = (services: Service[]) => services.find(({ uuid }) => holds(uuid, 'FEE7'))

/** The two characteristics that a padlock needs: by their UUIDs, and the first that can do the job in their place. */
export function characteristicsOf(all: Characteristic[]) {
  const pick = (short: string, able: Characteristic[]) => ({
    own: able.filter(({ uuid }) => holds(uuid, short)).pop()?.uuid,
    first: able[0]?.uuid,
  })
  return {
    write: pick(
      '36F5',
      all.filter(({ properties }) => properties.write),
    ),
    notify: pick(
      '36F6',
      all.filter(({ properties }) => properties.notify || properties.indicate),
    ),
  }
}

export type Command = 'token' | 'open' | 'close' | 'state' | 'battery' | 'time'

export function commandFrame(command: Command, token: Uint8Array, password: string, now: Date): Uint8Array {
  const seconds = Math.floor(now.getTime() / 1000)
  const frames = {
    token: [0x06, 0x01, 0x01, 0x01],
    open: [0x05, 0x01, 0x06, ...new TextEncoder().encode(password), ...token, 0x01, 0x01, 0x01],
    close: [0x05, 0x0c, 0x01, 0x01, ...token],
    state: [0x05, 0x0e, 0x01, 0x01, ...token],
    battery: [0x02, 0x01, 0x01, 0x01, ...token],
    time: [0x06, 0x03, 0x04, seconds, seconds >>> 8, seconds >>> 16, seconds >>> 24, ...token],
  }
  return toBlock(frames[command])
}

/** What a reply means for the console. */
export interface Outcome {
  logs: string[]
  toast?: string
  token?: Uint8Array
  battery?: number
  lockStatus?: '开启' | '关闭'
  /** The padlock has not said how it hangs. */
  asksState?: boolean
  /** It ends the wait for the result of an open or close command. */
  endsPending?: boolean
}

export type Pending = 'open' | 'close' | ''

const stateOf = (isOpen: boolean) => (isOpen ? '开启' : '关闭')
const resultOf = (byte?: number) => (byte === 0 ? '成功' : '失败')
const hexAt = (plain: Uint8Array, at: number) => ab2hex(plain.subarray(at, at + 1)).toUpperCase()

/** By a reply's first two bytes. A state byte of 0 means open, except in the report 0508. */
const replies: Record<string, (plain: Uint8Array, pending: Pending) => Outcome> = {
  '0602'(plain) {
    const [lockStatus, battery] = [stateOf(plain[12] === 0), plain[15]] as const
    const millivolts = plain[13]! * 256 + plain[14]!
    const logs = ['✓ 已获取令牌', `电量: ${battery}%, 电压: ${millivolts}mV`, `锁状态: ${lockStatus}`]
    return { token: plain.slice(3, 7), battery, lockStatus, logs, toast: 'Token获取成功' }
  },
  '0502': ([, , , result], pending) => ({
    lockStatus: stateOf(result === 0),
    logs: [`开锁结果: ${resultOf(result)}`],
    toast: pending === 'open' ? `开锁${resultOf(result)}` : undefined,
    endsPending: true,
  }),
  '050D'(plain, pending) {
    const [, , , result, state = 0xff] = plain
    const lockStatus = state <= 1 ? stateOf(state === 0) : undefined
    if (pending === 'close') {
      return {
        lockStatus: lockStatus ?? (result === 0 ? '关闭' : undefined),
        logs: [`关锁结果: ${resultOf(result)}`],
        toast: `关锁${resultOf(result)}`,
        endsPending: true,
      }
    }
    const report = `状态上报(050D): ret=${hexAt(plain, 3)}, status=${hexAt(plain, 4)}`
    const logs = lockStatus ? [report] : ['050D未携带状态位，正在查询当前锁状态...', report]
    return { lockStatus, logs, asksState: !lockStatus, endsPending: true }
  },
  '0508'(plain) {
    const status = `status=${hexAt(plain, 3)}`
    if (plain[3]! > 1)
      return {
        logs: [`状态上报(0508)字段异常(len=${hexAt(plain, 2)}, ${status})，正在查询当前锁状态...`],
        asksState: true,
      }
    const lockStatus = stateOf(plain[3] === 1)
    return { lockStatus, logs: [`状态上报(0508): ${lockStatus} (${status})`] }
  },
  '050F'([, , length, state, bolt]) {
    const lockStatus = stateOf(state === 0)
    const ofBolt = length === 2 ? [`锁舌状态: ${bolt === 1 ? '伸出' : '压入'}`] : []
    return { lockStatus, logs: [...ofBolt, `查询状态: ${lockStatus}`] }
  },
  '0202': ([, , , battery]) => ({ battery, logs: [`电量: ${battery}%`], toast: `电量: ${battery}%` }),
  '0604': ([, , result]) => ({ logs: [`时间同步: ${resultOf(result)}`] }),
}

export function readReply(plain: Uint8Array, pending: Pending): Outcome {
  const kind = ab2hex(plain.subarray(0, 2)).toUpperCase()
  return replies[kind]?.(plain, pending) ?? { logs: [`未知指令: ${kind}`] }
}

/** A reply for the log. A padlock may repeat the token or the password in any of them. */
export function withoutSecrets(plain: Uint8Array, token: Uint8Array | undefined, password: string): string {
  const hex = ab2hex(plain)
  const secrets = [ab2hex(token ?? []), ab2hex(new TextEncoder().encode(password))].filter(Boolean)
  const shown = hex.startsWith('0602') ? `${hex.slice(0, 6)}********${hex.slice(14)}` : hex
  return secrets.reduce((text, secret) => text.replaceAll(secret, '*'.repeat(secret.length)), shown).toUpperCase()
}
