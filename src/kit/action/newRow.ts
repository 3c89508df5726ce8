import { isAlike } from '@/kit/form/changes'
import { useLoaded } from '@/kit/record/useLoaded'
import type { Envelope, Paged } from '@/service/api'
import { resultOf } from '@/service/http'
import { rowsOf } from '@/service/paging'
import type { Act } from './useAct'

type Listed<Row> = Paged<Row> | Row[] | null

/**
 * The look-up of an act that adds a row to a list. Its row is known by the fields that `rowOf` names, and by not having
 * been there before: people write the same again, and use their signature again. So the list is read when the page opens,
 * unless the page has its rows anyway. A page that stays open after it must have them, as they are by then.
 */
export function useNewRow<T, Row extends { id: string }>(
  ask: () => Promise<Envelope<Listed<Row>>>,
  rowOf: (of: T) => Partial<Row>,
  rowsBefore = useRowsBefore(ask),
): Pick<Act<T>, 'remember' | 'hasArrived'> {
  return {
    remember: (of) => ({ row: rowOf(of), known: rowsBefore()?.map(({ id }) => id) }),
    async hasArrived(_, { row, known }: { row: Partial<Row>; known?: string[] }) {
      const fields = Object.keys(row) as (keyof Row)[]
      const isNew = rowsOf(await resultOf(ask())).some(
        (one) => !known?.includes(one.id) && fields.every((field) => isAlike(one[field], row[field])),
      )
      // a row that says nothing could be anybody's
      return isNew && ((known && fields.some((field) => !isAlike(row[field], ''))) || undefined)
    },
  }
}

function useRowsBefore<Row>(ask: () => Promise<Envelope<Listed<Row>>>) {
  const before = useLoaded(ask, { nullable: true })
  return () => (before.ready ? rowsOf(before.data) : undefined)
}
