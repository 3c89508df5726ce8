import { defineAsyncComponent, h, shallowRef, type AsyncComponentLoader, type Component } from 'vue'
import LazyState from './LazyState.vue'

/** A part of a page that is fetched when it is first shown. The network may be gone just then, for a moment or longer. */
export function lazyComponent<T extends Component>(loader: AsyncComponentLoader<T>, state: Component = LazyState): T {
  const again = shallowRef<() => void>()
  return defineAsyncComponent({
    loader,
    loadingComponent: Object.assign(() => h(state, { again: again.value }), { inheritAttrs: false }),
    delay: 80,
    onError(_error, retry, _fail, attempts) {
      if (attempts < 3) return void setTimeout(retry, attempts * 500)
      again.value = () => {
        // what cannot be had a second time may belong to an older app than the server's
        if (attempts > 3 && navigator.onLine) return location.reload()
        again.value = undefined
        retry()
      }
    },
  })
}
