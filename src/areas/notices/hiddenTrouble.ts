import { replace } from '@/host/stack'
import { tip } from '@/kit/tip'
import { failureText, http } from '@/service/http'

/** Leads from a message to its hidden trouble: to the user's open task, else to what has happened to it. */
export async function openHiddenTrouble(id: string) {
  const trouble = await http.get('/dc/hiddenTroubleManageInf/getInfoById', { id })
  if (!trouble.success) return
  const { hiddenTroubleStatus, flowId = '' } = trouble.result
  const follow = (words: string) => {
    tip.toast(words)
    return replace('processHistory', { instanceId: flowId, id })
  }
  if (hiddenTroubleStatus === '04') return follow('该隐患任务流程已完成')

  const tasks = await http.get('/activity/myToDoList', { processInstanceId: flowId }).catch((failure: unknown) => {
    tip.error(failureText(failure, '网络错误,请稍后重试'))
    throw failure
  })
  if (!tasks.success) return
  if (!tasks.result.records.length) return follow('您已完成该任务')
  const task = await http.get('/activity/getTaskByProcInstId', { procInstId: flowId })
  if (task.success) await replace('myTaskDetail', { instanceId: flowId, businessKey: id, taskId: task.result })
}
