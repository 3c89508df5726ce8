import { tell } from './channel'
import { stamp } from './clock'
import { records, type Kept, type Records } from './records'
import { refuse } from './refusal'

/** What a flow's record keeps of it. */
export interface Flowing extends Kept {
  /** The run that the record is in, '' once it was withdrawn. */
  flowId?: string | null
  /** 1 待提交, 2 审批中, 3 已完成, 4 已作废 */
  bpmStatus?: string | null
}

export interface Node<T extends Flowing = any> {
  key: string
  name: string
  /** Who may act here, by account. Several are a group: the first who claims the task has it. */
  who: (row: T, run: Run) => string[]
  /** A node that does not apply to a record is passed over. */
  when?: (row: T, run: Run) => boolean
  /** The form that the node shows, where it is not that of the whole run. */
  form?: string
  /** What the form may change at this node. */
  permissionList?: { code: string; title: string }[]
  /** Done by the start itself: its task opens only when something is sent back to it. */
  begins?: boolean
  /** Hints for choosing the people of the next node. */
  hints?: Record<string, string>
}

/** Where a flow begins: at whoever started it. */
export const applicant: Node = {
  key: 'start_user',
  name: '发起流程',
  who: (_row, run) => [run.starter],
  begins: true,
}

export interface Flow<T extends Flowing = any> {
  /** By this the client tells flows apart: `areas/workflow/routing.ts` leads their tasks to their pages. */
  key: string
  /** By this, or any of these, a client starts a record into the flow; absent where an address of its own does it. */
  code?: string | string[]
  /** Ends in 流程, which the list of launched runs leaves out. */
  name: string
  table: string
  of: Records<T>
  /** The path of the form that shows a record in its tasks, where the start names none. */
  form?: string
  nodes: Node<T>[]
  /** What a run is called in the lists. */
  title: (row: T) => string
  /** One line on what the record says; its title where absent. */
  about?: (row: T) => string | null | undefined
  /** How the list of launched runs words the run's state, where the record has words of its own. */
  status?: (row: T, run: Run) => string
  /** What a task's form gets beside the record. */
  data?: (row: T, run: Run) => object
  /** Updates the record's own fields when the run's state changes; `flowId` and `bpmStatus` follow by themselves. */
  follow?: (row: T, state: Run['state']) => void
}

export interface Run extends Kept {
  flow: string
  /** Which of the flow's codes it was started by. */
  code: string
  record: string
  starter: string
  state: 'open' | 'done' | 'withdrawn' | 'void'
  form: string
  formMobile: string
  startTime: string
  endTime: string
  /** The node that sent it back, for the way straight there again; '' once it has gone on. */
  rejectedFrom: string
}

export type Action = 'start' | 'next' | 'reject' | 'entrust' | 'withdraw' | 'void' | ''

export interface Task extends Kept {
  run: string
  node: string
  name: string
  people: string[]
  /** Who has it: '' while it is open to a group. */
  holder: string
  startTime: string
  endTime: string
  by: string
  action: Action
  remark: string
}

const flows = new Map<string, Flow>()
export const runs = records<Run>({})
export const tasks = records<Task>({})

/** Declares a flow: its nodes in their order. Its one code is its key too, where that is not given. */
export function flow<T extends Flowing>(
  declared: Omit<Flow<T>, 'key'> & ({ key: string } | { code: string }),
): Flow<T> {
  const made: Flow<T> = { key: declared.code as string, ...declared }
  if (flows.has(made.key)) throw new Error(`The flow "${made.key}" is declared twice`)
  flows.set(made.key, made)
  return made
}

export const flowOf = (run: Run): Flow => flows.get(run.flow) ?? refuse('流程不存在')
export const allFlows = () => [...flows.values()]
export const flowByCode = (code: string): Flow =>
  allFlows().find((one) => [one.code].flat().includes(code)) ?? refuse('流程不存在')
export const recordOf = <T extends Flowing>(run: Run): T => flowOf(run).of.need(run.record) as T

/** The open tasks of a run, or all of them in their order. */
export const tasksOf = (run: Run) => tasks.rows.filter((task) => task.run === run.id).reverse()
export const openTasks = (run: Run) => tasksOf(run).filter(({ endTime }) => !endTime)

/** Whether a task is on somebody's list: it is theirs, or still open to their group. */
export const isFor = (task: Task, username: string) =>
  !task.endTime && (task.holder ? task.holder === username : task.people.includes(username))

function settle(run: Run, state: Run['state']) {
  const { of, follow } = flowOf(run)
  const row = of.get(run.record)
  run.state = state
  run.endTime = state === 'open' ? '' : stamp()
  if (!row) return
  // a withdrawn record can be started again only when nothing of the old run is left on it
  row.flowId = state === 'withdrawn' ? '' : run.id
  row.bpmStatus = { open: '2', done: '3', withdrawn: '1', void: '4' }[state]
  follow?.(row, state)
}

const nodeOf = (run: Run, key: string): Node =>
  flowOf(run).nodes.find((node) => node.key === key) ?? refuse('流程节点不存在')

/** The node that follows another one, or the first that anybody has to act at. */
export function following(run: Run, key?: string): Node | undefined {
  const { nodes } = flowOf(run)
  const row = recordOf(run)
  return nodes
    .slice(nodes.findIndex((node) => node.key === key) + 1)
    .find(({ when, begins }) => !begins && (!when || when(row, run)))
}

