import type { Call } from './answers'
import { refuse } from './refusal'

export interface Report {
  name: string
  /** The captions of the columns, by key. */
  columns: Record<string, string>
  /** The captions of what it is searched by, by column. */
  search: Record<string, string>
  /** Its rows. Fixed values of whoever asks stand in the query as "self_…". */
  rows: (call: Call) => Record<string, string | number | null>[]
}

const known = new Map<string, Report>()

/** Declares reports by code: named queries whose rows forms of any area are filled from. */
export function reports(all: Record<string, Report>) {
  for (const [code, report] of Object.entries(all)) known.set(code, report)
}

export const needReport = (code: string): Report => known.get(code) ?? refuse('报表不存在')
