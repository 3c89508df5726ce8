import type { Arrival } from '@/kit/action/useAct'
import { me } from '@/service/session'

/** How many finished steps a history holds: the user's own, and all. */
export interface Tally {
  mine: number
  all: number
}

/** Counts finished steps, given as the names of those who took them. */
export const tallyOf = (names: (string | null | undefined)[]): Tally => ({
  mine: names.filter((name) => !!name && name === me()?.realname).length,
  all: names.length,
})

export const TAKEN = '该任务已被处理，请刷新待办列表'

/**
 * Whether the end of a task arrived, by its history now and while the task was open. The user may have taken earlier
 * steps too, so only one more of their own is evidence.
 */
export function arrivalBy(now: Tally, before: Tally | undefined): Arrival<never> {
  if (!before) return undefined
  if (now.mine > before.mine) return true
  return now.all > before.all && { refused: TAKEN }
}
