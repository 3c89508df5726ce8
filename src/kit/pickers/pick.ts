import type { Route } from '@/host/pages'
import { onMounted } from 'vue'
import type { Params } from '@/host/address'
import { events } from '@/host/events'
import { usePage } from '@/host/page'
import { back, open } from '@/host/stack'
import { PICKING, unsent, type Picking } from '@/platform/unsent'
import { useRowAround } from '@/kit/form/useForm'

/** The openings whose opener listens. After a reload it doesn't: it only comes again once the picker has closed. */
const heard = new Set<string>()
const answerKey = (from: string) => `answer ${from}`

/** The row that is opening a picker at this moment; `late` is the answer that it has missed. */
let asker: { record: Picking; field: string; late?: unknown } | undefined

/**
 * Opens a page that lets the user choose, and answers the choice; nothing where the user went back without one. Each
 * opening has a name of its own, so that no page takes another's answer.
 */
export async function openPicker<T>(picker: Route, params: Params = {}, handed?: unknown): Promise<T[] | undefined> {
  if (asker?.late) return asker.late as T[]
  const from = `Picker${Math.random().toString(36).slice(2)}`
  const record = asker?.record ?? {}
  if (asker) record[PICKING] = { field: asker.field, from }
  let stop = () => {}
  const chosen = new Promise<T[]>((resolve) => (stop = events.on(`handClick${from}`, resolve)))
  heard.add(from)
  const page = await open(picker, { ...params, from }, handed)
  const answer = await Promise.race([chosen, page.gone.then(() => undefined)])
  stop()
  delete record[PICKING]
  return answer
}

/**
 * What a tap on a control does, where that may begin with `openPicker`. If the app is reloaded while the picker stands
 * above the form, it is done once more when the form is back, and gets the answer in place of the picker.
 */
export function usePicking(tap: () => unknown): () => void {
  const around = useRowAround()
  if (!around) return tap
  const record: Picking = around.form.data
  const [, field] = around.row()

  function run(late?: unknown) {
    asker = { record, field, late }
    try {
      return tap()
    } finally {
      asker = undefined
    }
  }

  onMounted(() => {
    const asked = record[PICKING]
    if (asked?.field !== field || heard.has(asked.from)) return undefined
    const late = unsent.get(answerKey(asked.from))
    unsent.remove(answerKey(asked.from))
    delete record[PICKING]
    return late && run(late)
  })
  return () => run()
}

/** What a picker page answers with, before it goes back. */
export function answerPicker(from: string, list: unknown[]) {
  if (from && !heard.has(from)) unsent.set(answerKey(from), list)
  events.emit(`handClick${from}`, list)
}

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

declare module '@/host/events' {
  interface AppEvents {
    [answer: `handClick${string}`]: [chosen: any[]]
  }
}
