/*
 * Turns the state tables into the stages that show how far a record or a trial run has come.
 * `stagesOf` keeps the order of a table and makes at most one stage of each state: a point step, a
 * crew step or a plain mark. The lists are built once, at import, but their functions read
 * whichever record is passed to them.
 */
import { stateTag, type Stage } from '@/kit/record/stages'
import type { Line } from '@/kit/record/Timeline.vue'
import { progressOf } from '../crew'
import type { Mark, RecordOrRun } from '../records'
import { directionText, kinds, kindsOf, pointSteps, recordStates, runStates } from '../states'
import type { PointStepName, State } from '../states'

/** The step graphs follow from the tables of states. */

function crewStage(title: string, mark: Mark): Stage<RecordOrRun> {
  const crew = (of: RecordOrRun) => progressOf(of, of[`${mark}User`])
  const started = (of: RecordOrRun) => crew(of).filter(({ hasStarted }) => hasStarted).length
  const isDone = (of: RecordOrRun) => started(of) === crew(of).length
  return [
    (of) => (isDone(of) ? title : `${title}(${started(of)}/${crew(of).length})`),
    `${mark}User`,
    `${mark}Time`,
    {
      // Three answers: of 3 people, 3 started give true, 1 gives undefined and 0 give false.
      done: (of) => isDone(of) || (started(of) ? undefined : false),
      lines: (of) => crew(of).map(({ realname, hasStarted }) => ({ text: realname, tag: stateTag(hasStarted) })),
    },
  ]
}

function pointStage(title: PointStepName): Stage<RecordOrRun> {
  const step = pointSteps[title]
  const word = directionText[step.direction]
  const lines = (of: RecordOrRun) =>
    kindsOf(of).flatMap((kind): (string | Line)[] => {
      const who = of[`${step[kind].mark}User`]
      if (!who) return [{ text: kind, tag: { text: `未${word}`, tone: 'idle' } }]
      const role = `（${kinds[kind].role}）`
      const signed = title === '锁定点解锁' ? role + who : who + role
      return [{ text: kind, tag: { text: `已${word}`, tone: 'danger' } }, signed, of[`${step[kind].mark}Time`] ?? '']
    })
  // `every` is true for an empty list, so the length check keeps a record without kinds from
  // counting as done.
  const done = (of: RecordOrRun) => kindsOf(of).length > 0 && kindsOf(of).every((kind) => of[`${step[kind].mark}User`])
  return [title, undefined, undefined, { done, lines }]
}

const stagesOf = (states: Record<string, State>) =>
  Object.entries(states).flatMap(([title, { role, step }]): Stage<RecordOrRun>[] => {
    // Tested first: a point step has a mark for each kind, so the single mark of a state's step
    // cannot stand for it.
    if (title in pointSteps) return [pointStage(title as PointStepName)]
    if (!step) return []
    const [, mark] = step
    return [role === '作业人' ? crewStage(title, mark) : [title, `${mark}User`, `${mark}Time`]]
  })

export const recordProcess = stagesOf(recordStates)
export const trialRunProcess = stagesOf(runStates)
