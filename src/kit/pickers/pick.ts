import type { Route } from '@/host/pages'
import { onMounted } from 'vue'
import type { Params } from '@/host/address'
import { events } from '@/host/events'
import { usePage } from '@/host/page'
import { back, open } from '@/host/stack'
import { PICKING, unsent, type Picking } from '@/platform/unsent'
import { useRowAround } from '@/kit/form/useForm'

/** The pickers whose opener is listening. After a reload it is not: it mounts only once the picker has closed. */
const heard = new Set<string>()
const answerKey = (from: string) => `answer ${from}`

/** The row that is opening a picker right now; `late` is a choice that was made while its form was not mounted. */
let asker: { record: Picking; field: string; late?: unknown } | undefined

/**
 * Opens a picker page and returns the choice; undefined if the user went back. Each opening has a unique name, so that
 * no page gets another's choice.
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
  heard.delete(from) // a tapped notification may have closed both, and they come back
  delete record[PICKING]
  return answer
}

/**
 * Wraps a control's tap that starts with `openPicker`. If the app is reloaded while the picker is open, the tap runs
 * again when the form is back, and gets the choice without opening the picker.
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

/** Hands a picker page's choice to its opener. */
export function answerPicker(from: string, list: unknown[]) {
  if (from && !heard.has(from)) unsent.set(answerKey(from), list)
  events.emit(`handClick${from}`, list)
}

/** Hands the choice to this page's opener and goes back, once however often it is called. */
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
