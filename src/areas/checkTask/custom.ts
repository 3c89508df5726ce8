import { dict, asMinute, timeSpan } from '@/kit/record/formats'
import { useLocation } from '@/kit/media/location'
import type { Content, Row } from '@/kit/types'
import type { WithDictText } from '@/service/api'
import type { CustomCheckTask } from './records'
import { isDutyCheck } from './rules'

const completed: Content = { text: '已完成', tone: 'done' }
const states: Record<string, Content> = {
  1: { text: '未开始', tone: 'idle' },
  2: { text: '进行中', tone: 'due' },
  3: completed,
}

export const customListRows: Row<WithDictText<CustomCheckTask>>[] = [
  ['任务标题：', 'taskTitle', { head: true }],
  ['任务状态：', ({ status }) => states[status], { tag: true, empty: 'hide' }],
  ['检查时间：', (of) => timeSpan(asMinute(of.startTime), asMinute(of.endTime))],
  ['检查人员：', 'checkUserRealName'],
  ['检查类型：', 'checkType_dictText'],
]

export const customRows: Row<CustomCheckTask>[] = [
  ['任务标题：', 'taskTitle', { head: true }],
  ['任务状态：', ({ status }) => states[status] ?? completed, { tag: true }],
  ['任务描述：', 'taskContent'],
  ['任务编号：', 'number'],
  ['检查类型：', 'checkType', dict('dc_hidden_trouble_check_type')],
  ['检查时间：', (of) => timeSpan(of.startTime, of.endTime)],
  ['检查人员：', 'checkUserRealName'],
  ['包保责任人：', 'dutyUserRealName', { show: isDutyCheck }],
  ['责任人类型：', 'dutyType', { as: dict('duty_type'), show: isDutyCheck }],
]

/** What a task's page hands to the signature pad. It goes beside the address, so that no link can skip the photos. */
export interface CustomCheckSigning {
  task: CustomCheckTask
  signAddress: string
  scenePic: string
}

/** Where the user signs: '' until it is found, and where it never is. */
export function useSignAddress() {
  const { address, getLocation } = useLocation({ system: 'gcj02' })
  void getLocation()
  return address
}
