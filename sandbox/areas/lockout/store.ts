import type {
  EnergyPoint,
  LockoutRecord,
  LockPoint,
  LockUserRecord,
  MaintenanceOrder,
  OperationRecord,
  PersonChangeRecord,
  TrialRunRecord,
} from '@/areas/lockout/records'
import { dictionaries } from '../../core/dictionaries'
import { records, type Kept } from '../../core/records'
import { ELECTRICIAN, OPERATOR } from './desks'

dictionaries({
  el_record_status:
    '1 检修任务|2 允许上锁确认|3 锁定点上锁|4 已上锁确认|5 同意挂牌|6 开始解锁|7 可解锁确认|8 锁定点解锁|9 提交还牌|10 同意还牌|11 已完结|12 异常状态',
  el_test_run_status: '1 申请试机|2 试机开始|3 试机确认|4 试机解锁|5 试机完成|6 试机上锁|7 已完结|8 异常状态',
  el_energy_locked_type: '1 机械能|2 电能|3 电+机械|4 无',
  el_lock_status: '1 待上锁|2 已上锁|3 待解锁|4 已解锁',
  el_maintenance_status: '1 待检修|2 检修中|3 已完成',
  el_person_type: '1 作业负责人|2 操作工|3 电工|4 作业人员',
  el_process_type: '1 挂牌|2 试机',
})

/** `operator` serves a record whose desk has nobody bound to it. */
export type Lockout = LockoutRecord & Kept & { operator?: string | null }
export type Run = TrialRunRecord & Kept & { mainId: string }
export type Point = LockPoint & Kept & { mainId: string }
type Logged<T> = T & Kept & { mainId: string }

/** The two kinds of energy by their `energyType`: who handles them, and the word for those in the names of columns. */
export const halves = {
  '1': { staff: OPERATOR, column: 'Operator', ids: 'mechanicalEnergyIds' },
  '2': { staff: ELECTRICIAN, column: 'Electrician', ids: 'electricalEnergyIds' },
} as const

export type Half = keyof typeof halves

export const halvesOf = ({ energyLock }: Lockout | Run) =>
  (['1', '2'] as const).filter((half) => energyLock === half || energyLock === '3')

/** Columns that hold nothing yet. */
export const nulls = (columns: string) => Object.fromEntries(columns.split(' ').map((column) => [column, null]))

// the lists of orders are asked with the keys of the other lists too, which an order has no columns for
const ignored = () => true

export const orders = records<MaintenanceOrder & Kept>({
  texts: { maintenanceStatus: 'el_maintenance_status' },
  filters: { equipment: ignored, operationDesk: ignored },
})

/** Where each machine can be locked. */
export const catalogue = records<EnergyPoint & Kept & { equipmentCode: string; energyType: string }>({})

export const lockouts = records<Lockout>({ texts: { recordStatus: 'el_record_status' } })
export const runs = records<Run>({ texts: { testRunStatus: 'el_test_run_status' } })
export const points = records<Point>({})

export const userLog = records<Logged<LockUserRecord>>({
  texts: { recordStatus: 'el_record_status', testRunStatus: 'el_test_run_status', operateUserType: 'el_person_type' },
})
export const operationLog = records<Logged<OperationRecord> & { pointId: string }>({
  texts: { energyType: 'el_energy_locked_type', processType: 'el_process_type' },
})
export const crewLog = records<PersonChangeRecord & Kept>({})

/** A record's points, of one kind or of both, in the order in which they were chosen. */
export const pointsOf = (mainId: string, half?: string) =>
  points.rows.filter((point) => point.mainId === mainId && (!half || point.energyType === half)).reverse()

/** A record holds a point from locking it, through its trial runs, until it has unlocked it or has left it to others. */
export function isHeld({ mainId, lockStatus, energyType }: Point): boolean {
  const record = lockouts.need(mainId)
  if (record[`lockingPointUnlock${halves[energyType as Half].column}User`]) return false
  return lockStatus === '2' || lockStatus === '3' || (lockStatus === '4' && record.isTestRun === '1')
}

/** The same point in the other records that hold it. */
export const otherHolders = ({ mainId, energyId }: Point) =>
  points.rows.filter((other) => other.energyId === energyId && other.mainId !== mainId && isHeld(other))
