/*
 * Fetches the units of one bulletin by the bulletin's id, as a paged answer, and sets which fields
 * show under which labels.
 */
import type { Row } from '@/kit/types'
import type { WithDictText } from '@/service/api'
import { http } from '@/service/http'
import type { AccidentUnit } from './records'

export const unitsOf = (tamZeroAccidentId: string) =>
  http.get('/am/zeroAccident/listZeroAccidentDtlByMainId', { tamZeroAccidentId })

export const unitColumns: Row<WithDictText<AccidentUnit>>[] = [
  ['事故涉及单位', 'departCode_dictText'],
  ['事故日期', 'accidentDate'],
  ['事故级别', 'level_dictText'],
]