/** Who acts at a node: those whom it names, or others who were chosen. A run that waits for nobody would wait for ever. */
function peopleAt(run: Run, node: Node, chosen?: string[]): string[] {
  const people = chosen?.length ? chosen : node.who(recordOf(run), run)
  return people.length ? people : refuse('请选择下一步操作人')
}

/** Whoever acted last at a node. */
const actorAt = (run: Run, node: string) =>
  tasksOf(run)
    .filter((task) => task.node === node && task.by)
    .pop()?.by

/** Opens a node's task for the people whom the node names, or for others who were chosen. */
export function openTask(run: Run, key: string, chosen?: string[]): Task {
  const node = nodeOf(run, key)
  const people = peopleAt(run, node, chosen)
  const task = tasks.add(
    {
      run: run.id,
      node: key,
      name: node.name,
      people,
      holder: people.length === 1 ? people[0]! : '',
      startTime: stamp(),
      endTime: '',
      by: '',
      action: '',
      remark: '',
    },
    run.starter,
  )
  tell(people)
  return task
}

/** Puts a record into its flow. */
export function startRun(
  { key, of, nodes, form = '' }: Flow,
  id: string,
  starter: string,
  forms: { flowCode?: string; formUrl?: string; formUrlMobile?: string } = {},
): Run {
  of.need(id)
  if (runs.rows.some((run) => run.record === id && run.state === 'open')) refuse('该数据已在流程中')
  const run = runs.add(
    {
      flow: key,
      code: forms.flowCode ?? '',
      record: id,
      starter,
      state: 'open',
      form: forms.formUrl ?? '',
      formMobile: forms.formUrlMobile ?? form,
      startTime: stamp(),
      endTime: '',
      rejectedFrom: '',
    },
    starter,
  )
  const begin = nodes.find(({ begins }) => begins)
  const first = following(run)
  try {
    if (first) peopleAt(run, first)
  } catch (refusal) {
    runs.remove(run.id)
    throw refusal
  }
  settle(run, 'open')
  if (begin) closeTask(openTask(run, begin.key, [starter]), starter, 'start')
  if (first) openTask(run, first.key)
  return run
}

/** A task that is still open. Whoever comes too late learns why. */
export function openTaskById(id: string): Task {
  const task = tasks.get(id)
  if (task?.action === 'withdraw') refuse('流程已被发起人撤回')
  if (task?.action === 'void') refuse('流程已作废')
  return task && !task.endTime ? task : refuse('该任务已被处理，请刷新待办列表')
}

/** The open task that somebody may act on; refused once another was faster. */
export function myTask(id: string, username: string): Task {
  const task = openTaskById(id)
  if (!isFor(task, username)) refuse('您不是该任务的处理人')
  return task
}

/** Takes a group's task for one of them. */
export function claim(id: string, username: string) {
  const task = openTaskById(id)
  if (task.holder) refuse('该任务已被他人签收')
  if (!task.people.includes(username)) refuse('您不是该任务的处理人')
  task.holder = username
  tell(task.people)
}

/** Ends a task, and with it what else stands open in its run. */
export function closeTask(task: Task, by: string, action: Action, remark = '') {
  Object.assign(task, { endTime: stamp(), by, action, remark })
  for (const other of openTasks(runs.need(task.run))) Object.assign(other, { endTime: stamp(), by: '', action: '' })
  tell(task.people)
}

/** Ends a run. */
export function endRun(run: Run, state: 'done' | 'withdrawn' | 'void' = 'done', by = '', remark = '') {
  const [open] = openTasks(run)
  if (open) closeTask(open, by, state === 'void' ? 'void' : 'withdraw', remark)
  settle(run, state)
  tell([run.starter])
}

/** On to the next node that applies, or to the end. People chosen by the one before replace the node's own. */
export function advance(task: Task, by: string, remark = '', chosen?: string[]) {
  const run = runs.need(task.run)
  const next = following(run, task.node)
  const people = next && peopleAt(run, next, chosen)
  closeTask(task, by, 'next', remark)
  run.rejectedFrom = ''
  if (next) openTask(run, next.key, people)
  else endRun(run)
}

/** Back to an earlier node, to whoever acted there. */
export function sendBack(task: Task, by: string, remark: string, node: string) {
  const run = runs.need(task.run)
  const before = actorAt(run, node)
  const people = peopleAt(run, nodeOf(run, node), before ? [before] : undefined)
  closeTask(task, by, 'reject', remark)
  run.rejectedFrom = task.node
  openTask(run, node, people)
}

/** Straight to the node that had sent it back, past those between. */
export function resubmit(task: Task, by: string, remark: string) {
  const run = runs.need(task.run)
  const node = run.rejectedFrom || refuse('该流程未被驳回')
  closeTask(task, by, 'next', remark)
  run.rejectedFrom = ''
  openTask(run, node, [actorAt(run, node)!])
}

/** Hands a task to somebody else. */
export function entrust(task: Task, to: string, by: string, remark = '') {
  closeTask(task, by, 'entrust', remark)
  openTask(runs.need(task.run), task.node, [to])
}
