import { area, picker, choice, choices, minute, custom, photos, text, toggle } from '@/kit/controls'
import {
  firstFailing,
  type Control,
  type ControlOptions,
  type Validation,
  type Group,
  type Input,
} from '@/kit/form/useForm'
import { split } from '@/kit/texts'
import type { Option } from '@/kit/types'
import type { PermitKind } from '../catalogue'
import MeasuresControl from '../MeasuresControl.vue'
import type { Field, MeasureEntry } from '../records'
import { calculateValidTime } from '../shown'
import { timeValidations, type PermitDraft } from './editor'
import { associationWorkSelect, monitorDeviceSelect, personSelect } from './picks'
import ShownControl from './ShownControl.vue'

export type FormField = Field | 'skipProcess'

/** How a field is entered, in every editor that does not say otherwise. */
export interface FieldEntry extends ControlOptions<PermitDraft> {
  label: string
  /** A text that grows, where there is none. */
  control?: (
    options: ControlOptions<PermitDraft>,
    of: { kind: PermitKind; field: FormField; days?: number },
  ) => Control<PermitDraft>
  /** The message if it is required and empty, where that is not its hint. */
  message?: string
  /** What must not be empty where it is required, if not the field that it shows. */
  checked?: Field
  /** It stands below its label, since it would not fit beside it. */
  tall?: true
  /** The approvers sign for it: it is locked once they have it. */
  signed?: boolean
}

type Maker = NonNullable<FieldEntry['control']>

const riskOptions = split(
  '物体打击,机械伤害,触电,火灾,灼烫,高处坠落,中毒和窒息,起重伤害,坍塌,容器爆炸,其他爆炸,车辆伤害,淹溺,听力损伤,其他伤害',
)

const line: Maker = (options) => text(options)

export const shown = <F>(options: ControlOptions<F> & { read?: (of: F) => string }) =>
  custom<F>(ShownControl, { ...options })

/** A time is judged as soon as it is picked. */
const time: Maker = ({ changed, ...options }, { kind, days }) =>
  minute({
    ...options,
    clearable: true,
    changed(of) {
      changed?.(of)
      void firstFailing(timeValidations(kind, days), of)
    },
  })

const related: Maker = (options, { field }) =>
  picker({
    ...options,
    many: true,
    ask: () => associationWorkSelect().then((numbers) => (numbers ? { [field]: numbers } : undefined)),
  })

/** On a desktop, risks are typed freely: those stay in the list, beside the usual ones. */
const risks: Maker = (options, { field }) =>
  choices<PermitDraft>({
    ...options,
    options: (of) => [...new Set([...riskOptions, ...split(of[field as Field])])].map((risk): Option => [risk, risk]),
  })

/** A person of whom the field holds the name, and a second field the account. */
export const personWithAccount =
  (isAllUser?: 1): Maker =>
  (options, { field }) =>
    picker({ ...options, ask: () => personSelect(field.replace(/Name$/, ''), isAllUser) })

const typed = (label: string, what = label, more?: Partial<FieldEntry>): FieldEntry => ({
  label: `${label}:`,
  hint: `请输入${what.replace(/\s/g, '')}`,
  ...more,
})
const short = (label: string, what = label, more?: Partial<FieldEntry>) =>
  typed(label, what, { control: line, ...more })
/** A label that is too short to say it all: the text behind its "?" does. */
const explained = (label: string, what: string, more?: Partial<FieldEntry>) =>
  typed(label, what, { help: what, ...more })

const unit = typed('申请单位', '作业申请单位', { message: '请输入申请单位', signed: true })
const applicant: FieldEntry = { label: '申 请 人:', control: shown }
const guard = short('监 护 人')
const worker = short('作 业 人')
const leader = short('作业负责人')
const level: FieldEntry = {
  label: '作业级别:',
  hint: '请选择作业级别',
  control: (options, { kind }) => choice({ ...options, options: kind.levels }),
  signed: true,
}
const start: FieldEntry = {
  label: '开始时间:',
  hint: '请选择作业开始时间',
  help: '若不选，系统自动以措施确认后为开始时间',
  control: time,
}
const end: FieldEntry = {
  label: '结束时间:',
  hint: '请选择作业结束时间',
  help: '若不选，系统自动以验收提交为结束时间',
  control: time,
}
const relation = explained('关联作业', '关联的其他特殊作业', { control: related, tall: true })
const risk: FieldEntry = {
  label: '风险识别:',
  hint: '请选择风险识别结果',
  help: '风险识别结果',
  control: risks,
  tall: true,
}

