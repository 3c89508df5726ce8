import type { Component } from 'vue'
import type { Control, ControlOptions, Input } from '@/kit/form/useForm'
import { lazyComponent } from '@/kit/page/lazyComponent'
import type { PeopleQuery, PickedUser } from '@/kit/pickers/people'
import type { DepartWay, Kind, NodeOf } from '@/kit/pickers/trees'
import type { Row } from '@/kit/types'
import type { PhotosOptions, UploadWay } from '@/kit/media/upload'
import AreaControl from './AreaControl.vue'
import AskControl from './AskControl.vue'
import ChoiceControl from './ChoiceControl.vue'
import ChoicesControl from './ChoicesControl.vue'
import CodeControl from './CodeControl.vue'
import ComboControl from './ComboControl.vue'
import CountControl from './CountControl.vue'
import DateControl from './DateControl.vue'
import KeyedControl from './KeyedControl.vue'
import type { Options as Offered } from './options'
import PeopleControl from './PeopleControl.vue'
import PhotosControl from './PhotosControl.vue'
import PillsControl from './PillsControl.vue'
import RegionControl from './RegionControl.vue'
import SpanControl from './SpanControl.vue'
import TextControl from './TextControl.vue'
import ToggleControl from './ToggleControl.vue'

const common = new Set(['star', 'help', 'hint', 'show', 'locked', 'changed', 'blank', 'uploads'])
/** Options that may be a function of the form, evaluated again whenever the form changes. */
const following = ['options', 'from', 'to', 'query', 'fixed', 'rows', 'full']

/** Splits a row's options into those that every row has and the props of its control. */
function control<F>(is: object, options: object, tall = false): Control<F> {
  const row: Record<string, unknown> = { is, tall }
  const props: Record<string, unknown> = {}
  for (const [key, value] of Object.entries(options)) (common.has(key) ? row : props)[key] = value
  const asked = following.filter((key) => typeof props[key] === 'function')
  row.props = asked.length
    ? (form: F) => ({
        ...props,
        ...Object.fromEntries(asked.map((key) => [key, (props[key] as (of: F) => unknown)(form)])),
      })
    : props
  return row as unknown as Control<F>
}

const list = { blank: () => [] }

type Options<F, Own = object> = ControlOptions<F> & Own
type Following<F, T> = T | ((form: F) => T)

interface Choice<F> {
  options: Following<F, Offered>
}

interface Bounds<F> {
  from?: Following<F, string | undefined>
  to?: Following<F, string | undefined>
  clearable?: boolean
}

/** `tall` puts it below its label, for a hint that takes the whole line. */
export const text = <F>(options: Options<F, { most?: number; kind?: 'text' | 'tel' | 'password'; tall?: true }> = {}) =>
  control<F>(TextControl, options, options.tall)
export const number = <F>(options: Options<F, { whole?: boolean; most?: number }> = {}) =>
  control<F>(TextControl, { kind: 'number', ...options })
/** A small number by plus and minus. */
export const count = <F>(options: Options<F, { from?: Following<F, number>; to?: Following<F, number> }> = {}) =>
  control<F>(CountControl, { blank: () => (typeof options.from === 'number' ? options.from : 0), ...options })
/** A text of several lines, with `phrases` to write by a tap. */
export const area = <F>(options: Options<F, { most?: number; phrases?: string[] }> = {}) =>
  control<F>(AreaControl, options, true)

/** One of a list that opens. */
export const choice = <F>(options: Options<F, Choice<F> & { first?: boolean; clearable?: boolean }>) =>
  control<F>(ChoiceControl, options)
/** One of a few, all in view. */
export const pills = <F>(options: Options<F, Choice<F>>) => control<F>(PillsControl, options)
/** Several of a list that opens, as codes joined by ",". */
export const choices = <F>(options: Options<F, Choice<F>>) => control<F>(ChoicesControl, options)
/** Several of a few, all in view, as codes joined by ",". */
export const checks = <F>(options: Options<F, Choice<F> & { fixed?: Following<F, string> }>) =>
  control<F>(PillsControl, { many: true, ...options }, true)
/** One of many, found by typing; `free` takes what was typed as well. */
export const combo = <F>(
  options: Options<F, Choice<F> & { free?: boolean; clearable?: boolean; names?: keyof F & string }>,
) => control<F>(ComboControl, options)
/** A switch: true and false, or what `on` and `off` say. */
export const toggle = <F>(
  options: Options<F, { on?: string | number | boolean; off?: string | number | boolean; text?: string }> = {},
) => control<F>(ToggleControl, { blank: () => options.off ?? false, ...options })

export const day = <F>(options: Options<F, Bounds<F>> = {}) => control<F>(DateControl, options)
export const minute = <F>(options: Options<F, Bounds<F>> = {}) =>
  control<F>(DateControl, { kind: 'minute', ...options })
