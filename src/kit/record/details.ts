import { openSheet } from '@/kit/page/sheets'

/** Shows a long text over the whole page until the user goes back. */
export const viewDetails = (text: { bar?: string; title?: string | null; content?: string | null }) =>
  openSheet(() => import('./DetailsView.vue'), text)
