/*
 * Pins the clock to check both period filters: bounds that count today, and what goes out without
 * a period.
 */
import { expect, test } from 'vitest'
import { plannedWithin, revisedWithin } from './periods'

/**
 * Months count from zero, so 2 is March; seven days back to 27 February cross a month's end.
 */
const now = new Date(2027, 2, 5, 0, 7, 9)

test.each([
  [7, '2027-02-27'],
  [30, '2027-02-04'],
])('%i days, today included, begin on %s', (days, first) => {
  expect(plannedWithin(days, now)).toEqual({ drillPlanStartDate_begin: first, drillPlanStartDate_end: '2027-03-05' })
  expect(revisedWithin(days, now)).toEqual({ fixDate_begin: `${first} 00:07:09`, fixDate_end: '2027-03-05 00:07:09' })
})

test('without a period plans send empty bounds, and drills none', () => {
  expect(revisedWithin('')).toEqual({ fixDate_begin: '', fixDate_end: '' })
  expect(plannedWithin('')).toEqual({})
})
