import { decode, readJson } from '@/host/address'
import { getUrlParam } from '@/areas/scan/rules'
import type { Envelope, Paged } from '@/service/api'
import type { PersonTerms } from './records'

export const noTerms = (): PersonTerms => ({ realname: '', username: '', identifyCode: '' })

/** The person whom a scanned text names: '' for a code of something else, undefined for a text that is no code at all. */
export function personOfCode(text: string): string | undefined {
  const json = readJson<{ userId?: unknown } | null>(text)
  if (json !== undefined) return String(json?.userId ?? '')
  return text.includes('?') ? decode(getUrlParam('userId', text) ?? '') : undefined
}

/** Reads a list whole, page after page: a checker must not miss a row. A refusal of any page is the answer. */
export async function readAllPages<T>(
  ask: (page: { pageNo: number; pageSize: number }) => Promise<Envelope<Paged<T>>>,
) {
  const rows: T[] = []
  for (let pageNo = 1; ; pageNo++) {
    const answer = await ask({ pageNo, pageSize: 100 })
    const found = answer.result?.records ?? []
    rows.push(...found)
    if (!answer.success || !found.length || !(pageNo < answer.result.pages)) return { ...answer, result: rows }
  }
}
