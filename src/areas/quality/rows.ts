import { dict, asImages } from '@/kit/record/formats'
import type { Format, Row, Tone } from '@/kit/types'
import type { AuditAssignment, RectificationRecord } from './records'

type Rows = Row<RectificationRecord>[]

const statusText = dict('qu_rectification_record_status')
const type = dict('qu_rectification_record_type')
const completion = dict('qu_rectification_record_completion')

export const periodOf = (of: AuditAssignment) => dict('qu_check_task_period')(of.period, of) as string

const tones: Record<string, Tone> = { 1: 'act', 2: 'done' }
const status: Format<RectificationRecord> = (code, of) => ({
  text: of.status_dictText ?? (statusText(code, of) as string),
  tone: tones[code] ?? 'idle',
})

/** Tells which record a page is about. */
export const heading: Rows = [
  ['问题描述：', 'problemDescription', { head: true, lines: 2 }],
  ['状态：', 'status', { as: status, tag: true }],
]

export const listRows: Rows = [
  ...heading,
  ['排查时间：', 'createTime'],
  ['检查内容：', 'checkContent', { lines: 2 }],
  ['类型：', 'type_dictText'],
  ['排查人：', 'checkUserRealName', { half: true }],
  ['待处理人：', 'taskHandler', { half: true, empty: 'hide' }],
]

const photos: Rows = [
  ['改善前照片:', 'scenePicUrl', { as: asImages, empty: 'hide' }],
  ['改善后照片:', 'rectifyPicUrl', { as: asImages, empty: 'hide' }],
]

/** What is looked at before a task is done: how it was found and, once it is rectified, how it is now. */
export const evidence: Rows = [
  ...photos,
  ['整改措施:', 'measure', { show: ({ result }) => !result }],
  ['完成情况:', 'completion', completion],
  ['结果描述:', 'result'],
]

/** The record as its task shows it: what was found, and in cards of their own whatever has been done since. */
export const found: Rows = [
  ['编\u2002号:', 'number'],
  ['提报时间:', 'createTime'],
  ['排\u2002查\u2002人:', 'checkUserRealName'],
  ['状\u2002态:', 'status', statusText],
  ['检查类型:', 'checkType'],
  ['检查内容:', 'checkContent'],
  ['类\u2002别:', 'type', type],
  ['问题描述:', 'problemDescription'],
]

export const done: Rows[] = [
  [
    ['原因分析:', 'reasonAnalyze'],
    ['预防措施:', 'measure'],
    ['纠\u2002正:', 'redress'],
    ['完成情况 :', 'completion', completion],
    ['结果描述 :', 'result'],
  ],
  [['计划完成时间 :', 'planCompletionTime'], ['实际完成时间 :', 'actualCompletionTime'], ...photos],
]

/** The record as the list of all of them opens it, by its tabs. */
export const basics: Rows[] = [
  [
    ['编号：', 'number'],
    ['提报时间：', 'createTime'],
    ['排查人：', 'checkUserRealName'],
    ['状态：', 'status', statusText],
    ['检查类型：', 'checkType'],
    ['检查内容：', 'checkContent'],
    ['类别：', 'type', type],
    ['问题描述：', 'problemDescription'],
    ['整改措施：', 'measure'],
  ],
  [
    ['计划完成时间：', 'planCompletionTime'],
    ['实际完成时间：', 'actualCompletionTime'],
    ['完成情况：', 'completion', completion],
    ['结果描述：', 'result'],
    ['附件：', 'attachment'],
  ],
]

export const beforeAndAfter: Rows = [
  ['整改前照片：', 'scenePicUrl', asImages],
  ['整改后照片：', 'rectifyPicUrl', asImages],
]
