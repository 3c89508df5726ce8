import { canWithdraw } from '@/areas/workflow/processes'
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
import { linesFor, type TicketField } from '../tickets/rows'
import { approvalTickets, gasBlock, type TicketName } from '../tickets/tables'
import { isHandedIn, type Editor, type Opening, type PermitDraft } from './editor'
import { validationsOf, measuresGroup, rowOf, type EditorField, type FieldEntry } from './fields'
import { specialEditors } from './specialEditors'

export type Firm = 'pj' | 'rw'

const WITHDRAW_FIRST = '审批中不能修改。如需修改，请先在列表中长按该作业票，选择“取回流程”。'

/** What the location drawing is called, where a kind of work has one. */
const drawings: Partial<Record<TicketName, string>> = { blind: '盲板位置图片：', dig: '简图：', block: '示意图：' }

function gasRow([label, field]: [string, TicketField]): Input<PermitDraft> {
  if (field === 'sampleTime') return [label, field, minute({ clearable: true })]
  // a gas is written with its value, which takes the whole line
  return [label, field as Field, text({ hint: '请输入', tall: field.includes('Gas') || undefined })]
}

/** On a desktop, the method of hot work is typed: those words stay in the list, beside the dictionary's. */
function fireWay(before?: string | null): Partial<FieldEntry> {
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
  const { title, lines, after = [], otherField } = approvalTickets[name]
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
  const labels = new Map(printed as [EditorField, string][])
  const { required } = specialEditors[name]
  const times = { [kind.fields.start]: { tall: true }, [kind.fields.end]: { tall: true } }
  // on a desktop only the name of the head is typed, without an account
  const workDepartHeadName = { ...specialEditors[name].overrides?.workDepartHeadName, checked: undefined }
  const overrides = {
    ...specialEditors[name].overrides,
    ...times,
    workDepartHeadName,
    fireWay: fireWay(stored?.fireWay),
  }
  const rules = { kind, overrides, required: required.filter((field) => labels.has(field)) }
  const validations = validationsOf(rules)
  const gases = name === 'limit' && company === 'pj' ? gasBlock : []
  const locked = !disabled && isHandedIn(stored)
  // in the gas firm, whoever has the permit's task sets its measures there
  const opener = locked && company !== 'pj' && canWithdraw(stored!) ? WITHDRAW_FIRST : ''

  return {
    kind,
    company: firm,
    title,
    rows: [
      {
        title: '基本信息',
        fold: 'open',
        rows: Array.from(labels, ([field, label]) =>
          rowOf(rules, field, false, { label, help: undefined, locked: disabled || undefined }),
        ),
      },
      ...gases.map(([part, some]): Group<PermitDraft> => ({
        title: `气体分析 · ${part}`,
        fold: 'open',
        rows: some.map(gasRow),
      })),
      measuresGroup(firmMeasures[name], locked, otherField, opener),
    ],
    validations: [
      async (of) => {
        const fails = await firstFailing(validations, of)
        if (fails) tip.toast('表单验证失败，请检查')
        return !fails
      },
    ],
    measures: firmMeasures[name],
    otherField,
    start: () => ({ [kind.fields.applicant]: me()?.realname }),
  }
}
