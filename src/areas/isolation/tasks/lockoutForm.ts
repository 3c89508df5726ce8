/*
 * Describes the form for a new lock-out as data, prefills it and turns what was typed into the
 * body of the request. The choice in energyLock steers most of it: kindsOf reads from it which
 * kinds of energy are locked, and pointLists leads from a kind to the field with its points. The
 * rows of points, their check and the conversion go through these two, so a list that is not shown
 * is neither checked nor sent. blankLockout gives the starting values, and takenFrom supplies the
 * fields that a task already knows.
 */
import { energyLockedCode, lockPointTypeCode } from '@/areas/lockout/codes'
import { CREW, DESK } from '@/areas/lockout/record/rows'
import type { NewLockout } from '@/areas/lockout/records'
import { entries, person, pills, text } from '@/kit/controls'
import { blankOf, type Fault, type Group, type Input, type Validation } from '@/kit/form/useForm'
import { sameCode } from '@/kit/texts'
import { me } from '@/service/session'
import { settings } from '@/service/settings'
import { taskStatusCode } from '../codes'
import type { MaintenanceTask } from '../records'

/** The form that opens a lock-out record for a maintenance task. */

interface TypedPoint {
  equipmentName: string
  energyName: string
}

const pointLists = { 机械能: 'mechanicalEnergyList', 电能: 'electricalEnergyList' } as const
type Kind = keyof typeof pointLists
const allKinds = Object.keys(pointLists) as Kind[]

export type LockoutInput = Required<Omit<NewLockout, 'safetyCard' | 'energyLockDtlList'>> &
  Record<(typeof pointLists)[Kind], TypedPoint[]>

export const isToBeExecuted = ({ taskStatus }: MaintenanceTask) => sameCode(taskStatus, taskStatusCode.待执行)

/**
 * Anything but the code of 无 counts as locking. The crew is required and the operator shown by
 * this one rule, and the validation of workUser uses it too.
 */
const locksEnergy = ({ energyLock }: LockoutInput) => !sameCode(energyLock, energyLockedCode.无)

/**
 * A kind is locked by its own code or by the one for both: '3' gives both kinds, '2' only 电能, and
 * '4' none. The order is that of pointLists.
 */
const kindsOf = ({ energyLock }: LockoutInput) =>
  allKinds.filter((kind) =>
    [energyLockedCode[kind], energyLockedCode['电+机械']].some((code) => sameCode(code, energyLock)),
  )

const pointRows: Input<TypedPoint>[] = [
  ['设备名称', 'equipmentName', text({ hint: '请输入设备名称' })],
  ['能量点名称', 'energyName', text({ star: true, hint: '请输入能量点名称' })],
]

const pointsRow = (kind: Kind): Input<LockoutInput> => [
  kind,
  pointLists[kind],
  entries<LockoutInput, TypedPoint>({
    rows: pointRows,
    add: `添加${kind}点`,
    next: () => blankOf(pointRows),
    show: (form) => kindsOf(form).includes(kind),
  }),
]

const one = { userType: 0 } as const

export const lockoutRows: Group<LockoutInput>[] = [
  [
    ['检修任务ID:', 'telMaintenanceTaskId', text({ star: true })],
    [`${DESK}:`, 'operationDesk', text({ star: true })],
    ['设备名称:', 'equipment', text({ star: true })],
    ['设备编号:', 'equipmentCode', text({ star: true })],
  ],
  [
    ['能量锁定:', 'energyLock', pills({ star: true, options: 'el_energy_locked_type' })],
    ['作业负责人:', 'workManage', person({ hint: '请选择作业负责人', names: 'workManageName', query: one })],
    [
      `${CREW}:`,
      'workUser',
      person({ star: locksEnergy, hint: '请选择作业人', names: 'workUserName', many: true, query: { userType: 1 } }),
    ],
    [
      '操\u2002作\u2002工:',
      'operator',
      person({ hint: '请选择操作工', names: 'operatorName', query: one, show: locksEnergy }),
    ],
  ],
  ...allKinds.map((kind) => [pointsRow(kind)]),
]

const ledByMe = () => ({ workManage: me()?.username ?? '', workManageName: me()?.realname ?? '' })

export const blankLockout = () =>
  blankOf(lockoutRows, {
    ...ledByMe(),
    operationDesk: settings.defaultOperationDesk ?? '',
    workUserName: '',
    operatorName: '',
  })

export const takenFrom = (task: MaintenanceTask): Partial<LockoutInput> => ({
  telMaintenanceTaskId: task.id,
  equipment: task.equipmentName ?? '',
  equipmentCode: task.equipmentCode ?? '',
})

/** Nobody could find a point without a name on the machine. */
export function checkPoints(form: LockoutInput): Fault | true {
  for (const kind of kindsOf(form)) {
    // A name of blanks counts as missing. Only the first such point of a list is reported: if the
    // second electrical point has no name, the path is electricalEnergyList.1.energyName.
    const at = form[pointLists[kind]].findIndex(({ energyName }) => !energyName.trim())
    if (at >= 0) return ['请输入能量点名称', `${pointLists[kind]}.${at}.energyName`]
  }
  return true
}

export const lockoutValidations: Validation<LockoutInput>[] = [
  ['energyLock', '请选择能量锁定！'],
  [(form) => form.workUser || !locksEnergy(form), '请选择作业人！', 'workUser'],
  checkPoints,
]

/** Only the points of the chosen kinds are sent, each with the kind of its list. */
export function toNewLockout(form: LockoutInput): NewLockout {
  // Both lists leave the record here, as their points travel in energyLockDtlList instead. If the
  // leader has no name, the user's account and name replace both fields together, so that they
  // stay a pair.
  const { mechanicalEnergyList: _mechanical, electricalEnergyList: _electrical, ...record } = form
  return {
    ...record,
    ...(!form.workManageName && ledByMe()),
    energyLockDtlList: kindsOf(form).flatMap((kind) =>
      form[pointLists[kind]].map((point) => ({ energyType: lockPointTypeCode[kind], ...point })),
    ),
  }
}
