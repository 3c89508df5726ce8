import type { WaitTask } from '@/areas/workflow/records'
import { nodeInfo, toWaitTask } from './areas/workflow/workflow'
import { advance, claim, openTasks, runs, type Task } from './core/flows'

export interface SampleTask {
  /** The name of its form, or flow and node where it has a page of its own. */
  kind: string
  /** The name of the form that its page shows, if it is the common one. */
  form?: string
  username: string
  /** As the to-do list has it. */
  row: WaitTask
}

const confirmsMeasures = ({ node }: Task) => node === 'measure_confirm'

function sample(task: Task): SampleTask {
  if (!task.holder) claim(task.id, task.people[0]!)
  const row = toWaitTask(task)
  const form = confirmsMeasures(task) ? undefined : nodeInfo(task).formUrlMobile?.split('/').pop() || undefined
  return { kind: form ?? `${row.flowKey} ${task.node}`, form, username: task.holder, row }
}

/**
 * For tests: one waiting task of each kind, claimed. Seeded special work waits for its measures, and only the approvers
 * after them see its form: `pastMeasures` moves it on to them first.
 */
export function sampleTasks({ pastMeasures = false } = {}): SampleTask[] {
  const open = () => runs.rows.flatMap(openTasks)
  if (pastMeasures) for (const task of open().filter(confirmsMeasures)) advance(task, task.holder, '措施已确认')
  // of each kind, the one that was seeded first
  const byKind = new Map(
    open()
      .map(sample)
      .map((one) => [one.kind, one]),
  )
  return [...byKind.values()]
}
