import type { Component } from 'vue'
import { LOGIN, START } from '@/host/guard'
import { pagePath } from '@/host/pages'
import { top } from '@/host/stack'
import { afterPaint } from '@/kit/page/idle'
import { store } from '@/platform/store'
import { menuKeys } from '@/service/session'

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

/** A list can ask for its rows only once its files have come: fetching them ahead spares it one of two trips to the server. */
const TO_DO = '/pages/activity/myWaitProcess'

const savesData = () => !!(navigator as { connection?: { saveData?: boolean } }).connection?.saveData

/** The pages behind the tiles that this user has. */
const tilePages = () =>
  menuKeys
    .flatMap((key) => store.get<{ page?: string | null }[]>(key) ?? [])
    .flatMap(({ page }) => pagePath(page ?? '') ?? [])

/**
 * Fetches what many pages share, then the to-do list, where every approval begins, and then the pages of the tiles, one
 * after another for as long as the start page is on top. They stay out of `loadedPages`: drawing the first list within
 * the tap would hold up the tap's answer.
 */
export async function loadAhead() {
  await fetchPage(TO_DO)
  if (savesData()) return
  for (const path of tilePages()) {
    await new Promise<void>(afterPaint)
    if (top.value?.path !== START) return
    await fetchPage(path)
  }
}
