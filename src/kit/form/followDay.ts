import { toRaw, watch } from 'vue'
import { day } from '@/host/page'

/** A day or a month. A time of day is left alone: it tells when something was done or begun. */
const isDay = (value: unknown) => typeof value === 'string' && /^\d{4}-\d\d(-\d\d)?$/.test(value)

/** The fields of each form whose day the user has chosen, be it the one that stood there already. */
const chosen = new WeakMap<object, Set<string>>()

/** A day that the user has chosen stays. */
export function keepDay(data: object, field: string) {
  const fields = chosen.get(toRaw(data)) ?? new Set()
  chosen.set(toRaw(data), fields.add(field))
}

/** The days that a form starts with, such as today, are reckoned anew when another day begins while it is open. */
export function followDay<F extends object>(data: F, start: () => F) {
  let before = { ...data }
  watch(day, () => {
    const now = start()
    for (const field of Object.keys(now) as (keyof F & string)[]) {
      if (!isDay(now[field]) || data[field] !== before[field] || chosen.get(toRaw(data))?.has(field)) continue
      data[field] = now[field]
    }
    before = { ...now }
  })
}
