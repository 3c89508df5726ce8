import type { RouteName } from '@/host/pages'
import { open } from '@/host/stack'
import type { RecordOrRun } from './records'
import { pageOf } from './states'

/** What pages are opened with. `id` is always the record's, so a trial run's own id travels as `mainId`. */
export const keysOf = ({ id, mainId, equipmentCode, operationDesk }: RecordOrRun) => ({
  ...(mainId ? { id: mainId, mainId: id } : { id }),
  equipmentCode,
  operationDesk,
})

export const toDetails = (page: RouteName, row: RecordOrRun) => open(page, keysOf(row))

/** Opens the page of a record's status, if it has one. */
export function toPage(record: RecordOrRun) {
  const page = pageOf(record.recordStatus)
  return page && toDetails(page, record)
}
