/*
 * Checks where a tap on a waiting task leads and which tasks count as still to be taken. Each case
 * changes a few fields of one ordinary task and hands `routeOf` a fixed review status.
 * `isUnclaimed` is then asked about tasks built the same way.
 */
import { expect, test, vi } from 'vitest'
import type { WaitTask } from './records'
import { isUnclaimed, routeOf } from './routing'

// `iframeHeight` reads the window when a route is built, so the stub has to stand before the cases
// run: 700 - 50 gives the 650px expected below.
vi.stubGlobal('window', { innerHeight: 700 })

const task = (of: Partial<WaitTask>): WaitTask => ({
  taskId: 'T',
  taskDefKey: 'node',
  flowKey: 'other',
  taskName: '审核',
  taskTitle: '标题',
  businessKey: 'B',
  processInstanceId: 'P',
  taskAssigneeId: '1001',
  htDescribe: '',
  startUserName: '',
  createTime: '',
  ...of,
})

const owned = { iframeHeight: '650px', instanceId: 'P', businessKey: 'B', taskId: 'T' }

test.each<[string, Partial<WaitTask>, unknown, object]>([
  [
    'measures to confirm, even while nobody has the task',
    { taskDefKey: 'measure_confirm', taskAssigneeId: '', flowKey: 'process_dhzy' },
    0,
    { kind: 'open', to: '/subPages/specialWork/processHandling', params: { taskId: 'T' } },
  ],
  ['a member’s correction', { flowKey: 'hazardP2', taskName: '组员修改' }, 0, { kind: 'tell' }],
  ['a refused supervision at its leader', { flowKey: 'hazardP2', taskName: '组长审核' }, '5', { kind: 'tell' }],
  [
    'a refused supervision elsewhere',
    { flowKey: 'hazardP2', taskName: '科长审核' },
    5,
    { kind: 'replace', to: 'superviseTaskDetail', params: { ...owned, flowKey: 'hazardP2' } },
  ],
  [
    'a report that came back',
    { flowKey: 'task1003', taskName: '提报' },
    0,
    { kind: 'open', to: '/pages/checkTask/checkTaskSubmission', params: { tid: 'B' } },
  ],
  [
    'a hidden trouble that several may rectify',
    { flowKey: 'task1003', taskName: '整改', taskAssigneeId: '' },
    0,
    { kind: 'replace', to: 'myTaskDetail', params: { ...owned, flowKey: 'task1003' } },
  ],
  ['a quality task of a group', { flowKey: 'quality1001', taskAssigneeId: '' }, 0, { kind: 'open' }],
  [
    'any other task',
    {},
    0,
    {
      kind: 'replace',
      to: 'commonTaskDetail',
      params: { iframeHeight: '650px', taskId: 'T', instanceId: 'P', processName: '标题' },
    },
  ],
  [
    'a group’s task, whose key only looks like a hidden trouble’s',
    { flowKey: 'task1011', taskAssigneeId: '' },
    0,
    { kind: 'claim' },
  ],
])('opens %s', async (_, of, reviewStatus, route) => {
  // `toMatchObject` compares only what a case names, so `{ kind: 'tell' }` accepts any text. The
  // status comes once as '5' and once as 5, because `routeOf` compares it with `==`.
  expect(await routeOf(task(of), async () => reviewStatus)).toMatchObject(route)
})

test('marks what a group may still take', () => {
  expect(isUnclaimed(task({ taskAssigneeId: '' }))).toBe(true)
  expect(isUnclaimed(task({}))).toBe(false)
  // `isUnclaimed` looks for the exact key in a set, which holds 'task1011'; `routeOf` looks for
  // 'task100' inside the key and so answers 'claim' for this same task.
  expect(isUnclaimed(task({ flowKey: 'task1011', taskAssigneeId: '' }))).toBe(false)
})
