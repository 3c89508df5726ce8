import { h, type Component } from 'vue'
import type { TaskForms } from '@/areas/workflow/forms'
import { kinds } from './catalogue'

/** One component shows all members of a family, and is told which of them a task names. */
const member = (load: TaskForms[string], name: string) => async () => {
  const family = (await load()).default
  return { default: ((props: object) => h(family, { ...props, name })) as Component }
}

const forms: TaskForms = { gas: () => import('./coalGas/GasApproval.vue') }

for (const { name, ticket, form } of kinds) {
  if (name === 'gas') continue
  forms[ticket] = member(() => import('./tickets/ApprovalTicket.vue'), name)
  forms[form] = member(() => import('./forms/SpecialForm.vue'), name)
}

export default forms
