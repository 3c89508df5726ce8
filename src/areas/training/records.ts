import type { WithDictText } from '@/service/api'
import type { Login } from '@/service/records'

/** Codes come as numbers or as their text. */
type Code = number | string

/** A course, as its organiser planned it. Times are local, "2026-12-26 09:30:00". */
export interface TrainingCourse {
  id: string
  number: string
  /** 1 not begun, 2 under way, 3 finished. */
  status: Code
  trainingTitle: string
  trainingContent: string
  trainingType: string
  trainingLevel?: string | null
  trainingForm?: string | null
  trainingHours: Code
  trainingLocation: string
  trainingStartTime: string
  trainingEndTime: string
  /** The unit that gives the training. */
  departName: string
  /** The lecturer's account. */
  lecturerId?: string | null
  lecturerName?: string | null
  leaders?: string | null
  /** How many people are planned for. */
  drillPepole?: Code | null
  appointmentNumber?: number | null
  signInStartTime?: string | null
  signInEndTime?: string | null
  /** 1 by a tap, 2 by a signature. */
  signInType?: Code | null
  /** 1: a face check comes before the signature. */
  signCertFlag?: Code | null
  /** 1: a sign-in needs a position. */
  locationFlag?: Code | null
  remindSet?: number | null
  /** The paper on the e-learning site; a course without one has no exam. */
  testPaperId?: string | null
  testPaperName?: string | null
  /** What the e-learning site calls the course and its exam period. */
  tempCourseId?: string | null
  tempPeriodId?: string | null
  /** The most attempts; empty or 0 for no limit. */
  examNumber?: Code | null
  examStartTime?: string | null
  examEndTime?: string | null
  /** Stored paths, joined by ",". */
  trainingFile?: string | null
  scenePic?: string | null
  qrCode?: string | null
  createBy?: string
  createTime?: string
}

/** What the course form sends. The start of a sign-in window that nobody picked travels as milliseconds. */
export type CourseToSave = Partial<Omit<TrainingCourse, 'signInStartTime'>> & { signInStartTime?: Code | null }

/** One trainee in one course. */
export interface TrainingStudentRecord {
  id: string
  trainingRecordId: string
  userId: string
  userName: string
  realName: string
  departName?: string | null
  /** 0 unfinished, 1 finished. */
  status: Code
  signStatus: Code
  signInType?: Code | null
  signInTime?: string | null
  address?: string | null
  signInPic?: string | null
  /** 1 for a sign-in that was made up for. */
  reSignFlag?: number | null
  score?: number | null
  /** 1 passed. */
  passStatus?: Code | null
  createBy?: string
  createTime?: string
}

/** The same in a list, with what the server adds of its course. */
export type StudentRow = WithDictText<
  TrainingStudentRecord &
    Pick<
      TrainingCourse,
      'trainingTitle' | 'trainingType' | 'trainingLevel' | 'lecturerName' | 'trainingStartTime' | 'trainingEndTime'
    > & { trainingRecordStatus: Code }
>

export type CourseRow = WithDictText<TrainingCourse>

/** What the back end allows the user in a course. A flag that is missing is neither true nor false. */
export interface StudentCourseFlags {
  /** 1: the user's face is not known yet. */
  userCertFlag?: Code | null
  courseEndFlag?: boolean | null
  /** Of a course that is over: its time ran out, and nobody closed it. */
  courseOverTime?: boolean | null
  canAppointFlag?: boolean | null
  appointFlag?: boolean | null
  canSignFlag?: boolean | null
  signedFlag?: boolean | null
  canReSignFlag?: boolean | null
  canExamFlag?: boolean | null
  examEdFlag?: boolean | null
  canEffectFlag?: boolean | null
  effectFlag?: boolean | null
  trainingStuRecord?: TrainingStudentRecord | null
}

/** 1 for a sign-in that is made up for after its window. */
export type ReSignFlag = 0 | 1

export interface EvaluationQuestion {
  id: string
  project: string
  content?: string | null
  sort?: number | null
}

export interface EvaluationItem extends EvaluationQuestion {
  /** 1 poor to 4 very good. */
  rating: number
}

