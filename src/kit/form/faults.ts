import { toRaw } from 'vue'
import { tip } from '@/kit/action/tip'

/**
 * What is wrong with a form, and the field that it is about. Of a list in it, "field.2" means its third entry and
 * "field.2.name" a row of that.
 */
export type Fault = [text: string, row?: string]

/** A place on the screen where a fault can stand. */
interface Spot {
  /** Answers whether the user can see it there. It goes once it is `mended`, or else when its field changes. */
  show(text: string, mended?: () => boolean): boolean
  hide(): void
}

const spots = new Set<{ of: object; field: string; spot: Spot }>()
const marked = new WeakMap<object, Spot>()

/** Offers a place for the faults of a field, or with '' of an entry as a whole. Answers how to take it away. */
export function offerSpot(of: object, field: string, spot: Spot) {
  const offered = { of: toRaw(of), field, spot }
  spots.add(offered)
  return () => void spots.delete(offered)
}

export const forgetFault = (form: object) => marked.get(toRaw(form))?.hide()

/** Says a fault at its field, where no message covers it and it stays until it is mended; without a field, aloud. */
export function tellFault(form: object, [text, row = '']: Fault, mended?: () => boolean) {
  const [field = '', entry, inner = ''] = row.split('.')
  const within = entry && (form as Record<string, object[] | undefined>)[field]?.[Number(entry)]
  const at = (of: object, name: string) =>
    Array.from(spots).find((one) => one.of === toRaw(of) && one.field === name && one.spot.show(text, mended))?.spot

  const spot = row && ((within && (at(within, inner) ?? at(within, ''))) || at(form, field))
  if (!spot) return tip.toast(text)
  marked.set(toRaw(form), spot)
  tip.hide()
}
