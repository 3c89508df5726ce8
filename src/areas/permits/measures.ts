import { http } from '@/service/http'
import type { PermitKind } from './catalogue'
import type { MeasureEntry } from './records'

/** The beginning of the measure that is written by hand. */
export const OTHER = '其他安全措施：'

export const getMeasures = (id: string) => http.get('/dw/measureList/getMeasureList', { id })

/** A permit as it is now, with its measures: it goes back with both, and without them it would be saved as having none. */
export async function getWithMeasures({ family }: PermitKind, id: string) {
  const [permit, measures] = await Promise.all([http.get(`/dw/${family}/queryById`, { id }), getMeasures(id)])
  return {
    ...(permit.success ? measures : permit),
    success: permit.success && measures.success && !!permit.result,
    result: { permit: permit.result, measures: measures.result as MeasureEntry[] | null },
  }
}

/** In their order, so that the same measures always read the same. */
export const serialsOf = (measures: Pick<MeasureEntry, 'serial'>[]) =>
  measures.map(({ serial }) => Number(serial)).sort((one, next) => one - next)

/** The measures of a permit, as a form holds them. */
export interface Measured {
  /** Of those that are switched on. */
  serials: number[]
  /** Stored ones that the form's list lacks, from a desktop or an older list. They are saved as they came. */
  unlisted?: MeasureEntry[]
  /** The stored texts by serial, and the hand-written words that were stored with them. */
  stored?: { texts: Record<number, string>; written: string }
}

export const measuredOf = (list: MeasureEntry[], stored: MeasureEntry[] | null, written?: string | null): Measured => ({
  serials: serialsOf(stored ?? []),
  unlisted: (stored ?? []).filter(({ serial }) => !serialsOf(list).includes(Number(serial))),
  stored: {
    texts: Object.fromEntries((stored ?? []).map(({ serial, measure }) => [serial, measure])),
    written: written ?? '',
  },
})

/** A stored measure keeps its text, whatever the list says now. The one written by hand keeps it until it is changed. */
export function measureText({ serial, measure, other }: MeasureEntry, { stored }: Measured, written?: string | null) {
  const words = written ?? ''
  const kept = (!other || words === stored?.written) && stored?.texts[serial]
  return kept || (other ? OTHER + words : measure)
}

/** What is stored: the measures that are switched on, by their serials, the one by hand with the words written for it. */
export const measuresToSave = (list: MeasureEntry[], measured: Measured, written?: string | null) =>
  list
    .filter(({ serial }) => measured.serials.includes(serial))
    .map((one): MeasureEntry => Object.assign({}, one, { checked: true, measure: measureText(one, measured, written) }))
    .concat(measured.unlisted ?? [])
    .sort((one, next) => one.serial - next.serial)
