import { openPicker } from '@/kit/pickers/pick'
import type { Row } from '@/kit/types'
import type { RelatedDepartCheck } from './records'

/** Another department that is assessed. */
export const checkRows: Row<RelatedDepartCheck>[] = [
  ['关联部门：', 'relevanceCheckDepartName'],
  ['考核金额：', 'checkMoney'],
  ['考核分数：', 'checkScore'],
  ['被考核人账号：', 'portalCheckPerson'],
  ['被考核人姓名：', 'portalCheckPersonName'],
  ['是否关联黑名单：', 'isBlack_dictText'],
]

/** Lets the user add one; undefined for a department that is listed already. */
export async function addCheck(known: RelatedDepartCheck[]) {
  const [check] = (await openPicker<RelatedDepartCheck>('releateCheck')) ?? []
  const isKnown = known.some((one) => one.relevanceCheckDepartId === check?.relevanceCheckDepartId)
  return isKnown ? undefined : check
}
