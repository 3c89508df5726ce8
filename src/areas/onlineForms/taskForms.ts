import type { TaskForms } from '@/areas/workflow/forms'

/** The online forms in a task: to read, and to change. */
export default {
  detail: () => import('./TaskRecord.vue'),
  flowedit: () => import('./TaskForm.vue'),
} satisfies TaskForms
