import type { App } from './app'
import type { Stop } from './stops'
import { startTour, TO_DO, withOnlyTask } from './tour'

/** What leads from one request to the next, or decides which screen is shown: without it a page stops early. */
const leading = /^(id|\w+Id|\w+Key|BPM_\w+|formUrl\w*|username|company|\w*[sS]tatus|schema)$/

const mapFields = (value: unknown, change: (key: string, field: unknown) => unknown): unknown => {
  if (Array.isArray(value)) return value.map((entry) => mapFields(entry, change))
  if (!value || typeof value !== 'object') return value
  return Object.fromEntries(Object.entries(value).map(([key, field]) => [key, change(key, field)]))
}

const without =
  (isGone: (key: string, field: unknown) => boolean) =>
  (result: unknown): unknown =>
    mapFields(result, (key, field) => (isGone(key, field) ? null : without(isGone)(field)))

/** What a real server may leave null in a result. */
export const nullings = {
  values: without((key, field) => typeof field !== 'object' && !leading.test(key)),
  'values and ids': without((_, field) => typeof field !== 'object'),
  lists: (result: unknown) => (Array.isArray(result) ? null : without((_, field) => Array.isArray(field))(result)),
  result: () => null,
}

/** A task's page, reached from the to-do list. */
interface TaskStop {
  kind: string
  row: object
}

const asItIs = (result: unknown) => result

/**
 * Goes to each stop as somebody, once for each of the `nullings`, and looks at all its tabs. Returns where a page broke
 * or drew null as a word, and the stops that were never reached.
 */
export async function tourWithNulls(app: App, username: string, stops: (Stop | TaskStop)[]): Promise<string[]> {
  const tour = await startTour(app, username)
  const unreached = new Set(stops)
  const nameOf = (stop: Stop | TaskStop) => ('kind' in stop ? stop.kind : stop.join(' > '))

  for (const [name, nulling] of Object.entries(nullings)) {
    tour.restart()
    for (const stop of stops) {
      const [address, row]: Stop = 'kind' in stop ? [TO_DO, 0] : stop
      const where = `${nameOf(stop)} without ${name}`
      const real = 'kind' in stop ? withOnlyTask(stop.row) : asItIs
      const answerWith = (change: typeof asItIs) => app.sandbox.changeResults((...sent) => change(real(...sent)))
      // a row can be found by its words only while it has them; a row by position hands its nulls on, but keeps its ids
      answerWith(row === undefined || (name === 'values' && typeof row === 'number') ? nulling : asItIs)
      tour.note(where, await tour.go(address))
      if (row !== undefined) {
        answerWith(nulling)
        await tour.openRow(row)
        await tour.look(where)
      }
      const isOnThatPage = tour.path === address.split('?')[0]
      if (isOnThatPage === (row === undefined)) unreached.delete(stop)
      await tour.lookAtTabs(where)
    }
  }
  await tour.page.close()
  return [...tour.found, ...[...unreached].map((stop) => `${nameOf(stop)} was never reached`)]
}
