import { usePage } from '@/host/page'
import { open } from '@/host/stack'
import type { Route } from '@/host/pages'
import { useLoaded, type LoadOptions } from '@/kit/record/useLoaded'
import { http } from '@/service/http'
import type { TrainingCourse } from './records'

/** The course that the page's address names. */
export function useCourse(options?: LoadOptions<TrainingCourse>) {
  const id = usePage().requiredId('recordId')
  return { id, course: useLoaded(() => http.get('/st/trainingRecord/queryById', { id }), options) }
}

/** The query of a page about a course. The id is quoted, as in the links that others write. */
export const courseQuery = (id: string) => ({ recordId: JSON.stringify(id) })

export const openCourse = (page: Route, id: string) => open(page, courseQuery(id))

/** How the lists of courses and of the user's records are asked for. */
export const newestFirst = { query: { column: 'createTime', order: 'desc' }, search: 'keyWord' }
