import { inject, onScopeDispose, provide, type InjectionKey } from 'vue'

interface Reloadable {
  stale: boolean
  reload(): unknown
}

interface Around {
  /** Whether a record around is stale, and says so. */
  isStale(): boolean
  /** The retries of the parts within, which its notice runs along with its own. */
  retries: Set<() => void>
}

const key: InjectionKey<Around> = Symbol('stale')

/** Returns a test for whether a record around the calling component is stale. */
export function useStaleAround() {
  const around = inject(key, undefined)
  return () => !!around?.isStale()
}

/**
 * For a component that shows a record or a list with a `StaleNotice`. Without a signal every part of a page fails: only
 * the outermost one says so, and its retry serves all.
 */
export function useStaleNotice(source: () => Reloadable | undefined) {
  const around = inject(key, undefined)
  const retries = new Set<() => void>()
  const isStale = () => !!source()?.stale

  function retry() {
    if (isStale()) void source()!.reload()
    for (const run of retries) run()
  }

  provide(key, { isStale: () => isStale() || !!around?.isStale(), retries })
  around?.retries.add(retry)
  onScopeDispose(() => around?.retries.delete(retry))
  return { isShown: () => isStale() && !around?.isStale(), retry }
}
