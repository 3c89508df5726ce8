import { computed, onScopeDispose, shallowReactive, shallowRef, watchEffect } from 'vue'
import { dictionary } from '@/service/dictionary'
import { HttpFailure } from '@/service/http'
import { tellFault } from '@/kit/form/faults'
import { holds, isFilled, useRowAround } from '@/kit/form/useForm'
import type { Option } from '@/kit/types'

/** What can be chosen: a list of our own, a dictionary by its code, or what has to be fetched in a way of its own. */
export type Options = Option[] | string | { fetch(): Promise<Option[]> }

const ofDictionary = async (code: string) =>
  (await dictionary(code)).map((item): Option => [item.value, item.title || item.text])

/** How far the entries of a choice are. */
export interface OptionList {
  state: '' | 'loading' | 'failed'
  load(): void
}

/**
 * The entries of a choice. What did not come is asked for again by `load`, and where the record needs one of them, by the
 * form before it is sent. A starred row does not get past the form empty because it had nothing to offer.
 */
export function useOptions(read: () => Options, needed = false) {
  const entries = shallowRef<Option[]>([])
  const around = useRowAround()
  const list: OptionList = shallowReactive({ state: '', load: () => void load() })
  // rows that are made anew wrap the same fetch in another object
  const source = computed(() => {
    const options = read()
    return typeof options === 'string' || Array.isArray(options) ? options : options.fetch
  })
  let asked = 0
  let shown = true

  async function take(from: string | (() => Promise<Option[]>)) {
    const mine = ++asked
    entries.value = []
    list.state = 'loading'
    try {
      const found = await (typeof from === 'string' ? ofDictionary(from) : from())
      if (mine !== asked) return
      entries.value = found
      list.state = ''
    } catch (failure) {
      if (mine !== asked) return
      list.state = 'failed'
      // a server that has none will have none the next time
      if (failure instanceof HttpFailure && !failure.answered) throw failure
    }
  }

  function load() {
    if (Array.isArray(source.value)) {
      asked++
      list.state = ''
      return void (entries.value = source.value)
    }
    const work = take(source.value)
    if (needed) around?.form.waitFor(work, () => shown && !entries.value.length && load())
    return work.catch(() => undefined)
  }

  async function isAnswered() {
    const [label, field, { star }] = around!.row()
    const { data } = around!.form
    const isOpen = () => holds(star, data) && !isFilled(data[field])
    if (!isOpen() || entries.value.length || !(needed || list.state)) return true
    await load()
    if (isOpen()) tellFault(data, [`请选择${label.replace(/[\s:：]/g, '')}`, field])
    return !isOpen()
  }

  watchEffect(load)
  const release = around?.form.require?.(isAnswered)
  onScopeDispose(() => {
    shown = false
    release?.()
  })

  /** What a field shows of a stored code while it cannot be named. */
  const standIn = (value: unknown) =>
    isFilled(value) ? { '': undefined, loading: '加载中...', failed: String(value) }[list.state] : undefined

  /** For a tap on the field. */
  const refresh = () => entries.value.length || list.state === 'loading' || list.load()

  return { entries, list, refresh, standIn }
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
