import { inject, watch, type InjectionKey } from 'vue'

/** Whether the tab around is the chosen one. */
export const seenKey: InjectionKey<() => boolean> = Symbol('seen')

/** Runs each time the kept tab around is chosen again. */
export function onTabReturn(run: () => void) {
  const seen = inject(seenKey, undefined)
  if (seen) watch(seen, (now) => now && run())
}
