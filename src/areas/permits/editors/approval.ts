import { events } from '@/host/events'
import { tip } from '@/kit/action/tip'
import { failureText, captureSession } from '@/service/http'
import { me } from '@/service/session'
import { startProcess, type ProcessType } from '@/areas/workflow/processes'
import type { Company, Kind } from '../catalogue'
import { FUEL_TENANT, permitProcess, REFRESH } from '../companies'

/** Somebody who belongs to another tenant as well is not. */
export const isMesquelUser = () => me()?.relTenantIds === String(FUEL_TENANT)

/** Every editor starts the flow and the forms of "tx"; the first task is ended under the permit's own firm. */
export function editorProcess(kind: Kind, company: Company) {
  const { start, link } = permitProcess(kind)
  const tenantId = company === 'tx' && isMesquelUser() ? FUEL_TENANT : undefined
  return {
    start: ({ id }) => start({ id, company: 'tx', tenantId }),
    link: (flowId, { id }) => link(flowId, { id, company }),
  } satisfies ProcessType<{ id: string }>
}

/** Sends a permit that has just been saved into its approval. It goes on after the editor has closed. */
export async function handleStartProcess(kind: Kind, company: Company, id?: string): Promise<void> {
  const title = '作业票已保存，但尚未进入审批'
  const byHand = kind.name === 'gas' ? '打开该作业票，点击“发起流程”' : '在列表中长按该作业票，选择“发起流程”'
  // the back end has not said which permit it made
  if (!id) return void tip.tell(`请勿重新填写。请${byHand}。`, title)

  const isSameSession = captureSession()
  const { success, message } = await startProcess(editorProcess(kind, company), { id }).catch((failure: unknown) => ({
    success: false,
    message: failureText(failure, '网络错误,请稍后重试'),
  }))
  if (!isSameSession()) return
  if (success) {
    tip.success('提交成功')
    return void setTimeout(() => events.emit(REFRESH), 2000)
  }
  // a start whose answer was lost leaves the applicant his own first task
  const advice = `请勿重新填写。可以现在重试，或稍后${byHand}；如列表已显示“审批中”，请在待办任务中提交。`
  const text = [message, advice].filter(Boolean).join('\n')
  const again = await tip.confirm(text, { title, yes: '重试', no: '稍后' })
  if (again && isSameSession()) await handleStartProcess(kind, company, id)
}
