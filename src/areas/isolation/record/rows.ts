import { asImages, asSignature } from '@/kit/record/formats'
import type { Stage } from '@/kit/record/stages'
import { split } from '@/kit/texts'
import type { Row } from '@/kit/types'
import { unnamed } from '@/service/dictionary'
import type { IsolationRecord, FieldPrefix } from '../records'
import { asEnergyStatus } from '../states'

type Line = Row<IsolationRecord>

export const heading: Line[] = [
  ['设备名称：', 'equipment', { head: true }],
  ['状态：', 'recordStatus', { as: asEnergyStatus, tag: true }],
]

/** No list can name the id of a measure, so it is shown as a code. */
const asMeasures = (ids?: string | null) =>
  split(ids)
    .map((id) => unnamed(id))
    .join('，')

/** Every step in its order: its title in the graph, what its time and its person are called, and what else it records. */
const signedSteps: [title: string, prefix: FieldPrefix, time: string, person: string, ...more: Line[]][] = [
  ['任务信息', 'taskStartConfirm', '任务开始确认时间', '任务开始确认人'],
  ['上锁信息', 'lock', '上锁时间', '上锁操作人', ['上锁照片', 'lockPhoto', asImages]],
  ['操作信息', 'operatorConfirm', '操作人确认时间', '操作人', ['操作人意见：', 'operatorOpinion']],
  ['检修信息', 'supervisorConfirm', '检修负责人确认时间', '检修负责人', ['检修负责人意见：', 'supervisorOpinion']],
  ['送电信息', 'allowPowerConfirm', '送电时间', '送电人', ['送电意见：', 'allowPowerOpinion']],
  ['解锁信息', 'unlock', '解锁时间', '解锁操作人', ['解锁照片', 'unlockPhoto', asImages]],
  ['验收信息', 'accept', '验收时间', '验收人', ['验收照片', 'acceptPhoto', asImages], ['验收意见：', 'acceptOpinion']],
]

/** The cards of a record: what it is about, then one for each step. */
export const energyForm: Line[][] = [
  [...heading, ['作业操作台：', 'operationDesk'], ['安全措施：', 'safetyMeasures', asMeasures]],
  ...signedSteps.map(([, prefix, time, person, ...more]): Line[] => [
    [`${time}：`, `${prefix}Time`],
    [`${person}：`, `${prefix}UserName`],
    [`${person}签名`, `${prefix}Sign`, asSignature],
    ...more,
  ]),
]

export const isolationProcess = signedSteps.map(([title, prefix]): Stage<IsolationRecord> => [
  title,
  `${prefix}UserName`,
  `${prefix}Time`,
])
