/*
 * Checks day arithmetic, reading and picking by the phone's own calendar, with the clock set where
 * the present matters. The real clock returns after each test, so that no set time reaches the
 * next one.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { addDays, addYears, parseDate, pickedAs, stampOf, today } from './dates'
import { lastDays } from '@/kit/list/lastDays'

afterEach(() => void vi.useRealTimers())

test('days go by the calendar of the phone', () => {
  // already tomorrow here, still yesterday in London
  vi.useFakeTimers({ now: new Date(2026, 2, 1, 0, 30) })
  expect(today()).toBe('2026-03-01')
  const { key } = lastDays(['createTime_begin', 'createTime_end'])
  // Seven days before 1 March 2026 is 22 February, as that month has 28 days. An empty choice sets
  // no bounds.
  expect([7, ''].map(key as (days: unknown) => unknown)).toEqual([
    { createTime_begin: '2026-02-22', createTime_end: '2026-03-01' },
    {},
  ])
})

test.each([
  ['2026-12-31', 1, '2027-01-01'],
  ['2028-03-01', -1, '2028-02-29'],
  ['2026-12-26 09:30:00', 30, '2027-01-25'],
])('%s and %i days: %s', (day, days, expected) => expect(addDays(day, days)).toBe(expected))

test('the last of February has its year', () => {
  // The 29th first rolls over to 1 March 2029; addYears sees the month change and steps back.
  expect(addYears('2028-02-29', 1)).toBe('2029-02-28')
  expect(addYears('2028-02-29', 4)).toBe('2032-02-29')
})

test('a time is read as it was written, with or without its seconds', () => {
  expect(stampOf(parseDate('2026-12-26 09:30'))).toBe('2026-12-26 09:30:00')
  expect(stampOf(parseDate('2026/1/6'))).toBe('2026-01-06 00:00:00')
})

// A text without a date starts at now. A bound moves the day but keeps the time, and seconds
// become 00.
test.each<[Parameters<typeof pickedAs>, string]>([
  [['minute'], '2026-12-26 09:30:00'],
  [['minute', '2026-01-02 03:04'], '2026-01-02 03:04:00'],
  [['minute', '2026-01-02'], '2026-01-02 00:00:00'],
  [['day', '1975-06-01 08:00:00'], '1975-06-01'],
  [['day', '长期'], '2026-12-26'],
  [['month', '2026-03-15'], '2026-03'],
  [['day', '2026-01-02', '2026-12-26'], '2026-12-26'],
  [['minute', '', undefined, '2026-12-01'], '2026-12-01 09:30:00'],
])('a picker for %j answers %s', (given, answer) => {
  vi.setSystemTime(new Date(2026, 11, 26, 9, 30, 45))
  expect(pickedAs(...given)).toBe(answer)
})
