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

interface SetAside {
  since: number
  pages: SavedPage[]
}

function read(): SavedPage[] {
  const { since = 0, pages = [] } = store.get<Partial<SetAside>>(SET_ASIDE) ?? {}
  // an earlier version of the app gave its pages no keys
  return Date.now() - since < A_WEEK ? pages.filter(({ key }) => key) : []
}

const write = (pages: SavedPage[]) => store.set(SET_ASIDE, { since: Date.now(), pages } satisfies SetAside)

const isTyped = ({ input }: SavedPage) => input.some(([key]) => !key.includes(` ${NOTE} `))

/** A number that only makes an address unique is no part of the name. */
const nameOf = ({ address, handed }: Opened) => JSON.stringify([fromAddress(address), handed])

/** The pages that were closed without their user having left them. They come back with the start page. */
export const setAside = {
  /** Adds pages above those that were set aside before, up to the last one in which something was typed. */
  add(pages: SavedPage[]) {
    const typed = pages.slice(0, pages.map(isTyped).lastIndexOf(true) + 1)
    if (typed.length) write([...read(), ...typed])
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
    const page = pages.find((one) => isTyped(one) && nameOf(one) === nameOf(opened))
    if (!page) return undefined
    unsent.unpack(page.input)
    write(pages.filter((one) => one !== page))
    return page.key
  },

  /** Takes them all, to be opened again. None where nothing is left to be sent. */
  take(): SavedPage[] {
    const pages = read()
    store.remove(SET_ASIDE)
    if (!pages.some(isTyped)) return []
    for (const { input } of pages) unsent.unpack(input)
    return pages
  },
}
