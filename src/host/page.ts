import { inject, onScopeDispose, provide, watch, type InjectionKey } from 'vue'
import { events, type AppEvents } from './events'
import { onBackKey, top, type Page } from './stack'

const key: InjectionKey<Page> = Symbol('page')

export const providePage = (page: Page) => provide(key, page)

/** The page that the calling component stands on. */
export function usePage(): Page {
  const page = inject(key)
  if (!page) throw new Error('usePage() belongs into the setup of a component on a page')
  return page
}

/** Runs each time the page comes on top, the first time included. */
export function onShow(run: () => void) {
  const page = usePage()
  watch(top, (now) => now === page && run(), { immediate: true })
}

/** Runs each time the page comes back on top, and not when it opens. */
export function onReturn(run: () => void) {
  const page = usePage()
  watch(top, (now) => now === page && run())
}

/** Listens to an event for as long as the component lives. */
export const onAppEvent = <N extends keyof AppEvents>(name: N, run: (...values: AppEvents[N]) => void) =>
  onScopeDispose(events.on(name, run))

/** Handles the back key in place of going back. */
export function takeBackKey(run: () => void) {
  onScopeDispose(onBackKey(usePage(), run))
}
