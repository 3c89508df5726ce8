import { shallowReactive, watch } from 'vue'
import { onReturn } from '@/host/page'
import type { Envelope } from '@/service/api'
import { failureText, failureWith } from '@/service/http'

/** A record that a page depends on: until it has loaded, nothing that needs it can be sent. */
export interface Loaded<T> {
  data: T | undefined
  ready: boolean
  /** Why the last load failed. */
  failure: string
  /** A reload failed, and none has succeeded since: `data` may be out of date, and nothing may be sent from it. */
  stale: boolean
  /** The server answered null where a record was expected: the page shows as empty, and nothing may be sent from it. */
  missing: boolean
  /** Loads again. It never throws: a failure shows in the page. */
  reload(): Promise<void>
  /** Loads again and returns the record as it is now, for an act that depends on it. Throws if the load fails. */
  read(): Promise<T>
}

export interface LoadOptions<T> {
  /** Runs after each successful load. If it throws, the load counts as failed. */
  onLoaded?: (data: T) => void
  /** Shown for a refusal that has no message of its own. */
  refusedText?: string
  /** Loads again each time the user sees the page again. */
  reload?: 'show'
  /** For addresses that may report success by `code` 200 alone. */
  successByCode?: true
  /**
   * A null result means "there is none": it reaches `onLoaded` and `read`, and acts may stand on it. Otherwise a null
   * result is `missing`.
   */
  nullable?: true
}

/** The answer of a load that has nothing to request. */
const nothing: Envelope<any> = { success: true, code: 200, message: '', result: null }

export const MISSING = '未查询到该数据'

const ignore = () => undefined

function createLoaded<T>(ask: () => Promise<Envelope<T>>, options: LoadOptions<T>): Loaded<T> {
  let asked = 0

  async function read(): Promise<T> {
    const mine = ++asked
    if (!loaded.stale) loaded.failure = ''
    try {
      const answer = await ask()
      const { success, code, result, message } = answer
      if (!success && !(options.successByCode && code === 200)) {
        throw failureWith(message || options.refusedText || '加载失败')
      }
      const missing = result === null && !options.nullable && answer !== nothing
      if (mine === asked) {
        loaded.data = result
        if (!missing && answer !== nothing) options.onLoaded?.(result)
        Object.assign(loaded, { ready: true, stale: false, missing, failure: '' })
      }
      if (!missing) return result
    } catch (cause) {
      const failure = failureText(cause, '网络请求失败，请稍后重试')
      if (mine === asked) Object.assign(loaded, { failure, stale: loaded.ready })
      // marked as answered: an act that was only reading must not take it for a write without an answer
      throw failureWith(failure)
    }
    throw failureWith(MISSING)
  }

  const loaded: Loaded<T> = shallowReactive({
    data: undefined as T | undefined,
    ready: false,
    failure: '',
    stale: false,
    missing: false,
    read,
    reload: () => read().then(ignore, ignore),
  })
  if (options.reload) onReturn(() => loaded.reload())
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
  const loaded = createLoaded<T>(
    // without the first record, this one is missing too
    async () => (first.missing ? { ...nothing } : (first.data && ask(first.data)) || nothing),
    options,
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
