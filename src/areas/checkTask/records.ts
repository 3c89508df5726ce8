/** A check task waits, or is done. */
export const checkTaskStatusCode = { pending: '01', checked: '02' } as const

/** How the location of a check begins where the phone found none. */
export const UNLOCATED = '定位失败:'

/** Something that has to be checked once in a period, and what came of it. */
export interface CheckTask {
  id: string
  status: string
  checkItem?: string | null
  checkStandard?: string | null
  period?: string | null
  /** It falls due once in so many periods. */
  frequency?: number | null
  startDate?: string | null
  endDate?: string | null
  /** The shift. */
  taskHour?: string | null
  taskSource?: string | null
  firstHiddenTroubleType?: string | null
  secondHiddenTroubleType?: string | null
  hiddenTroubleLevel?: string | null
  /** What it looks like when it is out of control. */
  outControlSituation?: string | null
  checkRealName?: string | null
  checkTime?: string | null
}

export interface CheckTaskWaitCount {
  waitCheckNum: number
  checkTotalNum: number
}

/** A task as it is met on the spot: at a place, a piece of equipment or a major hazard. */
export interface PlaceCheckItem extends CheckTask {
  /** The work that it belongs to. */
  remark?: string | null
  postId?: string | null
  /** These two texts come with the items of a major hazard only. */
  postRealName?: string | null
  statusText?: string | null
  /** Where the phone was when it was checked, and what it saw. */
  location?: string | null
  scenePic?: string | null
}

/** What confirms one task on the spot. */
export interface ItemCheck {
  id: string
  location: string
  scenePic: string
}

export interface PlaceEquipmentInfo {
  placeFullname?: string | null
  equipment?: string | null
  equipmentCode?: string | null
  /** A film's path on the file server. */
  vedioUrl?: string | null
}

export interface RiskInfoFiles {
  picList?: string[] | null
  fileList?: string[] | null
}

export interface ControlMeasure {
  controlMeasureType?: string | null
  controlMeasure?: string | null
  outControlSituation?: string | null
}

/** What can go wrong at a place, work by work, and what keeps it from doing so. */
export interface RiskInfo {
  /** The place's name. */
  placeId?: string | null
  equipment?: string | null
  checkTime?: string | null
  taskworkList?:
    | {
        taskworkContent?: string | null
        listHazard?:
          | { hazardName?: string | null; riskLevel?: string | null; listMeasure?: ControlMeasure[] | null }[]
          | null
      }[]
    | null
}

/** The checks of one day and shift at a place. */
export interface CheckOccasion {
  startDate?: string | null
  taskHour?: string | null
  /** One name for each check, joined by "-". */
  checkRealName?: string | null
}

export interface PostEquipment {
  equipment?: string | null
  /** How many of its checks wait. */
  currentTaskNumber?: number | null
  placeFullname?: string | null
  postName?: string | null
}

export interface CheckRateRow {
  startDate?: string | null
  endDate?: string | null
  unit?: string | null
  taskTotal?: number | null
  completedAmount?: number | null
  screeningRate?: string | null
}

export interface MajorHazard {
  id: string
  hazardNumber?: string | null
  /** Its name. */
  equipment?: string | null
  departName?: string | null
  place?: string | null
}

/** A check that somebody has called, outside the periodic ones. */
export interface CustomCheckTask {
  id: string
  number?: string | null
  taskTitle?: string | null
  taskContent?: string | null
  checkType?: string | null
  /** 1 still to come, 2 running, 3 over. */
  status: number | string
  startTime?: string | null
  endTime?: string | null
  checkUserRealName?: string | null
  dutyUserRealName?: string | null
  dutyType?: string | null
  createBy?: string | null
  /** The picture that others scan to join it. */
  qrCode?: string | null
}

export interface CustomCheckSign {
  createTime?: string | null
  scenePic?: string | null
  signPic?: string | null
}

export interface CustomCheckItem {
  id: string
  sort?: number | null
  itemContent?: string | null
}

export interface SpecialCheckItem extends CustomCheckItem {
  checkWay?: string | null
  checkBasis?: string | null
  applicablePlace?: string | null
  /** 1 once it is confirmed, for the hazard that was asked about. */
  checkEd?: number | null
}

