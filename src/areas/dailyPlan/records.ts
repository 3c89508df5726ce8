import type { Certificate } from '@/areas/persons/records'

/** The back end sends codes as numbers or as texts. */
export type Code = string | number | null

/** A plan for work on site. Lists and the detail each carry a part of it. */
export interface DailyPlan {
  id: string
  dailyPlanNumber?: string | null
  planDate?: string | null
  planEndDate?: string | null
  /** 1 is dangerous work, anything else ordinary work. */
  isDanger?: Code
  /** The number of its work permit, and who applied for that. */
  dangerBill?: string | null
  dangerBillPerson?: string | null
  workItem?: string | null
  contractName?: string | null
  /** The project, as lists call it. */
  workProject?: string | null
  /** The project, as the detail calls it. */
  projectName?: string | null
  /** The unit's leaders. */
  responsibility?: string | null
  /** The workshop's safety officers. */
  safeAdmin?: string | null
  /** The related party's leader and supervisor. */
  omRespon?: string | null
  omObserver?: string | null
  /** The stored picture of the code that workers scan. */
  qrCode?: string | null
  createBy?: string | null
  /** In the list of plans to start, whether it has started; in the other lists, for which days it is forecast. */
  status?: Code
  workType_dictText?: string | null
  belongFactoryDictText?: string | null
  belongClassDictText?: string | null
  /** The names of those who have signed in. */
  signUserPerson?: string | null
}

/** What the plan form sends. People are accounts joined by ",". */
export interface NewPlan {
  applyDepartName: string
  applyDepart?: string
  licenseNo?: string
  file: string
  otherMeasure: string
  /** Milliseconds since 1970. */
  planDate: number
  planEndDate: number
  isDanger: string
  contractCode: string
  contractId: string
  workProject: string
  dangerBill: string
  dangerBillPerson: string
  workItem: string
  responsibility: string
  safeAdmin: string
  /** Both say whether a related party takes part. */
  isOm: boolean
  omBind: boolean
  omRespon: string
  omResponName: string
  omResponPhone: string
  omObserver: string
  omObserverName: string
  omObserverPhone: string
}

export interface PlanMeasure {
  id?: string | null
  measure?: string | null
  /** 1 applies, 0 does not, null is not answered. Stored as a number, chosen as text. */
  involve?: Code
}

/** A plan's measures for one type of work. */
export interface MeasureGroup {
  workType?: Code
  measureList?: PlanMeasure[] | null
}

/** 1 duty staff, 2 construction worker. */
export type Role = 1 | 2

/** One sign-in of one person to a plan. */
export interface PlanSignRecord {
  id: string
  signUser?: string | null
  signUserName?: string | null
  identifyCode?: string | null
  /** A role, or 3 for whoever started the work. */
  userType?: Code
  dangerWork?: Code
  /** Only 0 means that the certificate is held. */
  noCert?: Code
  certStatus?: string | null
  confirmUser?: string | null
  createTime?: string | null
  signAddress?: string | null
  points?: string | null
  /** The site photos, joined by ",". */
  headPic?: string | null
  signInPic?: string | null
}

/** A row of the user's own sign-ins. Its `id` is the plan's, which several rows share. */
export interface OwnSignIn
  extends
    Pick<DailyPlan, 'id' | 'workItem' | 'isDanger'>,
    Pick<PlanSignRecord, 'createTime' | 'signAddress' | 'confirmUser'> {
  signId: string
}

/** What travels beside a drawn signature. */
export type SignFields = Record<'mainId' | 'headPic' | 'address' | 'points' | 'userType', string>

export interface CrewMember {
  username: string
  realname?: string | null
}

export type PersonCertificate = {
  [K in 'workType' | 'workItem' | 'idNumber' | 'licenseDate' | 'expirationDate' | 'status']?: Certificate[K] | null
}

