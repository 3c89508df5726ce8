/*
 * Keeps the maintenance tasks, their filters and the rule for what counts as current, which the
 * isolations share. New tasks enter through addTask, from a request or from the seed. Opening a
 * lock-out record reaches this code through onRecordOpened: it starts the waiting task and files a
 * matching order under the task's id.
 */
import type { MaintenanceTask, NewTask } from '@/areas/isolation/records'
import { on, reply, type Call } from '../../core/answers'
import { day, stamp } from '../../core/clock'
import { dictionaries } from '../../core/dictionaries'
import { qrPicture } from '../../core/qr'
import { records, type Kept } from '../../core/records'
import { refuse } from '../../core/refusal'
import { onRecordOpened } from '../lockout/flow'
import { orders } from '../lockout/store'
import { equipment } from './equipment'

dictionaries({ tel_maintenanceTask_status: '1 待执行|2 执行中|3 已完成|4 已取消' })

export type Task = MaintenanceTask & Kept

/**
 * A task without a time gives an empty string, which sorts before every date: it fails a beginDate
 * filter but passes an endDate one.
 */
const dayOf = ({ taskTime }: Task) => taskTime?.slice(0, 10) ?? ''

/** The filters that the lists of tasks and of isolations share, by the task of a row. */
export const byTask = <T>(taskOf: (row: T) => Task) => ({
  taskStatus: (row: T, status: string) => taskOf(row).taskStatus === status,
  // Relies on each task naming known equipment, which addTask makes sure of.
  equipmentStatus: (row: T, status: string) => equipment.need(taskOf(row).equipmentId!).equipmentStatus === status,
  // Days are compared as strings, which works because year, month and day stand in that order at
  // full width. Both ends are included.
  beginDate: (row: T, first: string) => dayOf(taskOf(row)) >= first,
  endDate: (row: T, last: string) => dayOf(taskOf(row)) <= last,
})

export const tasks = records<Task>({
  search: ['checkContent', 'equipmentName', 'projectManager'],
  filters: byTask((task: Task) => task),
  columns: ['actualStartTime', 'actualEndTime'],
})

/** Today's tasks are those that are open, or dated or ended today. A query with days of its own decides by those. */
export const isCurrent = (task: Task, { query }: Call) =>
  !!query.beginDate ||
  ['1', '2'].includes(task.taskStatus!) ||
  [dayOf(task), task.actualEndTime?.slice(0, 10)].includes(day())

/**
 * Checks before it stores, so a refused task leaves nothing behind. It returns the stored task,
 * whose id the seed needs for the isolation.
 */
export function addTask(values: Partial<NewTask>, by: string): Task {
  if (!values.taskTime || !values.checkContent) refuse('任务日期和检修内容不能为空')
  if (!equipment.get(values.equipmentId ?? '')) refuse('设备不存在')
  // Empty strings become null, as does any other falsy value.
  const columns = Object.fromEntries(Object.entries(values).map(([column, value]) => [column, value || null]))
  const task = tasks.add({ ...columns, taskStatus: '1' }, by)
  // Can only follow the adding, since the code carries the id of the new task.
  task.qrCode = qrPicture(JSON.stringify({ type: 'maintenanceTask', key: task.id }))
  return task
}

// the pages of a lock-out look its task up as an order, by the same key
onRecordOpened.push(({ telMaintenanceTaskId, createBy }) => {
  const task = tasks.get(telMaintenanceTaskId ?? '')
  // Stops for an unknown task and for one already begun, so a second lock-out on the same task
  // adds no second order.
  if (task?.taskStatus !== '1') return
  tasks.edit(task.id, { taskStatus: '2', actualStartTime: stamp() })
  const order = {
    orderNo: task.id,
    maintenanceStatus: '2',
    deviceCode: task.equipmentCode,
    deviceName: task.equipmentName,
    repairItemName: task.checkContent,
    repairReason: task.checkType,
    teamLeader: task.projectManager,
    actualStartDate: day(),
  }
  // The opening code has already looked for an order to update before it calls this listener, so
  // this one brings its running status and start day itself. Later updates find it by orderNo.
  orders.add(order, createBy!)
})

on('GET /el/maintenanceTask/queryById', ({ query }) => tasks.show(tasks.need(query.id ?? '')))
on('GET /el/maintenanceTask/list', (call) => tasks.page(call))
on('GET /el/maintenanceTask/mobile/queryList', (call) => tasks.page(call, (task) => isCurrent(task, call)))

on('POST /el/maintenanceTask/add', ({ body, user }) => {
  addTask(body, user.username)
  return reply('添加成功！', null)
})
