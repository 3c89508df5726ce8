import type { Fault } from '@/kit/form/useForm'
import type { MeasureEntry } from '../records'
import type { MeasureConfirmItem } from './records'

/** What is entered for one measure, or for all at once. */
export interface Signed {
  signPic: string
  scenePic: string
}

export type Measure = MeasureEntry & Signed & { involve: number }

export const toConfirm = (measure: MeasureEntry): Measure => ({ ...measure, involve: 1, scenePic: '', signPic: '' })

export function isSigned(measures: Measure[]): true | Fault {
  const at = measures.findIndex(({ signPic }) => !signPic)
  if (at >= 0) return [`第${measures[at]!.serial || at + 1}条措施未提交签名`, `measureList.${at}.signPic`]
  return measures.length ? true : ['请至少选择一条措施']
}

/** One signature says that every measure applies and is in place. Photos that were taken of a measure stay its own. */
export function signAll(measures: Measure[], { signPic, scenePic }: Signed) {
  for (const one of measures) Object.assign(one, { involve: 1, signPic, scenePic: one.scenePic || scenePic })
}

export const confirmListOf = (measures: Measure[]): MeasureConfirmItem[] =>
  measures.map(({ scenePic, signPic, safeMeasure, other, businessKey, involve, measure, serial }) => ({
    scenePic,
    signPic,
    safeMeasure,
    other,
    businessKey,
    involve,
    measure,
    serial,
  }))

type Confirmed = Pick<MeasureConfirmItem, 'serial' | 'signPic' | 'involve'>

/** Whether the permit holds each of these measures as it was signed. */
export const isStored = (sent: Confirmed[], stored?: Confirmed[] | null) =>
  sent.every(({ serial, signPic, involve }) =>
    stored?.some((one) => one.serial == serial && one.signPic === signPic && one.involve == involve),
  )
