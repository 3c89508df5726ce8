import { reactive } from 'vue'
import type { Form } from './form'

/** Fields that are read and never sent back, such as the conditions of a search. */
export function useFields<F extends object>(start: () => F, submit: (data: F) => unknown): Form<F> {
  const data = reactive(start()) as F
  return {
    data,
    busy: false,
    async submit() {
      await submit(data)
      return true
    },
    clear: () => void Object.assign(data, start()),
    waitFor: () => undefined,
  }
}
