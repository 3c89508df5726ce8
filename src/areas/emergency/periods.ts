import { addDays, dayOf, stampOf } from '@/kit/dates'
import { lastDays } from '@/kit/list/lastDays'
import type { Filter } from '@/kit/list/usePagedList'

/** Here today counts as one of the days: "7天内" is today and the six days before it. */
const firstDay = (days: number, now: Date) => addDays(dayOf(now), 1 - days)

/** Plans are filtered by the moment of their revision; without a period both bounds go out empty. */
export const revisedWithin = (days: number | '', now = new Date()) => ({
  fixDate_begin: days && firstDay(days, now) + stampOf(now).slice(10),
  fixDate_end: days && stampOf(now),
})

/** Drills are filtered by their planned day; without a period no bound goes out. */
export const plannedWithin = (days: number | '', now = new Date()) =>
  days ? { drillPlanStartDate_begin: firstDay(days, now), drillPlanStartDate_end: dayOf(now) } : {}

/** The filter "时间", sent as one of the above. */
export const period = (key: typeof revisedWithin | typeof plannedWithin): Filter => ({ ...lastDays(''), key })
