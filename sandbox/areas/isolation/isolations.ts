/*
 * Keeps the isolations of maintenance tasks and moves them through their statuses one signed step
 * at a time. Each isolation belongs to a task, whose fields also serve the filters of the lists.
 * Both writing routes end in takeStep, which checks the order and the signature, stores the step
 * and closes the task with the last one.
 */
import type { IsolationRecord, SignedStep, FieldPrefix } from '@/areas/isolation/records'
import { on } from '../../core/answers'
import { stamp } from '../../core/clock'
import { dictionaries, textOf } from '../../core/dictionaries'
import { records, type Kept } from '../../core/records'
import { refuse } from '../../core/refusal'
import { byTask, isCurrent, tasks } from './tasks'

const STATUS = 'tel_energy_isolation_status'

dictionaries({
  [STATUS]: '0 待上锁|1 已上锁待确认|2 检修中|3 检修完待解锁|4 可送电待确认|5 已解锁待验收|6 已完结|7 异常状态',
})

export type Isolation = IsolationRecord & Kept & { maintenanceTaskId: string }

const taskOf = ({ maintenanceTaskId }: Isolation) => tasks.need(maintenanceTaskId)

export const isolations = records<Isolation>({
  search: ['checkContent', 'equipment', 'projectManager'],
  texts: { recordStatus: STATUS },
  add: (record) => ({ taskStatus: taskOf(record).taskStatus }),
  filters: {
    ...byTask(taskOf),
    // Compares with the record's own field, unlike the shared filters above, which look the task
    // up first.
    telMaintenanceTaskId: (record, id) => record.maintenanceTaskId === id,
    // the data board searches by the status's word, the lists ask by its code
    recordStatus: ({ recordStatus }, asked) =>
      asked.startsWith('*')
        ? !!textOf(STATUS, recordStatus)?.includes(asked.replaceAll('*', ''))
        : recordStatus === asked,
  },
})

/** The step that ends each status, from "0" on. */
export const stems: FieldPrefix[] = [
  'lock',
  'operatorConfirm',
  'supervisorConfirm',
  'allowPowerConfirm',
  'unlock',
  'accept',
]

/** Moves a record on to a status, which must be its next one. */
export function takeStep(sent: SignedStep, to: number) {
  const record = isolations.need(sent.id)
  // The target status picks the step that leads to it: to 1 needs 'lock' and a record in '0'.
  // Targets such as 0, 7 or NaN find no stem and are refused, so status 7 cannot be reached this
  // way.
  const prefix = stems[to - 1]
  if (!prefix || Number(record.recordStatus) !== to - 1) return refuse('当前状态不可进行该操作')
  if (!sent[`${prefix}Time`] || !sent[`${prefix}User`] || !sent[`${prefix}Sign`]) refuse('时间、操作人和签名不能为空')
  // Locking, unlocking and acceptance need a photo as well; the three confirmations in between do
  // not.
  if ((prefix === 'lock' || prefix === 'unlock' || prefix === 'accept') && !sent[`${prefix}Photo`])
    refuse('照片不能为空')
  // The new status comes after the spread, so it wins over any recordStatus in the body.
  isolations.edit(record.id, { ...sent, recordStatus: String(to) })
  // Acceptance is the last step, so it also completes the task and notes its end.
  if (prefix === 'accept') tasks.edit(record.maintenanceTaskId, { taskStatus: '3', actualEndTime: stamp() })
  return null
}

on('GET /el/energyIsolation/queryById', ({ query }) => isolations.show(isolations.need(query.id ?? '')))
on('GET /el/energyIsolation/list', (call) => isolations.page(call))
on('GET /el/energyIsolation/listItem', (call) => isolations.page(call))
on('GET /el/energyIsolation/mobile/queryList', (call) =>
  isolations.page(call, (record) => isCurrent(taskOf(record), call)),
)

// The body's recordStatus is the status wanted, not the present one.
on('PUT /el/energyIsolation/edit', ({ body }) => takeStep(body, Number(body.recordStatus)))
// This address means the last step whatever status is sent: the target is 6, the number of stems.
on('POST /el/energyIsolation/accept', ({ body }) => takeStep(body, stems.length))
