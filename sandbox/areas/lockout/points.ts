/*
 * Keeps the energy points of a lock-out: which ones a record has chosen, which padlock hangs on
 * them, and the proof of locking and unlocking. Choosing a half creates its points in status 1,
 * notePoint then moves them to 2 or 4 and writes the operation log, and needPointsDone refuses a
 * half whose points are not finished. Several records can hold the same point, so padlock data is
 * shared across those holders while the proof stays with the record's own point.
 */
import type { Direction, EnergyPoint, LockPoint, NewLockout, PadlockFields } from '@/areas/lockout/records'
import type { User } from '@/service/records'
import { on, reply } from '../../core/answers'
import { cut } from '../../core/records'
import { refuse } from '../../core/refusal'
import { catalogue, halves, isHeld, lockouts, nulls, operationLog, otherHolders, points, pointsOf } from './store'
import type { Half, Lockout, Point } from './store'

/**
 * For 'lock' this gives lockTime, lockPhoto, lockSign, lockUser and lockUserName.
 */
const proofColumns = (direction: Direction) =>
  (['Time', 'Photo', 'Sign', 'User', 'UserName'] as const).map((column) => `${direction}${column}` as const)

const blankProof = nulls([...proofColumns('lock'), ...proofColumns('unlock')].join(' '))

/**
 * Missing fields become null, so padlockOf({}) yields a blank padlock, and assigning the result
 * overwrites all four columns.
 */
const padlockOf = ({ deviceId, bluetoothName, bluetoothMac, bluetoothStatus }: PadlockFields): PadlockFields => ({
  deviceId: deviceId ?? null,
  bluetoothName: bluetoothName ?? null,
  bluetoothMac: bluetoothMac ?? null,
  bluetoothStatus: bluetoothStatus ?? null,
})

/** A point that waits to be locked shows the padlock that another record has on it already. */
function show(point: Point): LockPoint {
  const others = otherHolders(point)
  // Without another holder, or once the point has left status 1, this is a falsy value that
  // spreads to nothing, and the point's own padlock stays.
  const shared = point.lockStatus === '1' && others[0] && padlockOf(others[0])
  return { ...point, ...shared, relTaskNumber: others.length }
}

/** A new choice takes the place of the one before. */
export function choosePoints(user: User, record: Lockout, half: Half, chosen: EnergyPoint[]) {
  // pointsOf returns a new array, so rows can be removed while it is walked. The old points go
  // together with their proof.
  for (const { id } of pointsOf(record.id, half)) points.remove(id)
  for (const { energyId, energyName } of chosen) {
    const values = { mainId: record.id, energyId, energyName, energyType: half, lockStatus: '1' }
    points.add({ ...blankProof, ...padlockOf({}), ...values }, user.username)
  }
  record[halves[half].ids] = chosen.map(({ energyId }) => energyId).join(',') || null
}

/** Returns a machine's point of that name, which is entered into its catalogue if it is new. */
export function cataloguePoint(equipmentCode: string, energyType: Half, energyName: string): EnergyPoint {
  const known = catalogue.rows.filter((one) => one.equipmentCode === equipmentCode && one.energyType === energyType)
  // Numbered per machine and half: with two mechanical points known at 200102, the next becomes
  // J200102-03. The id is used only if the name is not found.
  const energyId = `${energyType === '1' ? 'J' : 'D'}${equipmentCode}-${String(known.length + 1).padStart(2, '0')}`
  return (
    known.find((one) => one.energyName === energyName) ??
    catalogue.add({ equipmentCode, energyType, energyId, energyName }, 'admin')
  )
}

/** The points that were typed into a maintenance task. */
export function addTypedPoints(user: User, record: Lockout, typed: NonNullable<NewLockout['energyLockDtlList']>) {
  // Both halves are set even if nothing was typed for one, which clears that half's earlier
  // choice. The set drops names typed twice.
  for (const half of ['1', '2'] as const) {
    const names = new Set(typed.filter(({ energyType }) => energyType === half).map(({ energyName }) => energyName))
    const chosen = Array.from(names, (name) => cataloguePoint(record.equipmentCode!, half, name))
    choosePoints(user, record, half, chosen)
  }
}

export function needPointsDone(record: Lockout, half: string, direction: Direction) {
  const own = pointsOf(record.id, half)
  // Locking needs at least one point, since an empty half would otherwise pass as fully locked.
  if (direction === 'lock' && (!own.length || own.some(({ lockStatus }) => lockStatus !== '2'))) {
    refuse('还有能量点未上锁')
  }
  // In ordinary unlocking, a point that another record still holds may stay locked; during a trial
  // run it has to be opened all the same.
  const isLeftToOthers = (point: Point) => record.isTestRun !== '1' && otherHolders(point).length > 0
  if (direction === 'unlock' && own.some((point) => point.lockStatus !== '4' && !isLeftToOthers(point))) {
    refuse('还有能量点未解锁')
  }
}