export const fields = {
  applyPerson: applicant,
  applyPersonName: applicant,
  applyDepart: unit,
  applyDepartName: unit,
  licenseNo: { label: '作业编号:', control: shown, star: true },
  applyDate: { label: '申请时间:', control: shown, message: '请选择申请时间' },
  workDepart: typed('作业单位'),
  workUnit: typed('作业单位'),
  workPlace: typed('作业地点'),
  workContent: typed('作业内容'),
  workLevel: level,
  termVaildStart: start,
  termVaildEnd: end,
  startDate: start,
  endDate: end,
  validEndTime: {
    label: '有效时间:',
    hint: '审批通过后生成',
    control: (options) => shown({ ...options, read: calculateValidTime }),
  },
  relevanceNumber: relation,
  involve: relation,
  involveWork: relation,
  contractCode: relation,
  riskIdent: risk,
  result: risk,
  analyzeRes: risk,
  relEquipmentName: {
    label: '监控设备:',
    hint: '请选择监控设备',
    control: (options) => picker({ ...options, many: true, ask: monitorDeviceSelect }),
  },
  file: {
    label: '简  图:',
    message: '请上传图片',
    control: (options) => photos({ ...options, single: true, heaviest: 5 * 1024 * 1024 }),
  },

  // people
  guardianName: guard,
  guardPerson: guard,
  observerInName: guard,
  workerIn: worker,
  workerInName: worker,
  guardian: leader,
  workBlameName: leader,
  workDepartHeadName: {
    label: '作业负责人:',
    hint: '请输入作业负责人',
    help: '作业单位负责人，可选择相关方人员',
    message: '请选择作业负责人',
    control: personWithAccount(1),
    signed: true,
  },
  skipProcess: {
    label: '流程审批:',
    help: '勾选，审核流程则不经过措施确认节点',
    control: (options) => toggle({ ...options, on: 1, off: 0, text: '是否跳过措施确认' }),
    tall: true,
    signed: true,
  },
  measureVerifierName: {
    label: '措施确认人:',
    hint: '请选择措施确认人',
    control: personWithAccount(1),
    show: (of) => !Number(of.skipProcess),
    signed: true,
  },
  belongClassPersonName: {
    label: '所在单位负责人:',
    hint: '请选择所在单位负责人',
    control: personWithAccount(1),
    signed: true,
  },

  // hot work
  firePlace: typed('作业地点', '作业地点', { help: '动火作业地点' }),
  personCertificate: typed('动火人及证书编号'),
  fireWay: {
    label: '动火方式:',
    hint: '请选择动火方式',
    control: (options) => choices({ ...options, options: 'fire_method' }),
    signed: true,
  },

  // confined space
  limitSpaceName: explained('受限名称', '受限空间名称'),
  mediumName: typed('介质名称', '原有介质名称', { help: '受限空间内原有介质名称' }),

  // height
  workHeight: short('作业高度', '作业高度', { signed: true }),
  dangerHighLevel: { ...level, hint: '请选择高处作业级别', help: '高处作业级别', message: '请选择作业级别' },

  // electricity
  inAndPower: explained('用电功率', '电源接入点及许可用电功率'),
  workVol: short('工作电压'),
  equipAndPower: typed('额定功率', '用电设备名称及额定功率'),
  electricUser: short('用 电 人'),
  workerInCertNo: explained('电工证号', '作业人电工证号', { control: line, tall: true }),
  guardianCertNo: explained('电工证号', '作业负责人电工证号', { control: line, tall: true }),

  // lifting
  liftPlace: typed('吊装地点'),
  slingName: typed('吊具名称'),
  liftContent: typed('吊装内容'),
  weight: short('吊物质量', '吊物质量(t)'),
  liftWorkerInName: explained('作 业 人', '吊装作业人'),
  commandUserName: typed('指 挥 人', '指挥人', { help: '指挥人/作业负责人，可选择相关方人员' }),

  // blind plates
  workType: {
    label: '作业类别:',
    hint: '请选择作业类别',
    control: (options) => choice({ ...options, options: 'blind_disk_type' }),
    signed: true,
  },
  equipName: explained('管道名称', '设备、管道名称'),
  medium: short('管道介质'),
  temperature: short('管道温度'),
  material: short('管道材质'),
  press: short('管道压力'),
  model: short('盲板规格'),
  diskNo: short('盲板编号'),

  // digging and road blocking
  workDetail: typed('作业范围', '作业范围、内容、方式', { help: '作业范围、内容、方式(包括深度、面积)' }),
  involveDeparts: explained('相关单位', '涉及相关单位(部门)'),
  blockingReason: typed('断路原因'),
} satisfies Partial<Record<FormField, FieldEntry>>

export type EditorField = keyof typeof fields

/** What holds for all rows of an editor. */
export interface RowRules {
  kind: PermitKind
  /** What must not be empty, in the order in which it is asked for. */
  required: EditorField[]
  /** What differs from `fields`. */
  overrides?: Partial<Record<EditorField, Partial<FieldEntry>>>
  /** The longest that the work may take. */
  days?: number
}

const entryOf = ({ overrides }: RowRules, field: EditorField): FieldEntry => ({
  ...fields[field],
  ...overrides?.[field],
})

/** The row of a field. `disabled` locks what is signed; `more` overrides everything else. */
export function rowOf(
  rules: RowRules,
  field: EditorField,
  disabled = false,
  more?: Partial<FieldEntry>,
): Input<PermitDraft> {
  const {
    label,
    control = area,
    message: _,
    checked: _checked,
    signed,
    tall,
    ...options
  } = { ...entryOf(rules, field), ...more }
  if (rules.required.includes(field)) options.star = true
  if (signed && disabled) options.locked = true
  const locked = options.locked === true
  // what cannot be changed neither looks like a box to write in nor asks for anything
  if (locked) options.hint = ''
  const make = locked && (control === area || control === line) ? shown : control
  return [label, field, { ...make(options, { ...rules, field }), ...(tall && { tall }) }]
}

/** The times first, then what is required of the rows that are shown. */
export const validationsOf = (rules: RowRules): Validation<PermitDraft>[] => [
  ...timeValidations(rules.kind, rules.days),
  ...rules.required.map((field): Validation<PermitDraft> => {
    const { show, hint, message = hint!, checked = field } = entryOf(rules, field)
    return [(of) => (show && !show(of)) || String(of[checked] ?? '').trim(), message, field]
  }),
]

/** Measures that cannot be changed start folded, out of the way of what can. `label` may say what opens them. */
export const measuresGroup = (
  list: MeasureEntry[],
  locked = false,
  otherField?: 'other',
  label = '',
): Group<PermitDraft> => ({
  title: '安全措施',
  fold: locked || 'open',
  rows: [[label, 'serials', custom(MeasuresControl, { list, otherField, locked: locked || undefined }, true)]],
})
