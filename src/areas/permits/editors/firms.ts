import { choices, minute, text } from '@/kit/controls'
import { firstFailing, type Group, type Input } from '@/kit/form/useForm'
import { split } from '@/kit/texts'
import { tip } from '@/kit/action/tip'
import type { Option } from '@/kit/types'
import { dictionary } from '@/service/dictionary'
import { me } from '@/service/session'
import { kindNamed } from '../catalogue'
import { firmMeasures } from '../measureLists'
import type { Field } from '../records'
import { linesFor, type Printed } from '../tickets/rows'
import { approvable, gasBlock, type TicketName } from '../tickets/tables'
import type { Draft, Editor, Opening } from './editor'
import { validationsOf, measuresGroup, rowOf, type Entry, type Known } from './fields'
import { specialEditors } from './members'

export type Firm = 'pj' | 'rw'

/** What the location drawing is called, where a kind of work has one. */
const drawings: Partial<Record<TicketName, string>> = { blind: '盲板位置图片：', dig: '简图：', block: '示意图：' }

function gasRow([label, field]: [string, Printed]): Input<Draft> {
  if (field === 'sampleTime') return [label, field, minute({ clearable: true })]
  // a gas is written with its value, which takes the whole line
  return [label, field as Field, text({ hint: '请输入', tall: field.includes('Gas') || undefined })]
}

/** At a desk, the way of hot work is written in words: those stay, beside the dictionary's. */
function fireWay(before?: string | null): Partial<Entry> {
  async function fetch() {
    const known = (await dictionary('fire_method')).map(({ value, text: name }): Option => [value, name])
    const words = split(before).filter((one) => !known.some(([code]) => String(code) === one))
    return [...known, ...words.map((one): Option => [one, one])]
  }
  return { control: (options) => choices({ ...options, options: { fetch } }) }
}

/** The editor of a firm: the lines of its ticket, entered and required as in special work of the same kind. */
export function firmEditor(name: TicketName, firm: Firm, { stored, disabled }: Opening): Editor {
  const kind = kindNamed(name)
  const { title, lines, after = [], written } = approvable[name]
  const company = stored ? stored.company || 'kb' : firm
  const drawing = drawings[name]

  const printed = linesFor(
    ['licenseNo', ...lines, ...(drawing ? [{ field: 'file', label: drawing } as const] : []), ...after],
    company,
  ).flatMap(([label, field]) =>
    field === 'termVaild'
      ? [
          [kind.fields.start, label.replace(/[:：]?$/, '(开始)$&')],
          [kind.fields.end, label.replace(/[:：]?$/, '(结束)$&')],
        ]
      : [[field, label]],
  )
  // a paper form may have a line twice
  const labels = new Map(printed as [Known, string][])
  const { required } = specialEditors[name]
  const times = { [kind.fields.start]: { tall: true }, [kind.fields.end]: { tall: true } }
  // at a desk the head of the work is written by name alone
  const workDepartHeadName = { ...specialEditors[name].odd?.workDepartHeadName, checked: undefined }
  const odd = { ...specialEditors[name].odd, ...times, workDepartHeadName, fireWay: fireWay(stored?.fireWay) }
  const sheet = { kind, odd, required: required.filter((field) => labels.has(field)) }
  const validations = validationsOf(sheet)
  const gases = name === 'limit' && company === 'pj' ? gasBlock : []

  return {
    kind,
    company: firm,
    title,
    rows: [
      {
        title: '基本信息',
        fold: 'open',
        rows: Array.from(labels, ([field, label]) =>
          rowOf(sheet, field, false, { label, help: undefined, locked: disabled || undefined }),
        ),
      },
      ...gases.map(([part, some]): Group<Draft> => ({
        title: `气体分析 · ${part}`,
        fold: 'open',
        rows: some.map(gasRow),
      })),
      measuresGroup(firmMeasures[name], false, written),
    ],
    validations: [
      async (of) => {
        const fails = await firstFailing(validations, of)
        if (fails) tip.toast('表单验证失败，请检查')
        return !fails
      },
    ],
    measures: firmMeasures[name],
    written,
    start: () => ({ [kind.fields.applicant]: me()?.realname }),
  }
}
