import { shallowReactive, watch } from 'vue'
import { onReturn } from '@/host/page'
import { tip } from '@/kit/action/tip'
import type { Envelope } from '@/service/api'
import { failureText } from '@/service/http'

/** A record that a page depends on: until it has loaded, nothing that needs it can be sent. */
export interface Loaded<T> {
  data: T | undefined
  ready: boolean
  /** Why the last load failed. */
  failure: string
  reload(): Promise<void>
}

export interface LoadOptions<T> {
  /** Runs after each successful load. If it throws, the load counts as failed. */
  onLoaded?: (data: T) => void
  /** Shown for a refusal that has no message of its own. */
  refusedText?: string
  /** Loads again each time the page comes back on top. */
  reload?: 'show'
  /** For addresses that may report success by `code` 200 alone. */
  successByCode?: true
}

function createLoaded<T>(ask: () => Promise<Envelope<T>>, options: LoadOptions<T>): Loaded<T> {
  let asked = 0
  const loaded: Loaded<T> = shallowReactive({
    data: undefined as T | undefined,
    ready: false,
    failure: '',
    async reload() {
      const mine = ++asked
      loaded.failure = ''
      try {
        const { success, code, result, message } = await ask()
        if (mine !== asked) return
        if (success || (options.successByCode && code === 200)) {
          loaded.data = result
          options.onLoaded?.(result)
          loaded.ready = true
        } else loaded.failure = message || options.refusedText || '加载失败'
      } catch (failure) {
        if (mine === asked) loaded.failure = failureText(failure, '网络请求失败，请稍后重试')
      }
    },
  })
  if (options.reload) {
    onReturn(() => loaded.reload())
    watch(
      () => loaded.failure,
      (failure) => loaded.ready && tip.toast(failure),
    )
  }
  return loaded
}

export function useLoaded<T>(ask: () => Promise<Envelope<T>>, options: LoadOptions<T> = {}): Loaded<T> {
  const loaded = createLoaded(ask, options)
  void loaded.reload()
  return loaded
}

/**
 * A record that is requested with the values of another one, and again whenever that one has reloaded. Until then it
 * waits, fails and is retried together with the other. If there is nothing to request, it is null.
 */
export function useLoadedAfter<F, T>(
  first: Loaded<F>,
  ask: (first: NonNullable<F>) => Promise<Envelope<T>> | undefined | null | false | '',
  options: LoadOptions<T> = {},
): Loaded<T> {
  const loaded = createLoaded(
    async () => (first.data && ask(first.data)) || ({ success: true, result: null } as Envelope<T>),
    { ...options, onLoaded: (data) => data !== null && options.onLoaded?.(data) },
  )
  const load = loaded.reload
  loaded.reload = () => (first.ready ? load() : first.reload())
  watch([() => first.ready, () => first.data], () => first.ready && load(), { immediate: true })
  watch(
    () => first.failure,
    (failure) => first.ready || (loaded.failure = failure),
    { immediate: true },
  )
  return loaded
}
