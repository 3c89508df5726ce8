/*
 * Checks in both directions that the seeded tasks, the flows and the client's list of forms agree,
 * on data that is reset before each test.
 */
import { beforeEach, expect, test } from 'vitest'
import { allTaskForms, taskForm } from '@/areas/workflow/forms'
import { allFlows } from './core/flows'
import { reset, sampleTasks } from './index'

beforeEach(reset)

test('every form that a task can name is shown by a seeded task', () => {
  // a form may go by two names
  const shown = new Set(sampleTasks({ pastMeasures: true }).map(({ form }) => taskForm(form ?? '')))
  expect(allTaskForms().filter((name) => !shown.has(taskForm(name)))).toEqual([])
})

test('every form that a flow or one of its nodes names is known to the client', () => {
  const named = [...allFlows(), ...allFlows().flatMap(({ nodes }) => nodes)].map(({ form }) => form)
  // Only the last segment of a path is looked up, and entries without a form are skipped.
  expect(named.filter((path) => path && !taskForm(path.split('/').pop()!))).toEqual([])
})
