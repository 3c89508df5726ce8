import { store } from '@/platform/store'
import { isPhone } from '@/platform/system'
import { unsent } from '@/platform/unsent'
import { START } from './guard'
import { setAside, type SavedPage } from './setAside'
import { allPages, reopen, writeEntry } from './stack'

interface UnderWay {
  since: number
  pages: (SavedPage & { position: number })[]
}

const savePages = (): UnderWay['pages'] =>
  allPages().map((page) => Object.assign({}, page, { input: unsent.pack(page.key) }))

/** An app that was closed for longer than this starts afresh. */
const HALF_AN_HOUR = 30 * 60_000

/**
 * A phone that is short of memory closes the app while the camera is open, so input is saved when the app is hidden, and
 * whenever it changes after that: a photo may arrive, a report may have been sent.
 */
export function saveWhenHidden() {
  if (!isPhone) return
  function save() {
    const pages = savePages()
    if (document.hidden && pages.some(({ input }) => input.length)) store.set('underWay', { since: Date.now(), pages })
    else store.remove('underWay')
  }
  document.addEventListener('visibilitychange', save)
  unsent.changed = () => document.hidden && save()
}

/** Puts the pages and their input back where they were, before the first one opens. */
export function restoreOnStart() {
  const saved = store.get<UnderWay>('underWay')
  store.remove('underWay')
  // an earlier version of the app gave its pages no keys
  if (!saved?.pages[0]?.key || Date.now() - saved.since > HALF_AN_HOUR) return
  saved.pages.forEach(({ input, ...page }, at) => {
    unsent.unpack(input)
    writeEntry(at ? 'pushState' : 'replaceState', page)
  })
}

/**
 * Saves the open pages with their input when a session expires, for the same person's next one, or when a tapped
 * notification closes them.
 */
export const setPagesAside = () => setAside.add(savePages().filter(({ address }) => !address.startsWith(START)))

/** Opens pages that were set aside above the start page, as they were left. Returns whether there were any. */
export function restoreInput(): boolean {
  const pages = setAside.take()
  if (pages.length) void reopen(pages)
  return pages.length > 0
}
