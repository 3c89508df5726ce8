import { getCurrentInstance, onScopeDispose, watch } from 'vue'
import { usePage } from '@/host/page'
import { unsent } from '@/platform/unsent'
import type { Loaded } from '@/kit/record/useLoaded'

/** The forms that are open, by page and fields: two of a kind on one page are told apart by their order. */
const open = new Set<string>()

/** The ids among the component's props: they tell forms of one kind on a page apart. */
const subject = () =>
  Object.values(getCurrentInstance()?.props ?? {})
    .map((given) => (given as { id?: unknown } | undefined)?.id ?? given)
    .filter((id) => typeof id === 'string' || typeof id === 'number')
    .join()

/** The key under which a component keeps a value over a reload of its page. The value is removed with the component. */
export function useUnsentKey(what: string): string {
  const { position, address } = usePage()
  // the page comes first in the key: input that was set aside finds its page by it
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
 * Keeps a form's input over a reload, until the form is sent or closed. If the form edits a stored record, the input is
 * restored after that has loaded, so that it wins.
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

/** Whether the form below opened this page only to let the user check whether a write had arrived. */
export const isLook = ({ position }: { position: number }) => !!unsent.get(lookKey(position))