export interface ScoreRule {
  /** "1" where it fails the whole check. */
  isReject?: string | null
  deductPoint?: number | null
  deductIllustrate?: string | null
}

export interface SafeMeeting {
  id: string
  meetingTitle?: string | null
  meetingContent?: string | null
  meetingTypeText?: string | null
  startTime?: string | null
  endTime?: string | null
  createBy?: string | null
  qrCode?: string | null
}

/** Which check or meeting is signed for, and where the phone was. */
interface SignedAt {
  bussinessKey: string
  signAddress: string
}

declare module '@/service/api' {
  interface Api {
    'GET /dc/checkTask/queryPageList': Paged<WithDictText<CheckTask>>
    'GET /dc/checkTask/queryDutyPageList': Paged<WithDictText<CheckTask>>
    'GET /dc/checkTask/getCheckTaskWaitNum': CheckTaskWaitCount
    'GET /dc/checkTask/getDutyTaskWaitNum': CheckTaskWaitCount
    'GET /dc/checkTask/getOneById': WithDictText<CheckTask>
    /** Confirms a list of tasks. Each goes with all that its screen showed; the server reads its id. */
    'POST /dc/checkTask/check': Write<Pick<CheckTask, 'id'>[]>
    /** Confirms one on the spot. */
    'POST /dc/checkTask/checkTask': Write<ItemCheck>
    'GET /dc/hiddenCheckStatistics/queryPageList': CheckRateRow[]

    'GET /dc/riskControlMeasurePost/getCheckEquipmentList': PostEquipment[]
    /** Whether the user has a check task for a scanned place or equipment. */
    'PUT /dc/placeEquipment/validTaskForUser': Write<{ id: string }, boolean>
    'GET /dc/placeEquipment/getInfoById': PlaceEquipmentInfo
    'GET /dc/placeEquipment/getTaskList': PlaceCheckItem[]
    'GET /dc/placeEquipment/getEveryDayCheckTaskList': Paged<CheckOccasion>
    'GET /dc/placeEquipment/getRiskInfFileById': RiskInfoFiles
    'GET /dc/placeEquipment/getRiskInfById': RiskInfo[]
    /** Records that the user has studied the risks. Its result is the message to show. */
    'GET /dc/placeEquipment/signRiskInfById': string

    'GET /bd/nrccMajorHazard/getList': MajorHazard[]
    'GET /bd/nrccMajorHazard/queryByHazardNumber': MajorHazard
    /** Whether the user holds a post that checks it. */
    'GET /bd/nrccMajorHazard/validPost': boolean
    'GET /bd/nrccMajorHazard/getTaskList': Paged<PlaceCheckItem>
    'GET /bd/nrccMajorHazard/getTasksInThreeMonths': CheckTask[]

    'GET /dc/customCheckTask/listForApp': Paged<WithDictText<CustomCheckTask>>
    'GET /dc/customCheckTask/queryById': WithDictText<CustomCheckTask>
    'GET /dc/customCheckTask/myCountForApp': number
    'GET /dc/customCheckTask/getSignRecordById': {
      customCheckTaskSign?: CustomCheckSign | null
      itemList?: CustomCheckItem[] | null
    }
    'POST /dc/customCheckTaskSign/userSignIn': Write<SignedAt & { scenePic: string }, string>
    'GET /dc/customCheckTaskItem/getCheckItemByMainId': SpecialCheckItem[]
    'GET /dc/customCheckTaskScore/getList': ScoreRule[]
    'POST /dc/customCheckTaskSign/specialSign': Write<
      SignedAt & { majorHazardId: string; itemId: string; scenePic?: string },
      string
    >
    'POST /dc/customCheckTaskSign/specialSignAll': Write<SignedAt & { majorHazardId: string }, string>
    /** Records that an item of a special check found something. The report refers to this record. */
    'POST /dc/nrccCheckDanger/add': Write<
      { tdcCustomTaskId: string; tbdNrccMajorHazardId: string; tdcCustomCheckItemId: string },
      { id: string }
    >

    'GET /dc/safeMeeting/queryById': SafeMeeting
    'GET /dc/safeMeeting/getMySignRecordById': { signPic?: string | null } | null
    'POST /dc/safeMeeting/signIn': Write<SignedAt, string>
  }
}
