/*
 * Registers the workflow addresses: lists of waiting tasks, what a task shows, the steps that act
 * on a task, the history and ending of runs, and each approver's stored remarks. The state lives
 * in the flow engine's tasks and runs; handlers look a task or run up, check who is asking, then
 * hand the change to the engine or map the rows into the shape the client reads. A task leads to
 * its run, the run to its flow and record, and titles, forms and nodes come from that flow.
 * Importing the module is enough to register everything.
 */
import type { Completion, HistoryEntry, NodeInfo, Remark, WaitTask } from '@/areas/workflow/records'
import { onPublic, on, FileReply, type Call } from '../../core/answers'
import { companyOf } from '../../core/departs'
import { dictionaries } from '../../core/dictionaries'
import {
  advance,
  allFlows,
  claim,
  endRun,
  entrust,
  flowByCode,
  flowOf,
  following,
  isFor,
  myTask,
  openTaskById,
  openTasks,
  recordOf,
  resubmit,
  runs,
  sendBack,
  startRun,
  tasks,
  tasksOf,
  type Flowing,
  type Run,
  type Task,
} from '../../core/flows'
import { idOf } from '../../core/ids'
import { namesOf, people, who } from '../../core/plant'
import { column, cut, daysOld, records, type Kept } from '../../core/records'
import { refuse } from '../../core/refusal'
import { drawRun } from '../../core/trace'

// Each part splits at its first space, so "2 情况属实，同意" gives the value "2" and the rest as text,
// and a text can't contain "|". These bpm_status codes differ from the positions in `states`
// below: done is 3 here but 2 there.
dictionaries({
  bpm_status: '1 待提交|2 审批中|3 已完成|4 已作废',
  approval_remarks: '1 同意|2 情况属实，同意|3 措施已落实，同意|4 不同意|5 资料不全，请补充后重新提交',
})

/* What waits. */

export function toWaitTask(task: Task): WaitTask {
  const run = runs.need(task.run)
  // A flow without an `about` of its own is described by its title, so htDescribe then equals
  // taskTitle.
  const { key, title, about = title } = flowOf(run)
  const row = recordOf(run)
  return {
    taskId: task.id,
    taskDefKey: task.node,
    flowKey: key,
    taskName: task.name,
    taskTitle: title(row),
    businessKey: run.record,
    processInstanceId: run.id,
    taskAssigneeId: task.holder,
    htDescribe: about(row),
    startUserName: namesOf(run.starter),
    createTime: task.startTime,
  }
}

/**
 * A missing or blank processInstanceId leaves the list unfiltered, and so does leaving out `flow`.
 * Newest comes first; comparing the times as text works because they are fixed-width, from year
 * down to second. The sort runs on the filtered copy, so the order of `tasks.rows` stays as it
 * was.
 */
const mine = ({ query, user }: Call, flow?: string) =>
  tasks.rows
    .filter(
      (task) =>
        isFor(task, user.username) &&
        [undefined, '', task.run].includes(query.processInstanceId) &&
        (!flow || runs.need(task.run).flow === flow),
    )
    .sort((one, other) => other.startTime.localeCompare(one.startTime))

on('GET /activity/myToDoList', (call) => cut(mine(call), call, toWaitTask))
on('GET /activity/myToDoListForYc', (call) => cut(mine(call, 'quality1001'), call, toWaitTask))
// Counts before any paging, with the same filter as the list above, so a processInstanceId in the
// query narrows the count too.
on('GET /activity/myTaskCount', (call) => mine(call, 'quality1001').length)
on('PUT /act/task/claim', ({ body, user }) => {
  claim(body.taskId, user.username)
  return null
})

/* What a task shows. */

