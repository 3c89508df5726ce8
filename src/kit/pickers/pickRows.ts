import type { Address, RowOf } from '@/service/api'
import type { ListOf } from '@/kit/list/usePagedList'
import { openSheet } from '@/kit/page/sheets'
import type { Row } from '@/kit/types'

/** A list to choose from, in a sheet. Ticks outlast a search. */
export interface PickRows<P extends string, T = RowOf<P>> extends ListOf<P, T> {
  title: string
  rows: Row<T>[]
  /** Several, with a button that takes all; otherwise one. */
  many?: boolean
  start?: T[]
  /** Shown if nothing is ticked. Without it, an empty choice is accepted. */
  need?: string
  /** What a tap beside the tick shows; without it, the whole row ticks. */
  view?: (row: T) => unknown
  /** Changes a row, or adds one where none is given, and returns the fields that it saved. */
  edit?: (row?: T) => Promise<Partial<T> | undefined>
  /** Removes a row and returns whether it did. */
  remove?: (row: T) => Promise<unknown>
}

/** Lets the user choose among the rows of a list; returns undefined if the sheet was closed. */
export const pickRows = <P extends Address<'GET'>>(of: PickRows<P>): Promise<RowOf<P>[] | undefined> =>
  openSheet<RowOf<P>[]>(() => import('./RowsSheet.vue'), { of })
