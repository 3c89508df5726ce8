import { area, day, photos, pills, text } from '@/kit/controls'
import { addYears, today } from '@/kit/dates'
import type { Validation, Input } from '@/kit/form/useForm'
import type { Option } from '@/kit/types'
import type { Address } from '@/service/api'
import type { RectificationRecord } from './records'

/** The form of a task. It holds the fields of all steps. */
export interface QualityHandling {
  /** The step that the user chose, by its number. */
  processType?: number
  planCompletionTime: string
  completion: string
  result: string
  reasonAnalyze: string
  measure: string
  redress: string
  /** Absent until something was typed. */
  selfAssessment?: string
  /** Stored paths joined by ",". */
  rectifyPicUrl: string
  rejectReason: string
  abolishReason: string
  acceptResult: number
}

export const blankHandling = (): QualityHandling => ({
  planCompletionTime: today(),
  completion: '1',
  result: '',
  reasonAnalyze: '',
  measure: '',
  redress: '',
  rectifyPicUrl: '',
  rejectReason: '',
  abolishReason: '',
  acceptResult: 1,
})

/** One way of handling a task. It sends the fields of its rows, shown or not. */
export interface QualityStep {
  /** What it is called among the choices. */
  text: string
  rows: Input<QualityHandling>[]
  validations: Validation<QualityHandling>[]
  ask?: string
  /** Heads the question: a preset choice that must not go out unseen. */
  verdict?: (form: QualityHandling) => string
  /** Absent where the plan's own form is opened instead. */
  path?: Address<'POST'>
}

const requiredText = (hint = '请输入') => area<QualityHandling>({ star: true, most: 200, hint })
const oneOf = (...options: Option[]) => pills<QualityHandling>({ star: true, options })
const isRefused = ({ acceptResult }: QualityHandling) => acceptResult === 0
const ask = '确认提交吗?'

export const steps: Record<number, QualityStep> = {
  1: {
    text: '填写计划完成时间',
    rows: [['计划完成时间:', 'planCompletionTime', day({ star: true, from: today, to: () => addYears(today(), 2) })]],
    validations: [['planCompletionTime', '请选择计划完成日期']],
    ask,
    path: '/qu/rectificationRecord/handlerCompletionTime',
  },
  2: {
    text: '填写整改记录',
    rows: [
      ['完成情况:', 'completion', oneOf(['1', '已完成'], ['2', '未完成'])],
      ['结果描述:', 'result', requiredText()],
      ['原因分析:', 'reasonAnalyze', requiredText()],
      ['预防措施:', 'measure', requiredText()],
      ['纠 正:', 'redress', requiredText()],
      ['自我评价:', 'selfAssessment', area({ most: 200, hint: '请输入' })],
      ['改善后照片:', 'rectifyPicUrl', photos({ star: true, asks: true })],
    ],
    validations: [
      ['result', '请输入结果描述'],
      ['reasonAnalyze', '请输入原因分析'],
      ['measure', '请输入预防措施'],
      ['redress', '请输入纠正'],
      ['rectifyPicUrl', '请上传改善后照片'],
    ],
    ask,
    path: '/qu/rectificationRecord/handleRectifySubmission',
  },
  3: {
    text: '驳回到提报人',
    rows: [['驳回原因:', 'rejectReason', requiredText('请输入驳回原因...')]],
    validations: [['rejectReason', '请输入驳回原因']],
    ask,
    path: '/qu/rectificationRecord/handleReject',
  },
  4: { text: '重新提报', rows: [], validations: [] },
  5: {
    text: '废除',
    rows: [['废除原因:', 'abolishReason', requiredText('请输入废除原因...')]],
    validations: [['abolishReason', '请输入废除原因']],
    ask: '确认要废除流程吗?',
    path: '/qu/rectificationRecord/handleAbolish',
  },
  6: {
    text: '验收',
    rows: [
      ['验收结论:', 'acceptResult', oneOf([1, '合格'], [0, '不合格'])],
      ['不合格原因:', 'rejectReason', text({ star: true, hint: '请输入', show: isRefused })],
    ],
    validations: [[(form) => !isRefused(form) || form.rejectReason, '请输入不合格原因', 'rejectReason']],
    ask,
    verdict: (form) => `验收结论：${isRefused(form) ? '不合格' : '合格'}`,
    path: '/qu/rectificationRecord/taskAcceptance',
  },
}

type RectificationState = Pick<RectificationRecord, 'processStatus'>

/** The steps that each `processStatus` allows. The form begins with the first. */
const possible: Record<number, number[]> = { 1: [1, 2, 3], 2: [2, 3], 6: [2, 3], 4: [4, 5], 5: [6] }
const possibleFor = ({ processStatus }: RectificationState) => possible[processStatus ?? 0] ?? [1]

/** The steps to choose from; none where only one is possible. */
export function choicesFor(of: RectificationState): Option[] {
  const types = possibleFor(of)
  return types.length > 1 ? types.map((type) => [type, steps[type]!.text]) : []
}

/** The step that the form shows: the chosen one, as long as the record allows it. */
export function stepAt(of: RectificationState, chosen?: number): number {
  const types = possibleFor(of)
  return types.find((type) => type === chosen) ?? types[0]!
}

/** What a step sends beside the task and the record. */
export const bodyOf = ({ rows }: QualityStep, form: QualityHandling) =>
  Object.fromEntries(rows.map(([, field]) => [field, form[field]]))
