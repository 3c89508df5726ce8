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

/** Reads a day or a time as the phone's own, in the browsers of all phones. */
export function parseDate(text: string): Date {
  const [year = 0, month = 1, day = 1, hour = 0, minute = 0, second = 0] = (text.match(/\d+/g) ?? []).map(Number)
  return new Date(year, month - 1, day, hour, minute, second)
}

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
