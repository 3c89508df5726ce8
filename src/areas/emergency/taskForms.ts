/*
 * Maps `planForm` to a component that is imported only on call.
 */
import type { TaskForms } from '@/areas/workflow/forms'

export default { planForm: () => import('./PlanForm.vue') } satisfies TaskForms
