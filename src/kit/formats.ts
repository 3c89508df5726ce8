import { dictText } from '@/service/dictionary'
import { split } from './texts'
import type { Content, Format, NamedFile, Shown, Tone } from './types'

/** A time without its seconds. */
export const minute = (value?: string | null) => value?.slice(0, 16)
/** A time without its hours. */
export const day = (value?: string | null) => value?.slice(0, 10)

/** The text of a code from a server dictionary, as soon as the dictionary has come. */
export const dict =
  (code: string): Format<any> =>
  (value) =>
    dictText(code, value)

/** The text of a code from a table of our own; an unknown code shows as it is. */
export const codes =
  (table: Record<string, Shown>): Format<any> =>
  (value) =>
    table[value] ?? value

/** A value as a tag, coloured by what a table says of its code. */
export const tag =
  (tones: Record<string, Tone>, field: string): Format<any> =>
  (value, of): Content => ({ text: of[`${field}_dictText`] ?? of[field] ?? value, tone: tones[of[field]] ?? 'act' })

/** Stored paths joined by ",", as pictures. */
export const images = (value?: string | null): Content => ({ images: split(value) })

/** Stored paths joined by ",", as a list of files. */
export const files = (value?: string | null): Content => ({
  files: split(value).map((path): NamedFile => ({ fileName: path.split('/').pop() ?? path, fileUrl: path })),
})

export const html = (value?: string | null): Content => ({ html: value ?? '' })
