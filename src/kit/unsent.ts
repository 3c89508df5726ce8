import { getCurrentInstance, onScopeDispose, watch } from 'vue'
import { usePage } from '@/host/page'
import { unsent } from '@/platform/unsent'
import type { Loaded } from './loaded'

/** The forms that are open, by page and fields: two of a kind on one page are told apart by their order. */
const open = new Set<string>()

/** What tells the forms of one kind on a page apart: the ids that their components were given. */
const subject = () =>
  Object.values(getCurrentInstance()?.props ?? {})
    .map((given) => (given as { id?: unknown } | undefined)?.id ?? given)
    .filter((id) => typeof id === 'string' || typeof id === 'number')
    .join()

/**
 * Keeps a form's input over a reload of its page. It ends with the form, and once the form was sent. Input goes over
 * what a stored record brings, so it waits for that.
 */
export function keepUnsent(data: object, from?: Loaded<any>): { forget(): void } {
  const { position, address } = usePage()
  const kind = `${position} ${address} ${Object.keys(data).join()} ${subject()}`
  let nth = 1
  while (open.has(`${kind} ${nth}`)) nth++
  const key = `${kind} ${nth}`
  open.add(key)

  const before = unsent.get(key)
  let settled = !from || from.ready
  Object.assign(data, before)
  if (from && !settled) {
    const stop = watch(
      () => from.ready,
      () => {
        stop()
        Object.assign(data, before)
        settled = true
      },
    )
  }
  watch(data, () => settled && unsent.set(key, data), { deep: true })

  const forget = () => unsent.remove(key)
  onScopeDispose(() => {
    open.delete(key)
    forget()
  })
  return { forget }
}
