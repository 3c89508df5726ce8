import type { Arrival } from '@/kit/action/useAct'
import { http, resultOf } from '@/service/http'
import { readWhole } from '@/service/paging'
import type { HiddenTroubleRecord, HiddenTroubleReport } from './records'

/** What a report was when it left. */
export interface SentReport extends Pick<HiddenTroubleReport, 'hiddenTroubleDescribe' | 'hiddenTroubleFile'> {
  /** The stored record that was taken up again, with the process that it had. */
  stored?: { id: string; process: string }
}

const ask = (id: string) => resultOf(http.get('/dc/hiddenTroubleManageInf/getInfoById', { id }))
const processOf = ({ flowId, procInstId }: Partial<HiddenTroubleRecord>) => flowId || procInstId || ''

export const sentReport = (
  { hiddenTroubleDescribe, hiddenTroubleFile }: HiddenTroubleReport,
  id?: string,
  stored: Partial<HiddenTroubleRecord> = {},
): SentReport => ({
  hiddenTroubleDescribe,
  hiddenTroubleFile,
  ...(id && { stored: { id, process: processOf(stored) } }),
})

/** Whether a report has arrived. A draft has a new process then. A new report is known by its photos: no other has them. */
export async function isReported({ hiddenTroubleDescribe, hiddenTroubleFile, stored }: SentReport): Promise<Arrival> {
  if (stored) {
    const now = await ask(stored.id)
    if (processOf(now) !== stored.process) return true
    // one that was sent back to its finder goes on in its old process
    return stored.process || !('flowId' in now) ? undefined : false
  }
  const query = { keyword: '', status: '', time: '7' }
  const own = await readWhole((paging) =>
    http.get('/dc/hiddenTroubleManageInf/myHiddenTroubleList', { ...query, ...paging }),
  )
  const alike = own.filter((one) => one.hiddenTroubleDescribe?.trim() === hiddenTroubleDescribe?.trim())
  const photos = await Promise.all(alike.map(async ({ id }) => (await ask(id)).hiddenTroubleFile))
  return photos.includes(hiddenTroubleFile) || (photos.every(Boolean) ? false : undefined)
}