/** The record by its columns, with what the flow knows of it. */
function dataOf(task: Task, run: Run): NodeInfo['records'] {
  // The order of the spreads matters: the record's columns come first, the fixed keys overwrite
  // any of the same name, and the flow's own `data` has the last word. The department is that of
  // the run's starter, not of the caller; its first six characters pick the company, so
  // A01A01A02A01 becomes A01A01 and gives "tx".
  const { table, title, name, data } = flowOf(run)
  const row: Flowing = recordOf(run)
  const { orgCode } = who(run.starter)
  return {
    ...Object.fromEntries(Object.entries(row).map(([field, value]) => [column(field), value])),
    company: companyOf(orgCode),
    belong_class_org_code: orgCode,
    BPM_FORM_KEY: table,
    bpm_inst_id: run.id,
    BPM_TASK_KEY: task.node,
    bpm_biz_title: title(row),
    processName: name,
    bpm_status: run.rejectedFrom ? 'rejectProcess' : row.bpmStatus,
    ...data?.(row, run),
  }
}

export function nodeInfo(task: Task): NodeInfo {
  const run = runs.need(task.run)
  const { nodes, table } = flowOf(run)
  // The node can be missing from the flow; the mobile form then falls back to the one given at the
  // run's start, and the permission list is empty.
  const node = nodes.find(({ key }) => key === task.node)
  return {
    formUrlMobile: node?.form ?? run.formMobile,
    formUrl: run.form,
    dataId: run.record,
    taskDefKey: task.node,
    tableName: table,
    permissionList: node?.permissionList ?? [],
    records: dataOf(task, run),
  }
}

const askedNode = ({ query }: Call) => nodeInfo(openTaskById(query.taskId ?? ''))

on('GET /act/process/extActProcessNode/getProcessNodeInfo', askedNode)
on('GET /om/dailyPlan/getProcessNodeInfo', askedNode)

/** The nodes that somebody has acted at, in the flow's order. */
const visited = (run: Run) =>
  flowOf(run).nodes.filter(({ key }) => tasksOf(run).some(({ node, by }) => node === key && by))

/** Whether a task can be sent back to a node: to one before its own that somebody has acted at. */
function isBefore({ run: id, node }: Task, key: string) {
  const run = runs.need(id)
  // An unknown key has index -1 and would pass the comparison, so the check against the visited
  // nodes is what rejects it. With nodes a, b, c and a task at c, where only a was acted at, a
  // gives true and b gives false.
  const keys = flowOf(run).nodes.map((one) => one.key)
  return keys.indexOf(key) < keys.indexOf(node) && visited(run).some((one) => one.key === key)
}

on('GET /act/task/getProcessTaskTransInfo', ({ query }) => {
  // The log has one entry for each task that somebody acted on, so a node passed twice appears
  // twice. histListNode is filtered from the flow's nodes instead and names such a node once.
  const task = openTaskById(query.taskId ?? '')
  return {
    taskName: task.name,
    bpmLogList: tasksOf(runs.need(task.run))
      .filter(({ by }) => by)
      .map(({ name, by, endTime, remark }) => ({
        taskName: name,
        opUserName: namesOf(by),
        opTime: endTime,
        remarks: remark,
      })),
    histListNode: visited(runs.need(task.run)).map(({ key, name }) => ({ NAME_: name, TASK_DEF_KEY_: key })),
    transitionList: [],
  }
})
// `rest` is what stands in place of the "*", here the task's id. The answer is true when no node
// follows the task's own.
on('GET /activiti/act/task/iz-next-end/*', ({ rest }) => {
  const task = openTaskById(rest)
  return !following(runs.need(task.run), task.node)
})
// Several flows may share a table, so their nodes are searched together and the first with this
// key wins. Without a match, or without hints, the answer is an empty object.
on(
  'GET /activiti/act/task/get-rule-name',
  ({ query: { formCode, nodeCode } }) =>
    allFlows()
      .filter(({ table }) => table === formCode)
      .flatMap(({ nodes }) => nodes)
      .find(({ key }) => key === nodeCode)?.hints ?? {},
)

/* What is done to a task. */

function accounts(usernames: string): string[] {
  // Blank parts are dropped: "a,,b" gives two names and "" gives an empty list. One unknown name
  // refuses the whole list.
  const chosen = usernames.split(',').filter(Boolean)
  const unknown = chosen.find((one) => !people.rows.some(({ username }) => username === one))
  return unknown ? refuse(`用户${unknown}不存在`) : chosen
}

