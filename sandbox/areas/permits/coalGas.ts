import type { GasPermit, PurgeRecordRow } from '@/areas/permits/coalGas/records'
import { isOperator } from '@/areas/permits/coalGas/rules'
import { split } from '@/kit/texts'
import type { User } from '@/service/records'
import { stamp } from '../../core/clock'
import { newId } from '../../core/ids'
import { refuse } from '../../core/refusal'

/** What was entered in a row, to compare. A photo is the same by whatever address a phone has reached it. */
const contentOf = (row?: PurgeRecordRow) =>
  JSON.stringify([
    ...[row?.targetName, row?.targetName2, row?.measureValue, row?.qualifiedFlag].map((entry) => entry || ''),
    ...split(row?.operatePhoto).map((address) => address.split('/').pop()),
  ])

/** Keeps the rows that were sent, each under an id of its own. Those that an operator has changed bear his name. */
export function keepSheet(permit: GasPermit, sent?: PurgeRecordRow[] | null, operator?: string) {
  if (!sent) return
  const former = new Map(permit.appendixList?.map((row) => [row.id, row]))
  permit.appendixList = sent.map((row) => {
    const before = former.get(row.id)
    former.delete(row.id)
    const done =
      operator && contentOf(row) !== contentOf(before)
        ? { operator, operateTime: stamp() }
        : { operator: before?.operator ?? '', operateTime: before?.operateTime ?? '' }
    return Object.assign({}, row, done, { id: before?.id ?? newId() })
  })
}

/** Of an approved permit only the sheet changes, and only by the hands of its operators. */
export function recordPurge(permit: GasPermit, sent: Partial<GasPermit>, { username, realname }: User) {
  if (!isOperator(permit, username)) refuse('只有煤气作业人员可以填写记录表')
  permit.gasClean = sent.gasClean ?? permit.gasClean
  keepSheet(permit, sent.appendixList, realname)
}
