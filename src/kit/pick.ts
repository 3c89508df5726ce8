import type { Params } from '@/host/address'
import { events } from '@/host/events'
import { usePage } from '@/host/page'
import { back, open } from '@/host/stack'

let asked = 0

/**
 * Opens a page that lets the user choose, and answers the choice; nothing where the user went back without one. Each
 * opening has a name of its own, so that no page takes another's answer.
 */
export async function openPicker<T>(picker: string, params: Params = {}, handed?: unknown): Promise<T[] | undefined> {
  const from = `Picker${++asked}`
  let stop = () => {}
  const chosen = new Promise<T[]>((resolve) => (stop = events.on(`handClick${from}`, resolve)))
  const page = await open(picker, { ...params, from }, handed)
  const answer = await Promise.race([chosen, page.gone.then(() => undefined)])
  stop()
  return answer
}

/** What a picker page answers with, before it goes back. */
export const answerPicker = (from: string, list: unknown[]) => events.emit(`handClick${from}`, list)

/** Answers the opener of this page and goes back, once however often it is tapped. */
export function useAnswer() {
  const page = usePage()
  let answered = false
  return async (list: unknown[]) => {
    if (answered) return
    answered = true
    answerPicker(page.query.from ?? '', list)
    await back()
  }
}
