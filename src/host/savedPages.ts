import { store } from '@/platform/store'
import { isPhone } from '@/platform/system'
import { NOTE, SET_ASIDE, unsent } from '@/platform/unsent'
import { A_WEEK } from '@/platform/unsentFiles'
import { START } from './guard'
import { pages, reopen, top } from './stack'

interface SavedPages {
  since: number
  input: ReturnType<typeof unsent.pack>
  pages: { address: string; position: number; handed: unknown }[]
}

/** The pages that were restored at the start. Those below the top one open only when the user comes back to them. */
let restored: SavedPages['pages'] = []

const snapshot = (): SavedPages => ({
  since: Date.now(),
  input: unsent.pack(),
  pages: [
    ...restored.filter(({ position }) => position < pages[0]!.position),
    ...pages.map(({ address, position, given }) => ({ address, position, handed: given() })),
  ],
})

/** An app that was closed for longer than this starts afresh. */
const HALF_AN_HOUR = 30 * 60_000

/** A phone that is short of memory closes the app while the camera is open, so input is saved when the app is hidden. */
export function saveWhenHidden() {
  if (!isPhone) return
  document.addEventListener('visibilitychange', () => {
    const saved = snapshot()
    if (document.hidden && saved.input.length) store.set('underWay', saved)
    else store.remove('underWay')
  })
}

/** Puts the pages and their input back where they were, before the first one opens. */
export function restoreOnStart() {
  const saved = store.get<SavedPages>('underWay')
  store.remove('underWay')
  if (!saved || Date.now() - saved.since > HALF_AN_HOUR) return
  unsent.unpack(saved.input)
  restored = saved.pages
  saved.pages.forEach(({ address, position, handed }, at) =>
    history[at ? 'pushState' : 'replaceState']({ position, handed }, '', `#${address}`),
  )
}

/** Saves the open pages and their input when a session expires, for the same person's next one. */
export function saveForNextSession() {
  const { since, input, pages: open } = snapshot()
  // after a reload the pages below are known only from the keys of their input
  const typedIn = input.flatMap(([key]) => {
    const [, position, address] = /^(\d+) (\S+)/.exec(key) ?? []
    return address && !key.includes(` ${NOTE} `) ? [{ address, position: Number(position), handed: undefined }] : []
  })
  const last = Math.max(...typedIn.map(({ position }) => position))
  const byPosition = new Map([...typedIn, ...open].map((page) => [page.position, page]))
  const former = Array.from(byPosition.values())
    .filter(({ position, address }) => position <= last && !address.startsWith(START))
    .sort((one, other) => one.position - other.position)
  if (former.length) store.set(SET_ASIDE, { since, input, pages: former } satisfies SavedPages)
}

/** Opens the pages of the expired session above the start page, as they were left. Returns whether there were any. */
export function restoreInput(): boolean {
  const saved = store.get<SavedPages>(SET_ASIDE)
  store.remove(SET_ASIDE)
  if (!saved || Date.now() - saved.since > A_WEEK) return false
  for (const [at, { position }] of saved.pages.entries()) {
    const own = saved.input.filter(([key]) => key.startsWith(`${position} `))
    unsent.unpack(own.map(([key, text]) => [key.replace(/^\d+/, String(top.value!.position + at + 1)), text]))
  }
  void reopen(saved.pages)
  return true
}
