import { expect, test } from 'vitest'
import { allPages, allRoutes, pagePath, routeName } from './pages'

test('every page has an address, and every route name leads to one page', () => {
  expect(new Set(allPages()).size).toBe(361)
  const routes = allRoutes()
  expect(routes).toHaveLength(354)
  expect(new Set(routes.map(([, path]) => path)).size).toBe(354)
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
