/** The events that pages send each other, with their arguments. Each area adds its own by `declare module`. */
export interface AppEvents {
  /** The stack was reset to the start page that was already there. */
  restart: []
}

type Listener = (...values: any) => void

const listeners = new Map<string, Set<Listener>>()

export const events = {
  /** Returns the function that stops listening. */
  on<N extends keyof AppEvents>(name: N, run: (...values: AppEvents[N]) => void): () => void {
    const all = listeners.get(name) ?? new Set()
    listeners.set(name, all.add(run))
    return () => all.delete(run)
  },
  emit<N extends keyof AppEvents>(name: N, ...values: AppEvents[N]) {
    for (const run of Array.from(listeners.get(name) ?? [])) run(...values)
  },
}
