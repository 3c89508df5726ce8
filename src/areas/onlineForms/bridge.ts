/**
 * The way from the form designer's page to the app. Between them stands a page of the app's own, in a web view that
 * tells the app where it is about to go: so a message travels as an address, "callback?data=…&type=…".
 */

interface WindowMessage {
  data: unknown
  origin: string
  source: unknown
}

interface Expected {
  /** The designer's address. */
  src: string
  /** The id that its messages carry. */
  mid: string
  /** The frame that holds it. */
  frame: unknown
}

/** The address that a window message becomes; undefined unless it comes from the designer's own frame and is for us. */
export function callbackOf({ data, origin, source }: WindowMessage, { src, mid, frame }: Expected): string | undefined {
  if (!frame || source !== frame || origin !== new URL(src).origin) return undefined
  const message = data as { messageId?: unknown; type?: unknown; data?: unknown } | null
  if (typeof message !== 'object' || !mid || message?.messageId !== mid) return undefined
  return `callback?data=${escape(JSON.stringify(message.data ?? null))}&type=${escape(String(message.type))}`
}

/** Lists that came as text inside the JSON are lists again. */
const withLists = (_key: string, value: unknown) => {
  if (typeof value !== 'string' || !/^\[.*\]$/s.test(value)) return value
  try {
    return JSON.parse(value)
  } catch {
    return value // words in brackets
  }
}

/** What an address of the bridge says; nothing where it is none. */
export function getRequest(address: string): { type: string; data: unknown } | undefined {
  const [, data, type] = address.match(/^callback\?data=([^&]*)&type=([^&]*)$/) ?? []
  if (data === undefined || type === undefined) return undefined
  return { type: unescape(type), data: JSON.parse(unescape(data), withLists) }
}
