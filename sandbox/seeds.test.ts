/*
 * Reseeds the stores under a faked clock, gathers the date strings of their rows together with
 * their columns, and expects none outside the planned columns to lie after that clock. The real
 * clock returns after each test.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { stamp } from './core/clock'
import { stores } from './core/records'
import { reset } from './index'

/** The columns that hold a plan or a deadline. Any other date tells what has happened. */
const planned = new Set(
  `startDate endDate startTime endTime planStartTime planEndTime planDate planEndDate planCompletionTime day
  termVaildStart termVaildEnd validEndTime validDate expirationDate reviewDate rectifyDate expectedFinishDate
  drillPlanStartDate trainingStartTime trainingEndTime signInStartTime signInEndTime start_day stop_time`.split(/\s+/),
)

/** Every date in a value, each with its column. */
function datesIn(value: unknown, column = ''): [column: string, date: string][] {
  if (typeof value === 'string') return /^\d{4}-\d\d-\d\d/.test(value) ? [[column, value]] : []
  // Entries keep the column of their array, so a list of dates under a planned column is exempt
  // too.
  if (Array.isArray(value)) return value.flatMap((entry) => datesIn(entry, column))
  return value && typeof value === 'object' ? Object.entries(value).flatMap(([key, field]) => datesIn(field, key)) : []
}

afterEach(() => vi.useRealTimers())

test.each(['2027-01-01T00:00:00', '2027-03-01T03:10:00', '2027-06-15T08:15:00', '2027-12-31T23:59:59'])(
  'nothing that has happened lies in the future when the back end starts at %s',
  (start) => {
    // The clock must be set before the reset, since the seeds take their dates from it.
    vi.useFakeTimers({ now: new Date(start), toFake: ['Date'] })
    reset()
    const happened = datesIn(stores.map(({ rows }) => rows)).filter(([column]) => !planned.has(column))
    // Without this, finding no dates at all would pass.
    expect(happened).not.toEqual([])
    // Compared as text, which works because the year comes first.
    expect(happened.filter(([, date]) => date > stamp())).toEqual([])
  },
)
