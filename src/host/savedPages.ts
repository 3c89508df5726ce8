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

/** The pages that were restored. Those below the top one open only when the user comes back to them. */
let restored: SavedPages['pages'] = []

function snapshot(): SavedPages {
  const open = pages.map(({ address, position, given }) => ({ address, position, handed: given() }))
  const isUnopened = ({ position }: { position: number }) =>
    position < top.value!.position && !open.some((page) => page.position === position)
  return {
    since: Date.now(),
    input: unsent.pack(),
    pages: [...restored.filter(isUnopened), ...open].sort((one, other) => one.position - other.position),
  }
}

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

type Pages = Pick<SavedPages, 'pages' | 'input'>

/** Moves pages to the positions from `first` on, with their input. */
function placeAt(first: number, { pages: saved, input }: Pages): Pages {
  const places = new Map(saved.map(({ position }, nth) => [`${position}`, first + nth]))
  return {
    pages: saved.map((page, nth) => Object.assign({}, page, { position: first + nth })),
    input: input.flatMap(([key, text]) => {
      const [position, ...rest] = key.split(' ')
      const place = places.get(position!)
      return place === undefined ? [] : [[[place, ...rest].join(' '), text] as const]
    }),
  }
}

/** The pages that were set aside and are not restored yet. */
function getSetAside() {
  const saved = store.get<SavedPages>(SET_ASIDE)
  return saved && Date.now() - saved.since < A_WEEK ? saved : undefined
}

/**
 * Saves the open pages and their input when a session expires, for the same person's next one, or when a tapped
 * notification closes them. What was set aside before stays below them.
 */
export function setPagesAside() {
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
  if (!former.length) return
  const earlier = getSetAside()
  const added = placeAt(earlier?.pages.length ?? 0, { pages: former, input })
  store.set(SET_ASIDE, {
    since,
    input: [...(earlier?.input ?? []), ...added.input],
    pages: [...(earlier?.pages ?? []), ...added.pages],
  } satisfies SavedPages)
}

/** Opens the pages that were set aside above the start page, as they were left. Returns whether there were any. */
export function restoreInput(): boolean {
  const saved = getSetAside()
  store.remove(SET_ASIDE)
  if (!saved) return false
  const placed = placeAt(top.value!.position + 1, saved)
  unsent.unpack(placed.input)
  restored = [...restored.filter(({ position }) => position <= top.value!.position), ...placed.pages]
  void reopen(placed.pages)
  return true
}
