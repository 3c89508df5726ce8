import { parseDate, stampOf } from '@/kit/dates'
import type { Content, Row, Tone } from '@/kit/types'
import { approvalTones } from '../workflow/processes'
import type { Kind } from './catalogue'
import type { Permit } from './records'

const statusTexts: Record<string, string> = { 1: '待提交', 2: '审批中', 3: '已完成', 4: '已作废' }

/** How far a permit's approval is, as a tag. */
export const statusOf = ({ bpmStatus = '' }: Permit): Content | undefined =>
  statusTexts[bpmStatus] ? { text: statusTexts[bpmStatus], tone: approvalTones[bpmStatus] } : undefined

const constructions: [string, Tone][] = [
  ['正常', 'done'],
  ['停工', 'danger'],
  ['已完成', 'act'],
]

/** Whether the work goes on, as a tag. */
export function constructionOf({ constructionStatus }: Permit): Content | undefined {
  const [text, tone] = (typeof constructionStatus === 'number' && constructions[constructionStatus]) || []
  return text ? { text, tone } : undefined
}

/** What a worker calls a permit by: where, and what. */
export const headingOf = ({ fields: { place, content }, title }: Kind, permit: Permit) =>
  [place && permit[place], permit[content]].filter(Boolean).join(' · ') || title

/** "2026-12-26 09:30"; '' for what is no time. */
export function toMinute(value?: string | null): string {
  const date = value && /^\d{4}\D\d/.test(value) ? parseDate(value) : undefined
  return date ? stampOf(date).slice(0, 16) : ''
}

/** From the approval to the end that the back end has set. */
export const calculateValidTime = ({ approveTime, validEndTime }: Pick<Permit, 'approveTime' | 'validEndTime'>) =>
  [approveTime, validEndTime].map(toMinute).filter(Boolean).join(' ~ ')

/** What stays in sight above a permit's tabs. */
export const headingRows = (kind: Kind): Row<Permit>[] => [
  ['作业内容', (permit) => headingOf(kind, permit), { head: true, lines: 2 }],
  ['审批状态', statusOf, { tag: true, empty: 'hide' }],
]
