/** What was typed and not sent yet: it outlasts a reload of the page, and nothing more. */
const PREFIX = 'unsent '

// passwords stay in the field
const keep = (key: string, value: unknown) => (/passw|pwd/i.test(key) ? undefined : value)

const keys = () => Object.keys(sessionStorage).filter((key) => key.startsWith(PREFIX))

export const unsent = {
  get(key: string): object | undefined {
    try {
      return JSON.parse(sessionStorage.getItem(PREFIX + key) ?? '') as object
    } catch {
      return undefined
    }
  },
  set(key: string, data: object) {
    try {
      sessionStorage.setItem(PREFIX + key, JSON.stringify(data, keep))
    } catch {
      // a full store costs the memory, never the input itself
    }
  },
  remove: (key: string) => sessionStorage.removeItem(PREFIX + key),
  /** The next person finds nothing of it. */
  clear() {
    for (const key of keys()) sessionStorage.removeItem(key)
  },
  /** All of it, to be kept elsewhere, and back again. */
  pack: () => keys().map((key) => [key, sessionStorage.getItem(key)!] as const),
  unpack(all: (readonly [key: string, text: string])[]) {
    for (const [key, text] of all) sessionStorage.setItem(key, text)
  },
}
