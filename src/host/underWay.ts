import { store } from '@/platform/store'
import { isPhone } from '@/platform/system'
import { unsent } from '@/platform/unsent'
import { pages } from './stack'

interface UnderWay {
  since: number
  input: ReturnType<typeof unsent.pack>
  pages: { address: string; position: number; handed: unknown }[]
}

/** So long the app may have been closed and still go on where it was. */
const HALF_AN_HOUR = 30 * 60_000

/** A phone short of memory closes the app behind its own camera. What is being entered then is kept until it returns. */
export function keepUnderWay() {
  if (!isPhone) return
  document.addEventListener('visibilitychange', () => {
    const input = unsent.pack()
    if (!document.hidden || !input.length) return store.remove('underWay')
    const kept: UnderWay = {
      since: Date.now(),
      input,
      pages: pages.map(({ address, position, given }) => ({ address, position, handed: given() })),
    }
    store.set('underWay', kept)
  })
}

/** Puts the pages and their input back where they were, before the first one opens. */
export function resumeUnderWay() {
  const kept = store.get<UnderWay>('underWay')
  store.remove('underWay')
  if (!kept || Date.now() - kept.since > HALF_AN_HOUR) return
  unsent.unpack(kept.input)
  kept.pages.forEach(({ address, position, handed }, at) =>
    history[at ? 'pushState' : 'replaceState']({ position, handed }, '', `#${address}`),
  )
}
