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
