/*
 * Maps a form's name to a loader that imports its component on demand.
 */
import type { TaskForms } from '@/areas/workflow/forms'

export default { violateReportForm: () => import('./ViolateReportForm.vue') } satisfies TaskForms
