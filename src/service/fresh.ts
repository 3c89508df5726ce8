/**
 * Asks something that may take several requests, and asks again if that took long: the signal may have stalled or the
 * phone slept, and the first answers would be out of date by now. A "no" is returned at once. The time limit grows with
 * each try, so that it also ends in a network that is always slow.
 */
export async function askFresh<T>(ask: () => Promise<T>): Promise<T> {
  for (let limit = 3000; ; limit *= 3) {
    const began = Date.now()
    const answer = await ask()
    if (!answer || Date.now() - began <= limit) return answer
  }
}
