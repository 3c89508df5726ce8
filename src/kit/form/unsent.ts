import { getCurrentInstance, onScopeDispose, watch } from 'vue'
import { usePage } from '@/host/page'
import { unsent } from '@/platform/unsent'
import type { Loaded } from '@/kit/record/useLoaded'

/** The forms that are open, by page and fields: two of a kind on one page are told apart by their order. */
const open = new Set<string>()

/** What tells the forms of one kind on a page apart: the ids that their components were given. */
const subject = () =>
  Object.values(getCurrentInstance()?.props ?? {})
    .map((given) => (given as { id?: unknown } | undefined)?.id ?? given)
    .filter((id) => typeof id === 'string' || typeof id === 'number')
    .join()

/** Under what a component keeps something over a reload of its page. What is kept there ends with the component. */
export function useUnsentKey(what: string): string {
  const { position, address } = usePage()
  // the page comes first: input that was set aside finds it by that
  const kind = `${position} ${address} ${getCurrentInstance()?.type.__name} ${what} ${subject()}`
  let nth = 1
  while (open.has(`${kind} ${nth}`)) nth++
  const key = `${kind} ${nth}`
  open.add(key)
  onScopeDispose(() => {
    open.delete(key)
    unsent.remove(key)
  })
  return key
}

/**
 * Keeps a form's input over a reload of its page. It ends with the form, and once the form was sent. Input goes over
 * what a stored record brings, so it waits for that.
 */
export function keepUnsent(data: object, from?: Loaded<any>, unkept: string[] = []): { forget(): void } {
  const key = useUnsentKey(Object.keys(data).join())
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
  const leftOut = Object.fromEntries(unkept.map((field) => [field, undefined]))
  watch(data, () => settled && unsent.set(key, { ...data, ...leftOut }), { deep: true })

  return { forget: () => unsent.remove(key) }
}

export const lookKey = (position: number) => `look ${position}`

/** Whether a page was opened for a look from the form below it, which waits for the user to come back. */
export const isLook = ({ position }: { position: number }) => !!unsent.get(lookKey(position))
