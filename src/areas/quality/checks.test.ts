/*
 * Pins down which items count as open, the text of their verdict, the wording of a frequency and
 * the short date stamp. The casts let string codes in where the type wants numbers.
 */
import { expect, test } from 'vitest'
import { shortStampOf } from '@/kit/dates'
import { isOpen, frequencyText, verdictOf } from './checks'
import type { QualityCheckItem } from './records'

// Both comparisons are strict: the status '1' leaves the third item closed, and the evaluation '2'
// finds no verdict in the last.
test.each([
  [{ id: '1', status: 1 }, true, ''],
  [{ status: 1 }, false, ''],
  [{ id: '1', status: '1', evaluation: 1 }, false, '符合'],
  [{ id: '1', status: 2, evaluation: 2 }, false, '不符合'],
  [{ id: '1', status: 2, evaluation: '2' }, false, ''],
])('the item %j: open %s, found "%s"', (item, open, verdict) => {
  expect([isOpen(item as QualityCheckItem), verdictOf(item as QualityCheckItem)]).toEqual([open, verdict])
})

test('a single period is not counted', () => {
  expect([1, 3].map((frequency) => frequencyText({ frequency }, '月'))).toEqual(['1 次/ 月', '1 次/ 3月'])
})

test.each([
  [9, '2027-01-05 9:05'],
  [0, '2027-01-05 0:05'],
  [10, '2027-01-05 10:05'],
])('the hour %s alone goes without a leading zero', (hour, text) => {
  expect(shortStampOf(new Date(2027, 0, 5, hour, 5))).toBe(text)
})
