import type { Envelope, Paged } from './api'
import { resultOf } from './http'

type Paging = { pageNo: number; pageSize: number }

/** The rows of an answer: some lists come as a page, some plain. */
export const rowsOf = <T>(result?: Paged<T> | T[] | null): T[] =>
  Array.isArray(result) ? result : (result?.records ?? [])

/** Reads every page of a list. */
export async function readWhole<T>(ask: (paging: Paging) => Promise<Envelope<Paged<T>>>): Promise<T[]> {
  const rows: T[] = []
  for (let pageNo = 1; ; pageNo++) {
    const page: Partial<Paged<T>> | null = await resultOf(ask({ pageNo, pageSize: 100 }))
    rows.push(...(page?.records ?? []))
    const hasMore = page?.pages ? pageNo < page.pages : rows.length < (page?.total ?? 0)
    if (!hasMore || !page?.records?.length) return rows
  }
}

/** Tells whether a deletion without an answer has arrived: the whole list no longer holds the record. */
export const isGone = async <T extends { id: string }>(
  id: string,
  ask: (paging: Paging) => Promise<Envelope<Paged<T>>>,
) => (await readWhole(ask)).every((one) => one.id !== id)

/** Makes what was read from several answers look like one, for `useLoaded`. */
export const asAnswer = async <T>(reading: Promise<T | null>): Promise<Envelope<T>> => ({
  success: true,
  code: 200,
  message: '',
  result: (await reading) as T,
})
