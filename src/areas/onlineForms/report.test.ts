/*
 * Checks how the rows chosen in a report are turned into values for the opener's fields, and which
 * columns count as asked for.
 */
import { expect, test } from 'vitest'
import { isWanted, reportAnswer } from './report'

/**
 * The null unit shows that an absent value still holds its place: the two rows give ",炼铁厂", so
 * positions keep matching the rows.
 */
const rows = [
  { id: '1', name: '大修', code: 'P1', unit: null },
  { id: '2', name: '技改', code: 'P2', unit: '炼铁厂' },
]

test.each([
  [
    'each field gets its column of all rows',
    'name,id',
    'projectName,projectId',
    { projectName: '大修,技改', projectId: '1,2' },
  ],
  ['a column that nobody takes stays behind', 'name,id', 'projectName', { projectName: '大修,技改' }],
  [
    'a field without a column gets an empty part for each row',
    'name',
    'projectName,more',
    { projectName: '大修,技改', more: ',' },
  ],
  ['an absent value counts as empty', 'unit', 'unit', { unit: ',炼铁厂' }],
])('%s', (_, ogn, dest, answer) => {
  expect(reportAnswer({ ogn, dest }, rows)).toEqual(answer)
})

test('shows what was asked for, and everything where nothing was', () => {
  expect(isWanted('project_name,project_code', 'project_name')).toBe(true)
  expect(isWanted('project_name,project_code', 'project_type')).toBe(false)
  // Without a list of wanted keys there is no restriction.
  expect(isWanted(undefined, 'project_type')).toBe(true)
})
