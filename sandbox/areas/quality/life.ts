/*
 * Carries a quality problem from the moment someone reports it until it is accepted or given up.
 * `submit` stores the record and starts its run; after that `schedule`, `rectify`, `reject` and
 * `accept` each check the caller through `taskInTurn`, close the open task and let `moveTo` open
 * the next one. `processStatus` on the record and the open task of the run have to move together,
 * since `taskInTurn` tests both. The usual path is 1, 2, 5 and then the end of the run; a
 * rejection goes to 4 and a failed acceptance to 6.
 */
import type { PlanRecord, QualityCheckItem, RectificationRecord } from '@/areas/quality/records'
import type { QualityHandling } from '@/areas/quality/steps'
import { split } from '@/kit/texts'
import { day, stamp } from '../../core/clock'
import { dictionaries, textOf } from '../../core/dictionaries'
import { closeTask, endRun, flow, myTask, openTask, openTasks, runs, startRun } from '../../core/flows'
import { namesOf, people } from '../../core/plant'
import { records, type Kept } from '../../core/records'
import { refuse } from '../../core/refusal'

dictionaries({
  qu_check_task_period: '1 班|2 天|3 周|4 月',
  qu_rectification_record_type: '1 现场5s|2 安全|3 工艺质量|4 TPM|5 成本|6 其他',
  qu_rectification_record_status: '1 整改中|2 已完成|3 已作废',
  qu_rectification_record_completion: '1 已完成|2 未完成',
})

/** A line of an assignment. `createBy` is who has to check it. */
export type Item = QualityCheckItem & Kept & { auditLevel: string; process: string }
export const checkItems = records<Item>({})

/** Says whether an item conforms. A plan overrules a 符合, which may have been a slip of the thumb; nothing overrules a plan. */
export function evaluate(id: string, evaluation: number, by: string) {
  const item = checkItems.need(id)
  if (item.createBy !== by) refuse('您不是该任务的排查人')
  // `submit` sets evaluation 2 when a plan is raised. A 1 can still become a 2, but after that the
  // item takes no second plan.
  if (item.evaluation === 2) refuse('该排查项已提报整改计划')
  Object.assign(item, { status: 2, evaluation })
}

type Rectification = RectificationRecord & Kept

export const runOf = ({ flowId }: Rectification) => runs.need(flowId ?? '')

export const rectifications = records<Rectification>({
  search: ['number', 'problemDescription', 'checkContent', 'checkUserRealName'],
  texts: { type: 'qu_rectification_record_type', status: 'qu_rectification_record_status' },
  add: (row) => ({ taskHandler: namesOf(openTasks(runOf(row))[0]?.holder ?? '') }),
  filters: {
    // Value 1 lists what the user reported; any other value lists what is theirs to rectify.
    userType: (row, value, { user }) => (value === '1' ? row.createBy : row.rectifyUserName) === user.username,
  },
})

const reporter = ({ createBy }: Rectification) => split(createBy)
const rectifier = ({ rectifyUserName }: Rectification) => split(rectifyUserName)

const rectifying = flow<Rectification>({
  key: 'quality1001',
  name: '质量整改流程',
  table: 'qu_rectification_record',
  of: rectifications,
  nodes: [
    { key: 'report', name: '提报', who: reporter, begins: true },
    { key: 'plan', name: '制定计划', who: rectifier },
    { key: 'rectify', name: '整改', who: rectifier },
    { key: 'accept', name: '验收', who: reporter },
  ],
  title: () => '质量整改',
  about: ({ problemDescription }) => problemDescription,
  // While the run is open `status` stays 1, so waiting for acceptance has to be told from
  // `processStatus`.
  status: ({ status, processStatus }) =>
    processStatus === 5 ? '待验收' : textOf('qu_rectification_record_status', status),
  follow(row, state) {
    row.status = { open: 1, done: 2, void: 3, withdrawn: 3 }[state]
    // Without a `processStatus` a finished record matches no `at` list in `taskInTurn`, so no
    // further step can be taken on it.
    if (state !== 'open') row.processStatus = undefined
  },
})

/** The node that each `processStatus` waits at. */
const nodes: Record<number, string> = { 1: 'plan', 2: 'rectify', 4: 'report', 5: 'accept', 6: 'rectify' }

/**
 * Callers close the current task first, then come here; the status given must be a key of `nodes`,
 * which has no 3.
 */
function moveTo(row: Rectification, processStatus: number) {
  row.processStatus = processStatus
  openTask(runOf(row), nodes[processStatus]!)
}

/** What a client sends with a plan or a step. */
type Sent = Partial<PlanRecord & Omit<QualityHandling, keyof PlanRecord> & { taskId: string }>

/** These fields of what was sent. An empty one is refused by its name. */
function requiredFields<K extends keyof Sent>(sent: Sent, names: Record<K, string>): Record<K, string> {
  const pairs = Object.entries(names).map(([field, name]) => [field, sent[field as K] || refuse(`${name}不能为空`)])
  return Object.fromEntries(pairs)
}

