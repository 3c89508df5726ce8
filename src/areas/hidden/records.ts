import type { Tone } from '@/kit/types'

/** Codes with their texts, in the order in which they are offered. */
export type Codes = [value: string, text: string][]

/** Whether the finder hands the rectification on or does it alone. */
export const optionTypes: Codes = [
  ['1', '流转'],
  ['2', '自查自改'],
]
export const isRectifiedAlone = ({ optionType }: Pick<HiddenTroubleReport, 'optionType'>) => optionType == '2'

/** Whom a report or a transfer may go to, seen from the one who sends it. */
export const directions: Codes = [
  ['01', '上报'],
  ['02', '下达'],
  ['04', '同级'],
  ['05', '所有人'],
]

export const statuses: Codes = [
  ['01', '整改中'],
  ['02', '待验收'],
  ['03', '不合格待整改'],
  ['04', '已验收'],
]

/** The same, as the list of the user's own hidden troubles names them. */
export const ownStatuses: Codes = [
  ['0', '不限'],
  ['01', '待整改'],
  ['02', '已整改待验收'],
  ['03', '不合格待整改'],
  ['04', '已验收'],
]

export const statusTones: Record<string, Tone> = { '01': 'act', '02': 'due', '03': 'danger', '04': 'done' }

export const rectifyStatuses: Codes = [
  ['01', '整改中'],
  ['02', '已完成'],
  ['03', '整改超时'],
]

export const rectifyTones: Record<string, Tone> = { '01': 'act', '02': 'done', '03': 'danger' }

export const warnings: Codes = [
  ['1', '正常'],
  ['2', '预警'],
  ['3', '警告'],
]

export const warningTones: Record<string, Tone> = { 1: 'done', 2: 'due', 3: 'danger' }

export const levels: Codes = [
  ['7', '一般隐患'],
  ['4', '一般隐患D'],
  ['3', '一般隐患C'],
  ['2', '一般隐患B'],
  ['1', '一般隐患A'],
  ['6', '重点隐患'],
  ['5', '重大事故隐患'],
  ['8', '违反禁令'],
]

/** The tags of tenant 3. */
export const illegalTypes: Codes = [
  ['1', '人的不安全行为'],
  ['2', '物的不安全状态'],
  ['3', '环境的不安全因素'],
  ['4', '管理缺陷'],
]

/** The two check types that bring a field of their own. */
export const SPECIAL_CHECK = '3'
export const SPECIAL_PROJECT = '5'

/** Another department that is assessed for a hidden trouble. */
export interface RelatedDepartCheck {
  relevanceCheckDepartId: string
  relevanceCheckDepartName?: string | null
  checkMoney?: string | null
  checkScore?: string | null
  /** Accounts joined by ",", and the names that belong to them. */
  portalCheckPerson?: string | null
  portalCheckPersonName?: string | null
  isBlack?: number | string | null
  isBlack_dictText?: string | null
}

/** What a report form fills in. Codes are texts, yes and no are 1 and 0, people are accounts joined by ",". */
export interface HiddenTroubleReport {
  /** Empty in a new report. */
  id: string
  hiddenTroubleDescribe?: string | null
  hiddenTroubleType?: string | null
  hiddenTroubleLevel?: string | null
  checkType?: string | null
  specialProject?: string | null
  specialCheckType?: string | null
  /** The group company must help. */
  coordinate?: number | null
  illegalType?: string | null
  hiddenTroubleOrgId?: string | null
  hiddenTroubleOrgName?: string | null
  placeId?: string | null
  location?: string | null
  projectName?: string | null
  /** Stored paths joined by ",". */
  hiddenTroubleFile?: string | null
  optionType: string
  /** The rectifiers, or the finder alone. Sent, never read back: the record tells them as `rectifyPersonId`. */
  userNames?: string | null
  rectifyDate?: string | null
  rectifyRequirement?: string | null
  rectifyMeasure?: string | null
  /** Numbers as they were typed. */
  checkMoney?: string | null
  checkScore?: string | null
  checkGist?: string | null
  violateBan?: number | null
  isPortalSupervision?: number | null
  patrolLevel?: string | null
  portalCheckPerson?: string | null
  relevanceCheckListList?: RelatedDepartCheck[] | null
  /** "1" applies for a safety-improvement card, "0" doesn't. */
  isSafeProvement?: string | null
  remark?: string | null
  checkTaskId?: string | null
  customTaskId?: string | null
  placeEquipmentId?: string | null
  submissionType?: string | null
  /** These two are the desktop's: empty in a new report. */
  controlMeasure?: string | null
  planId?: string | null
  /** 2 for a record made on the phone. */
  terminal?: number | null
}

/** What anybody may report in a few words. The keys without a row in the form go along empty. */
export interface QuickReport {
  hiddenTroubleDescribe: string
  location: string
  /** Who reports it, by name. */
  checkPersonName?: string
  projectName: string
  hiddenTroubleFile: string
  /** The day on which the form was opened. */
  violateDate: string
  checkPerson: ''
  violateSituation: ''
  violatePlace: ''
  scene: []
  captcha: ''
  checkKey: ''
}

/** Why it came about, and what is done against it: only tenant 11 writes this down. */
export interface RootCause {
  troubleReason: string | null
  troubleReason2: string | null
  ycOperation: string | null
  ycOperation2: string | null
}

