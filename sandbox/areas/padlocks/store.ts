import { createHash } from 'node:crypto'
import { on } from '../../core/answers'
import { idOf } from '../../core/ids'
import { records, type Kept } from '../../core/records'
import { refuse } from '../../core/refusal'

/** The plant's padlocks: which there are, and how each hangs at this moment. */

const numbered = (prefix: string, count: number) =>
  Array.from({ length: count }, (_, at) => prefix + String(at + 1).padStart(2, '0'))

/** The LPLK padlocks that the back end knows: "LPLK_C4D5E6F70801" to "LPLK_C4D5E6F70840". */
export const padlockNames = numbered('LPLK_C4D5E6F708', 40)
/** The LPLK padlocks of the test page. The back end does not know them. */
export const testPadlockNames = numbered('LPLK_D0A1B2C3E4', 4)
export const sgPadlockNames = numbered('SG-E8F1A2B3C5', 2)

/** "C4:D5:E6:F7:08:01". It is also the padlock's device id, as on Android. */
export const macOf = (name: string) => name.slice(-12).replace(/..(?!$)/g, '$&:')
/** The text of the code printed on a padlock. */
export const qrCodeOf = (name: string) => `KV-LOCK-${name.slice(-6)}`
export const openCodeOf = (name: string) => createHash('sha256').update(name).digest('hex').slice(0, 8)

export interface Padlock extends Kept {
  name: string
  /** A padlock sleeps until its button is pressed; no phone finds it before. */
  isOn: boolean
  isOpen: boolean
  /** In percent. At 0 it cannot be switched on. */
  battery: number
  /** What is wrong with it: it has another maker's key, lets connections hang, or answers no read. */
  defect?: 'wrongKey' | 'hangs' | 'mute'
  /** What phones wrote to it, oldest first, and what it made of each. */
  frames: { hex: string; command: string; accepted: boolean }[]
}

/** So few are on at the start that a list of all in range fits a screen or two. */
const onAtStart = new Set([...padlockNames.slice(-3), testPadlockNames[0], sgPadlockNames[0]])

export const padlocks = records<Padlock>({
  seed: () =>
    [...padlockNames, ...testPadlockNames, ...sgPadlockNames].map((name, at) => ({
      id: name,
      name,
      isOn: onAtStart.has(name),
      // the plant's padlocks lie open in their box until a lock-out takes them
      isOpen: padlockNames.includes(name),
      battery: 96 - ((at * 7) % 45),
      frames: [],
    })),
})

/** For seeds: the padlock hangs shut on a point. */
export const hangPadlock = (name: string) => void padlocks.edit(name, { isOpen: false })

on('GET /el/bleLock/queryOneByCondition', ({ query: { bleLockName, bleLockQrCode } }) => {
  if (!bleLockName && !bleLockQrCode) refuse('查询条件不能为空')
  const name = padlockNames.find((one) => one === bleLockName || qrCodeOf(one) === bleLockQrCode)
  if (!name) return null
  return { id: idOf(name), bleLockName: name, bleLockCode: openCodeOf(name), bleLockQrCode: qrCodeOf(name) }
})
