import { parseDate, stampOf } from '@/kit/dates'
import { sameCode } from '@/kit/texts'
import type { Content, Row, Tone } from '@/kit/types'
import type { PermitKind } from './catalogue'
import type { Permit } from './records'

/** A permit that was never sent in allows as little as one that is void. */
const statuses: Record<string, Content> = {
  1: { text: '待提交', tone: 'danger' },
  2: { text: '审批中', tone: 'due' },
  3: { text: '已完成', tone: 'done' },
  4: { text: '已作废', tone: 'danger' },
}

/** How far a permit's approval is, as a tag. */
export const statusOf = ({ bpmStatus }: Permit): Content | undefined => statuses[bpmStatus ?? '']

const constructions: [string, Tone][] = [
  ['正常', 'done'],
  ['停工', 'danger'],
  ['已完成', 'act'],
]

/** Whether the work goes on, as a tag. */
export function constructionOf({ constructionStatus }: Permit): Content | undefined {
  const [text, tone] = constructions[constructionStatus ?? -1] ?? []
  return text ? { text, tone } : undefined
}

/** The name by which workers know a permit: the place and the work. */
export const headingOf = ({ fields: { place, content }, title }: PermitKind, permit: Permit) =>
  [place && permit[place], permit[content]].filter(Boolean).join(' · ') || title

/** "2026-12-26 09:30"; '' for what is no time. */
export function toMinute(value?: string | null): string {
  const date = value && /^\d{4}\D\d/.test(value) ? parseDate(value) : undefined
  return date ? stampOf(date).slice(0, 16) : ''
}

/** From the approval to the end that the back end has set. */
export const calculateValidTime = ({ approveTime, validEndTime }: Pick<Permit, 'approveTime' | 'validEndTime'>) =>
  [approveTime, validEndTime].map(toMinute).filter(Boolean).join(' ~ ')

/** What heads a permit's card, and stays in sight above its tabs. Work that is stopped must not look merely approved. */
export const headingRows = (kind: PermitKind, label = '作业内容：'): Row<Permit>[] => [
  [label, (permit) => headingOf(kind, permit), { head: true, lines: 2 }],
  ['审批状态：', statusOf, { tag: true, empty: 'hide' }],
  ['施工状态：', constructionOf, { tag: true, show: ({ constructionStatus }) => sameCode(constructionStatus, 1) }],
]
