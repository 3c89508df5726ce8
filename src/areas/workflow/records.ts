/** A task that waits for the user. */
export interface WaitTask {
  taskId: string
  /** The key of the node. */
  taskDefKey?: string | null
  /** The key of the flow: what kind of process it is. */
  flowKey?: string | null
  /** The name of the node. */
  taskName?: string | null
  /** What the process is called. */
  taskTitle?: string | null
  businessKey: string
  processInstanceId: string
  /** Who has it; null while a group's task waits for one of them. */
  taskAssigneeId?: string | null
  htDescribe?: string | null
  startUserName?: string | null
  createTime?: string | null
}

/** A process that the user started. */
export interface LaunchedProcess {
  procDefKey?: string | null
  procDefName?: string | null
  processInstanceId: string
  businessKey: string
  htDescribe?: string | null
  hiddenTroubleNumber?: string | null
  /** In the server's own words: 整改中, 待验收, 已验收 … */
  bmpStatus?: string | null
  /** Whom it waits for. */
  userName?: string | null
  startTime?: string | null
  endTime?: string | null
}

export interface Permission {
  code: string
  title: string
}

/** The record of a task and what its process knows of it, by column name. */
export interface TaskVars {
  id?: string | null
  /** tx, pj, rw or zd, by the starter's company. */
  company?: string | null
  dw_work_type?: string | null
  /** The form, which is the record's table. */
  BPM_FORM_KEY?: string | null
  /** The node. */
  BPM_TASK_KEY?: string | null
  highLevel?: number | null
  report_type?: number | null
  belong_class_org_code?: string | null
  /** "rejectProcess" when it came back. */
  bpm_status?: string | null
  bpm_biz_title?: string | null
  processName?: string | null
  create_by?: string | null
  [column: string]: unknown
}

/** What a node says of its task. */
export interface NodeInfo {
  formUrlMobile: string | null
  formUrl: string | null
  dataId: string
  taskDefKey: string
  tableName?: string | null
  permissionList?: Permission[] | null
  records: TaskVars
}

/** What every form gets that shows the document of a task. */
export interface TaskFormContext {
  dataId: string
  taskId: string
  taskDefKey: string
  procInsId: string
  tableName: string
  permissionList: Permission[]
  vars: TaskVars
  /** Read only. */
  disabled: boolean
  /** Somebody only looks at a task that is another's. */
  viewMode?: boolean
  /** What the form's path carried behind its "?". */
  extendUrlParams?: Record<string, string>
}

export interface TransferInfo {
  bpmLogList?:
    | { taskName?: string | null; opUserName?: string | null; opTime?: string | null; remarks?: string | null }[]
    | null
  taskName?: string | null
  histListNode?: { NAME_: string; TASK_DEF_KEY_: string }[] | null
  transitionList?: unknown[] | null
}

/** 1 on, 3 back to an earlier node, 4 straight to the node that had sent it back. */
export type ProcessModel = 1 | 3 | 4

export interface Completion {
  taskId: string
  reason: string
  processModel: ProcessModel
  rejectModelNode: string
  nextnode: string
  nextUserName: string
  nextUserId: string
  ccUserIds: string
  ccUserRealNames: string
  fileList: string
  params?: { securityDepartUser: string | null }
}

/** One task in the history of a process. */
export interface HistoryEntry {
  name?: string | null
  assigneeName?: string | null
  startTime?: string | null
  /** Null while the node is open. */
  endTime?: string | null
  /** Why it ended, where it was not completed. */
  deleteReason?: string | null
}

/** Puts a record into its flow. */
export interface ProcessStartRequest {
  flowCode: string
  id: string
  /** The record's form on a desktop, and on the phone. */
  formUrl: string
  formUrlMobile: string
}

/** A sentence that an approver keeps for opinions. */
export interface Remark {
  id: string
  value: string
  text?: string | null
}

/** Follows the completion of a permit's task, so that the server tells whom it concerns. */
export interface CompletionNotice {
  id?: string | null
  workType?: string | null
  company?: string | null
  title?: string | null
  destUserIds: string
  procInstId?: string | null
  taskId: string
  createBy?: string | null
  reject: boolean
}

declare module '@/service/api' {
  interface Api {
    'GET /activity/myToDoList': Paged<WaitTask>
    'GET /activity/myToDoListForYc': Paged<WaitTask>
    'GET /activity/myTaskCount': number
    'PUT /act/task/claim': Write<{ taskId: string }>

    'GET /act/process/extActProcessNode/getProcessNodeInfo': NodeInfo
    'GET /om/dailyPlan/getProcessNodeInfo': NodeInfo
    'GET /act/task/getProcessTaskTransInfo': TransferInfo
    [end: `GET /activiti/act/task/iz-next-end/${string}`]: boolean
    'GET /activiti/act/task/get-rule-name': Record<string, string>
    'POST /activiti/act/task/processComplete': Write<Completion>
    'POST /activiti/act/task/afterCompleteTask': Write<CompletionNotice>
    'PUT /act/task/taskEntrust': Write<{ taskId: string; taskAssignee: string }>
    /** Refuses while a confined space's gas analysis is out of date. */
    'GET /dw/dangerousWork/gasAnalysisTimeCheck': null

    'GET /activiti/act/task/processHistoryList': { records?: HistoryEntry[] | null }
    'GET /act/task/getNodePositionInfo': { hisTasks?: { taskName?: string | null; remarks?: string | null }[] | null }
    'GET /act/task/traceImage': string

    /** Answers the id of the process. */
    'POST /act/process/extActProcess/startMutilProcess': Write<ProcessStartRequest, string>
    'GET /activity/updateProcInsId': null
    'PUT /activiti/act/task/callBackProcess': Write<{ processInstanceId?: string | null }>
    'PUT /activity/invalidProcess': Write<{ processInstanceId: string; businessKey: string }>
    'GET /activity/getProcessInfoByFlowId': {
      taskId: string
      taskName?: string | null
      processInstanceId: string
      processInstanceName?: string | null
    }
    'GET /activity/getTaskByProcInstId': string
    'POST /qu/rectificationRecord/handleAbolish': Write<
      { id: string; abolishReason: string } & ({ flowId: string } | { taskId: string })
    >
    'GET /activity/queryApplyProcessList': Paged<LaunchedProcess>

    'GET /dw/approval/ana/getList': Paged<Remark>
    'GET /dw/approval/ana/getList?value=true': Remark[]
    'POST /dw/approval/ana/addRecord': Write<{ value: string }>
    'POST /dw/approval/ana/editRecord': Write<{ id: string; value: string }>
    'DELETE /dw/approval/ana/delete': null
  }
}
