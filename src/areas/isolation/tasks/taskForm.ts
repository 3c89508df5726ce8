import { readWhole } from '@/service/paging'
import type { Arrival } from '@/kit/action/useAct'
import { area, choice, day, equipment, number, span, text } from '@/kit/controls'
import { now } from '@/kit/dates'
import { blankOf, type Input } from '@/kit/form/useForm'
import { asDay } from '@/kit/record/formats'
import { http } from '@/service/http'
import { me } from '@/service/session'
import type { MaintenanceTask, NewTask } from '../records'
import { dangerousWorkTypeList, professionalTypeList, workTypeOf } from './trades'

export type TaskInput = Omit<NewTask, 'planStartTime' | 'planEndTime'> & { datetimerange: string[] }

/** What is to be done, and on which equipment. */
export const subjectRows: Input<TaskInput>[] = [
  ['任务日期:', 'taskTime', day({ star: true })],
  ['检修内容:', 'checkContent', area({ star: true, hint: '请输入检修内容', help: '检修内容及要求' })],
  [
    '设备名称:',
    'equipmentId',
    equipment({
      star: true,
      hint: '请选择设备名称',
      leafOnly: true,
      names: 'equipmentName',
      picked([node], form) {
        form.areaName = node?.lockingPoint ?? ''
        form.equipmentCode = node?.equipmentCode ?? ''
      },
    }),
  ],
]

/** What comes with the equipment. */
export const equipmentRows: Input<TaskInput>[] = [
  ['区域名称:', 'areaName', text({ star: true, locked: true, show: ({ areaName }) => !!areaName })],
  ['设备编码:', 'equipmentCode', text({ star: true, locked: true, show: ({ equipmentCode }) => !!equipmentCode })],
]

export const planRows: Input<TaskInput>[] = [
  ['检修原因:', 'checkType', area({ hint: '请输入检修原因' })],
  ['计划用时:', 'planHours', number({ hint: '请输入计划用时(h)', help: '计划用时(h)' })],
  ['检查时间:', 'datetimerange', span({ kind: 'minute', help: '计划检查时间' })],
  ['施工车间:', 'constructionDepart', text({ hint: '请输入施工车间' })],
  ['所在车间:', 'projectDepart', text({ hint: '请输入项目所在车间', help: '项目所在车间' })],
  [
    '专业类型:',
    'professionalType',
    choice({
      hint: '请选择专业类型',
      options: professionalTypeList,
      changed: (form) => (form.riskType = workTypeOf(form.professionalType)),
    }),
  ],
  ['负\u2002责\u2002人:', 'projectManager', text({ hint: '请输入负责人' })],
  ['监\u2002护\u2002人:', 'guardian', text({ hint: '请输入监护人' })],
  [
    '作业类型:',
    'riskType',
    choice({ hint: '请选择危险作业类型', help: '危险作业类型', options: dangerousWorkTypeList }),
  ],
  ['备\u2003\u2003注:', 'remarks', area({ hint: '请输入备注' })],
]

export const blankTask = () => blankOf([subjectRows, equipmentRows, planRows], { taskTime: now(), equipmentName: '' })

export const toNewTask = ({ datetimerange: [planStartTime = '', planEndTime = ''], ...task }: TaskInput): NewTask => ({
  ...task,
  planStartTime,
  planEndTime,
})

type Subject = Pick<MaintenanceTask, 'equipmentId' | 'checkContent' | 'taskTime'>

const isAlike = (one: Subject, other: Subject) =>
  one.equipmentId === other.equipmentId &&
  one.checkContent?.trim() === other.checkContent?.trim() &&
  asDay(one.taskTime) === asDay(other.taskTime)

/**
 * Whether a request without an answer has created one of these tasks. Only the second at which the form was opened tells
 * it from an earlier task of the same words; where the user chose a day, nothing does.
 */
export function arrivalAmong(tasks: MaintenanceTask[], sent: NewTask, username?: string): Arrival {
  const alike = tasks.filter((task) => (!task.createBy || task.createBy === username) && isAlike(task, sent))
  if (!alike.length) return false
  const hasSecond = sent.taskTime !== asDay(sent.taskTime)
  return (hasSecond && alike.some(({ taskTime }) => taskTime === sent.taskTime)) || undefined
}

/** Looks for a task that was sent without an answer. `input` is what the user would send now. */
export async function findTask(input: TaskInput, sent: NewTask): Promise<Arrival> {
  const { equipmentId } = sent
  if (input.equipmentId !== equipmentId) return false
  const tasks = await readWhole((paging) => http.get('/el/maintenanceTask/list', { equipmentId, ...paging }))
  const arrival = arrivalAmong(tasks, sent, me()?.username)
  // other work on the same machine corrects that task or is a second one: only the user knows
  return isAlike(input, sent) ? arrival : arrival && undefined
}