/** How far a trainee is with one video or file of a course. Times are seconds. */
export interface CourseMaterialEntry {
  /** Missing until the back end keeps a record of it. */
  id?: string
  courseId: string
  /** The stored path. */
  url: string
  /** See `typeCode` and `statusCode`. */
  type: Code
  status: Code
  tenantId: Code
  phone: string
  username: string
  realname: string
  totalTime: number | null
  playedTime: number | null
  /** Where the video starts. */
  initialTime: number | null
  /** Whole percent. */
  videoProgress: number | null
}

/** Enrols somebody in a self-study course, and makes an account for a guest. */
export interface Registration {
  username: string
  realname: string
  sex: string
  identifyCode: string
  phone: string
  tenantId: string
  userTypeDetail: string
  trainingRecordId: string
  courseId: string
}

/** One attempt at an exam on the e-learning site. */
export interface ExamRecord {
  id: string
  examName: string
  score: number
  /** Seconds. */
  answerTime: number
  endTime: string
}

export interface LawStandard {
  id: string
  lawTypeName: string
  lawType_dictText?: string | null
  declareUnit?: string | null
  lawNumber?: string | null
  declareDay?: string | null
  lawVersion?: string | null
  clause?: string | null
  remarks?: string | null
  /** Stored paths, joined by ",". */
  file?: string | null
}

type OfCourse = { trainingRecordId: string }

// the back end spells "Couse", "Traing" and "tarining" so
declare module '@/service/api' {
  interface Api {
    'GET /st/trainingRecord/queryById': TrainingCourse
    'GET /st/trainingRecord/getByIdNoAuth': TrainingCourse
    'GET /st/trainingRecord/queryListForApp': Paged<CourseRow>
    'GET /st/trainingRecord/myCouseRecordForApp': Paged<CourseRow>
    'POST /st/trainingRecord/addRecord': Write<CourseToSave>
    'POST /st/trainingRecord/updateRecord': Write<CourseToSave>
    'POST /st/trainingRecord/updateStatus': Write<{ id: string; status: number }>
    'POST /st/trainingRecord/copy': Write<{ id: string }>
    'POST /st/trainingRecord/uploadPic': Write<{ id: string; scenePic: string }, string>
    'DELETE /st/trainingRecord/delete': null

    'GET /st/trainingStuRecord/validUserForTraining': StudentCourseFlags
    'GET /st/trainingStuRecord/validUserForExam': StudentCourseFlags
    'GET /st/trainingStuRecord/validAppoRecord': boolean
    'GET /st/trainingStuRecord/validSignIn': TrainingStudentRecord | null
    /** Books the course, or cancels a booking that exists. The result says which, or why neither. */
    'POST /st/trainingStuRecord/addAppoRecord': Write<OfCourse, string>
    'POST /st/trainingStuRecord/signIn': Write<OfCourse & { address: string; reSignFlag: ReSignFlag }, string>
    'POST /st/trainingStuRecord/setSign': Write<OfCourse & { address: string; reSignFlag: string }, string>
    'GET /st/trainingStuRecord/myRecordList': Paged<StudentRow>
    'GET /st/trainingStuRecord/myTraingRecordList': Paged<StudentRow>
    'GET /st/trainingStuRecord/getList': Paged<StudentRow>
    'GET /st/trainingStuRecord/stat': Partial<Record<'allPeople' | 'finished' | 'unfinished' | 'passed', number | null>>
    'POST /customSys/user/validUserface': Write<NoFields>

    'GET /st/tariningEffectConfig/getEffectConfigList': EvaluationQuestion[]
    'GET /st/tariningEffectRecord/getEffectRecord': EvaluationItem[]
    'POST /st/tariningEffectRecord/save': Write<OfCourse & { effectRecord: EvaluationItem[] }>

    'POST /customSys/user/addNewGameUser': Write<Registration, Login | null>
    'GET /st/tstCourseVideoRecording/allList': CourseMaterialEntry[]
    'POST /st/tstCourseVideoRecording/saveOrUpdate': Write<CourseMaterialEntry>

    'GET /api/roncoo/getExternalList': { records: { id: string; examName: string }[] }
    'GET /api/roncoo/getExamRecordList': { records: ExamRecord[] }
    'GET /api/roncoo/getMyExamRecordList': Paged<ExamRecord>

    'GET /lr/lawStandard/list': Paged<LawStandard>
  }
}
