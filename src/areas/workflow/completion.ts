import { watch } from 'vue'
import { tip } from '@/kit/action/tip'
import type { Arrival } from '@/kit/action/useAct'
import { draftOf } from '@/kit/form/drafts'
import { useLoaded } from '@/kit/record/useLoaded'
import { captureSession, http, isNoResponse, resultOf } from '@/service/http'
import type { Completion } from './records'
import { arrivalBy, TAKEN, tallyOf, type Tally } from './taskEnd'

/** What the approver has decided. The rest of a completion is always the same. */
export type Decision = Pick<Completion, 'reason'> & Partial<Omit<Completion, 'taskId'>>

/** What "afterCompleteTask" needs to know of a task's permit. */
export interface PermitSummary {
  id?: string | null
  workType?: string | null
  company?: string | null
  title?: string | null
  createBy?: string | null
}

interface TaskHistory {
  steps: Tally
  opinions: (string | null | undefined)[]
}

/** A completion that has left the phone, and is not known to have arrived. */
interface Pending {
  procInstId: string
  completion: Completion
  permit?: PermitSummary
  before?: TaskHistory
  since: number
}

/** They are kept on the device: a task that has ended no longer opens, so its page could not look it up. */
const kept = () => draftOf<Record<string, Pending>>('completions')
const pendingFor = (taskId: string) => kept().get()?.[taskId]
const keep = (taskId: string, pending?: Pending) => kept().set({ ...kept().get(), [taskId]: pending! })

/** A request that has not arrived by then never will. */
const AN_HOUR = 3_600_000

const askHistoryEntries = (processInstanceId: string) =>
  resultOf(http.get('/activiti/act/task/processHistoryList', { processInstanceId })).then((of) => of?.records ?? [])

async function askHistory(processInstanceId: string): Promise<TaskHistory> {
  const [entries, nodes] = await Promise.all([
    askHistoryEntries(processInstanceId),
    resultOf(http.get('/act/task/getNodePositionInfo', { processInstanceId })),
  ])
  return {
    steps: tallyOf(entries.filter(({ endTime }) => endTime).map(({ assigneeName }) => assigneeName)),
    opinions: (nodes?.hisTasks ?? []).map(({ remarks }) => remarks),
  }
}

/** Sends the notice that follows a permit's task, once. The task has ended even if this fails. */
async function followUp(taskId: string) {
  const pending = pendingFor(taskId)
  keep(taskId)
  if (!pending?.permit) return
  const { permit, procInstId, completion } = pending
  const outcome = { destUserIds: completion.nextUserId, reject: completion.processModel !== 1 }
  await http.post('/activiti/act/task/afterCompleteTask', { ...permit, ...outcome, procInstId, taskId }).catch(() => 0)
}

async function lookUp({ procInstId, completion: { taskId, reason }, before }: Pending): Promise<Arrival<never>> {
  const isSameSession = captureSession()
  // a refusal may mean that the task has ended, or anything else
  if ((await http.get('/act/process/extActProcessNode/getProcessNodeInfo', { taskId })).success) return false
  const now = await askHistory(procInstId)
  const times = ({ opinions }: TaskHistory) => opinions.filter((one) => one === reason).length
  let arrival = arrivalBy(now.steps, before?.steps)
  // a task that was withdrawn ends under the user's name too, but without their opinion
  if (arrival === true && times(now) === times(before!)) arrival = { refused: TAKEN }
  if (!isSameSession()) return undefined
  if (arrival === true) void followUp(taskId)
  else if (arrival) keep(taskId)
  return arrival
}

/** Looks up the completions that got no answer before their page went, and sends the notices of those that arrived. */
export async function settleCompletions() {
  const settle = async (pending: Pending) => {
    const arrival = await lookUp(pending)
    if (arrival === true) tip.success('网络曾中断，上次的任务已提交成功')
    else if (!arrival && Date.now() - pending.since > AN_HOUR) keep(pending.completion.taskId)
  }
  // what cannot be looked up now stays for the next time
  await Promise.allSettled(Object.values(kept().get() ?? {}).map(settle))
}

/**
 * The one way to end a task of the approval engine: `send` and `hasArrived` of the act that does it. `procInstId` may
 * have to load first.
 */
export function useCompletion(taskId: string, procInstId: () => string | null | undefined) {
  const earlier = useLoaded(async () => {
    const id = procInstId()
    return { success: true, code: 200, message: '', result: id ? await askHistory(id) : undefined }
  })
  watch(procInstId, earlier.reload)

  async function send(decision: Decision, permit?: PermitSummary) {
    const completion: Completion = {
      taskId,
      processModel: 1,
      rejectModelNode: '',
      nextnode: '',
      nextUserName: '',
      nextUserId: '',
      ccUserIds: '',
      ccUserRealNames: '',
      fileList: '[]',
      ...decision,
    }
    const former = pendingFor(taskId)
    keep(taskId, { procInstId: procInstId() ?? '', completion, permit, before: earlier.data, since: Date.now() })
    try {
      const answer = await http.post('/activiti/act/task/processComplete', completion)
      if (answer.success) void followUp(taskId)
      else keep(taskId, former)
      return answer
    } catch (failure) {
      if (!isNoResponse(failure)) keep(taskId, former)
      throw failure
    }
  }

  async function hasArrived() {
    const pending = pendingFor(taskId)
    // without one, the request was turned away: an expired session, for example
    return !!pending && lookUp(pending)
  }

  return { send, hasArrived }
}

/** Whether a task that was handed to somebody else is with them now, or still with the user. */
export async function isEntrustedTo(procInstId: string, realname: string): Promise<boolean | undefined> {
  const holders = (await askHistoryEntries(procInstId)).filter(({ endTime }) => !endTime).map((one) => one.assigneeName)
  if (tallyOf(holders).mine) return false
  return holders.includes(realname) || undefined
}
