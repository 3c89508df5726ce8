import { onScopeDispose, shallowReactive, watchEffect } from 'vue'
import { usePage } from './page'
import { top, type Page } from './stack'

/** What names the open pages. A frame that opens over a page comes later, and names it for as long as it stays. */
const titles = shallowReactive<{ page: Page; read: () => string | undefined }[]>([])

/** Names the window while the page is on top: the browsers of DingTalk and WeCom show that above it. */
export const useTitle = (read: () => string | undefined) => onScopeDispose(nameWindow(usePage(), read))

/** The same for what is no component. Answers the function that ends it. */
export function nameWindow(page: Page, read: () => string | undefined): () => void {
  const entry = { page, read }
  titles.push(entry)
  return () => void (titles.includes(entry) && titles.splice(titles.indexOf(entry), 1))
}

watchEffect(() => {
  const named = titles.filter(({ page }) => page === top.value).pop()
  document.title = named?.read() || 'Korvane'
})
