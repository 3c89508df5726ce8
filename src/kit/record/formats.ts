import { dictText, unnamed } from '@/service/dictionary'
import { split } from '@/kit/texts'
import type { Content, Format, NamedFile, Displayed, Tone } from '@/kit/types'

/** A time without its seconds. */
export const asMinute = (value?: string | null) => value?.slice(0, 16)
/** A time without its hours. */
export const asDay = (value?: string | null) => value?.slice(0, 10)

/** From one time to another, a line each: in one line, the second date would break at a hyphen. */
export const timeSpan = (start?: string | null, end?: string | null): Content =>
  start || end ? { text: `${start ?? ''} 至\n${end ?? ''}`, unbroken: true } : {}

/** The text of a code from a server dictionary, as soon as the dictionary has come. */
export const dict =
  (code: string): Format<any> =>
  (value) =>
    dictText(code, value)

const orUnnamed = (code: unknown) => ((code ?? '') === '' ? '' : unnamed(code))

/** The text of a code from a table of our own; an unknown code is shown as one. */
export const codes =
  (table: Record<string, Displayed>): Format<any> =>
  (value) =>
    table[value] ?? orUnnamed(value)

/** A value as a tag, coloured by what a table says of its code. */
export const tag =
  (tones: Record<string, Tone>, field: string): Format<any> =>
  (value, of): Content => ({
    text: of[`${field}_dictText`] ?? orUnnamed(of[field] ?? value),
    tone: tones[of[field]] ?? 'act',
  })

/** Stored paths joined by ",", as pictures. */
export const asImages = (value?: string | null): Content => ({ images: split(value) })

/** The stored path or address of one QR code; it may hold a ",". */
export const asQrCode = (value?: string | null): Content => ({ images: value ? [value] : [], isCode: true })

/** The stored path of a signature, or several joined by ",". */
export const asSignature = (value?: string | null): Content => ({ signatures: split(value) })

/** A stored file's name, a long one cut before its ending. */
export function fileName(path: string): string {
  const name = path.split('/').pop()!
  return name.length > 15 ? `${name.slice(0, 9)}.${path.split('.').pop()}` : name
}

/** A stored file's name, a long one without its middle. */
export function shortName(path: string): string {
  const name = path.split('/').pop()!
  const dot = name.lastIndexOf('.')
  return name.length > 20 ? `${name.slice(0, 15)}(..)${dot < 0 ? '' : name.slice(dot)}` : name
}

/** Stored paths for a `FileList`. */
export const namedFiles = (paths: string[]) =>
  paths.map((path): NamedFile => ({ fileName: fileName(path), fileUrl: path }))

/** The same of paths joined by ",". */
export const parseFileString = (value?: string | null) => namedFiles(split(value))
