import { asWrite, http, resultOf } from '@/service/http'
import { newestFirst } from './course'

/** So many of the organiser's newest courses. */
const readOwn = (pageSize: number) =>
  resultOf(http.get('/st/trainingRecord/myCouseRecordForApp', { ...newestFirst.query, pageNo: 1, pageSize }))

/**
 * The `send` and `hasArrived` of an act that makes a course. Its answer names no id, so the evidence is that the
 * organiser's newest course is another than before.
 */
export function makingCourse<T, A>(send: (of: T) => Promise<A>) {
  const newest = async () => (await readOwn(1))?.records[0]?.id ?? ''
  let before: string | undefined
  return {
    async send(of: T) {
      before = await newest()
      return send(of)
    },
    hasArrived: async () => (before === undefined ? undefined : (await newest()) !== before),
  }
}

/** The same for a deletion. A list that is longer than what was read proves nothing. */
export const deletingCourse = (id: string) => ({
  send: () => asWrite(http.delete('/st/trainingRecord/delete', { id })),
  async hasArrived() {
    const { records, total } = await readOwn(100)
    return records.some((course) => course.id === id) ? false : total <= records.length || undefined
  },
})
