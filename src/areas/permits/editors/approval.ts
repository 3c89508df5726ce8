import { events } from '@/host/events'
import { tip } from '@/kit/action/tip'
import { draftOf } from '@/kit/form/drafts'
import { captureSession, http } from '@/service/http'
import { me } from '@/service/session'
import { startProcess, type ProcessType, type StartState } from '@/areas/workflow/processes'
import type { Company, PermitKind } from '../catalogue'
import { FUEL_TENANT, permitProcess, REFRESH } from '../companies'
import { bpmStatusCode } from '../specialWorkCodes'

/** Whether the user works for the fuel firm alone: who belongs to a second firm too starts the usual flow. */
export const isMesquelUser = () => me()?.relTenantIds === String(FUEL_TENANT)

/** Every editor starts the flow and the forms of "tx"; the first task is ended under the permit's own firm. */
export function editorProcess(kind: PermitKind, company: Company) {
  const { start, link } = permitProcess(kind)
  const tenantId = company === 'tx' && isMesquelUser() ? FUEL_TENANT : undefined
  return {
    start: ({ id }) => start({ id, company: 'tx', tenantId }),
    link: (flowId, { id }) => link(flowId, { id, company }),
  } satisfies ProcessType<{ id: string }>
}

const titles: Record<StartState, string> = {
  unstarted: '作业票已保存，但尚未进入审批',
  unknown: '作业票已保存，但不能确定是否已进入审批',
  unlinked: '作业票已进入审批，但尚未提交给审批人',
}

const byHand = ({ name }: PermitKind) =>
  name === 'gas' ? '打开该作业票，点击“发起流程”' : '在列表中长按该作业票，选择“发起流程”'

/** Permits whose writer does not know yet whether their approval has started: their firms by id, kept over a reload. */
const pendingStarts = ({ name }: PermitKind) => draftOf<Record<string, Company | undefined>>(`starts ${name}`)
const notePendingStart = (kind: PermitKind, id: string, company?: Company) =>
  pendingStarts(kind).set({ ...pendingStarts(kind).get(), [id]: company })

/** The permits whose start has been followed up since the app opened. */
const followed = new Set<string>()

async function offerRetry(kind: PermitKind, company: Company, id: string, state: StartState, message: string) {
  const isSameSession = captureSession()
  const text = [message, `请勿重新填写。可以现在重试，或稍后${byHand(kind)}。`].filter(Boolean).join('\n')
  const again = await tip.confirm(text, { title: titles[state], yes: '重试', no: '稍后', page: null })
  if (!isSameSession()) return
  if (again) await handleStartProcess(kind, company, id)
  else notePendingStart(kind, id)
}

/** Sends a permit that has just been saved into its approval. It goes on after the editor has closed. */
export async function handleStartProcess(kind: PermitKind, company: Company, id?: string): Promise<void> {
  // the back end has not said which permit it made
  if (!id) return void tip.tell(`请勿重新填写。请${byHand(kind)}。`, titles.unstarted)

  const isSameSession = captureSession()
  followed.add(id)
  notePendingStart(kind, id, company)
  const { success, result, message } = await startProcess(editorProcess(kind, company), { id })
  if (!isSameSession()) return void followed.delete(id)
  events.emit(REFRESH)
  if (!success) return offerRetry(kind, company, id, result as StartState, message)
  notePendingStart(kind, id)
  tip.success('提交成功')
  setTimeout(() => events.emit(REFRESH), 2000) // the back end may take a moment to write the new state
}

/** Tells the writer which starts were cut short by a reload or an expired session. */
export async function resumeStarts(kind: PermitKind) {
  for (const [id, company] of Object.entries(pendingStarts(kind).get() ?? {})) {
    if (!company || followed.has(id)) continue
    followed.add(id)
    const answer = await http.get(`/dw/${kind.family}/queryById`, { id }).catch(() => undefined)
    const status = Number(answer?.result?.bpmStatus)
    if (status > bpmStatusCode.处理中) notePendingStart(kind, id)
    else
      await offerRetry(kind, company, id, status === bpmStatusCode.待提交 ? 'unstarted' : 'unknown', '上次提交被中断。')
  }
}
