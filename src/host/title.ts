import { onScopeDispose, shallowReactive, watchEffect } from 'vue'
import { usePage } from './page'
import { top, type Page } from './stack'

/** The titles of the open pages. A frame that opens over a page is added later, and wins while it is open. */
const titles = shallowReactive<{ page: Page; read: () => string | undefined }[]>([])

/** Sets the window's title while the page is on top: DingTalk and WeCom show it in their own bar. */
export const useTitle = (read: () => string | undefined) => onScopeDispose(nameWindow(usePage(), read))

/** The same outside a component. Returns the function that removes the title. */
export function nameWindow(page: Page, read: () => string | undefined): () => void {
  const entry = { page, read }
  titles.push(entry)
  return () => void (titles.includes(entry) && titles.splice(titles.indexOf(entry), 1))
}

watchEffect(() => {
  const named = titles.filter(({ page }) => page === top.value).pop()
  document.title = named?.read() || 'Korvane'
})
