/** The entries of a text joined by ",", without blanks around them and without empty ones. */
export const split = (text?: string | null): string[] =>
  (text ?? '')
    .split(',')
    .map((entry) => entry.trim())
    .filter(Boolean)

export const join = (entries: (string | undefined)[]) => entries.filter(Boolean).join(',')

type Code = string | number | null | undefined

/** Whether two codes are the same: they come as texts or as numbers. Nothing entered is no 0. */
export const sameCode = (one: Code, other: Code) => (one ?? null) === (other ?? null) || String(one) === String(other)
