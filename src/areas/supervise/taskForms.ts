import type { TaskForms } from '../workflow/forms'

export default { violateReportForm: () => import('./ViolateReportForm.vue') } satisfies TaskForms