/** A hidden trouble: a hazard found on site, from its report to its acceptance. */
export interface HiddenTroubleRecord extends HiddenTroubleReport, Partial<RootCause> {
  createTime: string
  hiddenTroubleNumber?: string | null
  hiddenTroubleStatus: string
  rectifyStatus: string
  warnStatus?: string | number | null
  firstHiddenTroubleType?: string | null
  secondHiddenTroubleType?: string | null
  placeFullName?: string | null
  /** What it came from. */
  hiddenTroubleSource?: string | null
  /** Set where a supervision record led to it. */
  tpmMajorHiddenTroubleId?: string | null
  /** Its process, which the server sends under two names. */
  flowId?: string | null
  procInstId?: string | null
  /** Whom it waits for now, by name. */
  taskHandler?: string | null

  checkDate?: string | null
  checkPersonName?: string | null
  checkPersonOrgFullName?: string | null

  /** Who is to rectify it: accounts, and their names in the same order. */
  rectifyPersonId?: string | null
  rectifyPersonName?: string | null
  /** Who did. */
  rectifyRealPersonName?: string | null
  rectifyPersonOrgFullName?: string | null
  rectifyRealDate?: string | null
  rectifyMoney?: string | null
  rectifyResult?: string | null
  rectifyPic?: string | null
  overTimeFlag?: number | null
  overTimeUntreatedUser?: string | null

  acceptPersonName?: string | null
  acceptDate?: string | null
  acceptResult?: string | null
  rejectReason?: string | null
  rejectNumber?: number | null
}

/** An assessed department, as the server lists it. */
export interface RelevanceCheck {
  id: string
  relevanceDepartName?: string | null
  checkMoney?: string | null
  checkScore?: string | null
  portalCheckPerson?: string | null
  realname?: string | null
  isBlack?: number | string | null
}

/** One step in the history of a hidden trouble. */
export interface TrackNode {
  titleName?: string | null
  assignee?: string | null
  userDepartName?: string | null
  endDate?: string | null
  hiddenTroubleDescribe?: string | null
  comment?: string | null
}

export interface Track {
  /** The flow has ended. */
  ifCompleted: boolean
  list?: TrackNode[] | null
}

/** A report that waits in the draft box: of a hidden trouble ("dc") or of a supervision ("pm"). */
export interface Draft {
  id: string
  type: string
  htDescribe?: string | null
  createTime: string
}

/** How many hidden troubles of a department were found, and how many of them rectified. */
export interface DepartCount {
  departName?: string | null
  createSum?: number | null
  rectifySum?: number | null
}

/** What every step sends: the task that it ends, and the record. */
export interface TaskRef {
  taskId: string
  id: string
}

export interface Rectification {
  /** Who is to accept it, where the finder rectified alone. */
  userNames: string
  rectifyRealDate: string
  rectifyMoney: string | null
  rectifyRealPersonId: string
  rectifyRealPersonName: string
  rectifyPic: string
  rectifyResult: string
}

export interface Acceptance {
  /** "1" passes. */
  acceptResult: string
  acceptDate: string
  rejectReason: string
  advice: string
}

declare module '@/service/api' {
  interface Api {
    'GET /dc/hiddenTroubleManageInf/getInfoById': WithDictText<HiddenTroubleRecord>
    'GET /dc/hiddenTroubleManageInf/getListForAppOnPage': Paged<WithDictText<HiddenTroubleRecord>>
    'GET /dc/hiddenTroubleManageInf/myHiddenTroubleList': Paged<WithDictText<HiddenTroubleRecord>>
    'GET /dc/hiddenTroubleManageInf/exportCountForApp': DepartCount[]
    'GET /dc/hiddenTroubleManageInf/getTrackList': Track
    'GET /dc/hiddenTroubleManageInf/getTrackHisByFlowId': Track
    'GET /dc/relevanceCheck/queryRelevanceByMainId': Paged<WithDictText<RelevanceCheck>>
    'GET /bd/specialCheckType/list': Paged<{ id: string; taskName: string }>

    'POST /dc/hiddenTroubleManageInf/manageInfoAdd': Write<HiddenTroubleReport>
    'POST /dc/hiddenTroubleManageInf/saveDraft': Write<HiddenTroubleReport>
    'POST /dc/hiddenTroubleManageInf/simpleAdd': Write<QuickReport>
    'POST /dc/hiddenTroubleManageInf/copy': Write<{ id: string }>
    'PUT /dc/hiddenTroubleManageInf/callBackProcess': Write<{ hiddenTroubleNumber?: string | null }>
    'PUT /dc/hiddenTroubleManageInf/edit': Write<RootCause & { id: string }, string | null>
    'DELETE /dc/hiddenTroubleManageInf/delete': null

    'POST /dc/hiddenTroubleManageInf/handlerRectification': Write<TaskRef & Rectification>
    'POST /dc/hiddenTroubleManageInf/taskMove': Write<TaskRef & { userNames: string; reason: string }>
    'POST /dc/hiddenTroubleManageInf/taskAcceptance': Write<TaskRef & Acceptance>
    'POST /dc/hiddenTroubleManageInf/invalidProcess': Write<TaskRef & { rejectReason: string }>

    'GET /pm/majorHiddenTrouble/getDraftList': Paged<Draft>
    'GET /pm/majorHiddenTrouble/myDraftCount': number
    'DELETE /pm/majorHiddenTrouble/delete': null
  }
}
