import { toRaw, watch } from 'vue'
import { day } from '@/host/page'
import { prefill } from './changes'

/** A day or a month. A time of day is left alone: it tells when something was done or begun. */
const isDay = (value: unknown) => typeof value === 'string' && /^\d{4}-\d\d(-\d\d)?$/.test(value)

/** The fields of each form whose day the user has chosen, be it the one that stood there already. */
const chosen = new WeakMap<object, Set<string>>()

/** A day that the user has chosen stays. */
export function keepDay(data: object, field: string) {
  const fields = chosen.get(toRaw(data)) ?? new Set()
  chosen.set(toRaw(data), fields.add(field))
}

/**
 * The days that a form starts with, such as today, are reckoned anew when another day begins while it is open. Returns
 * a function that names them, each without a value: no kept input brings back an old one.
 */
export function followDay<F extends object>(data: F, start: () => F) {
  let before = { ...data }
  const unchosen = () =>
    (Object.keys(before) as (keyof F & string)[]).filter(
      (field) => isDay(before[field]) && data[field] === before[field] && !chosen.get(toRaw(data))?.has(field),
    )
  watch(day, () => {
    const fields = unchosen()
    before = { ...start() }
    prefill(data, Object.fromEntries(fields.map((field) => [field, before[field]])) as Partial<F>)
  })
  return () => Object.fromEntries(unchosen().map((field) => [field, undefined]))
}
