import type { Step } from '@/kit/record/Timeline.vue'
import type { Passage } from './records'

export interface NodeOpinion {
  taskName?: string | null
  remarks?: string | null
}

/** A process's history as steps. A node's opinion is the first that was given under its name. */
export const stepsOf = (passages?: Passage[] | null, opinions?: NodeOpinion[] | null): Step[] =>
  (passages ?? []).map(({ name, assigneeName, startTime, endTime, deleteReason }) => {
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

/** A task that was done, as the flows with a history of their own tell it. */
export interface Handled {
  taskName?: string | null
  operatorUserName: string | null
  operatorTime: string | null
  handleResult?: string | null
  handleRemarks?: string | null
}

export interface History {
  ifCompleted: boolean
  list?: Handled[] | null
}

/** Such a history as steps. `said` are the labels of what was said at a step, where anything was. */
export const handledSteps = (said: [label: string, field: keyof Handled][]) => (history: History) =>
  trackSteps(history, (step) => ({
    title: `流程节点：${step.taskName ?? ''}`,
    lines: [
      `处理人：${step.operatorUserName ?? ''}`,
      `处理时间：${step.operatorTime ?? ''}`,
      ...said.flatMap(([label, field]) => (step[field] ? [label + step[field]] : [])),
    ],
  }))
