import { shallowReactive, watch } from 'vue'
import type { Envelope } from '@/service/api'
import { failureText } from '@/service/http'

/** A record that a page stands on: until it has come, nothing that needs it can be sent. */
export interface Loaded<T> {
  of: T | undefined
  ready: boolean
  /** Why it has not come. */
  failure: string
  reload(): Promise<void>
}

function unasked<T>(ask: () => Promise<Envelope<T>>, then?: (of: T) => void): Loaded<T> {
  let asked = 0
  const loaded: Loaded<T> = shallowReactive({
    of: undefined as T | undefined,
    ready: false,
    failure: '',
    async reload() {
      const mine = ++asked
      loaded.failure = ''
      try {
        const { success, result, message } = await ask()
        if (mine !== asked) return
        if (success) {
          loaded.of = result
          then?.(result) // what it cannot deal with has not come
          loaded.ready = true
        } else loaded.failure = message || '加载失败'
      } catch (failure) {
        if (mine === asked) loaded.failure = failureText(failure, '网络请求失败，请稍后重试')
      }
    },
  })
  return loaded
}

export function useLoaded<T>(ask: () => Promise<Envelope<T>>, then?: (of: T) => void): Loaded<T> {
  const loaded = unasked(ask, then)
  void loaded.reload()
  return loaded
}

/**
 * A record that is asked for with what another one says, and anew whenever that has come anew. Until then it waits,
 * fails and is tried again with the other. Where there is nothing to ask for, it is null.
 */
export function useLoadedAfter<F, T>(
  first: Loaded<F>,
  ask: (first: NonNullable<F>) => Promise<Envelope<T>> | undefined | null | false | '',
  then?: (of: T) => void,
): Loaded<T> {
  const loaded = unasked(
    async () => (first.of && ask(first.of)) || ({ success: true, result: null } as Envelope<T>),
    (of) => of !== null && then?.(of),
  )
  const load = loaded.reload
  loaded.reload = () => (first.ready ? load() : first.reload())
  watch([() => first.ready, () => first.of], () => first.ready && load(), { immediate: true })
  watch(
    () => first.failure,
    (failure) => first.ready || (loaded.failure = failure),
    { immediate: true },
  )
  return loaded
}