export const month = <F>(options: Options<F, Bounds<F>> = {}) => control<F>(DateControl, { kind: 'month', ...options })
/** From one day or time to another, as a list of the two; empty where nothing is chosen. */
export const span = <F>(options: Options<F, Bounds<F> & { kind?: 'day' | 'minute' }> = {}) =>
  control<F>(SpanControl, { ...list, ...options })

/** Province, city and district, as the district's code. */
export const region = <F>(options: Options<F> = {}) => control<F>(RegionControl, options)
/** A code that comes to a phone: `ask` orders it and returns whether it is on its way. */
export const code = <F>(options: Options<F, { ask: (form: F) => Promise<boolean> }>) => control<F>(CodeControl, options)

/** Photos from the camera or the album, stored as they are picked. The field keeps their paths, joined by ",". */
export const photos = <F>(options: Options<F, PhotosOptions> = {}) =>
  control<F>(PhotosControl, { uploads: true, ...options }, true)

/** People as chips, kept as a list of `PickedUser`. What the picker returns is added, or takes their place. */
export const people = <F>(
  options: Options<F, { query?: Following<F, PeopleQuery>; replace?: true; gathers?: true }> = {},
) => control<F>(PeopleControl, { ...list, ...options }, true)

interface Keys<F, T> {
  /** Several, joined by ","; otherwise one. */
  many?: true
  /** The field that holds the names beside the keys: shown as stored, and filled with each choice. */
  names?: keyof F & string
  /** Takes more of what was chosen into the form. */
  picked?: (chosen: T[], form: F) => void
}

/** A person, kept as the account. */
export const person = <F>(options: Options<F, Keys<F, PickedUser> & { query?: Following<F, PeopleQuery> }> = {}) =>
  control<F>(KeyedControl, { kind: 'person', ...options })
/** The same, chosen in a sheet over the form. */
export const user = <F>(options: Options<F, Keys<F, PickedUser>> = {}) =>
  control<F>(KeyedControl, { kind: 'user', ...options })

const nodes =
  <K extends Kind>(kind: K) =>
  <F>(options: Options<F, Keys<F, NodeOf[K]> & { leafOnly?: true }> = {}) =>
    control<F>(KeyedControl, { kind, ...options })

/** Departments, places and equipment are kept as ids. `by` says where a department is chosen. */
export const depart = <F>({
  by = 'depart',
  ...options
}: Options<F, Keys<F, NodeOf['depart']> & { leafOnly?: true; by?: DepartWay }> = {}) =>
  control<F>(KeyedControl, { kind: by, ...options })
export const place = nodes('place')
export const equipment = nodes('equipment')

const FilesControl = lazyComponent(() => import('./FilesControl.vue'))

/** Files of any kind, stored as they are picked, the newest first. The field keeps their paths, joined by ",". */
export const files = <F>(options: Options<F, { by?: UploadWay; single?: boolean; add?: string }> = {}) =>
  control<F>(FilesControl, { uploads: true, ...options }, true)

const SignatureControl = lazyComponent(() => import('./SignatureControl.vue'))

/**
 * A signature by hand, as its stored path. With `own` the user signs for himself: with the signature that he has drawn
 * before, if he likes, and his first drawing becomes that. With 'offer' that one is offered too, but no drawing is kept.
 */
export const signature = <F>(options: Options<F, { own?: boolean | 'offer'; noOwnText?: string }> = {}) =>
  control<F>(SignatureControl, options, true)

/** Filled in by what a tap opens: `ask` answers the fields that it chose, or nothing. */
export const picker = <F>(options: Options<F, { ask: (form: F) => Promise<Partial<F> | undefined>; many?: true }>) =>
  control<F>(AskControl, options)

const EntriesControl = lazyComponent(() => import('./EntriesControl.vue'))

interface Entries<F, T> {
  /** The form rows of an entry that is edited in place. */
  rows?: Following<F, Input<T>[]>
  /** The rows shown of an entry that is edited elsewhere. */
  shown?: Row<T>[]
  /** The text of the add button. `next` returns the new entries, or undefined if the user cancelled. */
  add: string
  next: (before: T[], form: F) => T | undefined | Promise<T | T[] | undefined>
  /** Edits an entry elsewhere, and returns its replacement. */
  edit?: (entry: T, form: F) => Promise<T | undefined>
  /** The question before one is removed. */
  asks?: string | ((entry: T) => string)
  /** The least number of entries: no more can be removed. */
  least?: number
  /** No more entries can be added. */
  full?: Following<F, boolean>
}

/** Records within the record, as a list. */
export const entries = <F, T extends object>(options: Options<F, Entries<F, T>>) =>
  control<F>(EntriesControl, { ...list, ...options }, true)

/** A control of the page's own. */
export const custom = <F>(is: Component, options: Options<F, Record<string, unknown>> = {}, tall = false) =>
  control<F>(is, options, tall)
