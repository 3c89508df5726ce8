import { defineAsyncComponent, type Component } from 'vue'
import type { Control, ControlOptions } from '../form'
import type { Option } from '../types'
import AreaControl from './AreaControl.vue'
import ChoiceControl from './ChoiceControl.vue'
import DateControl from './DateControl.vue'
import PillsControl from './PillsControl.vue'
import TextControl from './TextControl.vue'

const common = new Set(['star', 'hint', 'show', 'locked', 'changed'])

/** Puts what a page says of a row where it belongs: what all rows know, and what the control takes for itself. */
function control<F>(is: object, options: object, tall = false): Control<F> {
  const row: Record<string, unknown> = { is, tall }
  const props: Record<string, unknown> = {}
  for (const [key, value] of Object.entries(options)) (common.has(key) ? row : props)[key] = value
  row.props = props
  return row as unknown as Control<F>
}

type Options<F, Own = object> = ControlOptions<F> & Own

export const text = <F>(options: Options<F, { most?: number; kind?: 'text' | 'tel' }> = {}) =>
  control<F>(TextControl, options)
export const number = <F>(options: Options<F> = {}) => control<F>(TextControl, { kind: 'number', ...options })
export const area = <F>(options: Options<F, { most?: number }> = {}) => control<F>(AreaControl, options, true)
/** One of a list, or of a dictionary by its code. */
export const choice = <F>(options: Options<F, { options: Option[] | string; first?: boolean }>) =>
  control<F>(ChoiceControl, options)
export const pills = <F>(options: Options<F, { options: Option[] }>) => control<F>(PillsControl, options)

interface Span {
  from?: string
  to?: string
  clearable?: boolean
}

export const day = <F>(options: Options<F, Span> = {}) => control<F>(DateControl, options)
export const minute = <F>(options: Options<F, Span> = {}) => control<F>(DateControl, { kind: 'minute', ...options })
export const month = <F>(options: Options<F, Span> = {}) => control<F>(DateControl, { kind: 'month', ...options })

/** A control of the page's own. */
export const own = <F>(is: Component, options: Options<F, Record<string, unknown>> = {}, tall = false) =>
  control<F>(is, options, tall)

export const later = (load: () => Promise<{ default: Component }>) => defineAsyncComponent(load)
