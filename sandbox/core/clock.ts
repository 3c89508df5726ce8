/** The time that everything here goes by. A test may set it. */
let offset = 0

export const clock = {
  set: (to?: Date) => (offset = to ? to.getTime() - Date.now() : 0),
  /** Runs something with the clock set back, so that seeds can have a past. */
  during(time: string, run: () => void) {
    const before = offset
    clock.set(new Date(time.replace(' ', 'T')))
    run()
    offset = before
  },
}

export const now = () => new Date(Date.now() + offset)

const two = (value: number) => String(value).padStart(2, '0')

/** "2026-12-26 09:30:00", as records keep times. */
export const stamp = (date = now()) =>
  `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())} ` +
  `${two(date.getHours())}:${two(date.getMinutes())}:${two(date.getSeconds())}`

/** A time so many days from today: `at(-2, '14:30')`. */
export function at(days: number, time = '08:00'): string {
  const date = now()
  date.setDate(date.getDate() + days)
  return `${stamp(date).slice(0, 10)} ${time}:00`
}

/** A day from today on, without a time. */
export const day = (days = 0) => at(days).slice(0, 10)

/** `at` for what has happened already: a time of today that is still to come becomes the day's first second. */
export const past = (days: number, time?: string) => (at(days, time) <= stamp() ? at(days, time) : at(days, '00:00'))
