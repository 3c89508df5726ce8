import { reactive } from 'vue'

/** Work that a form waits for before it is sent, such as uploads. What has failed is tried again by the next submit. */
export function createPending() {
  const running = reactive(new Set<Promise<unknown>>())
  const failed = new Set<() => unknown>()
  return {
    get isEmpty() {
      return !running.size && !failed.size
    },
    add(work: Promise<unknown>, again?: () => unknown) {
      running.add(work)
      const done = () => void running.delete(work)
      work.then(done, () => {
        done()
        if (again) failed.add(again)
      })
    },
    /** Starts again what has failed, and waits for all, also for what is added meanwhile. Throws the first failure. */
    async finish() {
      do {
        const again = Array.from(failed)
        failed.clear()
        for (const run of again) run()
        const missing = (await Promise.allSettled(running)).find((one) => one.status === 'rejected')
        if (missing) throw missing.reason
      } while (!this.isEmpty)
    },
  }
}

export type Pending = ReturnType<typeof createPending>
