import { toRaw } from 'vue'
import { tip } from '@/kit/action/tip'

/**
 * What is wrong with a form, and the field that it is about. Of a list in it, "field.2" means its third entry and
 * "field.2.name" a row of that.
 */
export type Fault = [text: string, row?: string]

/** A place on the screen where a validation message can be shown. */
interface Spot {
  /**
   * Shows the message and returns whether it is visible. It is hidden once `mended` holds, or else when the field
   * changes.
   */
  show(text: string, mended?: () => boolean): boolean
  hide(): void
}

const spots = new Set<{ of: object; field: string; spot: Spot }>()
const marked = new WeakMap<object, Spot>()

/** Registers the place for a field's messages, or with '' for a whole entry's. Returns the function that removes it. */
export function offerSpot(of: object, field: string, spot: Spot) {
  const offered = { of: toRaw(of), field, spot }
  spots.add(offered)
  return () => void spots.delete(offered)
}

/** Whether a field has a place of its own on the screen. */
export const isOnScreen = (form: object, field: string) =>
  Array.from(spots).some((one) => one.of === toRaw(form) && one.field === field)

export const forgetFault = (form: object) => marked.get(toRaw(form))?.hide()

/**
 * Shows a validation message at its field, where it stays until the field is corrected. Without a field it is a toast.
 */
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
