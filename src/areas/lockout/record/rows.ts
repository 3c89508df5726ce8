/*
 * Tables of rows that pair a label with a field or a function, with an optional format. A status
 * tag joins two sources: the dictionary gives the words, the tone tables here give the tone. The
 * two forms share their rows for machine, desk, job and handlers, so a change to one of those
 * shows in both.
 */
import { asImages, asQrCode, asSignature, codes, dict } from '@/kit/record/formats'
import { sameCode } from '@/kit/texts'
import type { Content, Row, Tone } from '@/kit/types'
import { isTestRunCode, lockStatusCode, lockSwitchCode, recordStatusCode } from '../codes'
import type { LockPoint, LockUserRecord, OperationRecord, PersonChangeRecord, RecordOrRun } from '../records'

/** How records, their points and their logs read. The spaces in short labels line them up with the long ones. */

export const DESK = '挂\u2002牌\u2002点'
export const CREW = '作\u2002业\u2002人'

const toneByStatus: Record<string, Tone> = { [recordStatusCode.已完结]: 'done', [recordStatusCode.异常状态]: 'danger' }

/**
 * `String` lets 8 and '8' find the same key. A missing or unlisted status falls back to 'act'.
 */
export const recordTone = (status: unknown): Tone => toneByStatus[String(status)] ?? 'act'

const lockTones: Record<string, Tone> = {
  [lockStatusCode.待上锁]: 'due',
  [lockStatusCode.已上锁]: 'danger',
  [lockStatusCode.待解锁]: 'due',
  [lockStatusCode.已解锁]: 'done',
}

/**
 * Unlike `recordTone` this has no fallback: an unknown status has an undefined tone.
 */
export const lockTone = (status: unknown) => lockTones[String(status)]

export const shackleTexts: Record<string, string> = { [lockSwitchCode.开]: '已解锁', [lockSwitchCode.关]: '已上锁' }

/**
 * The code and the tone rule are fixed when a table is built; the dictionary is asked each time a
 * value is formatted.
 */
const dictTag =
  (code: string, toneOf: (value: unknown) => Tone | undefined) =>
  (value: unknown, of: unknown): Content => ({ text: String(dict(code)(value, of)), tone: toneOf(value) })

const equipment: Row<RecordOrRun> = ['设备名称：', 'equipment', { head: true }]
const equipmentCode: Row<RecordOrRun> = ['设备编号：', 'equipmentCode']
const desk: Row<RecordOrRun> = [`${DESK}：`, 'operationDesk']
const job: Row<RecordOrRun>[] = [
  ['能量类型：', 'energyLock', dict('el_energy_locked_type')],
  [`${CREW}：`, 'workUserName'],
  ['作业负责人：', 'workManageName'],
]
/**
 * On a situation's record, `readSituation` may have put the desk's people in place of the stored
 * names.
 */
const handlers: Row<RecordOrRun> = ['当前处理人：', 'currentHandlerName']
/**
 * `as const` keeps 'hide' a literal type, which plain inference would widen to string.
 */
const runStatus = { as: dict('el_test_run_status'), tag: true, empty: 'hide' } as const

/**
 * The two status rows give way to each other: `recordStatus` alone shows 当前环节, `testRunStatus`
 * alone shows 试机状态. 是否试机 reads 是 for whatever does not match the code of 否.
 */
export const energyLockForm: Row<RecordOrRun>[] = [
  equipment,
  equipmentCode,
  ['编\u2003\u2003号：', 'number'],
  desk,
  ['是否试机：', ({ isTestRun }) => (sameCode(isTestRun, isTestRunCode.否) ? '否' : '是')],
  ...job,
  [
    '当前环节：',
    'recordStatus',
    { as: dictTag('el_record_status', recordTone), tag: true, empty: 'hide', show: (of) => !of.testRunStatus },
  ],
  ['试机状态：', 'testRunStatus', { ...runStatus, show: (of) => !of.recordStatus }],
  handlers,
  ['挂牌二维码：', 'qrCode', asQrCode],
  ['创建时间：', 'createTime'],
]

/**
 * The status has no `show` condition here: a run laid over its record carries `recordStatus` too,
 * and the condition of the longer form would hide the row.
 */
export const trialRunForm: Row<RecordOrRun>[] = [
  equipment,
  equipmentCode,
  desk,
  ...job,
  ['试机状态：', 'testRunStatus', runStatus],
  handlers,
]

export const lockingPoint: Row<LockPoint>[] = [
  ['能量点名称', 'energyName', { head: true }],
  ['上锁状态', 'lockStatus', { as: dictTag('el_lock_status', lockTone), tag: true, empty: 'hide' }],
  ['能量类型', 'energyType', { as: dict('el_energy_locked_type'), half: true }],
  ['关联数量', 'relTaskNumber', { half: true }],
  ['蓝牙锁ID', 'deviceId', { empty: 'hide' }],
  ['蓝牙锁状态', 'bluetoothStatus', { as: codes(shackleTexts), empty: 'hide' }],
]

/**
 * `filter(Boolean)` drops a missing text before the join, so one status alone gets no stray space.
 */
export const userOperationRecord: Row<LockUserRecord>[] = [
  ['当前环节', (of) => [of.recordStatus_dictText, of.testRunStatus_dictText].filter(Boolean).join(' ')],
  ['操作人', 'operateUserName'],
  ['操作人类型', 'operateUserType_dictText'],
  ['操作时间', 'operateTime'],
  ['操作人签名', 'operateUserSign', asSignature],
]

export const operationRecord: Row<OperationRecord>[] = [
  ['能量类型', 'energyType_dictText'],
  ['数据类型', 'processType_dictText'],
  ['上锁人', 'lockUserName'],
  ['上锁时间', 'lockTime'],
  ['上锁照片', 'lockPhoto', asImages],
  ['解锁人', 'unlockUserName'],
  ['解锁时间', 'unlockTime'],
  ['解锁照片', 'unlockPhoto', asImages],
]

/**
 * The type of these entries has no `_dictText` fields, unlike the two logs above, so the status is
 * translated by `dict`.
 */
export const personnelChangesTable: Row<PersonChangeRecord>[] = [
  ['当前环节', 'recordStatus', dict('el_record_status')],
  ['增加作业人', 'addPersonName'],
  ['变动原因', 'changeReason'],
  ['操作时间', 'createTime'],
]
