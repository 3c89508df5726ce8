/*
 * Ties a form's name to an import that runs when called.
 */
import type { TaskForms } from '@/areas/workflow/forms'

export default { zeroAccidentForm: () => import('./ZeroAccidentForm.vue') } satisfies TaskForms
