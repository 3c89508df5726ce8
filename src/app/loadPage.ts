import type { Component } from 'vue'
import { LOGIN, START } from '@/host/guard'

type File = () => Promise<{ default: Component }>

/** The start and sign-in pages load without waiting for the table of all pages. */
const first: Record<string, File> = {
  [START]: () => import('@/pages/index/index.vue'),
  [LOGIN]: () => import('@/pages/login/login.vue'),
}

/** Fetches the table of all pages, and in the same file what many of them share. */
export const loadKit = () => import('./pageFiles')

/** The page components that have loaded, by address. */
export const loadedPages = new Map<string, Component>()

/** Fetches the page at an address. */
export async function loadPage(path: string): Promise<Component> {
  const file = first[path] ?? (await loadKit()).pageFiles[`..${path}.vue`]!
  const page = (await file()).default
  loadedPages.set(path, page)
  return page
}
