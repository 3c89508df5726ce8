import type { Route } from '@/host/pages'
import { replace, type Page } from '@/host/stack'
import { tip } from '@/kit/action/tip'
import type { Envelope } from '@/service/api'
import { failureText, failureWith, http, resultOf } from '@/service/http'

async function required<T>(call: Promise<Envelope<T>>): Promise<T> {
  const result = await resultOf(call)
  if (!result) throw failureWith('获取数据失败')
  return result
}

async function pageFor(id: string): Promise<[page: Route, params: Record<string, string>, message?: string]> {
  const trouble = await required(http.get('/dc/hiddenTroubleManageInf/getInfoById', { id }))
  const instanceId = trouble.flowId
  // without a process id, the to-do list would return every task
  if (!instanceId) throw failureWith('该隐患没有进行中的流程')
  if (trouble.hiddenTroubleStatus === '04') return ['processHistory', { instanceId, id }, '该隐患任务流程已完成']

  const tasks = await required(http.get('/activity/myToDoList', { processInstanceId: instanceId }))
  if (!tasks.records.length) return ['processHistory', { instanceId, id }, '您已完成该任务']
  const taskId = await required(http.get('/activity/getTaskByProcInstId', { procInstId: instanceId }))
  return ['myTaskDetail', { instanceId, businessKey: id, taskId }]
}

/** Leads from a message to its hidden trouble: to the user's open task, else to what has happened to it. */
export async function openHiddenTrouble(id: string, from: Page) {
  try {
    const [page, params, message] = await pageFor(id)
    from.later(0, () => {
      tip.toast(message)
      void replace(page, params)
    })
  } catch (failure) {
    tip.error(failureText(failure, '网络错误,请稍后重试'))
  }
}
