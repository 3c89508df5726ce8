import { http } from '@/service/http'
import type { MeasureEntry } from './records'

/** How the measure begins that is written by hand. */
export const OTHER = '其他安全措施：'

export const getMeasures = (id: string) => http.get('/dw/measureList/getMeasureList', { id })

/** What a form holds of measures: the serials of those that are switched on. */
export const serialsOf = (measures: Pick<MeasureEntry, 'serial'>[]) => measures.map(({ serial }) => Number(serial))

/** What is stored of a list: the measures that are switched on, in its order, the last one with the words written for it. */
export const measuresToSave = (list: MeasureEntry[], serials: number[], written?: string | null): MeasureEntry[] =>
  list
    .filter(({ serial }) => serials.includes(serial))
    .map((one) => Object.assign({}, one, { checked: true }, one.other && { measure: OTHER + (written ?? '') }))
