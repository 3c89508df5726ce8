import type { Step } from '@/kit/Timeline.vue'
import type { Passage } from './records'

export interface NodeOpinion {
  taskName: string
  remarks: string
}

/** A process's history as steps. A node's opinion is the first that was given under its name. */
export const stepsOf = (passages: Passage[], opinions: NodeOpinion[] = []): Step[] =>
  passages.map(({ name, assigneeName, startTime, endTime, deleteReason }) => {
    const remarks = opinions.find(({ taskName }) => taskName === name)?.remarks
    return {
      title: `流程节点：${name}`,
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
