import { openSheet } from '@/kit/page/sheets'
import type { Option } from '@/kit/types'
import OptionSheet from './OptionSheet.vue'

/** Lets the user choose one option and returns its value; undefined if the sheet was closed. */
export const pickOption = <T extends Option[0] = string>(title: string, options: Option[], chosen?: Option[0]) =>
  openSheet<T>(async () => ({ default: OptionSheet }), { title, options, chosen })
