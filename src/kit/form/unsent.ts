import { getCurrentInstance, onScopeDispose, watch } from 'vue'
import { usePage } from '@/host/page'
import { NOTE, unsent } from '@/platform/unsent'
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

/** Keeps a note of the page's own over a reload, such as the role that its user has chosen. It is no input. */
export function keepNote(data: object) {
  const key = useUnsentKey(`${NOTE} ${Object.keys(data).join()}`)
  Object.assign(data, unsent.get(key))
  watch(data, () => unsent.set(key, data), { deep: true })
}

interface Keeping<T> {
  /** The stored record that the input belongs to: it has to load first, so that the input wins. */
  from?: Loaded<any>
  /** What is kept; undefined where nothing was entered. */
  pack: () => T | undefined
  unpack: (packed: T) => void
}

/** Keeps input over a reload, until it is sent or its component has closed. */
export function keepUnsent<T extends object = object>(data: object, of: Partial<Keeping<T>> = {}): { forget(): void } {
  const { from, pack = () => data, unpack = (packed) => void Object.assign(data, packed) } = of
  const key = useUnsentKey(Object.keys(data).join())
  const kept = unsent.get(key) as T | undefined
  let isReady = false
  watch(
    () => !from || from.ready,
    (ready) => {
      if (ready && !isReady && kept) unpack(kept)
      isReady ||= ready
    },
    { immediate: true },
  )
  const forget = () => unsent.remove(key)
  watch(
    data,
    () => {
      const packed = isReady && pack()
      if (packed) unsent.set(key, packed)
      else if (isReady) forget()
    },
    { deep: true },
  )
  return { forget }
}

export const lookKey = (position: number) => `look ${position}`

/** Whether the form below opened this page only to let the user check whether a write had arrived. */
export const isLook = ({ position }: { position: number }) => !!unsent.get(lookKey(position))
