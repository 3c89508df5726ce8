/** A check task waits, or is done. */
export const checkTaskStatusCode = { pending: '01', checked: '02' } as const

/** How the location of a check begins where the phone told none. */
export const UNLOCATED = '定位失败:'

/** Something that has to be checked once in a period, and what came of it. */
export interface CheckTask {
  id: string
  status: string
  checkItem: string
  checkStandard: string
  period: string
  /** It falls due once in so many periods. */
  frequency: number
  startDate: string
  endDate: string
  /** The shift. */
  taskHour: string
  taskSource: string
  firstHiddenTroubleType: string
  secondHiddenTroubleType: string
  hiddenTroubleLevel: string
  /** What it looks like when it is out of control. */
  outControlSituation: string
  checkRealName?: string
  checkTime?: string
}

export interface CheckTaskWaitCount {
  waitCheckNum: number
  checkTotalNum: number
}

/** A task as it is met on the spot: at a place, a piece of equipment or a major hazard. */
export interface PlaceCheckItem extends CheckTask {
  /** The work that it belongs to. */
  remark?: string
  postId?: string
  /** Major hazards tell these two in words. */
  postRealName?: string
  statusText?: string
  /** Where the phone was when it was checked, and what it saw. */
  location?: string
  scenePic?: string
}

/** What confirms one task on the spot. */
export interface ItemCheck {
  id: string
  location: string
  scenePic: string
}

export interface PlaceEquipmentInfo {
  placeFullname: string
  equipment: string
  equipmentCode: string
  /** A film's path on the file server. */
  vedioUrl?: string
}

export interface RiskInfoFiles {
  picList?: string[]
  fileList?: string[]
}

export interface ControlMeasure {
  controlMeasureType: string
  controlMeasure: string
  outControlSituation: string
}

/** What can go wrong at a place, work by work, and what keeps it from doing so. */
export interface RiskInfo {
  /** The place's name. */
  placeId: string
  equipment: string
  checkTime?: string
  taskworkList?: {
    taskworkContent: string
    listHazard?: { hazardName: string; riskLevel: string; listMeasure?: ControlMeasure[] }[]
  }[]
}

/** The checks of one day and shift at a place. */
export interface CheckOccasion {
  startDate: string
  taskHour: string
  /** One name for each check, joined by "-". */
  checkRealName: string
}

export interface PostEquipment {
  equipment: string
  /** How many of its checks wait. */
  currentTaskNumber: number
  placeFullname: string
  postName: string
}

export interface CheckRateRow {
  startDate: string
  endDate: string
  unit: string
  taskTotal: number
  completedAmount: number
  screeningRate: string
}

export interface MajorHazard {
  id: string
  hazardNumber: string
  /** Its name. */
  equipment: string
  departName: string
  place: string
}

/** A check that somebody has called, outside the periodic ones. */
export interface CustomCheckTask {
  id: string
  number: string
  taskTitle: string
  taskContent: string
  checkType: string
  /** 1 still to come, 2 running, 3 over. */
  status: number | string
  startTime: string
  endTime: string
  checkUserRealName: string
  dutyUserRealName?: string
  dutyType?: string
  createBy: string
  /** The picture that others scan to join it. */
  qrCode?: string
}

export interface CustomCheckSign {
  createTime: string
  scenePic: string | null
  signPic: string
}

export interface CustomCheckItem {
  id: string
  sort: number
  itemContent: string
}

export interface SpecialCheckItem extends CustomCheckItem {
  checkWay: string
  checkBasis: string
  applicablePlace: string
  /** 1 once it is confirmed, for the hazard that was asked about. */
  checkEd: number
}

export interface ScoreRule {
  /** "1" where it fails the whole check. */
  isReject: string
  deductPoint: number
  deductIllustrate: string
}

export interface SafeMeeting {
  id: string
  meetingTitle: string
  meetingContent: string
  meetingTypeText: string
  startTime: string
  endTime: string
  createBy: string
  qrCode?: string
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
    /** Notes that the user has studied the risks, and says so in words. */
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
      itemList?: CustomCheckItem[]
    }
    'POST /dc/customCheckTaskSign/userSignIn': Write<SignedAt & { scenePic: string }, string>
    'GET /dc/customCheckTaskItem/getCheckItemByMainId': SpecialCheckItem[]
    'GET /dc/customCheckTaskScore/getList': ScoreRule[]
    'POST /dc/customCheckTaskSign/specialSign': Write<
      SignedAt & { majorHazardId: string; itemId: string; scenePic?: string },
      string
    >
    'POST /dc/customCheckTaskSign/specialSignAll': Write<SignedAt & { majorHazardId: string }, string>
    /** Notes that an item of a special check found something: the report names this note. */
    'POST /dc/nrccCheckDanger/add': Write<
      { tdcCustomTaskId: string; tbdNrccMajorHazardId: string; tdcCustomCheckItemId: string },
      { id: string }
    >

    'GET /dc/safeMeeting/queryById': SafeMeeting
    'GET /dc/safeMeeting/getMySignRecordById': { signPic?: string } | null
    'POST /dc/safeMeeting/signIn': Write<SignedAt, string>
  }
}
