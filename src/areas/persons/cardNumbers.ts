import { sessionEpoch } from '@/service/http'

/**
 * Records go from page to page in the address, which the browser keeps in its history. The number of a person's card
 * stays out of that: it goes by memory, and is forgotten with a reload or a sign-out.
 */
const held = new Map<string, unknown>()

const keyOf = (id: string) => `${sessionEpoch.number} ${id}`

/** The record as an address may carry it. */
export function holdBack<T extends { id: string }>(record: T, field: keyof T) {
  held.set(keyOf(record.id), record[field] ?? '')
  return { ...record, [field]: undefined }
}

/** The record that an address carried, with its number as long as that is known. Null where it carried no record. */
export const putBack = <T extends { id: string }>(record: T | undefined, field: keyof T): T | null =>
  record?.id ? { [field]: held.get(keyOf(record.id)), ...record } : null

/** A number that was forgotten does not read as none. */
export const shownNumber = (number?: string | null) => (number === undefined ? '已隐藏' : number)
