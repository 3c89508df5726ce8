import { computed, onScopeDispose, shallowReactive, shallowRef, watchEffect } from 'vue'
import { dictionary, unnamed, type ListState } from '@/service/dictionary'
import { HttpFailure } from '@/service/http'
import { tellFault } from '@/kit/form/faults'
import { holds, isFilled, useRowAround } from '@/kit/form/useForm'
import { sameCode, split } from '@/kit/texts'
import type { Option } from '@/kit/types'

/** What can be chosen: a list of our own, a dictionary by its code, or what has to be fetched in a way of its own. */
export type Options = Option[] | string | { fetch(): Promise<Option[]> }

type Code = Option[0] | undefined

const ofDictionary = async (code: string) =>
  (await dictionary(code)).map((item): Option => [item.value, item.title || item.text])

/** How far the entries of a choice are. */
export interface OptionList {
  state: ListState
  load(): void
}

/**
 * The entries of a choice. What did not come is requested again by `load`. Where the record is `needed` to start with one
 * of them, the form requests them again before it is sent, and a starred row does not get past it empty.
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
    if (!isOpen() || entries.value.length) return true
    await load()
    if (isOpen()) tellFault(data, [`请选择${label.replace(/[\s:：]/g, '')}`, field])
    return !isOpen()
  }

  watchEffect(load)
  const release = needed ? around?.form.require?.(isAnswered) : undefined
  onScopeDispose(() => {
    shown = false
    release?.()
  })

  /** What a field shows for a code. One that the list lacks is shown too, since it is sent too. */
  const textOf = (code: Code) =>
    entries.value.find(([one]) => sameCode(one, code))?.[1] ?? (isFilled(code) ? unnamed(code, list.state) : '')

  /** The entries, followed by those of the codes that they lack. */
  const including = (codes: Code[]): Option[] => [
    ...entries.value,
    ...codes
      .filter((code) => isFilled(code) && !entries.value.some(([one]) => sameCode(one, code)))
      .map((code): Option => [code!, textOf(code)]),
  ]

  /** For a tap on the field. */
  const refresh = () => entries.value.length || list.state === 'loading' || list.load()

  return { entries, list, refresh, textOf, including }
}

/** The codes of a text joined by ",". */
export const codesOf = (value: Code) => [...new Set(split(value))]

/** Takes a code out, or adds it at the end: several choices go in the order of picking. */
export function toggled(value: Code, code: Code): string {
  const before = codesOf(value)
  const others = before.filter((one) => one !== String(code))
  return (others.length < before.length ? others : [...before, code]).join(',')
}
