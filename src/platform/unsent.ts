/** The session's copy of the history, which no page can read. */
const PAGES = 'pages'

/** Input that was not sent yet. It survives a reload of the page, but not the end of the tab. */
const PREFIX = 'unsent '

/** The device store's key of the input that an expired session has left, for the same person's next one. */
export const SET_ASIDE = 'setAside'

/** The device store's key of the input that outlasts its page. */
export const DRAFTS = 'drafts'

/** Stands in the keys of what pages keep beside input. It alone does not bring a page back after it was left. */
export const NOTE = 'note'

/** Beside the fields of a record: the ids of the files that each still waits for. No request carries it. */
export const WAITING = Symbol('waiting')

export interface Waiting {
  [WAITING]?: Record<string, string[]>
}

/** Beside them too: the field that waits for a picker's answer, and the name of that opening. */
export const PICKING = Symbol('picking')

export interface Picking {
  [PICKING]?: { field: string; from: string }
}

/** JSON knows no symbols: they are kept under names that no field has. */
const marks = [
  [WAITING, ' waiting'],
  [PICKING, ' picking'],
] as const

function rename(value: any, from: string | symbol, to: string | symbol) {
  if (!value?.[from]) return value
  const { [from]: mark, ...fields } = value
  return { ...fields, [to]: mark }
}

function replacer(key: string, value: unknown) {
  if (/passw|pwd|captcha/i.test(key)) return undefined // passwords and codes are never kept
  return marks.reduce((of, [mark, name]) => rename(of, mark, name), value)
}

const reviver = (_key: string, value: unknown) => marks.reduce((of, [mark, name]) => rename(of, name, mark), value)

export const asText = (input: unknown) => JSON.stringify(input, replacer)

export function fromText(text?: string | null): object | undefined {
  try {
    return JSON.parse(text ?? '', reviver) as object
  } catch {
    return undefined
  }
}

const keys = () => Object.keys(sessionStorage).filter((key) => key.startsWith(PREFIX))

function read(key: string) {
  try {
    return fromText(sessionStorage.getItem(key))
  } catch {
    return undefined
  }
}

function write(key: string, text: string) {
  try {
    sessionStorage.setItem(key, text)
  } catch {
    // if the store is full, the input stays in the form but will not survive a reload
  }
}

/** A kept value as it is stored. Its key begins with that of its page. */
export type Packed = [key: string, text: string]

export const unsent = {
  /** Runs after each change. Set once at start. */
  changed() {},
  get: (key: string) => read(PREFIX + key),
  set(key: string, data: object) {
    write(PREFIX + key, asText(data))
    unsent.changed()
  },
  remove(key: string) {
    sessionStorage.removeItem(PREFIX + key)
    unsent.changed()
  },
  /** Removes all kept input, so that the next user finds none. */
  clear() {
    for (const key of [PAGES, ...keys()]) sessionStorage.removeItem(key)
  },
  /** Removes another person's input: somebody else may have signed in while this tab slept. */
  clearUnlessFrom(person: string) {
    try {
      if (sessionStorage.getItem('typedBy') !== person) unsent.clear()
      sessionStorage.setItem('typedBy', person)
    } catch {
      // if the store is blocked, there is nothing to clear
    }
  },
  /** What is kept for a page, to be kept elsewhere, and back again. */
  pack: (page: string): Packed[] =>
    keys()
      .filter((key) => key.startsWith(`${PREFIX}${page} `))
      .map((key) => [key.slice(PREFIX.length), sessionStorage.getItem(key)!]),
  unpack(all: Packed[]) {
    for (const [key, text] of all) write(PREFIX + key, text)
  },
}

/** The pages of the history, lowest first, with all that they were opened with. */
export const keptPages = {
  get: <T>() => (read(PAGES) ?? []) as T[],
  set: (pages: object[]) => write(PAGES, asText(pages)),
}
