import * as controls from '@/kit/controls'
import { loadRegions, regionText } from '@/kit/controls/regions'
import { dayOf, stampOf } from '@/kit/dates'
import type { Control, Input } from '@/kit/form/useForm'
import { asDay, asImages, asMinute, shortName } from '@/kit/record/formats'
import { keyed } from '@/kit/pickers/keyed'
import { split } from '@/kit/texts'
import type { Option, Row, Displayed } from '@/kit/types'
import type { UploadWay } from '@/kit/media/upload'
import type { OnlineRecord } from './records'
import ReportControl from './ReportControl.vue'
import type { FormProperty } from './schema'

const namesFrom = (kind: 'user' | 'depart') => async (keys: string) =>
  (await keyed[kind].namesOf(keys)).map(([, name]) => name).join('，')

/** How a kind of field is entered, and how its stored value reads where that is not the value itself. */
interface Kind {
  enter: (of: FormProperty) => Control<OnlineRecord>
  read?: (value: any, of: FormProperty) => Displayed | Promise<Displayed>
}

/** Files go up as they were picked, and whatever path the server answers is theirs. */
const asPicked: UploadWay = {
  to: '/sys/upload/upload',
  tenant: false,
  path: 'message',
  refusedText: '上传失败',
  offlineText: '网络错误,请稍后重试',
}

const optionsBy = (shown: 'text' | 'title') => (of: FormProperty) =>
  of.listSource.map((option): Option => [option.value, option[shown]])
const texts = optionsBy('text')
const titles = optionsBy('title')

const chosen = (options: (of: FormProperty) => Option[]): Kind['read'] => {
  return (value, of) => {
    const codes = split(String(value))
    const known = options(of).filter(([code]) => codes.includes(String(code)))
    return known.length ? known.map(([, text]) => text).join('，') : value
  }
}

const named = (paths: string): Displayed => ({
  files: split(paths).map((path) => ({ fileName: shortName(path), fileUrl: path })),
})

const typed: Kind = { enter: ({ placeholder: hint }) => controls.text({ hint }) }

const kinds = new Map(
  Object.entries<Kind>({
    number: { enter: ({ placeholder: hint, onlyInteger: whole }) => controls.number({ hint, whole }) },
    textarea: { enter: ({ placeholder: hint }) => controls.area({ hint, most: 500 }) },
    list: { enter: (of) => controls.choice({ options: texts(of) }), read: chosen(texts) },
    list_multi: { enter: (of) => controls.choices({ options: titles(of) }), read: chosen(titles) },
    checkbox: { enter: (of) => controls.checks({ options: titles(of) }), read: chosen(titles) },
    radio: { enter: (of) => controls.pills({ options: titles(of) }), read: chosen(titles) },
    date: { enter: () => controls.day(), read: asDay },
    datetime: { enter: () => controls.minute({ hint: '请选择日期时间', from: '2010-01-01' }), read: asMinute },
    image: { enter: () => controls.photos({ by: asPicked, newest: true, asks: '确定要删除吗？' }), read: asImages },
    file: { enter: () => controls.files({ by: asPicked }), read: named },
    sel_user: {
      enter: () => controls.user({ many: true }),
      read: namesFrom('user'),
    },
    sel_depart: {
      enter: () => controls.depart({ hint: '请选择部门' }),
      read: namesFrom('depart'),
    },
    pca: { enter: () => controls.region(), read: async (code) => regionText(await loadRegions(), code) || code },
    popup: {
      enter: ({ popupCode, ogn, dest }) => controls.own(ReportControl, { request: { code: popupCode, ogn, dest } }),
    },
  }),
)

/** Every other kind is a line of text. */
const kindOf = ({ type }: FormProperty) => kinds.get(type) ?? typed

/** The rows of a form to fill in. */
export const toInputs = (properties: FormProperty[]): Input<OnlineRecord>[] =>
  properties.map((of) => {
    const control = kindOf(of).enter(of)
    if (of.required) control.star = true
    // nobody is asked to fill in what is locked
    if (of.disabled) Object.assign(control, { locked: true, hint: '' })
    return [`${of.label}：`, of.key, control]
  })

/** Times came as milliseconds from some tables: here they are the text that the fields show and keep. */
export function storedRecord(properties: FormProperty[], record: OnlineRecord): OnlineRecord {
  const times = properties
    .filter(({ type, key }) => type.startsWith('date') && typeof record[key] === 'number')
    .map(({ type, key }) => [key, (type === 'date' ? dayOf : stampOf)(new Date(record[key]))])
  return { ...record, ...Object.fromEntries(times) }
}

/** A record as it reads: names, texts and pictures in place of what is stored. What cannot be looked up stays as it is. */
export async function readRecord(properties: FormProperty[], record: OnlineRecord): Promise<Record<string, Displayed>> {
  const read = properties.map(async (of) => {
    const value = record[of.key]
    if ((value ?? '') === '') return [of.key, '']
    try {
      return [of.key, (await kindOf(of).read?.(value, of)) ?? value]
    } catch {
      return [of.key, value]
    }
  })
  return Object.fromEntries(await Promise.all(read))
}

export const toRows = (properties: FormProperty[]): Row<Record<string, Displayed>>[] =>
  properties.map(({ label, key }) => [`${label}：`, key])