/** What the back end knows of a person with regard to one plan. */
export interface PlanPersonCheck extends CrewMember {
  id: string
  identifyCode?: string | null
  /** Set if the person belongs to the plan. */
  signUserFlag?: Code | boolean
  dangerWork?: Code | boolean
  noCert?: Code
  certStatus?: string | null
  certList?: PersonCertificate[] | null
}

/** A sign-in that a checker makes for somebody else. */
export interface CheckedSignIn {
  mainPlanId: string
  signUserId: string
  dangerWork: 0 | 1
  noCert: 0 | 1
  certStatus?: string | null
  userType: 2
}

/** A forecast as its approvers get it. */
export interface Forecast {
  project_name?: string | null
  work_item?: string | null
  plan_level?: Code
  work_type?: Code
  forecast_date?: string | null
  FACTORY?: string | null
  SAFE_ADMIN?: string | null
  Responsibility_Name?: string | null
  Observer?: string | null
  Responsibility_Om_Name?: string | null
}

declare module '@/service/api' {
  interface Api {
    /** Whether the user has duties at plans. */
    'GET /om/dailyPlan/validUser': boolean | null
    'POST /om/dailyPlan/add': Write<NewPlan>
    'GET /om/dailyPlan/list': Paged<DailyPlan>
    'GET /om/dailyPlan/myTodayPlanList': Paged<DailyPlan>
    'GET /om/dailyPlan/myTodayPlanListBegin': Paged<DailyPlan>
    'GET /om/dailyPlan/myPlanListCanForecast': Paged<DailyPlan>
    'GET /om/dailyPlan/myHistoryPlanList': Paged<DailyPlan>
    'GET /om/dailyPlan/queryDetailByMainId': DailyPlan | null
    /** These two write: they forecast a plan for tomorrow, and for today. */
    'GET /om/dailyPlan/generateForcastByMainId': null
    'GET /om/dailyPlan/generateForcastByMainIdTemp': null
    'GET /om/dailyPlan/queryUserInfoByUserName': PlanPersonCheck | null

    'GET /om/dailyPlanMeasureList/queryMeasureListByMainId': MeasureGroup[] | null
    'GET /om/dailyPlanMeasureList/queryMeasureHisListByMainId': MeasureGroup[] | null
    /** True while the measures still wait for their confirmation. */
    'GET /om/dailyPlanMeasureList/checkConfirmMeasure': boolean | null
    'POST /om/dailyPlanMeasureList/saveMeasure': Write<{ mainId: string; dataList: MeasureGroup[] }>

    /** The user's own sign-in of today; null before there is one. */
    'GET /om/dailyPlanSignConfirm/queryDetailByMainId': PlanSignRecord | null
    'GET /om/dailyPlanSignConfirm/queryDetailById': PlanSignRecord | null
    'GET /om/dailyPlanSignConfirm/getSignUserGroup': Pick<PlanSignRecord, 'signUserName'>[] | null
    'GET /om/dailyPlanSignConfirm/mySignList': Paged<OwnSignIn>
    /** Who has still to sign in today, and who has. */
    'GET /om/dailyPlanSignConfirm/getSignUserList': CrewMember[] | null
    'GET /om/dailyPlanSignConfirm/getTodaySignEdUserList': PlanSignRecord[] | null
    /** The same over all days of the plan. */
    'GET /om/dailyPlanSignConfirm/getNoSignUserList': CrewMember[] | null
    'GET /om/dailyPlanSignConfirm/getSignEdUserList': PlanSignRecord[] | null
    'POST /om/dailyPlanSignConfirm/dailyPlanUserSign': Write<CheckedSignIn>
    /** A worker's site photo; the result is its stored path. */
    'POST /om/dailyPlanSignConfirm/upload': Write<Record<string, never>, string>
    /** The result is the text to show. */
    'POST /om/dailyPlanSignConfirm/setSign': Write<SignFields, string>
    'POST /om/dailyPlanSignConfirm/setSignBegin': Write<SignFields, string>
  }
}
