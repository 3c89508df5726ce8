import type { InjectionKey, Ref } from 'vue'

/** Where the foot of the page lies. */
export const footKey: InjectionKey<Readonly<Ref<HTMLElement | null>>> = Symbol('foot')
