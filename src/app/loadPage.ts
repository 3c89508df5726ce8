import type { Component } from 'vue'
import { LOGIN, START } from '@/host/guard'

type File = () => Promise<{ default: Component }>

/** The start and sign-in pages load without waiting for the table of all pages. */
const first: Record<string, File> = {
  [START]: () => import('@/pages/index/index.vue'),
  [LOGIN]: () => import('@/pages/login/login.vue'),
}

/** Fetches the table of all pages, and in the same file what many of them share. */
const loadKit = () => import('./pageFiles')

const fetchPage = async (path: string) => (first[path] ?? (await loadKit()).pageFiles[`..${path}.vue`]!)()

/** The page components that have loaded, by address. */
export const loadedPages = new Map<string, Component>()

/** Fetches the page at an address. */
export async function loadPage(path: string): Promise<Component> {
  const page = (await fetchPage(path)).default
  loadedPages.set(path, page)
  return page
}

/**
 * Fetches what many pages share, and then the to-do list, where every approval begins and every push notification leads.
 * A list can ask for its rows only once its files have come, so this spares it one of two trips to the server. It stays
 * out of `loadedPages`: drawing the first list within the tap would hold up the tap's answer.
 */
export const loadAhead = () => fetchPage('/pages/activity/myWaitProcess')
