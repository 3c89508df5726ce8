/** Fetches a module while the phone has nothing better to do, so that it stands ready when a tap asks for it. */
export function whenIdle<T>(load: () => Promise<T>) {
  setTimeout(() => load().catch(() => undefined), 1000)
  return load
}
