import type { TaskForms } from '../workflow/forms'

export default { zeroAccidentForm: () => import('./ZeroAccidentForm.vue') } satisfies TaskForms
