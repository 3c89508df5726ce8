/*
 * Checks when a task counts as belonging to the record and node that a page was opened for. Either
 * side may be missing, and a missing value never causes a mismatch.
 */
import { expect, test } from 'vitest'
import { isTaskOf } from './ownTask'
import type { NodeInfo } from './records'

const node = { dataId: 'A', taskDefKey: 'audit', records: { id: 'A' } }

test.each<[string, Partial<Record<keyof NodeInfo, unknown>>, id: string | undefined, key: string | undefined, boolean]>(
  [
    ['its record', node, 'A', undefined, true],
    ['another record', node, 'B', undefined, false],
    ['its record at another node', node, 'A', 'measure_confirm', false],
    ['its node, whatever the record', node, undefined, 'audit', true],
    ['a record with a number for an id', { ...node, dataId: null, records: { id: 7 } }, '7', 'audit', true],
    ['an id in double quotes', { ...node, dataId: '"A"', records: null }, 'A', undefined, true],
    ['a back end that leaves all of it out', { dataId: null, taskDefKey: null, records: null }, 'A', 'audit', true],
  ],
)('a page for %s', (_, of, id, key, fits) => {
  // The cast is needed because the rows hold nulls and a numeric id, which `NodeInfo` does not
  // admit; 7 has to match '7'.
  expect(isTaskOf(of as Partial<NodeInfo>, id, key)).toBe(fits)
})
