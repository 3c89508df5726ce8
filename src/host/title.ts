import { onScopeDispose, shallowReactive, watchEffect } from 'vue'
import { usePage } from './page'
import { top, type Page } from './stack'

/** What names the open pages. A frame that opens over a page comes later, and names it for as long as it stays. */
const titles = shallowReactive<{ page: Page; read: () => string | undefined }[]>([])

/** Names the window while the page is on top: the browsers of DingTalk and WeCom show that above it. */
export function useTitle(read: () => string | undefined) {
  const entry = { page: usePage(), read }
  titles.push(entry)
  onScopeDispose(() => titles.splice(titles.indexOf(entry), 1))
}

watchEffect(() => {
  const named = titles.filter(({ page }) => page === top.value).pop()
  document.title = named?.read() || 'Korvane'
})
