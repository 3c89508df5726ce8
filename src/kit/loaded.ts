import { shallowReactive } from 'vue'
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

export function useLoaded<T>(ask: () => Promise<Envelope<T>>, then?: (of: T) => void): Loaded<T> {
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
  void loaded.reload()
  return loaded
}
