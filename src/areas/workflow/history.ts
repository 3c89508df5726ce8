import type { Step } from '@/kit/record/Timeline.vue'
import type { HistoryEntry } from './records'

export interface NodeOpinion {
  taskName?: string | null
  remarks?: string | null
}

/** A process's history as steps. A node's opinion is the first that was given under its name. */
export const stepsOf = (entries?: HistoryEntry[] | null, opinions?: NodeOpinion[] | null): Step[] =>
  (entries ?? []).map(({ name, assigneeName, startTime, endTime, deleteReason }) => {
    const remarks = opinions?.find(({ taskName }) => taskName === name)?.remarks
    return {
      title: `流程节点：${name ?? ''}`,
      lines: [
        ...(remarks ? [`处理意见：${remarks}`] : []),
        `负责人：${assigneeName ?? ''}`,
        `开始时间：${startTime ?? ''}`,
        `结束时间：${endTime ?? ''}`,
        ...(deleteReason ? [deleteReason] : []),
      ],
      state: endTime ? 'done' : 'now',
    }
  })

/** What has been handled in a flow, between its start and, once it is over, its end. */
export const trackSteps = <N>(
  { ifCompleted, list }: { ifCompleted: boolean; list?: N[] | null },
  show: (node: N, at: number) => Step,
): Step[] => [
  { title: '流程节点：开始' },
  ...(list ?? []).map(show),
  ...(ifCompleted ? [{ title: '流程节点：结束' }] : []),
]

/** A task that was done, in a flow that has an address of its own for its history. */
export interface HandledTask {
  taskName?: string | null
  operatorUserName: string | null
  operatorTime: string | null
  handleResult?: string | null
  handleRemarks?: string | null
}

export interface History {
  ifCompleted: boolean
  list?: HandledTask[] | null
}

/** Such a history as steps. `remarks` are the fields with what was said at a step, each with its label. */
export const handledSteps = (remarks: [label: string, field: keyof HandledTask][]) => (history: History) =>
  trackSteps(history, (step) => ({
    title: `流程节点：${step.taskName ?? ''}`,
    lines: [
      `处理人：${step.operatorUserName ?? ''}`,
      `处理时间：${step.operatorTime ?? ''}`,
      ...remarks.flatMap(([label, field]) => (step[field] ? [label + step[field]] : [])),
    ],
  }))
