import type { MeasureConfirmItem } from '../life/records'
import type { Permit } from '../records'

/** One step of purging a gas line, or of letting the gas in again. Stage and item say which table it stands in. */
export interface PurgeRecordRow {
  id?: string | null
  stageName: string
  itemName: string
  /** The key of its table. Written for the back end, never read. */
  appendixType?: string | null
  /** Given once, so it may repeat after a removal. Screens count by position. */
  seqNo: number
  /** The water seal, valve or sampling point, and the second entry where its table has one. */
  targetName?: string | null
  targetName2?: string | null
  measureValue?: string | null
  /** "合格" or "不合格"; of an explosion test, any words. */
  qualifiedFlag?: string | null
  isQualified?: string | null
  /** Who did it and when: the back end says. */
  operator?: string | null
  operateTime?: string | null
  /** Full addresses, joined by ",". */
  operatePhoto?: string | null
}

export interface GasPermit extends Permit {
  /** 1 where the work includes purging and replacement. */
  gasClean?: number | string | null
  appendixList?: PurgeRecordRow[] | null
}

declare module '@/service/api' {
  interface Api {
    'GET /dw/measureConfirmList/getByMainId': MeasureConfirmItem[]
  }
}
