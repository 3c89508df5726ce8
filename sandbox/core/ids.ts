let lastId = 0

/** A new id: nineteen digits, more than a number can hold. */
export const newId = () => String(1_700_000_000_000_000_000n + BigInt(++lastId) * 1_000_003n)

/** The id that a seeded record has in every run, so that others can name it. */
export function idOf(name: string): string {
  let hash = 0xcbf29ce484222325n
  for (const letter of name) hash = BigInt.asUintN(64, (hash ^ BigInt(letter.codePointAt(0)!)) * 0x100000001b3n)
  return String(1_600_000_000_000_000_000n + (hash % 90_000_000_000_000_000n))
}

export const resetIds = () => (lastId = 0)
