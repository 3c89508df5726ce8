import type { DictOption } from '@/service/records'

type Items = DictOption[] | (() => DictOption[])

const known = new Map<string, Items>()

const item = (value: string, text: string): DictOption => ({ value, text, title: text })

/**
 * Declares dictionaries by code, each as its values and texts, `'0 否|1 是'`, or as a function over records, for codes
 * that name a table.
 */
export function dictionaries(all: Record<string, string | (() => [value: string, text: string][])>) {
  for (const [code, content] of Object.entries(all)) {
    known.set(
      code,
      typeof content === 'function'
        ? () => content().map((pair) => item(...pair))
        : content.split('|').map((line) => item(line.split(' ', 1)[0]!, line.slice(line.indexOf(' ') + 1))),
    )
  }
}

export function items(code: string): DictOption[] {
  const found = known.get(code) ?? []
  return typeof found === 'function' ? found() : found
}

/** The text of a code, or of several joined by ",". */
export const textOf = (dictionary: string, codes: unknown): string =>
  String(codes ?? '')
    .split(',')
    .map((code) => items(dictionary).find(({ value }) => value === code)?.text ?? code)
    .join(',')
