import { useLoaded } from '@/kit/record/useLoaded'
import type { Envelope } from '@/service/api'
import { http, resultOf } from '@/service/http'
import { arrivalBy, tallyOf, type Tally } from './taskEnd'

interface OwnTask<Step> {
  taskId: string
  /** The finished steps of the task's record. */
  history: () => Promise<Envelope<{ list?: Step[] | null } | null>>
  /** The field of a step that names who took it. */
  by: keyof Step
  complete: () => void
}

/** A task that ends at an address of its own: its node, and the options by which its form ends it. */
export function useOwnTask<Step>({ taskId, history, by, complete }: OwnTask<Step>) {
  const askTask = () => http.get('/act/task/getProcessTaskTransInfo', { taskId })
  const count = (of: { list?: Step[] | null } | null) => tallyOf((of?.list ?? []).map((step) => step[by] as string))
  const earlier = useLoaded(history)

  async function hasArrived(_: unknown, before: Tally | undefined) {
    // a refusal may mean that the task has ended, or anything else
    if ((await askTask()).success) return false
    return arrivalBy(count(await resultOf(history())), before)
  }

  const remember = () => (earlier.data ? count(earlier.data) : undefined)
  return { task: useLoaded(askTask), ending: { remember, hasArrived, leave: complete, wait: 0 } }
}
