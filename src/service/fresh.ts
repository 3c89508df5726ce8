/**
 * What was answered before the signal stalled or the phone slept is old by the time the last answer comes, so a slow
 * round is repeated; a no stands at once. The limit grows, so that a network that is always slow still gets through.
 */
export async function askFresh<T>(ask: () => Promise<T>): Promise<T> {
  for (let limit = 3000; ; limit *= 3) {
    const began = Date.now()
    const answer = await ask()
    if (!answer || Date.now() - began <= limit) return answer
  }
}
