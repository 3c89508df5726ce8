/** Fetches a module while the phone has nothing better to do, so that it stands ready when a tap asks for it. */
export function whenIdle<T>(load: () => Promise<T>, after = 1000) {
  setTimeout(() => load().catch(() => undefined), after)
  return load
}

/** Runs once the screen shows what has just changed. */
export const afterPaint = (run: () => void) => void requestAnimationFrame(() => setTimeout(run))
