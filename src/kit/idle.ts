import { defineAsyncComponent, type AsyncComponentLoader, type Component } from 'vue'

/** Fetches a component while the phone has nothing better to do, so that it stands ready when a tap asks for it. */
export function whenIdle<T extends Component>(load: AsyncComponentLoader<T>) {
  setTimeout(() => load().catch(() => undefined), 1000)
  return defineAsyncComponent(load)
}
