/**
 * The parameters of a page. Texts go into the address as they are, other values as JSON; null and undefined are left
 * out.
 */
export type Params = Record<string, unknown>

/** A text as part of an address. Half a character, as a text that was cut may end in, has no code and becomes "�". */
export const encode = (text: string) => encodeURIComponent(text.replace(/\p{Surrogate}/gu, '\uFFFD'))

/** Builds an address. The one place where values are encoded. */
export function toAddress(path: string, params: Params = {}): string {
  const pairs = Object.entries(params)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([key, value]) => `${key}=${encode(typeof value === 'string' ? value : JSON.stringify(value))}`)
  if (!pairs.length) return path
  return path + (path.includes('?') ? '&' : '?') + pairs.join('&')
}

/** Takes an address apart. The one place where values are decoded. */
export function fromAddress(address: string): { path: string; query: Record<string, string> } {
  const cut = address.indexOf('?')
  if (cut < 0) return { path: address, query: {} }
  const query: Record<string, string> = {}
  for (const pair of address.slice(cut + 1).split('&')) {
    const equals = pair.indexOf('=')
    // a part without a key only makes the address unique
    if (equals > 0) query[pair.slice(0, equals)] ??= decode(pair.slice(equals + 1))
  }
  return { path: address.slice(0, cut), query }
}

export function decode(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text // a lone "%", as printed codes have it
  }
}

/** Finds numbers of 16 or more digits, which JavaScript would round. */
const longNumber = /(^|[[:,])\s*-?\d{16}/

/** Texts and numbers whole, so that neither digits in a text nor those of a fraction are taken for an id. */
const values = /"(?:[^"\\]|\\.)*"|[-+.\deE]+/g

/** Reads JSON without ever throwing. Numbers too long for a number stay text, so that no id is rounded. */
export function readJson<T = unknown>(text: string | undefined): T | undefined {
  if (!text) return undefined
  const quote = (value: string) => (/^-?\d{16,}$/.test(value) ? `"${value}"` : value)
  try {
    return JSON.parse(longNumber.test(text) ? text.replace(values, quote) : text)
  } catch {
    return undefined
  }
}

/** An id handed over in an address, with or without the quotes of JSON around it. Always text. */
export function readId(text: string | undefined): string {
  const value = readJson(text)
  return typeof value === 'string' ? value : (text ?? '')
}

/** Thrown in a page's setup when its address lacks the record that it is about. The page then says so and requests nothing. */
export class IncompleteAddress extends Error {}
