import type { Arrival } from '@/kit/action/useAct'
import { sameCode } from '@/kit/texts'
import { checkTaskStatusCode, type CheckTask, type CustomCheckTask } from './records'

export const isPending = ({ status }: Pick<CheckTask, 'status'>) => status === checkTaskStatusCode.pending
export const isChecked = ({ status }: Pick<CheckTask, 'status'>) => status === checkTaskStatusCode.checked

/** Whether somebody has confirmed these tasks together. A colleague of the same post may have been faster. */
export function whetherConfirmed(
  now: Pick<CheckTask, 'status' | 'checkRealName'>[],
  name: string | null | undefined,
): Arrival {
  if (now.every(isPending)) return false
  if (now.some(isPending)) return { refused: '部分任务已排查，请刷新后重试' }
  if (now.some(({ checkRealName }) => checkRealName && checkRealName !== name)) return { refused: '任务已由他人排查' }
  return now.every(({ checkRealName }) => checkRealName) || undefined
}

/** The periods in the order of their length, which is not that of their codes. */
export const checkPeriodCode: [title: string, code: string | null][] = [
  ['全部', null],
  ['班', '01'],
  ['日', '02'],
  ['周', '03'],
  ['旬', '07'],
  ['月', '04'],
  ['季', '05'],
  ['年', '06'],
]

type Cycle = Pick<CheckTask, 'period' | 'frequency'>

/** The time from one check to the next: "2周", or "周" for one week. */
export const interval = ({ frequency }: Cycle, period = '') =>
  frequency && frequency > 1 ? frequency + period : period

/** How often something is checked, by the word for its period. Two periods are occasions, and are not counted. */
export const cycleText = (task: Cycle, period: string) =>
  !task.period || ['09', '11'].includes(task.period) ? period : `1次/${interval(task, period)}`

/** A task in the words of its page. It is confirmed in these words too. */
export const shownTask = (task: CheckTask, period: string, taskSource: string) => ({
  id: task.id,
  status: isPending(task) ? '待排查' : isChecked(task) ? '已排查' : '',
  startDate: task.startDate,
  endDate: task.endDate,
  firstHiddenTroubleType: task.firstHiddenTroubleType,
  secondHiddenTroubleType: task.secondHiddenTroubleType,
  checkItem: task.checkItem,
  checkStandard: task.checkStandard,
  period: period && `1次/${interval(task, period)}`,
  taskSource,
  hiddenTroubleLevel: '',
  outControlSituation: task.outControlSituation,
  checkRealName: task.checkRealName ?? '',
  checkTime: task.checkTime ?? '',
})

export type ShownTask = ReturnType<typeof shownTask>

/** The checkers of an occasion, each of them once. */
export const handleUser = (names?: string | null) =>
  names?.includes('-') ? Array.from(new Set(names.split('-')), (name) => `${name}  `).join('') : names

/** One tenant proves each check on the spot by a photo. */
export const needsPhoto = (tenants: unknown) => tenants === '3'

/** Whether the user may hold a post at a major hazard. If so, the back end is asked whether he does. */
export const mayHoldHazardPost = (tenants: unknown) => String(tenants ?? '').includes('3')

type Custom<K extends keyof CustomCheckTask> = Pick<CustomCheckTask, K>

/** Special checks go through the major hazards item by item; all others are signed as a whole. */
export const isSpecial = ({ checkType }: Custom<'checkType'>) => ['17', '18', '19', '20'].includes(String(checkType))
export const isDutyCheck = ({ checkType }: Custom<'checkType'>) => sameCode(checkType, 16)

export const isRunning = ({ status }: Custom<'status'>) => status == 2
export const isOver = ({ status }: Custom<'status'>) => status == 3
export const hasBegun = (task: Custom<'status'>) => isRunning(task) || isOver(task)
