import { store } from '@/platform/store'
import { isPhone } from '@/platform/system'
import { SET_ASIDE, unsent } from '@/platform/unsent'
import { A_WEEK } from '@/platform/unsentFiles'
import { START } from './guard'
import { pages, reopen, top } from './stack'

interface UnderWay {
  since: number
  input: ReturnType<typeof unsent.pack>
  pages: { address: string; position: number; handed: unknown }[]
}

/** The pages with which the app was started anew. Those below the top one open only when the user comes back to them. */
let resumed: UnderWay['pages'] = []

const underWay = (): UnderWay => ({
  since: Date.now(),
  input: unsent.pack(),
  pages: [
    ...resumed.filter(({ position }) => position < pages[0]!.position),
    ...pages.map(({ address, position, given }) => ({ address, position, handed: given() })),
  ],
})

/** An app that was closed for longer than this starts afresh. */
const HALF_AN_HOUR = 30 * 60_000

/** A phone that is short of memory closes the app while the camera is open, so input is saved when the app is hidden. */
export function keepUnderWay() {
  if (!isPhone) return
  document.addEventListener('visibilitychange', () => {
    const kept = underWay()
    if (document.hidden && kept.input.length) store.set('underWay', kept)
    else store.remove('underWay')
  })
}

/** Puts the pages and their input back where they were, before the first one opens. */
export function resumeUnderWay() {
  const kept = store.get<UnderWay>('underWay')
  store.remove('underWay')
  if (!kept || Date.now() - kept.since > HALF_AN_HOUR) return
  unsent.unpack(kept.input)
  resumed = kept.pages
  kept.pages.forEach(({ address, position, handed }, at) =>
    history[at ? 'pushState' : 'replaceState']({ position, handed }, '', `#${address}`),
  )
}

/** Keeps what is being entered when a session expires, for the same person's next one. */
export function setAside() {
  const { since, input, pages: open } = underWay()
  // after a reload the pages below are known only from the keys of their input
  const typedIn = input.flatMap(([key]) => {
    const [, position, address] = /^(\d+) (\S+)/.exec(key) ?? []
    return address ? [{ address, position: Number(position), handed: undefined }] : []
  })
  const last = Math.max(...typedIn.map(({ position }) => position))
  const byPosition = new Map([...typedIn, ...open].map((page) => [page.position, page]))
  const former = Array.from(byPosition.values())
    .filter(({ position, address }) => position <= last && !address.startsWith(START))
    .sort((one, other) => one.position - other.position)
  if (former.length) store.set(SET_ASIDE, { since, input, pages: former } satisfies UnderWay)
}

/** Opens what was set aside above the start page, as it was left. Returns whether there was any. */
export function takeUp(): boolean {
  const kept = store.get<UnderWay>(SET_ASIDE)
  store.remove(SET_ASIDE)
  if (!kept || Date.now() - kept.since > A_WEEK) return false
  for (const [at, { position }] of kept.pages.entries()) {
    const own = kept.input.filter(([key]) => key.startsWith(`${position} `))
    unsent.unpack(own.map(([key, text]) => [key.replace(/^\d+/, String(top.value!.position + at + 1)), text]))
  }
  void reopen(kept.pages)
  return true
}
