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

/** The form of a count. `since` is what its fields held before the keeper changed them. */
export interface Counting extends Count {
  since: Count
}

export const countingOf = (record: Count = {}): Counting => ({ ...countOf(record), since: countOf(record) })

/** A department's name goes with its code. */
const codeOf: Partial<Record<keyof Count, keyof Count>> = {
  belongOrgName: 'belongsOrgCode',
  belongOrgDetailName: 'belongsOrgDetail',
}

/**
 * Takes into a form what others have changed in the record, but for the fields that the keeper has changed: those stay
 * his own, whatever he enters next, until they are saved.
 */
export function countOver(now: Count, { since, ...count }: Counting): Counting {
  const untouched = countedFields.filter((field) => {
    const by = codeOf[field] ?? field
    return count[by] === since[by]
  })
  const others = Object.fromEntries(untouched.map((field) => [field, now[field]]))
  return { ...count, ...others, since: others }
}

const holds = (record: Count, count: Count) =>
  countedFields.every((field) => String(record[field] ?? '') === String(count[field] ?? ''))

/** Whether a count without an answer was saved. One that changed nothing leaves no trace to tell by. */
export function countArrived(count: Count, before: Count | undefined, now: Count): Arrival {
  if (!holds(now, count)) return false
  return before && !holds(before, count) ? true : undefined
}
