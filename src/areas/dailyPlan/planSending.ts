import type { Act } from '@/kit/action/useAct'
import { asMinute } from '@/kit/record/formats'
import { http } from '@/service/http'
import { isMine } from '@/service/session'
import { findPlans } from './forecast'
import { toNewPlan, type PlanDraft } from './planForm'

/** What a row of the list shows of a new plan. */
type Outline = Pick<PlanDraft, 'workItem' | 'dangerBill' | 'planDate' | 'planEndDate'>

interface Sent extends Outline {
  /** How many such plans there were before; absent if the list did not come. */
  countBefore?: number
}

async function countOwnPlans({ workItem, dangerBill, planDate, planEndDate }: Outline) {
  const plans = await findPlans('/om/dailyPlan/list', workItem)
  return plans.filter(
    (plan) =>
      isMine({ createBy: plan.createBy ?? '' }) &&
      plan.workItem === workItem &&
      plan.dangerBill === dangerBill &&
      asMinute(plan.planDate) === asMinute(planDate) &&
      asMinute(plan.planEndDate) === asMinute(planEndDate),
  ).length
}

/**
 * Sends a new plan, and looks it up when no answer came. Plans cannot be edited, so people write one again to correct
 * it: only one more of its kind is evidence. The list need not hold every plan, so a missing one proves nothing.
 */
export function planSending(): Pick<Act<PlanDraft>, 'send' | 'remember' | 'hasArrived'> {
  let sent: Sent
  return {
    async send(draft) {
      const { workItem, dangerBill, planDate, planEndDate } = draft
      const countBefore = await countOwnPlans(draft).catch(() => undefined)
      sent = { workItem, dangerBill, planDate, planEndDate, countBefore }
      return http.post('/om/dailyPlan/add', toNewPlan(draft))
    },
    remember: () => sent,
    hasArrived: async (_, earlier: Sent) =>
      (earlier.countBefore !== undefined && (await countOwnPlans(earlier)) > earlier.countBefore) || undefined,
  }
}
