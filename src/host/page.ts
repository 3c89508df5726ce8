import { inject, onScopeDispose, provide, ref, watch, type InjectionKey } from 'vue'
import { events, type AppEvents } from './events'
import { onBackKey, top, type Page } from './stack'

const key: InjectionKey<Page> = Symbol('page')

export const providePage = (page: Page) => provide(key, page)

/** The page that the calling component is on. */
export function usePage(): Page {
  const page = inject(key)
  if (!page) throw new Error('usePage() belongs into the setup of a component on a page')
  return page
}

const dayNow = () => new Date().toDateString()

/** The phone's day: a new one can begin while a page is open. */
export const day = ref(dayNow())
setInterval(() => (day.value = dayNow()), 1000)

/** Counts the app's returns to the foreground: after the camera, a call, or an hour in the pocket. */
const foregrounds = ref(0)
document.addEventListener('visibilitychange', () => {
  if (document.hidden) return
  day.value = dayNow()
  foregrounds.value++
})

function whenShown(run: () => void, immediate: boolean) {
  const page = usePage()
  watch([top, foregrounds], ([now]) => now === page && run(), { immediate })
}

/** Runs when the page opens, and each time the user sees it again. It must not overwrite input. */
export const onShow = (run: () => void) => whenShown(run, true)

/** Runs each time the user sees the page again: it is back on top, or the app is back in the foreground. */
export const onReturn = (run: () => void) => whenShown(run, false)

/** Runs each time the page is back on top, but not when only the app is back in the foreground. */
export function onBackOnTop(run: () => void) {
  const page = usePage()
  watch(top, (now) => now === page && run())
}

/** Runs each time the app is back in the foreground with this page on top. */
export function onForeground(run: () => void) {
  const page = usePage()
  watch(foregrounds, () => top.value === page && run())
}

/** Runs when the app is back in the foreground on another day, also where other pages stand above. */
export function onNewDay(run: () => void) {
  let last = day.value
  watch(foregrounds, () => {
    if (day.value === last) return
    last = day.value
    run()
  })
}

/** Listens to an event for as long as the component lives. */
export const onAppEvent = <N extends keyof AppEvents>(name: N, run: (...values: AppEvents[N]) => void) =>
  onScopeDispose(events.on(name, run))

/** The questions that open pages ask before the app leaves them by itself. */
const askers = new Set<() => Promise<boolean>>()

/** Asks before a tapped notification closes the page, and returns whether it may. Going back has `takeBackKey`. */
export function askBeforeJump(ask: () => Promise<boolean>) {
  askers.add(ask)
  onScopeDispose(() => askers.delete(ask))
}

/** Whether the app may leave all open pages. */
export async function mayJump(): Promise<boolean> {
  for (const ask of askers) if (!(await ask())) return false
  return true
}

/** Handles the back key in place of going back. */
export function takeBackKey(run: () => void) {
  onScopeDispose(onBackKey(usePage(), run))
}
