import { http, resultOf } from '@/service/http'
import { isGone } from '@/service/paging'
import { newestFirst } from './course'

const askOwn = (paging: { pageNo: number; pageSize: number }) =>
  http.get('/st/trainingRecord/myCouseRecordForApp', { ...newestFirst.query, ...paging })

const readNewest = async () => (await resultOf(askOwn({ pageNo: 1, pageSize: 10 })))?.records ?? []

/**
 * The `send` and the look-up of an act that makes a course. Its answer names no id, so the evidence is a course with
 * this title that the organiser did not have before. The back end may add words to the title of a copy.
 */
export function makingCourse<T, A>(send: (of: T) => Promise<A>, titleOf: (of: T) => string | undefined) {
  let known: string[] = []
  return {
    async send(of: T) {
      known = (await readNewest()).map(({ id }) => id)
      return send(of)
    },
    remember: (of: T) => ({ known, title: titleOf(of)?.trim() ?? '' }),
    hasArrived: async (_of: T, sent: { known: string[]; title: string }) =>
      (await readNewest()).some(
        ({ id, trainingTitle }) => !sent.known.includes(id) && trainingTitle?.includes(sent.title),
      ),
  }
}

/** The same for a deletion. */
export const deletingCourse = (id: string) => ({
  send: () => http.delete('/st/trainingRecord/delete', { id }),
  hasArrived: () => isGone(id, askOwn),
})
