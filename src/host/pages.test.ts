/*
 * Holds the page table to its rules: names are unique, and names and addresses lead to the right
 * page or to none.
 */
import { expect, test } from 'vitest'
import { allPages, pagePath, routeName } from './pages'

test('no page takes the route name of another', () => {
  const named = allPages().filter(routeName)
  // The later of two pages with one name overwrites the earlier in the map, so the earlier one
  // gets a foreign path back and shows up here.
  expect(named.filter((path) => pagePath(routeName(path)) !== path)).toEqual([])
})

test.each([
  ['checkTask', '/pages/customCheckTask/checkTaskList'],
  ['checkTasksList', '/pages/quality/checkTasksList'],
  ['attendance', '/pages/training/myTrainingRecord'],
  ['middle', '/pages/training/middle'],
  ['completedList', '/pages/el/completedList'],
  ['commonTaskDetail', '/pages/process/common-task-detail'],
  ['/pages/login/userQrScan', '/pages/login/userQrScan'],
  ['/pages/nowhere', undefined],
  ['nowhere', undefined],
])('"%s" leads to %s', (target, path) => {
  expect(pagePath(target)).toBe(path)
})

test('a page without a route has no name', () => {
  expect(routeName('/pages/quality/taskGraphic')).toBe('')
})
