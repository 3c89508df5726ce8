import type { Tone } from '@/kit/types'
import type { RelatedDepartCheck } from '@/areas/hidden/records'
import type { History } from '@/areas/workflow/history'

export const DRAFT = 0
export const AT_LEADER = 1
export const AT_CHIEF = 2
export const REVIEWED = 4
export const REFUSED = 5

/** How far a record is in its review, in the order in which the states are offered. */
export const reviewStatusCode: [value: number, text: string, tone: Tone][] = [
  [AT_LEADER, '待组长审核', 'due'],
  [AT_CHIEF, '待科长审核', 'due'],
  [REVIEWED, '审核完成', 'done'],
  [REFUSED, '审核未通过', 'danger'],
  [DRAFT, '草稿', 'idle'],
]

/** Until its review is through, a record can be taken back. */
export const isInReview = ({ reviewStatus }: Pick<SupervisionRecord, 'reviewStatus'>) =>
  [AT_LEADER, AT_CHIEF, REFUSED].includes(Number(reviewStatus))

/** How far the hidden trouble is that came of it. */
export const hiddenTroubleStatusCode: [value: string, text: string][] = [
  ['01', '整改中'],
  ['03', '不合格待整改'],
  ['02', '待验收'],
  ['04', '已验收'],
]

export const MAJOR_LEVEL = '5'
export const KEY_LEVEL = '6'

export const hiddenTroubleLevelCode: [value: string, text: string][] = [
  ['7', '一般隐患'],
  [KEY_LEVEL, '重点隐患'],
  [MAJOR_LEVEL, '重大隐患'],
]

export const isSerious = ({ hiddenTroubleLevel }: Pick<Supervision, 'hiddenTroubleLevel'>) =>
  hiddenTroubleLevel == MAJOR_LEVEL || hiddenTroubleLevel == KEY_LEVEL

export { illegalTypes as illegalTypeCode } from '@/areas/hidden/records'

/** The check type that names who led the check. */
export const LED_CHECK = '8'

/** Where the pickers remember whom supervisions named. */
export const RECENT = 'historyAPPSupList'

/** A number as the server keeps it, or as it was typed. */
type Amount = number | string

/** Another unit whose people rectify and are assessed. */
export interface RelatedUnit {
  unitId: string
  unitName?: string | null
  checkMoney?: Amount | null
  checkScore?: Amount | null
  checkPersonAmount?: Amount | null
  rectifyPerson?: string | null
  rectifyPersonName?: string | null
  /** When it was entered: this tells it from the others. */
  timestamp?: number | null
}

/** An assessed department of a stored record. */
export interface StoredCheck extends RelatedDepartCheck {
  realname?: string | null
  isBlackText?: string | null
  portalCheckPersonName_dictText?: string | null
}

/** What the form fills in. Codes are texts, yes and no are "1" and "0", people are accounts joined by ",". */
export interface Supervision {
  /** Empty in a new record. */
  id: string
  /** The inspected department, and its name as it was chosen. */
  underCheckOrg?: string | null
  orgFullName?: string | null
  checkDate: string
  checkType?: string | null
  specialProject?: string | null
  specialCheckType?: string | null
  checkLeader?: string | null
  checkPeople?: string | null
  projectName?: string | null
  projectSapId?: string | null

  hiddenTroubleType?: string | null
  illegalType: string
  hiddenTroubleLevel?: string | null
  /** The desktop's. */
  hiddenTroubleTag?: string | null
  hiddenTroubleDescription?: string | null
  violateBan: string
  /** It is to be made known to all. */
  notification: string

  rectifyPerson?: string | null
  rectifyDate: string
  rectifyRequirement?: string | null
  checkMoney?: Amount | null
  checkScore?: string | null
  checkPersonAmount?: string | null
  /** Who is assessed in the inspected department: the desktop's. */
  portalCheckPerson?: string | null

  /** Stored paths joined by ",": of what was found, and of the leaders on their round. */
  pic?: string | null
  picsLeader?: string | null
  relevanceCheckListList: RelatedDepartCheck[]
  relevanceUnits: RelatedUnit[]
  /** 2 for a record saved on the phone. */
  terminal?: number | null
  /** The run of its review, once it was submitted. */
  processInstanceId?: string | null
}

/** What a patrol supervisor found in a department, on its way through the review. */
export interface SupervisionRecord extends Supervision {
  troubleNumber?: string | null
  createTime: string
  reviewStatus: number
  /** Of the hidden trouble that came of it. */
  hiddenTroubleStatus?: string | null
  /** It is the user's own; lists alone say so. */
  mySelfFlag?: boolean | null
  reviewOpinion?: string | null

  underCheckDepartName?: string | null
  checkLeaderName?: string | null
  checkPeopleName?: string | null
  rectifyPersonName?: string | null
  hiddenTroubleTypeName?: string | null
  illegalTypeText?: string | null
  hiddenTroubleTagName?: string | null
  relCheckDepartName?: string | null
  relCheckConfirmPersonName?: string | null
}

/** What a reviewer sends beside the record. */
export interface Audit {
  reviewOpinion: string
  taskId: string
  processInstanceId: string
  /** "1" passes, "0" sends it back. */
  approve: string
  ourCheckListList?: RelatedDepartCheck[]
}

export interface AssessedPerson {
  realname?: string | null
  post?: string | null
  checkMoney?: Amount | null
}

/** A violation, as anybody may report it. */
export interface ViolationReport {
  reporter: string
  createPhone: string
  captcha: string
  reportType: string
  violateDate: string
  violatePlace: string
  violateSituation: string
  /** Stored paths joined by ",". */
  scene: string
  rectifyContent: ''
  rectifyDate: string
}

declare module '@/service/api' {
  interface Api {
    'GET /pm/majorHiddenTrouble/queryList': Paged<WithDictText<SupervisionRecord> & { startUserName?: string | null }>
    'GET /pm/majorHiddenTrouble/queryById': WithDictText<SupervisionRecord>
    'GET /pm/majorHiddenTrouble/queryRelevanceCheckListByMainId': StoredCheck[]
    'GET /pm/majorHiddenTrouble/queryRelevanceUnitsByMainId': RelatedUnit[]
    'GET /pm/majorHiddenTrouble/listRelevanceCheckListByMainId': Paged<AssessedPerson>
    'GET /pm/majorHiddenTrouble/getProcessHis': History
    'GET /pm/majorHiddenTrouble/queryHtInfoByMainId': { id: string }

    'POST /pm/majorHiddenTrouble/save': Write<Supervision>
    'POST /pm/majorHiddenTrouble/edit': Write<Supervision>
    'POST /pm/majorHiddenTrouble/saveDraft': Write<Supervision>
    'POST /pm/majorHiddenTrouble/copy': Write<{ id: string }>
    'POST /pm/majorHiddenTrouble/audit': Write<SupervisionRecord & Audit>
    'PUT /pm/majorHiddenTrouble/callBackProcess': Write<{ id: string }>

    /** Both end in the time of the request. */
    [code: `POST /pm/violateReport/randomCode/${string}`]: Write<
      { phone: string; captcha: ''; passwordUnde: ''; password: '' },
      string
    >
    [report: `POST /pm/violateReport/addAndSubmit/${string}`]: Write<ViolationReport>
  }
}
