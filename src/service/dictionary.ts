import { reactive } from 'vue'
import { http, resultOf } from './http'
import type { DictOption } from './records'

/** Requests a dictionary and returns its items in the server's order. Throws a refusal. */
export async function initDictOptions(code: string): Promise<DictOption[]> {
  if (!code) throw new Error('字典Code不能为空!')
  return (await resultOf(http.get(`/sys/dict/getDictItems/${code}`))) ?? []
}

const loaded = reactive(new Map<string, DictOption[]>())
/** Dictionaries that failed, were refused or came empty. One that has loaded since stays in here too. */
const failed = reactive(new Set<string>())
const requested = new Map<string, Promise<DictOption[]>>()

/** The items of a dictionary, requested once. One that failed or came empty is requested again by the next caller. */
export function dictionary(code: string): Promise<DictOption[]> {
  if (requested.has(code)) return requested.get(code)!
  const fail = () => {
    requested.delete(code)
    failed.add(code)
  }
  const items = initDictOptions(code)
  requested.set(code, items)
  items.then((list) => (list.length ? loaded.set(code, list) : fail()), fail)
  return items
}

/** Whether a list of codes has loaded: '' once it has. */
export type ListState = '' | 'loading' | 'failed'

/**
 * What is shown for a code that its list cannot name. The bare code would mislead: hot work with the code 2 is not of
 * level two. Words that somebody wrote in place of a code stand for themselves.
 */
export function unnamed(code: unknown, state: ListState = ''): string {
  if (/\p{Script=Han}/u.test(String(code))) return String(code)
  return { '': `未知（代码 ${code}）`, loading: '加载中...', failed: `名称未加载（代码 ${code}）` }[state]
}

/** The text of one code; nothing while its dictionary cannot name it. */
export function dictName(code: string, value: unknown): string | undefined {
  const items = loaded.get(code)
  if (!items) dictionary(code).catch(() => undefined)
  return items?.find((item) => String(item.value) === String(value))?.text
}

/** What is shown for a stored code, or for several joined by ",". */
export function dictText(code: string, value: unknown): string {
  const state = loaded.has(code) ? '' : failed.has(code) ? 'failed' : 'loading'
  const texts = String(value ?? '')
    .split(',')
    .map((one) => one.trim())
    .filter(Boolean)
    .map((one) => dictName(code, one) ?? unnamed(one, state))
  return [...new Set(texts)].join(', ')
}
