import { markRaw, shallowReactive, type Component } from 'vue'
import { top, type Page } from '@/host/stack'
import { tip } from '@/kit/action/tip'

/** A sheet that was opened by a call and not by a page's template. */
interface OpenSheet {
  key: number
  page: Page
  is: Component
  props: object
  answer(value?: unknown): void
}

export const sheets = shallowReactive<OpenSheet[]>([])
let asked = 0

/**
 * Opens a sheet over the top page and returns what it emits as `answer` or `choose`; undefined if it or its page was
 * closed.
 */
export async function openSheet<T>(
  load: () => Promise<{ default: unknown }>,
  props: object = {},
): Promise<T | undefined> {
  const page = top.value!
  const mine = ++asked
  const is = await load().catch(() => tip.error('网络请求失败，请稍后重试'))
  // a second tap, while the first was still loading, opens it in its place
  if (mine !== asked || !is || top.value !== page) return undefined
  let sheet!: OpenSheet
  const answered = new Promise<unknown>((answer) => {
    sheet = { key: mine, page, is: markRaw(is.default as Component), props, answer }
    sheets.push(sheet)
  })
  const answer = await Promise.race([answered, page.gone])
  sheets.splice(sheets.indexOf(sheet), 1)
  return answer as T | undefined
}