on('POST /activiti/act/task/processComplete', ({ body, user: { username } }) => {
  const { taskId, reason, processModel, rejectModelNode, nextUserId } = body as Completion
  const task = myTask(taskId, username)
  if (!reason) refuse('请填写处理意见')
  // Model 4 resubmits and 3 sends back; anything else, a missing model included, advances. The
  // next approvers are looked up only when advancing, and before `advance` runs, so an unknown
  // name leaves the task unchanged.
  if (processModel === 4) resubmit(task, username, reason)
  else if (processModel !== 3) advance(task, username, reason, accounts(nextUserId))
  else if (isBefore(task, rejectModelNode)) sendBack(task, username, reason, rejectModelNode)
  else refuse('请选择驳回节点')
  return null
})
// the engine has done all of it already
on('POST /activiti/act/task/afterCompleteTask', () => null)

on('PUT /act/task/taskEntrust', ({ body, user: { username } }) => {
  const task = myTask(body.taskId, username)
  // Only the first name takes over the task, yet an unknown name later in the list still refuses
  // the request.
  const [to] = accounts(String(body.taskAssignee ?? ''))
  if (!to) refuse('请选择委托人')
  if (to === username) refuse('不能委托给自己')
  entrust(task, to, username, `委托${namesOf(to)}办理`)
  return null
})

/* What has happened. */

const reasons: Partial<Record<Task['action'], string>> = {
  reject: '已驳回',
  entrust: '已委托',
  withdraw: '已撤回',
  void: '已作废',
}

/**
 * Shows who acted, else who holds the task, else the whole group it waits for. `||` rather than
 * `??` lets empty strings fall through to the next choice.
 */
const historyEntry = ({ name, by, holder, people: group, startTime, endTime, action }: Task): HistoryEntry => ({
  name,
  assigneeName: namesOf(by || holder || group.join(',')),
  startTime,
  endTime,
  deleteReason: reasons[action] ?? '',
})

const runOf = ({ query }: Call) => runs.need(query.processInstanceId ?? '')

on('GET /activiti/act/task/processHistoryList', (call) => ({ records: tasksOf(runOf(call)).map(historyEntry) }))
on('GET /act/task/getNodePositionInfo', (call) => ({
  hisTasks: tasksOf(runOf(call))
    .filter(({ remark }) => remark)
    .map(({ name, remark }) => ({ taskName: name, remarks: remark })),
}))
// Needs no session, so this handler must go by the query alone: reading `call.user` would throw
// NoSession for a caller who isn't signed in.
onPublic('GET /act/task/traceImage', (call) => new FileReply('image/svg+xml', drawRun(runOf(call))))

/* Processes as a whole. */

on('POST /act/process/extActProcess/startMutilProcess', ({ body, user: { username } }) => {
  const { flowCode, id, formUrl, formUrlMobile } = body
  const flow = flowByCode(flowCode)
  // The record is looked up in the flow's own store first, and only its creator may start a run on
  // it. The client gets the new run's id back.
  if ((flow.of.need(id) as Kept).createBy !== username) refuse('只有创建人可以发起流程')
  return startRun(flow, id, username, { flowCode, formUrl, formUrlMobile }).id
})
// the start has linked the record already
on('GET /activity/updateProcInsId', () => null)

/** A run that its starter ends before it is through. */
function ownRun(id: string, username: string): Run {
  // The starter is checked before the state, so somebody else is told about ownership even when
  // the run has ended. Withdrawing and voiding both pass through here and differ only in the end
  // state they set.
  const run = runs.need(id)
  if (run.starter !== username) refuse('只有发起人可以操作')
  if (run.state !== 'open') refuse('流程已结束')
  return run
}

on('PUT /activiti/act/task/callBackProcess', ({ body, user: { username } }) => {
  endRun(ownRun(body.processInstanceId ?? '', username), 'withdrawn', username)
  return null
})
on('PUT /activity/invalidProcess', ({ body, user: { username } }) => {
  endRun(ownRun(body.processInstanceId, username), 'void', username)
  return null
})

