import { shallowReactive, toRaw } from 'vue'

/** What is ticked of a list, however its rows come and go. */
export interface Ticks<T> {
  readonly many: boolean
  /** In the order in which they were ticked. */
  readonly chosen: T[]
  has(row: T): boolean
  tap(row: T): void
  drop(row: T): void
  /** Takes newer records of what is ticked. */
  renew(rows: T[]): void
  /** Ticks these and no others. */
  set(rows: T[]): void
}

interface How<T> {
  /** Several; otherwise each tick takes the place of the one before. */
  many?: boolean
  /** Whether a tap takes a tick back. */
  free?: boolean
  start?: T[]
}

/** Ticks go by `keyOf`. A row for which that is null is told from the others as an object. */
export function useTicks<T>(
  keyOf: (row: T) => unknown,
  { many = true, free = many, start = [] }: How<T> = {},
): Ticks<T> {
  const key = (row: T) => keyOf(row) ?? toRaw(row)
  const kept = shallowReactive(new Map<unknown, T>())
  const ticks: Ticks<T> = {
    many,
    get chosen() {
      return Array.from(kept.values())
    },
    has: (row) => kept.has(key(row)),
    tap(row) {
      if (kept.has(key(row))) return void (free && kept.delete(key(row)))
      if (!many) kept.clear()
      kept.set(key(row), row)
    },
    drop: (row) => void kept.delete(key(row)),
    renew(rows) {
      for (const row of rows) if (kept.has(key(row))) kept.set(key(row), row)
    },
    set(rows) {
      kept.clear()
      for (const row of rows) kept.set(key(row), row)
    },
  }
  ticks.set(start)
  return ticks
}
