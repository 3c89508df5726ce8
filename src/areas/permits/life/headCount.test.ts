/*
 * Feeds hand-made lists to `isListed` and `isListedTwice`, which compare the entries like a sent
 * change with `before`, the number of such entries that preceded it.
 */
import { expect, test, vi } from 'vitest'
import { isListed, isListedTwice } from './headCount'

// `entriesAlike` drops entries whose `createBy` is another name, so the colleague's "1003" below
// is not counted.
vi.mock('@/service/session', () => ({ me: () => ({ username: '1021' }) }))

// the back end does not say whose these are
test.each<[string, before: number, times: (string | null)[], boolean]>([
  ['its repeat', 0, ['09:00:02', '09:00:01'], true],
  ['its repeat after an earlier entry', 1, ['09:00:02', '09:00:01', '08:59:50'], true],
  ['nothing but an earlier entry', 1, ['09:00:01', '08:59:50'], false],
  ['others, later', 0, ['09:05:10', '09:05:00', '09:00:01'], false],
  ['one that has no time either', 0, [null, null], true],
])('beside a change of the head count stands %s', (_, before, times, isTwice) => {
  const change = { changeType: 1, changeNum: 1 }
  const list = times.map((time) => ({ ...change, currentCount: 0, createTime: time && `2026-12-26 ${time}` }))
  // With `before` 1, the sorted times lose 08:59:50, and 09:00:01 and 09:00:02 remain, one second
  // apart. From 09:00:01 to 09:05:00 is over a minute, hence no repeat.
  expect(isListedTwice({ currentCount: 0, list }, { mainId: '1', change, before })).toBe(isTwice)
})

test.each<[string, by: (string | null)[], boolean | undefined]>([
  ['the user’s own', ['1021', '1021'], true],
  ['a colleague’s', ['1003', '1021'], false],
  ['nobody’s', [null, null], undefined],
])('a new entry that is %s tells whether a change without an answer arrived: %s, %s', (_, by, arrived) => {
  const change = { changeType: 1, changeNum: 1 }
  const list = by.map((createBy) => ({ ...change, currentCount: 0, createBy }))
  expect(isListed({ currentCount: 0, list }, { mainId: '1', change, before: 1 })).toBe(arrived)
})