function openTaskOf(id = ''): Task {
  // A run can have several open tasks; the first stands for it. Having none is answered as a run
  // that has ended.
  const [task] = openTasks(runs.need(id))
  return task ?? refuse('流程已结束')
}

on('GET /activity/getTaskByProcInstId', ({ query }) => openTaskOf(query.procInstId).id)
on('GET /activity/getProcessInfoByFlowId', ({ query }) => {
  const task = openTaskOf(query.flowId)
  const { processInstanceId, taskTitle } = toWaitTask(task)
  return { taskId: task.id, taskName: task.name, processInstanceId, processInstanceName: taskTitle }
})

/**
 * The order is part of the interface: a bmpStatus of 2 picks index 1, "done". Moving an entry
 * changes what the client's filter finds.
 */
const states: Run['state'][] = ['open', 'done', 'void', 'withdrawn']
const words: Record<Run['state'], string> = {
  open: '整改中',
  done: '已完成',
  void: '已作废',
  withdrawn: '已撤回',
}

on('GET /activity/queryApplyProcessList', (call) => {
  // Blank filters let everything through, since every name includes "". A bmpStatus of "0" also
  // means no filter, while one outside 1 to 4, or not a number, matches no run.
  const { procDefName = '', bmpStatus = '', procDefKey = '', dayNumber = '' } = call.query
  const launched = runs.rows.filter(
    (run) =>
      run.starter === call.user.username &&
      flowOf(run).of.get(run.record) && // what was withdrawn may have been deleted since
      flowOf(run).name.includes(procDefName) &&
      (['', '0'].includes(bmpStatus) || run.state === states[Number(bmpStatus) - 1]) &&
      (!procDefKey || run.flow === procDefKey) &&
      (!dayNumber || daysOld(run, dayNumber)),
  )
  return cut(launched, call, (run) => {
    const { key, name, title, about = title, status } = flowOf(run)
    const row = recordOf<Flowing & { hiddenTroubleNumber?: string }>(run)
    // Without an open task the run waits for nobody, and userName stays empty. A flow's own status
    // text goes before the general word for the run's state.
    const [task] = openTasks(run)
    return {
      procDefKey: key,
      procDefName: name,
      processInstanceId: run.id,
      businessKey: run.record,
      htDescribe: about(row),
      hiddenTroubleNumber: row.hiddenTroubleNumber ?? null,
      bmpStatus: status?.(row, run) ?? words[run.state],
      userName: task ? historyEntry(task).assigneeName : '',
      startTime: run.startTime,
      endTime: run.endTime,
    }
  })
})

/* The sentences that each approver keeps. */

const remarks = records<Remark & Kept>({
  search: ['value'],
  // The seeds belong to 1003, so the list below shows them to that user alone. Their ids are built
  // from their positions, "remark 0" to "remark 2", so reordering the texts gives them other ids.
  seed: () =>
    ['现场已核实，同意', '请补充安全措施后再报', '同意，作业期间加强监护'].map((value, at) => ({
      id: idOf(`remark ${at}`),
      value,
      createBy: '1003',
      createTime: '2026-01-01 08:00:00',
    })),
})

on('GET /dw/approval/ana/getList', (call) => {
  // Both forms of the answer use this filter, so nobody is shown another person's remarks. Query
  // values are text, hence the comparison with "true".
  const own = ({ createBy }: Kept) => createBy === call.user.username
  // with value=true the same address answers all of them in one piece
  return call.query.value === 'true' ? (remarks.rows.filter(own) as never) : remarks.page(call, own)
})
on('POST /dw/approval/ana/addRecord', ({ body, user }) => {
  remarks.add({ value: String(body.value) }, user.username)
  return null
})
on('POST /dw/approval/ana/editRecord', ({ body, user }) => {
  // Ownership is checked before the edit, so a refusal leaves the remark as it was.
  if (remarks.need(body.id).createBy !== user.username) refuse('只能修改自己的审批语')
  remarks.edit(body.id, { value: String(body.value) })
  return null
})
on('DELETE /dw/approval/ana/delete', ({ query, user }) => {
  remarks.removeOwn(query.id ?? '', user.username)
  return null
})
