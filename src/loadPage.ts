import type { Component } from 'vue'

const files = import.meta.glob<{ default: Component }>(['./pages/**/*.vue', './subPages/**/*.vue'])

/** Fetches the page at an address, or one that says that it isn't built. */
export const loadPage = (path: string) => (files[`.${path}.vue`] ?? (() => import('./NotBuilt.vue')))()
