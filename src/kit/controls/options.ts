import { shallowRef, watchEffect } from 'vue'
import { dictionary } from '@/service/dictionary'
import { HttpFailure } from '@/service/http'
import { useFormAround } from '../form'
import type { Option } from '../types'

/** What can be chosen: a list of our own, a dictionary by its code, or what has to be fetched in a way of its own. */
export type Options = Option[] | string | { fetch(): Promise<Option[]> }

const ofDictionary = async (code: string) =>
  (await dictionary(code)).map((item): Option => [item.value, item.title || item.text])

/**
 * The entries of a choice. What did not come is asked for again by `load`, and where the record needs one of them, by the
 * form before it is sent.
 */
export function useOptions(read: () => Options, needed = false) {
  const entries = shallowRef<Option[]>([])
  const form = useFormAround()

  async function take(options: Exclude<Options, Option[]>) {
    try {
      const found = await (typeof options === 'string' ? ofDictionary(options) : options.fetch())
      if (read() === options) entries.value = found
    } catch (failure) {
      // a server that has none will have none the next time
      if (failure instanceof HttpFailure && !failure.answered) throw failure
    }
  }

  function load() {
    const options = read()
    if (Array.isArray(options)) return void (entries.value = options)
    const work = take(options)
    work.catch(() => undefined)
    if (needed) form?.waitFor(work, () => entries.value.length || load())
  }

  watchEffect(load)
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
