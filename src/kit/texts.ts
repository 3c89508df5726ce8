type Code = string | number | null | undefined

/** The entries of a text joined by ",", without blanks around them and without empty ones. A single code may be a number. */
export const split = (text?: Code): string[] =>
  String(text ?? '')
    .split(',')
    .map((entry) => entry.trim())
    .filter(Boolean)

export const join = (entries: (string | null | undefined)[]) => entries.filter(Boolean).join(',')

/** Whether two codes are equal, as texts or numbers. An empty value is not equal to 0. */
export const sameCode = (one: Code, other: Code) => (one ?? null) === (other ?? null) || String(one) === String(other)

/** The label of a code in a table of codes by their labels; undefined for a code that it lacks. */
export const labelOf = <Label extends string>(table: Record<Label, string>, code: unknown) =>
  (Object.keys(table) as Label[]).find((label) => table[label] === String(code))

/** How many `ch` a Chinese character is wide. Unlike `em`, that unit grows with the phone's text size. */
export const CHARACTER_WIDTH = 1.8

/** About how many `ch` a text is wide. */
export const widthOf = (text: string) =>
  Array.from(text).reduce((width, letter) => width + (letter > '\u00ff' ? CHARACTER_WIDTH : 1), 0)
