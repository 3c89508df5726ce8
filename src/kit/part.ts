import { defineAsyncComponent, type AsyncComponentLoader, type Component } from 'vue'
import PartState from './PartState.vue'

/** A part of a page that is fetched when it is first shown. The network may be gone for a moment just then. */
export const part = <T extends Component>(loader: AsyncComponentLoader<T>, state: Component = PartState): T =>
  defineAsyncComponent({
    loader,
    loadingComponent: state,
    errorComponent: state,
    delay: 80,
    onError: (_error, retry, fail, attempts) => (attempts < 3 ? setTimeout(retry, attempts * 500) : fail()),
  })
