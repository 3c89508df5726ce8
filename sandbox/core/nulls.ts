import { withAllColumns } from './records'

/**
 * An answer as it leaves a database: whatever a record lacks is null. Seeds and handlers may write '' or leave a field
 * out; no client ever sees that. The rows of one list all have the same keys.
 */
export function withNulls<T>(answer: T): T {
  if (answer === undefined || answer === '') return null as T
  if (Array.isArray(answer)) {
    const rows = answer.map((row) => (isRecord(row) || Array.isArray(row) ? withNulls(row) : row))
    const columns = new Set(rows.filter(isRecord).flatMap(Object.keys))
    for (const row of rows.filter(isRecord)) for (const column of columns) row[column] ??= null
    return rows as T
  }
  if (!isRecord(answer)) return answer
  return Object.fromEntries(Object.entries(withAllColumns(answer)).map(([key, value]) => [key, withNulls(value)])) as T
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype
