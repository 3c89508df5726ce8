import type { Arrival } from '@/kit/action/useAct'
import { useLoaded } from '@/kit/record/useLoaded'
import { sameCode } from '@/kit/texts'
import { http, resultOf } from '@/service/http'

export const useRectification = (id: string) => useLoaded(() => http.get('/qu/rectificationRecord/getInfoById', { id }))

export const askHistory = (id: string) => http.get('/qu/rectificationRecord/getProcess', { id })

/** The `processStatus` of a record that was sent back, and waits for its plan again. */
const AWAITS_PLAN = 4
const newestOwn = { column: 'createTime', order: 'desc', keyWord: '', status: '', type: '', userType: 1 }

/** Whether a plan has arrived: a new one by its photos, which no other has, and that of a returned `id` by its state. */
export async function isSubmitted(photos: string, id?: string): Promise<Arrival> {
  if (id) {
    const { processStatus } = await resultOf(http.get('/qu/rectificationRecord/getInfoById', { id }))
    return processStatus ? !sameCode(processStatus, AWAITS_PLAN) : undefined
  }
  const own = await resultOf(http.get('/qu/rectificationRecord/getList', { ...newestOwn, pageNo: 1, pageSize: 100 }))
  return own.records.some(({ scenePicUrl }) => scenePicUrl === photos)
}
