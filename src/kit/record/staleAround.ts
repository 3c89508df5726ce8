import { inject, onScopeDispose, provide, type InjectionKey } from 'vue'
import type { Loaded } from './useLoaded'

interface Around {
  /** Whether a record around is stale, and says so. */
  isStale(): boolean
  /** The retries of the stale parts within, which the outermost notice runs along with its own. */
  retries: Set<() => void>
}

const key: InjectionKey<Around> = Symbol('stale')

const useAround = () => inject(key, undefined)

/** Lets what is drawn within a record know when that is stale. Returns the retry of the record and its parts. */
export function provideStale(loaded: () => Loaded<unknown>) {
  const outer = useAround()
  const retries = new Set<() => void>()
  provide(key, { isStale: () => loaded().stale || !!outer?.isStale(), retries })
  return () => {
    void loaded().reload()
    for (const retry of retries) retry()
  }
}

/** Returns whether a record around the calling component is stale. The retry of that record also runs `retry`. */
export function useStaleAround(retry?: () => void) {
  const around = useAround()
  if (around && retry) {
    around.retries.add(retry)
    onScopeDispose(() => around.retries.delete(retry))
  }
  return () => !!around?.isStale()
}
