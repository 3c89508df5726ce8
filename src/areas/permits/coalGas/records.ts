import type { MeasureConfirmItem } from '../life/records'
import type { Permit } from '../records'

/** One step of purging a gas line, or of letting the gas in again. Stage and item say which table it stands in. */
export interface PurgeRecordRow {
  id?: string
  stageName: string
  itemName: string
  /** The key of its table. Written for the back end, never read. */
  appendixType?: string
  /** Given once, so it may repeat after a removal. Screens count by position. */
  seqNo: number
  /** The water seal, valve or sampling point, and the second entry where its table has one. */
  targetName?: string
  targetName2?: string
  measureValue?: string
  /** "合格" or "不合格"; of an explosion test, any words. */
  qualifiedFlag?: string
  isQualified?: string
  /** Who did it and when: the back end says. */
  operator?: string
  operateTime?: string
  /** Full addresses, joined by ",". */
  operatePhoto?: string
}

export interface GasPermit extends Permit {
  /** 1 where the work includes purging and replacement. */
  gasClean?: number | string
  appendixList?: PurgeRecordRow[] | null
}

declare module '@/service/api' {
  interface Api {
    'GET /dw/measureConfirmList/getByMainId': MeasureConfirmItem[]
  }
}
