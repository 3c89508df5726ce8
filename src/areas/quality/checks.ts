import type { Option } from '@/kit/types'
import type { AuditAssignment, QualityCheckItem } from './records'

export const CONFORMS = 1
export const FAILS = 2

export const verdicts: Option[] = [
  [CONFORMS, '符合'],
  [FAILS, '不符合'],
]

/** The app event that tells, by its id, of an item whose plan was taken. */
export const PLANNED = 'qualityItemPlanned'

export const isOpen = ({ id, status }: QualityCheckItem) => !!id && status === 1

/** What was found of an item that is open no more. */
export const verdictOf = ({ evaluation }: QualityCheckItem) => verdicts.find(([code]) => code === evaluation)?.[1] ?? ''

/** "1 次/ 周", "1 次/ 3月" */
export const rhythmOf = ({ frequency }: Pick<AuditAssignment, 'frequency'>, period: string) =>
  `1 次/ ${frequency && frequency > 1 ? frequency : ''}${period}`

declare module '@/host/events' {
  interface AppEvents {
    [PLANNED]: [itemId: string]
  }
}
