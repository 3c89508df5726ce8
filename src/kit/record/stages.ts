import type { Line, Step } from './Timeline.vue'

/** Whether a stage is done; undefined while it is under way. */
type Done = boolean | undefined

interface More<T> {
  /** For a stage that is not simply done once it has a person. */
  done?: (of: T) => Done
  /** What is told below the title in place of the person. */
  lines?: (of: T) => (string | Line | null | undefined)[]
}

/** A stage of a record's way: who carried it out and when. It is done once somebody did. */
export type Stage<T> = [
  title: string | ((of: T) => string),
  /** Both are undefined where several people share the stage, and `more` tells it all. */
  who: (keyof T & string) | undefined,
  when: (keyof T & string) | undefined,
  more?: More<T>,
]

export const stateTag = (done: unknown): Line['tag'] =>
  done ? { text: '已完成', tone: 'done' } : { text: '待完成', tone: 'idle' }

/** Where a record stands on its way, stage by stage. Each is judged by itself. */
export function stepsOf<T extends object>(stages: Stage<T>[], of: T): Step[] {
  const read = (field?: keyof T) => String((field && of[field]) ?? '')
  const steps = stages.map(([title, who, when, { done = () => !!read(who), lines } = {}]): Step => {
    const ended = done(of)
    return {
      title: typeof title === 'function' ? title(of) : title,
      tag: stateTag(ended),
      lines: [...(lines?.(of) ?? [read(who)]), read(when)].filter(Boolean),
      state: ended ? 'done' : ended === undefined ? 'now' : 'next',
    }
  })
  const begun = steps.some(({ state }) => state !== 'next')
  const over = steps.every(({ state }) => state === 'done')
  return [{ title: '开始', state: begun ? 'done' : 'next' }, ...steps, { title: '结束', state: over ? 'done' : 'next' }]
}
