import { linkIn, type ProcessType } from '../workflow/processes'

/** How a bulletin gets approved. */
export const bulletinProcess: ProcessType<{ id: string }> = {
  start: {
    flowCode: 'dev_tam_zero_accident_001',
    formUrl: 'am/modules/ZeroAccidentForm',
    formUrlMobile: 'applyform/zeroAccidentForm',
  },
  link: linkIn('tam_zero_accident'),
}
