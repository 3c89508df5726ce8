/*
 * Maps form names to components that load on first use; two names share each loader.
 */
import type { TaskForms } from '@/areas/workflow/forms'

const permit = () => import('./PermitForm.vue')
const entry = () => import('./EntryForm.vue')

export default {
  ConstructionSafetyPermitApplyForm: permit,
  constructionSafetyPermit: permit,
  ConstructionSafetyEntryApprovalForm: entry,
  constructionSafetyEntryApproval: entry,
} satisfies TaskForms
