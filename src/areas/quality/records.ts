import type { QualityHandling } from './steps'
import type { History } from '@/areas/workflow/history'

/** What somebody has to check, where, and how often. */
export interface AuditAssignment {
  realName?: string | null
  roleName?: string | null
  /** The team or the process. */
  process?: string | null
  postName?: string | null
  /** A code of "qu_check_task_period". */
  period?: string | number | null
  /** So many periods lie between two checks. */
  frequency?: number | null
  auditLevel?: string | null
}

/** One line of an assignment. Without an id it is only text. */
export interface QualityCheckItem {
  id?: string | null
  serialNumber?: string | null
  checkItem?: string | null
  checkContent?: string | null
  checkType?: string | null
  /** 1 while it is open. */
  status?: number | null
  /** 1 符合, 2 不符合 */
  evaluation?: number | null
}

/** A quality problem, from its plan to its acceptance. */
export interface RectificationRecord {
  id: string
  number: string
  createTime: string
  checkUserRealName?: string | null
  /** The item that did not conform; none for a plan of its own. */
  checkTaskId?: string | null
  checkType?: string | null
  checkContent?: string | null
  /** A code of "qu_rectification_record_type". */
  type?: string | null
  problemDescription?: string | null
  /** What the plan proposes; once it is rectified, what keeps it from coming back. */
  measure?: string | null
  /** Stored paths joined by ",", before and after. */
  scenePicUrl?: string | null
  rectifyPicUrl?: string | null
  /** Accounts joined by ",", and their names in the same order. */
  rectifyUserName?: string | null
  rectifyUserRealName?: string | null
  terminal: number
  /** A code of "qu_rectification_record_status". */
  status: number
  /** What its open task expects: 1 a date, 2 the rectification, 4 the plan again, 5 the acceptance, 6 another try. */
  processStatus?: number | null
  flowId?: string | null
  /** In lists alone: the texts of its codes, and whom it waits for. */
  type_dictText?: string | null
  status_dictText?: string | null
  taskHandler?: string | null
  planCompletionTime?: string | null
  actualCompletionTime?: string | null
  /** A code of "qu_rectification_record_completion". */
  completion?: string | null
  result?: string | null
  reasonAnalyze?: string | null
  redress?: string | null
  selfAssessment?: string | null
  attachment?: string | null
}

/** A plan as it is submitted. One that came back is sent with all of its stored record. */
export type PlanRecord = Partial<RectificationRecord> &
  Pick<
    RectificationRecord,
    'checkTaskId' | 'problemDescription' | 'measure' | 'scenePicUrl' | 'rectifyUserName' | 'terminal'
  >

/** What a step sends: its task, the record and these fields of the form. */
type StepBody<Field extends keyof QualityHandling> = { taskId: string; id: string } & Pick<QualityHandling, Field>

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
