import { inject, watch, type InjectionKey } from 'vue'

/** Whether the surrounding tab is the chosen one. */
export const seenKey: InjectionKey<() => boolean> = Symbol('seen')

/** Runs each time the user leaves the surrounding kept tab for another. */
export function onTabLeave(run: () => void) {
  const seen = inject(seenKey, undefined)
  if (seen) watch(seen, (now) => !now && run())
}
