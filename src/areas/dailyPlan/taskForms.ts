/*
 * Maps `dailyPlanForecast` to a component that is imported only on call.
 */
import type { TaskForms } from '@/areas/workflow/forms'

export default { dailyPlanForecast: () => import('./DailyPlanForecast.vue') } satisfies TaskForms
