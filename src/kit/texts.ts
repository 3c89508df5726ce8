/** The entries of a text joined by ",", without blanks around them and without empty ones. */
export const split = (text?: string | null): string[] =>
  (text ?? '')
    .split(',')
    .map((entry) => entry.trim())
    .filter(Boolean)

export const join = (entries: (string | undefined)[]) => entries.filter(Boolean).join(',')
