import { http } from '@/service/http'
import { recordStatusCode } from './codes'
import type { LockoutRecord, NewLockout } from './records'
import { readWhole } from '@/service/paging'

const ended = new Set<unknown>([recordStatusCode.已完结, recordStatusCode.异常状态])

/** Whether a record is still running and was opened with this very form. */
export const isOpenedBy = (form: NewLockout, record: LockoutRecord) =>
  !ended.has(record.recordStatus) &&
  (['telMaintenanceTaskId', 'equipmentCode', 'energyLock', 'workManage', 'workUser'] as const).every(
    (field) => (record[field] ?? '') === form[field],
  )

/** The records that the user has opened for a task. */
export const readCreated = (telMaintenanceTaskId: string) =>
  readWhole((paging) => http.get('/el/energyLock/listMyCreatedTasks', { telMaintenanceTaskId, ...paging }))

/**
 * For `hasArrived`: looks among the user's own records for the one that a request without an answer has opened.
 * `earlierIds` are those that were there before it.
 */
export async function findCreated(form: NewLockout, earlierIds: string[] = []) {
  const own = await readCreated(form.telMaintenanceTaskId)
  const data = own.find((record) => !earlierIds.includes(record.id) && isOpenedBy(form, record))
  return !!data && { result: { data } }
}
