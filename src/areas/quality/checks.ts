import type { Option } from '@/kit/types'
import type { AuditAssignment, QualityCheckItem } from './records'

export const CONFORMS = 1
export const FAILS = 2

export const verdicts: Option[] = [
  [CONFORMS, '符合'],
  [FAILS, '不符合'],
]

/** The app event for an item whose plan was accepted, by the item's id. */
export const PLANNED = 'qualityItemPlanned'

export const isOpen = ({ id, status }: QualityCheckItem) => !!id && status === 1

/** The verdict on an item that is no longer open. */
export const verdictOf = ({ evaluation }: QualityCheckItem) => verdicts.find(([code]) => code === evaluation)?.[1] ?? ''

/** "1 次/ 周", "1 次/ 3月" */
export const frequencyText = ({ frequency }: Pick<AuditAssignment, 'frequency'>, period: string) =>
  `1 次/ ${frequency && frequency > 1 ? frequency : ''}${period}`

declare module '@/host/events' {
  interface AppEvents {
    [PLANNED]: [itemId: string]
  }
}
