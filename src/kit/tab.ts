import { inject, watch, type InjectionKey } from 'vue'

/** Whether the tab around is the chosen one. */
export const seenKey: InjectionKey<() => boolean> = Symbol('seen')

const onSeen = (wanted: boolean) => (run: () => void) => {
  const seen = inject(seenKey, undefined)
  if (seen) watch(seen, (now) => now === wanted && run())
}

/** Runs each time the kept tab around is chosen again. */
export const onTabReturn = onSeen(true)

/** Runs each time another tab is chosen in its place. */
export const onTabLeave = onSeen(false)