/** Notes what was done at a point, whatever state its record is in: by now the padlock has been opened or shut. */
export function notePoint(user: User, direction: Direction, processType: '1' | '2', sent: LockPoint) {
  const point = points.need(sent.id)
  if (!sent[`${direction}Time`] || !sent[`${direction}Photo`] || !sent[`${direction}Sign`]) {
    refuse('时间、照片和签名不能为空')
  }
  const others = otherHolders(point)
  // A point held by several records has one padlock for all of them, so a different name is
  // refused. The check is skipped where either name is empty.
  if (others.some(({ bluetoothName }) => bluetoothName && sent.bluetoothName && bluetoothName !== sent.bluetoothName)) {
    refuse('该能量点已由其他工单上锁，请沿用其蓝牙锁')
  }
  const proof = Object.fromEntries(proofColumns(direction).map((column) => [column, sent[column] ?? null]))
  Object.assign(point, proof, { lockStatus: direction === 'lock' ? '2' : '4' })
  // The padlock's state is copied to the other holders too, or their rows would go on showing the
  // former one. Without a deviceId the padlock columns stay as they are.
  if (sent.deviceId) for (const one of [point, ...others]) Object.assign(one, padlockOf(sent))

  // a row of the log holds a lock and its unlock; a trial run does them the other way round
  const isSecond = (direction === 'unlock') === (processType === '1')
  // With process type 1 the unlock comes second, with type 2 the lock does, and it fills the row
  // that the first action opened. If there is no such row, a new one is added.
  const begun = isSecond && operationLog.rows.find((row) => row.pointId === point.id && row.processType === processType)
  const { mainId, energyType } = point
  if (begun) Object.assign(begun, proof)
  else operationLog.add({ ...blankProof, ...proof, mainId, pointId: point.id, energyType, processType }, user.username)
}

on('GET /el/energyLockDtl/listByEquipmentAndEnergyIds', ({ query }) =>
  lockouts.need(query.id ?? '').equipmentCode === query.equipmentCode
    ? pointsOf(query.id!, query.energyType).map(show)
    : [],
)
on('GET /el/energyLockDtl/list', (call) => cut(pointsOf(call.query.mainId ?? ''), call, show))

for (const [line, half] of [
  ['GET /el/mechanicalEnergy/list', '1'],
  ['GET /el/electricalEnergy/list', '2'],
] as const) {
  on(line, (call) => {
    const found = catalogue.find(call, ({ energyType }) => energyType === half)
    // The number is padded to two digits, so that text order puts 02 before 10.
    found.sort((one, other) => one.energyId!.localeCompare(other.energyId!))
    return cut(found, call, ({ id, energyId, energyName }) => ({ id, energyId, energyName }))
  })
}

on('POST /el/energyLockDtl/addEnergyPointList', ({ user, query, body }) => {
  const record = lockouts.need(query.id ?? '')
  if (record.recordStatus !== '3') refuse('当前环节不可选择能量点')
  if (!body.length || (query.energyType !== '1' && query.energyType !== '2')) refuse('请选择能量点')
  choosePoints(user, record, query.energyType, body)
  return null
})

for (const [line, direction, processType] of [
  ['POST /el/energyLockDtl/listingLock', 'lock', '1'],
  ['POST /el/energyLockDtl/listingUnlock', 'unlock', '1'],
  ['POST /el/energyLockDtl/trialLock', 'lock', '2'],
  ['POST /el/energyLockDtl/trialUnlock', 'unlock', '2'],
] as const) {
  on(line, ({ user, body }) => {
    if (!body.deviceId) refuse('蓝牙锁不能为空')
    notePoint(user, direction, processType, body)
    return reply(direction === 'lock' ? '上锁成功' : '解锁成功', null)
  })
}

on('POST /el/energyLockDtl/edit', ({ user, body }) => {
  // A filled unlockTime makes the edit an unlock, even if lock fields are sent along.
  const direction = body.unlockTime ? 'unlock' : 'lock'
  // Spread after the body, so the user who edits replaces whoever the body names.
  const by = { [`${direction}User`]: user.username, [`${direction}UserName`]: user.realname }
  notePoint(user, direction, '1', { ...body, ...by })
  return reply('编辑成功!', null)
})

// the question names no record: a padlock that waits to be unlocked has to be free, or its own record could never open it
on('GET /el/energyLockDtl/deviceInUse', ({ query }) =>
  points.rows.some((point) => point.bluetoothName === query.bleLockName && point.lockStatus !== '3' && isHeld(point)),
)
