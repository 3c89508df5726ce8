const two = (value: number) => String(value).padStart(2, '0')

/** "2026-12-26", by the phone's own calendar. */
export const dayOf = (date: Date) => `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`

/** "2026-12-26 09:30:00" */
export const stampOf = (date: Date) =>
  `${dayOf(date)} ${two(date.getHours())}:${two(date.getMinutes())}:${two(date.getSeconds())}`

/** "2026-12-26 9:05" */
export const shortStampOf = (date: Date) => stampOf(date).slice(0, 16).replace(' 0', ' ')

export const today = () => dayOf(new Date())
export const now = () => stampOf(new Date())

const partsOf = (text: string) => {
  const [year = 0, month = 1, day = 1, hour = 0, minute = 0, second = 0] = (text.match(/\d+/g) ?? []).map(Number)
  return [year, month - 1, day, hour, minute, second] as const
}

/** Reads a day or a time as the phone's own, in the browsers of all phones. */
export const parseDate = (text: string) => new Date(...partsOf(text))

/** The plant's clock is 8 hours ahead of UTC all year. */
const PLANT_OFFSET = 8 * 3_600_000

/** A picked time in milliseconds since 1970. It was meant by the plant's clock, whatever the phone's is set to. */
export const toMilliseconds = (time: string) => Date.UTC(...partsOf(time)) - PLANT_OFFSET

/** Milliseconds since 1970 as the plant's time: "2026-12-26 09:30:00" */
export const fromMilliseconds = (time: number) =>
  new Date(time + PLANT_OFFSET).toISOString().slice(0, 19).replace('T', ' ')

/** A day so many days after another one. */
export function addDays(day: string, days: number): string {
  const date = parseDate(day)
  date.setDate(date.getDate() + days)
  return dayOf(date)
}

/** The same day some years later; the last of February where that year has no 29th. */
export function addYears(day: string, years: number): string {
  const date = parseDate(day)
  const month = date.getMonth()
  date.setFullYear(date.getFullYear() + years)
  if (date.getMonth() !== month) date.setDate(0)
  return dayOf(date)
}

export type DateKind = 'month' | 'day' | 'minute'

/** So much of a stored time as a field of its kind shows. */
export const shownAs = (kind: DateKind, text: string) => text.slice(0, { month: 7, day: 10, minute: 16 }[kind])

/** The value that a picker of this kind starts at: the stored time, or else now, within its bounds. */
export function pickedAs(kind: DateKind, stored?: string | null, from?: string, to?: string): string {
  let time = /^\d{4}\D\d/.test(stored ?? '') ? stampOf(parseDate(stored!)) : now()
  // bounds are days
  if (from && dayOf(parseDate(time)) < dayOf(parseDate(from))) time = dayOf(parseDate(from)) + time.slice(10)
  if (to && dayOf(parseDate(time)) > dayOf(parseDate(to))) time = dayOf(parseDate(to)) + time.slice(10)
  return shownAs(kind, time) + (kind === 'minute' ? ':00' : '')
}
