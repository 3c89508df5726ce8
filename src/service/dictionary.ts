import { reactive } from 'vue'
import { http } from './http'
import type { DictOption } from './records'

/** Asks for a dictionary. Answers the items in the server's order; none where the server has none. */
export async function initDictOptions(code: string): Promise<DictOption[]> {
  if (!code) throw new Error('字典Code不能为空!')
  const answer = await http.get(`/sys/dict/getDictItems/${code}`)
  return (answer.success && answer.result) || []
}

const known = reactive(new Map<string, DictOption[]>())
const asked = new Map<string, Promise<DictOption[]>>()

/** The items of a dictionary, asked for once; a failed request is made again by the next who asks. */
export function dictionary(code: string): Promise<DictOption[]> {
  const items =
    asked.get(code) ??
    initDictOptions(code).then((list) => {
      known.set(code, list)
      if (!list.length) asked.delete(code) // a refusal looks the same
      return list
    })
  asked.set(code, items)
  items.catch(() => asked.delete(code))
  return items
}

/** The text of a stored code, or of several joined by ",": the codes themselves until the dictionary has come. */
export function dictText(code: string, value: unknown): string {
  if (value === null || value === undefined || value === '') return ''
  const items = known.get(code)
  if (!items) dictionary(code).catch(() => undefined)
  return String(value)
    .split(',')
    .map((one) => items?.find((item) => item.value == one)?.text ?? one)
    .join(', ')
}
