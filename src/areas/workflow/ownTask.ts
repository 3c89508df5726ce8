import { useLoaded } from '@/kit/record/useLoaded'
import type { Envelope } from '@/service/api'
import { failureText, failureWith, http, isNoResponse, resultOf } from '@/service/http'
import type { NodeInfo } from './records'
import { arrivalBy, tallyOf, type Tally } from './taskEnd'

export const OTHER_TASK = '任务与本页内容不符，请从待办任务打开'

/**
 * Whether a task is about this record, and stands at this node. What the back end leaves out counts as a match; it may
 * give an id in double quotes.
 */
export function isTaskOf({ dataId, records, taskDefKey }: Partial<NodeInfo>, id?: string, node?: string): boolean {
  const about = [dataId, records?.id].filter(Boolean).map((one) => String(one).replace(/"/g, ''))
  return (!id || !about.length || about.includes(id)) && (!node || !taskDefKey || taskDefKey === node)
}

/** The node of a task, which must be the page's own: anybody can write an address with one record and another's task. */
export async function askNode(taskId: string, id?: string, node?: string): Promise<Envelope<NodeInfo>> {
  const answer = await http.get('/act/process/extActProcessNode/getProcessNodeInfo', { taskId })
  if (answer.success && !isTaskOf(answer.result ?? {}, id, node)) throw failureWith(OTHER_TASK)
  return answer
}

interface OwnTask<Step> {
  taskId: string
  /** The record that the page shows. */
  id: string
  /** Its finished steps. */
  history: () => Promise<Envelope<{ list?: Step[] | null } | null>>
  /** The field of a step that names who took it. */
  by: keyof Step
  complete: () => void
}

/** A task that ends at an address of its own: its node, and the options by which its form ends it. */
export function useOwnTask<Step>({ taskId, id, history, by, complete }: OwnTask<Step>) {
  const askTask = () => http.get('/act/task/getProcessTaskTransInfo', { taskId })
  const count = (of: { list?: Step[] | null } | null) => tallyOf((of?.list ?? []).map((step) => step[by] as string))
  const earlier = useLoaded(history)

  async function hasArrived(_: unknown, before: Tally | undefined) {
    // a refusal may mean that the task has ended, or anything else
    if ((await askTask()).success) return false
    return arrivalBy(count(await resultOf(history())), before)
  }

  const remember = () => (earlier.data ? count(earlier.data) : undefined)
  return {
    task: useLoaded(askTask),
    /** Comes before the request that ends the task, and throws if that is another record's. */
    needOwn: () =>
      askNode(taskId, id).catch((failure: unknown) => {
        // a back end that cannot tell must not keep a worker from his task
        if (isNoResponse(failure) || failureText(failure, '') === OTHER_TASK) throw failure
      }),
    ending: { remember, hasArrived, leave: complete, wait: 0 },
  }
}