/** The record and its task. Refuses whoever is not in turn, and a record whose `processStatus` is none of `at`. */
function taskInTurn({ id = '', taskId = '' }: Sent, by: string, ...at: number[]) {
  const row = rectifications.need(id)
  const task = myTask(taskId, by)
  // Comparing the runs stops a task of one record from being used with the id of another.
  if (task.run !== row.flowId || !at.includes(row.processStatus!)) refuse('当前环节不能进行该操作')
  return { row, task }
}

function newNumber() {
  // The number is the day plus a count of that day's records: with two already there on 2026-03-05
  // the next is ZL20260305003.
  const start = `ZL${day().replaceAll('-', '')}`
  return (
    start + String(rectifications.rows.filter(({ number }) => number.startsWith(start)).length + 1).padStart(3, '0')
  )
}

/** A new plan, or one that was sent back. */
export function submit(sent: Sent, by: string): Rectification {
  const fields = requiredFields(sent, {
    type: '问题类别',
    problemDescription: '问题描述',
    measure: '整改措施',
    scenePicUrl: '现场照片',
    rectifyUserName: '整改负责人',
  })
  const [rectifyUserName = ''] = split(fields.rectifyUserName)
  if (!people.rows.some(({ username }) => username === rectifyUserName)) refuse('整改负责人不存在')
  const plan = {
    ...fields,
    rectifyUserName,
    rectifyUserRealName: namesOf(rectifyUserName),
    terminal: sent.terminal ?? 2,
  }

  if (sent.id) {
    // The client need not send the task: it is looked up here, and `taskInTurn` then checks that
    // it is the caller's.
    const [open] = openTasks(runOf(rectifications.need(sent.id)))
    if (open?.node !== 'report') refuse('该记录未被驳回，不能重新提报')
    const { row, task } = taskInTurn({ id: sent.id, taskId: open.id }, by, 4)
    closeTask(task, by, 'next', '重新提报')
    moveTo(Object.assign(row, plan), 1)
    return row
  }
  const { checkTaskId = '', checkType, checkContent } = sent
  // This may refuse, so it stands before `add`: no record is left behind for an item that belongs
  // to someone else or already has a plan.
  if (checkTaskId) evaluate(checkTaskId, 2, by)
  const begun = { number: newNumber(), checkUserRealName: namesOf(by), status: 1, processStatus: 1 }
  const row = rectifications.add({ ...plan, ...begun, checkTaskId, checkType, checkContent }, by)
  startRun(rectifying, row.id, by)
  return row
}

export function schedule(sent: Sent, by: string) {
  const { row, task } = taskInTurn(sent, by, 1)
  const { planCompletionTime } = requiredFields(sent, { planCompletionTime: '计划完成时间' })
  // Dates in year-month-day order compare correctly as text. Today itself is allowed.
  if (planCompletionTime < day()) refuse('计划完成时间不能早于今天')
  closeTask(task, by, 'next', `计划完成时间：${planCompletionTime}`)
  moveTo(Object.assign(row, { planCompletionTime }), 2)
}

export function rectify(sent: Sent, by: string) {
  // From 1 the rectifier may report the work as done without having scheduled it; 6 is the repeat
  // after a failed acceptance.
  const { row, task } = taskInTurn(sent, by, 1, 2, 6)
  const done = requiredFields(sent, {
    completion: '完成情况',
    result: '结果描述',
    reasonAnalyze: '原因分析',
    measure: '预防措施',
    redress: '纠正',
    rectifyPicUrl: '改善后照片',
  })
  closeTask(task, by, 'next', `整改结果：${done.result}`)
  moveTo(Object.assign(row, done, { selfAssessment: sent.selfAssessment, actualCompletionTime: stamp() }), 5)
}

export function reject(sent: Sent, by: string) {
  const { row, task } = taskInTurn(sent, by, 1, 2, 6)
  const { rejectReason } = requiredFields(sent, { rejectReason: '驳回原因' })
  closeTask(task, by, 'reject', `驳回原因：${rejectReason}`)
  moveTo(row, 4)
}

export function accept(sent: Sent, by: string) {
  const { row, task } = taskInTurn(sent, by, 5)
  // Anything but the number 1 counts as failed, and needs a reason before the task is closed.
  if (sent.acceptResult === 1) {
    closeTask(task, by, 'next', '验收合格')
    return endRun(runOf(row))
  }
  const { rejectReason } = requiredFields(sent, { rejectReason: '不合格原因' })
  closeTask(task, by, 'reject', `验收不合格：${rejectReason}`)
  return moveTo(row, 6)
}

/** Ends it: in the task of a plan that was sent back, or at any time by whoever reported it. */
export function abolish(sent: Sent, by: string) {
  const run = runOf(rectifications.need(sent.id ?? ''))
  // With a task id the record must be back at its reporter, status 4. Without one the starter may
  // end it whoever holds the open task.
  if (sent.taskId) taskInTurn(sent, by, 4)
  else if (run.starter !== by) refuse('只有发起人可以操作')
  if (run.state !== 'open') refuse('流程已结束')
  const { abolishReason } = requiredFields(sent, { abolishReason: '废除原因' })
  endRun(run, 'void', by, `废除原因：${abolishReason}`)
}
