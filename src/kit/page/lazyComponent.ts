import { defineAsyncComponent, h, shallowRef, type AsyncComponentLoader, type Component } from 'vue'
import LazyState from './LazyState.vue'

/** A component that is fetched when it is first shown, and retried if the network is gone just then. */
export function lazyComponent<T extends Component>(loader: AsyncComponentLoader<T>, state: Component = LazyState): T {
  const again = shallowRef<() => void>()
  return defineAsyncComponent({
    loader,
    loadingComponent: Object.assign(() => h(state, { again: again.value }), { inheritAttrs: false }),
    delay: 80,
    onError(_error, retry, _fail, attempts) {
      if (attempts < 3) return void setTimeout(retry, attempts * 500)
      again.value = () => {
        // a file that still fails may belong to an older build than the server's, so reload the app
        if (attempts > 3 && navigator.onLine) return location.reload()
        again.value = undefined
        retry()
      }
    },
  })
}
