import type { ApprovalRow, ProcessType } from '@/areas/workflow/processes'

/** How a bulletin gets approved. */
export const bulletinProcess = {
  start: {
    flowCode: 'dev_tam_zero_accident_001',
    formUrl: 'am/modules/ZeroAccidentForm',
    formUrlMobile: 'applyform/zeroAccidentForm',
  },
  link: 'tam_zero_accident',
} satisfies ProcessType<ApprovalRow>
