/** The online forms that a task's form path can name: to read, and to change. */
export default {
  detail: () => import('./TaskRecord.vue'),
  flowedit: () => import('./TaskForm.vue'),
}
