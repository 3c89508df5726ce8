import { decode } from '@/host/address'

/** The authorisation code that an address carries, in its own query or in the address it is about to lead to. */
export function findAuthCode(address: string): string {
  const value = (text: string, name: string) => text.match(new RegExp(`[?&#]${name}=([^&#]*)`))?.[1]
  const codeIn = (text: string) => value(text, 'code') || value(text, 'authCode')
  const raw = codeIn(address) ?? codeIn(decode(address.match(/[?&]redirect=([^&]*)/)?.[1] ?? ''))
  return decode(raw ?? '').split(/[&#]/, 1)[0]!
}
