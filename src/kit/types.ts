/** A state has a colour, a shape and a word, so that nobody has to tell red from green. */
export type Tone = 'act' | 'due' | 'done' | 'danger' | 'idle'

export interface NamedFile {
  fileName: string
  fileUrl: string
}

/** What a value looks like on the screen, where text alone does not do. */
export interface Content {
  text?: string | null
  tone?: Tone
  /** The text breaks only where it says so: rather than that, it goes below its label. */
  unbroken?: boolean
  /** Stored paths or addresses. */
  images?: string[] | null
  /** The pictures are QR codes: small and beside their label, until a tap shows them. */
  isCode?: boolean
  /** Stored paths or addresses of signatures: shown upright and whole. */
  signatures?: string[]
  files?: NamedFile[]
  /** Words that each open something of their own, a line each. */
  links?: [text: string, open: () => unknown][]
}

export type Displayed = string | number | null | undefined | Content

export type Format<T> = (value: any, of: T) => Displayed

/** What an empty value becomes: its row goes, or says so. */
export type Empty = 'hide' | '无' | '暂无'

export interface Look<T> {
  as?: Format<T>
  show?: (of: T) => boolean
  empty?: Empty
  /** The value stands alone above the rows, as the record's title. */
  head?: true
  /** The value stands beside the title. */
  tag?: true
  /** Shares its line with the next one that is half. */
  half?: true
  /** Cut after so many lines. */
  lines?: 1 | 2
  star?: true
  help?: string
  tap?: (of: T) => void
}

/** One line of a record: its label, its field or what is worked out of the record, and how it looks. */
export type Row<T> = [label: string, value: (keyof T & string) | ((of: T) => Displayed), look?: Format<T> | Look<T>]

/** An entry of a menu or the foot of a page: its text, what it does, and when it is offered. */
export type Action<T = void> = [text: string, run: (of: T) => unknown, may?: (of: T) => boolean]

export type Option = [value: string | number | null, text: string]
