import { decode, readJson } from '@/host/address'
import { getUrlParam } from '@/areas/scan/rules'
import type { PersonTerms } from './records'

export const noTerms = (): PersonTerms => ({ realname: '', username: '', identifyCode: '' })

/** The person whom a scanned text names: '' for a code of something else, undefined for a text that is no code at all. */
export function personOfCode(text: string): string | undefined {
  const json = readJson<{ userId?: unknown } | null>(text)
  if (json !== undefined) return String(json?.userId ?? '')
  return text.includes('?') ? decode(getUrlParam('userId', text) ?? '') : undefined
}
