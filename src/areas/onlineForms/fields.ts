import * as controls from '@/kit/controls'
import { loadRegions, regionText } from '@/kit/controls/regions'
import { fromMilliseconds } from '@/kit/dates'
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

/** The control that a kind of field is entered with, and what is shown of its stored value if not the value itself. */
interface Kind {
  control: (of: FormProperty) => Control<OnlineRecord>
  display?: (value: any, of: FormProperty) => Displayed | Promise<Displayed>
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

/** The back end of these forms takes several codes in the order of the options, in whichever order they were ticked. */
const several = (of: FormProperty) => {
  const order = of.listSource.map(({ value }) => String(value))
  const sorted = (codes: string[]) => codes.sort((one, next) => order.indexOf(one) - order.indexOf(next)).join(',')
  return {
    options: titles(of),
    changed: (record: OnlineRecord) => (record[of.key] = sorted(split(record[of.key]))),
  }
}

const chosenTexts = (options: (of: FormProperty) => Option[]): Kind['display'] => {
  return (value, of) => {
    const codes = split(value)
    const known = options(of).filter(([code]) => codes.includes(String(code)))
    return known.length ? known.map(([, text]) => text).join('，') : value
  }
}

const asFiles = (paths: string): Displayed => ({
  files: split(paths).map((path) => ({ fileName: shortName(path), fileUrl: path })),
})

const textLine: Kind = { control: ({ placeholder: hint }) => controls.text({ hint }) }

const kinds = new Map(
  Object.entries<Kind>({
    number: { control: ({ placeholder: hint, onlyInteger: whole }) => controls.number({ hint, whole }) },
    textarea: { control: ({ placeholder: hint }) => controls.area({ hint, most: 500 }) },
    list: { control: (of) => controls.choice({ options: texts(of) }), display: chosenTexts(texts) },
    list_multi: { control: (of) => controls.choices(several(of)), display: chosenTexts(titles) },
    checkbox: { control: (of) => controls.checks(several(of)), display: chosenTexts(titles) },
    radio: { control: (of) => controls.pills({ options: titles(of) }), display: chosenTexts(titles) },
    date: { control: () => controls.day(), display: asDay },
    datetime: { control: () => controls.minute({ hint: '请选择日期时间', from: '2010-01-01' }), display: asMinute },
    image: {
      control: () => controls.photos({ by: asPicked, newest: true, asks: '确定要删除吗？' }),
      display: asImages,
    },
    file: { control: () => controls.files({ by: asPicked }), display: asFiles },
    sel_user: {
      control: () => controls.user({ many: true }),
      display: namesFrom('user'),
    },
    sel_depart: {
      control: () => controls.depart({ hint: '请选择部门' }),
      display: namesFrom('depart'),
    },
    pca: { control: () => controls.region(), display: async (code) => regionText(await loadRegions(), code) || code },
    popup: {
      control: ({ popupCode, ogn, dest }) =>
        controls.custom(ReportControl, { request: { code: popupCode, ogn, dest } }),
    },
  }),
)

/** Every other kind is a line of text. */
const kindOf = ({ type }: FormProperty) => kinds.get(type) ?? textLine

/** The rows of a form to fill in. */
export const toInputs = (properties: FormProperty[]): Input<OnlineRecord>[] =>
  properties.map((of) => {
    const control = kindOf(of).control(of)
    if (of.required) control.star = true
    // nobody is asked to fill in what is locked
    if (of.disabled) Object.assign(control, { locked: true, hint: '' })
    return [`${of.label}：`, of.key, control]
  })

/** Times came as milliseconds from some tables: here they are the text that the fields show and keep. */
export function storedRecord(properties: FormProperty[], record: OnlineRecord): OnlineRecord {
  const times = properties
    .filter(({ type, key }) => type.startsWith('date') && typeof record[key] === 'number')
    .map(({ type, key }) => [key, fromMilliseconds(record[key]).slice(0, type === 'date' ? 10 : undefined)])
  return { ...record, ...Object.fromEntries(times) }
}

/** A record as it reads: names, texts and pictures in place of what is stored. What cannot be looked up stays as it is. */
export async function displayedRecord(
  properties: FormProperty[],
  record: OnlineRecord,
): Promise<Record<string, Displayed>> {
  const entries = properties.map(async (of) => {
    const value = record[of.key]
    if ((value ?? '') === '') return [of.key, '']
    try {
      return [of.key, (await kindOf(of).display?.(value, of)) ?? value]
    } catch {
      return [of.key, value]
    }
  })
  return Object.fromEntries(await Promise.all(entries))
}

export const toRows = (properties: FormProperty[]): Row<Record<string, Displayed>>[] =>
  properties.map(({ label, key }) => [`${label}：`, key])
