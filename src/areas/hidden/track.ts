import { trackSteps } from '@/areas/workflow/history'
import type { Track, TrackNode } from './records'

const linesOf = ({ assignee, userDepartName, endDate }: TrackNode) => [
  `处理人：${assignee ?? ''}${userDepartName ? ` (${userDepartName})` : ''}`,
  endDate ? `操作时间：${endDate}` : '',
]

/** What has been done to a hidden trouble. */
export const doneSteps = (track: Track) =>
  trackSteps(track, (node) => ({
    title: `流程节点：${node.titleName ?? ''}`,
    lines: [
      ...linesOf(node),
      node.titleName === '提报' ? `隐患描述：${node.hiddenTroubleDescribe ?? ''}` : '',
      node.comment?.replace(':', '：') ?? '',
    ].filter(Boolean),
  }))

/** The history of a flow: until it has ended, its last step is still under way. */
export const historySteps = (track: Track) =>
  trackSteps(track, (node, at) => ({
    title: `流程节点：${node.titleName ?? ''}`,
    lines: [...linesOf(node), node.comment ?? ''].filter(Boolean),
    state: track.ifCompleted || at < track.list!.length - 1 ? 'done' : 'now',
  }))
