import { shallowRef, watchEffect } from 'vue'
import { dictionary } from '@/service/dictionary'
import type { Option } from '../types'

/** What can be chosen: a list of our own, a dictionary by its code, or what has to be fetched in a way of its own. */
export type Options = Option[] | string | { fetch(): Promise<Option[]> }

const ofDictionary = async (code: string) =>
  (await dictionary(code)).map((item): Option => [item.value, item.title || item.text])

/** The entries of a choice. What did not come is asked for again by `load`. */
export function useOptions(read: () => Options) {
  const entries = shallowRef<Option[]>([])

  async function load() {
    const options = read()
    if (Array.isArray(options)) return void (entries.value = options)
    const fetched = typeof options === 'string' ? ofDictionary(options) : options.fetch()
    const found = await fetched.catch(() => [])
    if (read() === options) entries.value = found
  }

  watchEffect(() => void load())
  return { entries, load }
}

/** The entries whose codes a text joined by "," holds, in the order in which they are offered. */
export const chosenOf = (entries: Option[], value: string | number | null | undefined): Option[] => {
  const codes = String(value ?? '').split(',')
  return entries.filter(([one]) => codes.includes(String(one)))
}

/** Takes an entry in or out: the codes joined by ",", in the order of the entries. Codes that are offered no more go. */
export function toggled(entries: Option[], value: string | number | null | undefined, code: Option[0]): string {
  const before = chosenOf(entries, value)
  return entries
    .filter((entry) => before.includes(entry) !== (entry[0] === code))
    .map(([one]) => one)
    .join(',')
}
