import { getCurrentInstance, onScopeDispose, watch } from 'vue'
import { usePage } from '@/host/page'
import { setAside } from '@/host/setAside'
import type { Page } from '@/host/stack'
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

/** What a component keeps over a reload of its page, until it closes. */
export function useUnsent<T extends object>(what: string) {
  const page = usePage()
  const kind = `${page.key} ${getCurrentInstance()?.type.__name} ${what} ${subject()}`
  let nth = 1
  while (open.has(`${kind} ${nth}`)) nth++
  const key = `${kind} ${nth}`
  open.add(key)
  onScopeDispose(() => {
    open.delete(key)
    unsent.remove(key)
  })
  return {
    get: () => unsent.get(key) as T | undefined,
    set(data: T) {
      if (page.isOpen) unsent.set(key, data)
      // a photo or a write may arrive while its page is being closed, or after that
      setAside.change(key, data)
    },
    remove() {
      unsent.remove(key)
      setAside.change(key)
    },
  }
}

/** Keeps a note of the page's own over a reload, such as the role that its user has chosen. It is no input. */
export function keepNote(data: object) {
  const kept = useUnsent(`${NOTE} ${Object.keys(data).join()}`)
  Object.assign(data, kept.get())
  watch(data, () => kept.set(data), { deep: true })
}

interface Keeping<T> {
  /** The stored record that the input belongs to: it has to load first, so that the input wins. */
  from?: Loaded<any>
  /** What is kept; undefined where nothing was entered. */
  pack: () => T | undefined
  unpack: (packed: T) => void
}

/** Keeps input over a reload, until it is sent or its component has closed. */
export function keepUnsent<T extends object = object>(data: object, of: Partial<Keeping<T>> = {}) {
  const { from, pack = () => data as T, unpack = (packed) => void Object.assign(data, packed) } = of
  const store = useUnsent<T>(Object.keys(data).join())
  const kept = store.get()
  let isReady = false
  watch(
    () => !from || from.ready,
    (ready) => {
      if (ready && !isReady && kept) unpack(kept)
      isReady ||= ready
    },
    { immediate: true },
  )
  function keep() {
    const packed = isReady && pack()
    if (packed) store.set(packed)
    else if (isReady) store.remove()
  }
  watch(data, keep, { deep: true })
  return { keep, forget: store.remove }
}

const lookKey = ({ key }: Pick<Page, 'key'>) => `${key} ${NOTE} look`

/** Marks a page that a form has opened only to let its user check whether a write had arrived. */
export const markLook = (page: Page) => unsent.set(lookKey(page), {})
export const isLook = (page: Page) => !!unsent.get(lookKey(page))
