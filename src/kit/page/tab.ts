import { inject, watch, type InjectionKey } from 'vue'

/** Whether the tab around is the chosen one. */
export const seenKey: InjectionKey<() => boolean> = Symbol('seen')

/** Runs each time another tab is chosen in place of the kept one around. */
export function onTabLeave(run: () => void) {
  const seen = inject(seenKey, undefined)
  if (seen) watch(seen, (now) => !now && run())
}
