/** A unit that had an accident. */
export interface AccidentUnit {
  /** Codes joined by ",". */
  departCode: string
  accidentDate: string
  level: string
}

/** The daily bulletin on accidents and patrols. */
export interface Bulletin {
  id: string
  /** The day that it is shown on. */
  accidentDate: string
  safeAccident?: string | null
  inspectionNotice?: string | null
  /** Who entered it. */
  realName?: string | null
  bpmStatus: string
  flowId?: string | null
  createBy: string
}

/** A bulletin as it is written. */
export interface NewBulletin extends Pick<Bulletin, 'accidentDate' | 'safeAccident' | 'inspectionNotice'> {
  zeroAccidentDtlList: AccidentUnit[]
}

declare module '@/service/api' {
  interface Api {
    'GET /am/zeroAccident/list': Paged<WithDictText<Bulletin>>
    'GET /am/zeroAccident/queryById': WithDictText<Bulletin>
    'GET /am/zeroAccident/listZeroAccidentDtlByMainId': Paged<WithDictText<AccidentUnit>>
    'POST /am/zeroAccident/add': Write<NewBulletin, { id: string }>
  }
}
