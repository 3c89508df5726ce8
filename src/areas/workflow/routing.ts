import type { Params } from '@/host/address'
import type { Route } from '@/host/pages'
import type { WaitTask } from './records'

/** What a tap on a waiting task does. */
export type TaskRoute =
  | { kind: 'open' | 'replace'; to: Route; params: Params }
  /** Nobody of the group has it yet. */
  | { kind: 'claim' }
  | { kind: 'tell'; text: string }

/** The node at which a permit's measures are confirmed, each with its signature. */
export const MEASURE_CONFIRM = 'measure_confirm'

/** How high an outside page stands in a task: what the window leaves under the bar. */
export const iframeHeight = () => `${window.innerHeight - 50}px`

const openedOnPhone = ({ flowKey, processInstanceId, businessKey, taskId }: WaitTask) => ({
  iframeHeight: iframeHeight(),
  flowKey,
  instanceId: processInstanceId,
  businessKey,
  taskId,
})

/**
 * Where a task is worked. The kinds of processes are told by a part of their key; the first rule that fits decides. A
 * supervision asks its record first: `reviewStatus` is what that says.
 */
export async function routeOf(task: WaitTask, reviewStatus: () => Promise<unknown>): Promise<TaskRoute> {
  const { taskDefKey, flowKey, taskName, businessKey, taskId, processInstanceId, taskTitle } = task

  if (taskDefKey === MEASURE_CONFIRM) {
    return { kind: 'open', to: '/subPages/specialWork/processHandling', params: { taskId } }
  }
  if (flowKey?.includes('hazardP')) {
    if (taskName === '组员修改') return { kind: 'tell', text: '组员修改请到电脑端完成！' }
    if ((await reviewStatus()) == 5 && taskName === '组长审核') {
      return { kind: 'tell', text: '上级审核未通过,请到电脑端完成修改！' }
    }
    return { kind: 'replace', to: 'superviseTaskDetail', params: openedOnPhone(task) }
  }
  if (flowKey?.includes('task100')) {
    return taskName === '提报'
      ? { kind: 'open', to: '/pages/checkTask/checkTaskSubmission', params: { tid: businessKey } }
      : { kind: 'replace', to: 'myTaskDetail', params: openedOnPhone(task) }
  }
  if (flowKey?.includes('quality1001')) {
    return { kind: 'open', to: '/pages/quality/myTaskDetail', params: { entity: task } }
  }
  if (!task.taskAssigneeId) return { kind: 'claim' }
  const params = { iframeHeight: iframeHeight(), taskId, instanceId: processInstanceId, processName: taskTitle }
  return { kind: 'replace', to: 'commonTaskDetail', params }
}

const ownTasks = new Set(['task1001', 'task1002', 'task1003', 'task1011', 'quality1001'])

/** Whether a task still waits for one of a group to take it. */
export const isUnclaimed = ({ flowKey, taskAssigneeId }: WaitTask) => !ownTasks.has(flowKey ?? '') && !taskAssigneeId
