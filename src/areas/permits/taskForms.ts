import { h, type Component } from 'vue'
import type { TaskForms } from '@/areas/workflow/forms'
import { kinds } from './catalogue'

/** One component shows the permits of all kinds, and gets the kind's name from the form that a task names. */
const withName = (load: TaskForms[string], name: string) => async () => {
  const form = (await load()).default
  return { default: ((props: object) => h(form, { ...props, name })) as Component }
}

const forms: TaskForms = { gas: () => import('./coalGas/GasApproval.vue') }

for (const { name, ticket, form } of kinds) {
  if (name === 'gas') continue
  forms[ticket] = withName(() => import('./tickets/ApprovalTicket.vue'), name)
  forms[form] = withName(() => import('./forms/SpecialForm.vue'), name)
}

export default forms
