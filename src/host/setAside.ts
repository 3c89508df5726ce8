import { shallowReactive } from 'vue'
import { store } from '@/platform/store'
import { asText, NOTE, SET_ASIDE, unsent, type Packed } from '@/platform/unsent'
import { A_WEEK } from '@/platform/unsentFiles'
import { fromAddress } from './address'

/** What a page was opened with. */
interface Opened {
  address: string
  handed?: unknown
}

/** A page as it is kept while it is closed, with what was typed in it. */
export interface SavedPage extends Opened {
  key: string
  input: Packed[]
}

interface PageSetAside extends SavedPage {
  /** When it was closed. Pages that were closed together come back together. */
  since: number
}

// an earlier version of the app kept them otherwise
const read = () =>
  Array.from(store.get<PageSetAside[]>(SET_ASIDE) ?? []).filter(({ since }) => Date.now() - since < A_WEEK)

const isTyped = ({ input }: SavedPage) => input.some(([key]) => !key.includes(` ${NOTE} `))

const upToLastTyped = <P extends SavedPage>(pages: P[]) => pages.slice(0, pages.map(isTyped).lastIndexOf(true) + 1)

const write = (pages: PageSetAside[]) => (pages.some(isTyped) ? store.set(SET_ASIDE, pages) : store.remove(SET_ASIDE))

/** A number that only makes an address unique is no part of the name. */
const nameOf = ({ address, handed }: Opened) => JSON.stringify([fromAddress(address), handed])

/** The pages whose input is being sent, by their keys: until that ends, nobody knows whether it has to come back. */
export const submitting = shallowReactive(new Set<string>())

export async function whileSubmitting<T>(page: { key: string }, run: () => Promise<T>): Promise<T> {
  submitting.add(page.key)
  try {
    return await run()
  } finally {
    submitting.delete(page.key)
  }
}

const isWaiting = (page: SavedPage) => isTyped(page) && !submitting.has(page.key)

/** The pages that were closed without their user having left them. They come back with the start page. */
export const setAside = {
  /** Adds the pages up to the last one in which something was typed. */
  add(pages: SavedPage[]) {
    const since = Date.now()
    write([...read(), ...upToLastTyped(pages).map((page) => Object.assign({}, page, { since }))])
  },

  /** Where a submit goes on without its page: changes what is kept for it, or removes it once it has arrived. */
  change(key: string, data?: object) {
    const pages = read()
    const page = pages.find((one) => key.startsWith(`${one.key} `))
    if (!page) return
    page.input = page.input.filter(([name]) => name !== key)
    if (data) page.input.push([key, asText(data)])
    write(pages.filter((one) => one !== page || isTyped(one)))
  },

  /** Gives back what was typed in the page that is opened now, and returns its key. */
  reclaim(opened: Opened): string | undefined {
    const pages = read()
    const page = pages.find((one) => isWaiting(one) && nameOf(one) === nameOf(opened))
    if (!page) return undefined
    unsent.unpack(page.input)
    write(pages.filter((one) => one !== page))
    return page.key
  },

  /** Takes those that were closed last, to be opened again. The others wait until the user is back on the start page. */
  take(): SavedPage[] {
    const pages = read()
    const since = pages.filter(isWaiting).pop()?.since
    const isTaken = (page: PageSetAside) => page.since === since && !submitting.has(page.key)
    const taken = upToLastTyped(pages.filter(isTaken))
    write(pages.filter((page) => !isTaken(page)))
    for (const { input } of taken) unsent.unpack(input)
    return taken
  },
}
