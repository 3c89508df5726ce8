import { openSheet } from '@/kit/page/sheets'

/** Shows a long text over the whole page until the user goes back. */
export const viewDetails = (text: { bar?: string; title?: string; content?: string }) =>
  openSheet(() => import('./DetailsView.vue'), text)
