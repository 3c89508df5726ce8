import { openPicker } from '@/kit/pickers/pick'
import type { Query } from '@/service/http'
import type { ReportRow } from './records'

/** What the report picker is opened with. */
export interface ReportRequest {
  /** The report's code on the server. */
  code: string
  /** The columns that are taken from each chosen row, joined by ",". */
  ogn: string
  /** The opener's fields that take them, position by position. */
  dest: string
  /** The columns that are shown, and the fields that are searched by; all of them where absent. */
  show?: string
  search?: string
  /** Fixed values for every request of rows. */
  param?: Query
}

/** Whether a column or a query field is among those asked for. */
export const isWanted = (wanted: string | undefined, key: string) => !wanted || wanted.includes(key)

/** The chosen rows by the opener's fields: each holds the values of all rows, joined by ",". */
export function reportAnswer({ ogn, dest }: Pick<ReportRequest, 'ogn' | 'dest'>, rows: ReportRow[]) {
  const columns = ogn.split(',')
  return Object.fromEntries(
    dest.split(',').map((field, at) => [field, rows.map((row) => row[columns[at] ?? ''] ?? '').join(',')]),
  )
}

/** Opens the report picker and returns the values for the opener's fields; undefined if the user went back. */
export async function openReport(item: ReportRequest): Promise<Record<string, string> | undefined> {
  const [answer] = (await openPicker<Record<string, string>>('onlineReport', { item })) ?? []
  return answer
}

/**
 * Lets the user choose rows of a server report. `take` says which column each field gets:
 * `pickFromReport('project', { projectId: 'id', projectName: 'name' }, { show: 'code,name', search: 'name' })`.
 * The values of several rows are joined by ",".
 */
export const pickFromReport = <Field extends string>(
  code: string,
  take: Record<Field, string>,
  more: Pick<ReportRequest, 'show' | 'search' | 'param'> = {},
) =>
  openReport({ code, ogn: Object.values(take).join(','), dest: Object.keys(take).join(','), ...more }) as Promise<
    Record<Field, string> | undefined
  >
