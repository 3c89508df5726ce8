import type { Arrival } from '@/kit/action/useAct'
import type { SuppliesRecord } from './records'

/** An item that waits for a check cannot be counted from its place's page. */
export const awaitsCheck = ({ status }: SuppliesRecord) => status === '01'

const countedFields = [
  'belongsOrgCode',
  'belongOrgName',
  'belongsOrgDetail',
  'belongOrgDetailName',
  'storageLocationo',
  'suppliseTypeId',
  'suppliseName',
  'suppliseCount',
  'countUnit',
  'specificationModel',
] as const

/** What a keeper can correct when he counts an item. */
export type Count = Pick<SuppliesRecord, (typeof countedFields)[number]>

export const countOf = (record: Count = {}): Count =>
  Object.fromEntries(countedFields.map((field) => [field, record[field]]))

const holds = (record: Count, count: Count) =>
  countedFields.every((field) => String(record[field] ?? '') === String(count[field] ?? ''))

/** Whether a count without an answer was saved. One that changed nothing leaves no trace to tell by. */
export function countArrived(count: Count, before: Count | undefined, now: Count): Arrival {
  if (!holds(now, count)) return false
  return before && !holds(before, count) ? true : undefined
}
