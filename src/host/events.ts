/** Events that pages send each other by name, whichever of them was there first. */
type Listener = (...values: any[]) => void

const listeners = new Map<string, Set<Listener>>()

export const events = {
  /** Answers the function that ends the listening. */
  on(name: string, run: Listener): () => void {
    const all = listeners.get(name) ?? new Set()
    listeners.set(name, all.add(run))
    return () => all.delete(run)
  },
  emit(name: string, ...values: unknown[]) {
    for (const run of Array.from(listeners.get(name) ?? [])) run(...values)
  },
}
