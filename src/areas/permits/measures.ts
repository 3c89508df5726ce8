import { http } from '@/service/http'
import type { MeasureEntry } from './records'

/** How the measure begins that is written by hand. */
export const OTHER = '其他安全措施：'

export const getMeasures = (id: string) => http.get('/dw/measureList/getMeasureList', { id })

export const serialsOf = (measures: Pick<MeasureEntry, 'serial'>[]) => measures.map(({ serial }) => Number(serial))

/** The measures of a permit, as a form holds them. */
export interface Measured {
  /** Of those that are switched on. */
  serials: number[]
  /** Stored ones that the form's list lacks: written at a desk, or by an older list. They go back as they came. */
  unlisted?: MeasureEntry[]
}

export const measuredOf = (list: MeasureEntry[], stored: MeasureEntry[] | null): Measured => ({
  serials: serialsOf(stored ?? []),
  unlisted: (stored ?? []).filter(({ serial }) => !serialsOf(list).includes(Number(serial))),
})

/** What is stored: the measures that are switched on, by their serials, the one by hand with the words written for it. */
export const measuresToSave = (list: MeasureEntry[], { serials, unlisted = [] }: Measured, written?: string | null) =>
  list
    .filter(({ serial }) => serials.includes(serial))
    .map((one): MeasureEntry =>
      Object.assign({}, one, { checked: true }, one.other && { measure: OTHER + (written ?? '') }),
    )
    .concat(unlisted)
    .sort((one, next) => one.serial - next.serial)
