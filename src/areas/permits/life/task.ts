import { reset } from '@/host/stack'
import { useAct } from '@/kit/action/useAct'
import { useLoaded, type Loaded } from '@/kit/record/useLoaded'
import { settleCompletions, useCompletion } from '@/areas/workflow/completion'
import { askNode } from '@/areas/workflow/ownTask'
import { MEASURE_CONFIRM } from '@/areas/workflow/routing'
import { convertKeysToCamelCase } from '../keys'
import type { Permit } from '../records'

/** A permit as its task has it. */
export type TaskPermit = Permit & { bpmInstId?: string; bpmBizTitle?: string }

/** The permit whose measures a task confirms; with an `id`, it must be that one. */
export async function getTaskPermit(taskId: string, id?: string) {
  const answer = await askNode(taskId, id, MEASURE_CONFIRM)
  return { ...answer, result: convertKeysToCamelCase<TaskPermit>(answer.result?.records ?? {}) }
}

/** The task of the approval that ends once the measures are confirmed. */
export function useMeasureTask(taskId: string, id: string) {
  const record: Loaded<TaskPermit> = useLoaded(() => getTaskPermit(taskId, id), { refusedText: '获取详情数据失败' })
  const completion = useCompletion(taskId, () => record.data?.bpmInstId)
  void settleCompletions() // the page may have been reloaded while the task was ending

  const complete = useAct({
    mask: '正在提交',
    send() {
      const { id, company, bpmBizTitle: title, createBy } = record.data!
      return completion.send({ reason: '同意' }, { id, company, title, createBy })
    },
    hasArrived: completion.hasArrived,
    leave: () => reset('myWaitProcess'),
    wait: 0,
  })

  return { record, complete }
}
