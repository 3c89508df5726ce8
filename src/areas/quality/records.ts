import type { Handling } from './steps'
import type { History } from '@/areas/workflow/history'

/** What somebody has to check, where, and how often. */
export interface AuditAssignment {
  realName: string
  roleName: string
  /** The team or the process. */
  process: string
  postName: string
  /** A code of "qu_check_task_period". */
  period: string | number
  /** So many periods lie between two checks. */
  frequency: number
  auditLevel: string
}

/** One line of an assignment. Without an id it is only text. */
export interface QualityCheckItem {
  id?: string
  serialNumber?: string
  checkItem?: string
  checkContent: string
  checkType?: string
  /** 1 while it is open. */
  status?: number
  /** 1 符合, 2 不符合 */
  evaluation?: number
}

/** A quality problem, from its plan to its acceptance. */
export interface RectificationRecord {
  id: string
  number: string
  createTime: string
  checkUserRealName: string
  /** The item that did not conform; '' for a plan of its own. */
  checkTaskId: string
  checkType?: string
  checkContent?: string
  /** A code of "qu_rectification_record_type". */
  type?: string
  problemDescription: string
  /** What the plan proposes; once it is rectified, what keeps it from coming back. */
  measure: string
  /** Stored paths joined by ",", before and after. */
  scenePicUrl: string | null
  rectifyPicUrl?: string | null
  /** Accounts joined by ",", and their names in the same order. */
  rectifyUserName: string
  rectifyUserRealName?: string
  terminal: number
  /** A code of "qu_rectification_record_status". */
  status: number
  /** What its open task expects: 1 a date, 2 the rectification, 4 the plan again, 5 the acceptance, 6 another try. */
  processStatus?: number
  flowId?: string
  /** In lists alone: the texts of its codes, and whom it waits for. */
  type_dictText?: string
  status_dictText?: string
  taskHandler?: string
  planCompletionTime?: string
  actualCompletionTime?: string
  /** A code of "qu_rectification_record_completion". */
  completion?: string
  result?: string
  reasonAnalyze?: string
  redress?: string
  selfAssessment?: string
  attachment?: string
}

/** A plan as it is submitted. One that came back is sent with all of its stored record. */
export type PlanRecord = Partial<RectificationRecord> &
  Pick<
    RectificationRecord,
    'checkTaskId' | 'problemDescription' | 'measure' | 'scenePicUrl' | 'rectifyUserName' | 'terminal'
  >

/** What ends a task of a rectification: these fields of the step form. */
type StepBody<Field extends keyof Handling> = { taskId: string; id: string } & Pick<Handling, Field>

declare module '@/service/api' {
  interface Api {
    'GET /qu/userAuditLevel/queryList': AuditAssignment[]
    'GET /qu/checkTask/getTaskList': QualityCheckItem[]
    'POST /qu/checkTask/checkTask': Write<{ id: string; evaluation: number }>

    'POST /qu/rectificationRecord/submission': Write<PlanRecord>
    'GET /qu/rectificationRecord/getList': Paged<RectificationRecord>
    'GET /qu/rectificationRecord/getInfoById': RectificationRecord
    'GET /qu/rectificationRecord/getProcess': History
    'POST /qu/rectificationRecord/handlerCompletionTime': Write<StepBody<'planCompletionTime'>>
    'POST /qu/rectificationRecord/handleRectifySubmission': Write<
      StepBody<'completion' | 'result' | 'reasonAnalyze' | 'measure' | 'redress' | 'selfAssessment' | 'rectifyPicUrl'>
    >
    'POST /qu/rectificationRecord/handleReject': Write<StepBody<'rejectReason'>>
    'POST /qu/rectificationRecord/taskAcceptance': Write<StepBody<'acceptResult' | 'rejectReason'>>
  }
}
