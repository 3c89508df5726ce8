/*
 * Drives a lock-out record from its opening in state 2 to its end in state 11. Requests reach the
 * record through addRecord, updateStatus, finishHalf, changeCrew or the rejection. Each first
 * checks who asks and which state the record is in; a step is then signed, and enter sets the next
 * state and works out who must act. States 3 and 8 are special: they are split into an operators'
 * and an electricians' half, and end when every half present is signed. The records, orders, runs
 * and logs of the store are changed in place.
 */
import type { Mark, NewLockout, PersonChangeRecord, RecordMark } from '@/areas/lockout/records'
import { join, split } from '@/kit/texts'
import type { User } from '@/service/records'
import { on, reply } from '../../core/answers'
import { stamp } from '../../core/clock'
import { namesOf } from '../../core/plant'
import { qrPicture } from '../../core/qr'
import { refuse } from '../../core/refusal'
import { ELECTRICIAN, OPERATOR, staffOf } from './desks'
import { addTypedPoints, needPointsDone } from './points'
import { crewLog, halves, halvesOf, lockouts, nulls, orders, pointsOf, runs, userLog } from './store'
import type { Half, Lockout, Run } from './store'

/**
 * How a record moves on. Like the real back end this one cannot tell a step from its repeat: it takes whichever step is
 * due, from anybody who takes part. The client must not send one twice.
 */

const LEADER = '1'
const WORKER = '4'

/** The states that one request ends: where that is noted, and as whom. */
const steps: Record<string, [RecordMark, personType: string]> = {
  2: ['allowUpLock', OPERATOR],
  4: ['checkLocked', LEADER],
  5: ['agreeListing', OPERATOR],
  6: ['startUnlock', WORKER],
  7: ['allowUnlock', LEADER],
  9: ['submitBackCard', LEADER],
  10: ['agreeBackCard', OPERATOR],
}

/**
 * First part of a mark; the half's column follows, then User or Time, as in
 * lockingPointLockedOperatorUser.
 */
const pointMarks = { lock: 'lockingPointLocked', unlock: 'lockingPointUnlock' } as const

/**
 * Turns a mark such as checkLocked into the two names checkLockedUser and checkLockedTime.
 */
export const blankMarks = (marks: Mark[]) => nulls(marks.flatMap((mark) => [`${mark}User`, `${mark}Time`]).join(' '))

/**
 * A desk with nobody bound of this type falls back on the operators named in the record itself.
 */
function deskStaff(record: Lockout, type: string) {
  const bound = staffOf(record.operationDesk, type)
  return bound.length ? bound : split(record.operator)
}

/** The people of the halves that are still open. */
export const staffOfHalves = (record: Lockout, isDone: (column: 'Operator' | 'Electrician') => unknown) =>
  halvesOf(record).flatMap((half) => (isDone(halves[half].column) ? [] : deskStaff(record, halves[half].staff)))

/**
 * One account can stand for both halves, so repeats are dropped. With nobody left, account and
 * name both become null.
 */
export function setHandlers(job: Lockout | Run, accounts: string[]) {
  job.currentHandler = join(Array.from(new Set(accounts))) || null
  job.currentHandlerName = job.currentHandler && namesOf(job.currentHandler)
}

/**
 * Reads the record's present state, so the state has to be set first. In states 3 and 8 only the
 * staff of unsigned halves are returned; a state without a step, such as 11, has no handlers.
 */
function handlersOf(record: Lockout): string[] {
  const { recordStatus: status } = record
  if (status === '3') return staffOfHalves(record, (column) => record[`lockingPointLocked${column}User`])
  if (status === '8') return staffOfHalves(record, (column) => record[`lockingPointUnlock${column}User`])
  const type = steps[status!]?.[1]
  if (type === OPERATOR) return deskStaff(record, OPERATOR)
  return type ? split(type === LEADER ? record.workManage : record.workUser) : []
}

/**
 * Does nothing if no order carries the task's id: the values then land in a throwaway object.
 */
function setOrderStatus({ telMaintenanceTaskId }: Lockout, values: object) {
  Object.assign(orders.rows.find(({ orderNo }) => orderNo === telMaintenanceTaskId) ?? {}, values)
}

/** A record passes the states in which it has nothing to do. */
export function enter(record: Lockout, status: number): void {
  // A record without points goes from 2 straight to 4, and one without a crew from 5 to 7. The
  // next state is tested in the same way before it is set.
  const isEmpty = status === 6 ? !record.workUser : [3, 8].includes(status) && !halvesOf(record).length
  if (isEmpty) return enter(record, status + 1)
  record.recordStatus = String(status)
  setHandlers(record, handlersOf(record))
  // Every entry into 8 resets all points, so a half that ends must not enter this state again.
  if (status === 8) for (const point of pointsOf(record.id)) point.lockStatus = '3'
  if (status === 11) setOrderStatus(record, { maintenanceStatus: '3', actualFinishDate: stamp().slice(0, 10) })
}

/** Notes in the record or run, and in the log, who took a step. The names of the crew gather. */
export function sign(job: Lockout | Run, mark: Mark, user: User, personType: string) {
  // A job is either a record or a run. A record has no mainId, so its own id is used, and the
  // status that the job lacks is logged as null.
  const { mainId = job.id, recordStatus = null, testRunStatus = null } = job as Partial<Lockout & Run>
  // Only crew signatures add up, one name after another; any other mark is overwritten by the
  // latest signer.
  const before = personType === WORKER ? (job as Lockout & Run)[`${mark}User`] : null
  Object.assign(job, { [`${mark}User`]: join([before ?? '', user.realname]), [`${mark}Time`]: stamp() })
  // The user's signatures on this record's points, the unlocking before the locking one of each
  // point. The first found goes into the log, but only for the marks of a half.
  const signed = pointsOf(mainId).flatMap((point) => [
    point.unlockUser === user.username && point.unlockSign,
    point.lockUser === user.username && point.lockSign,
  ])
  userLog.add(
    {
      mainId,
      recordStatus,
      testRunStatus,
      operateUserName: user.realname,
      operateUserType: personType,
      operateTime: stamp(),
      operateUserSign: (/Operator|Electrician/.test(mark) && signed.find(Boolean)) || null,
    },
    user.username,
  )
}

/** The names of a list without those of another: each takes one of its namesakes away. */
export function without(names: string | null | undefined, others: string | null | undefined): string[] {
  // Removing one entry per name matters for namesakes: A, A, B without A leaves A, B. A name that
  // is not in the list changes nothing.
  const left = split(names)
  for (const name of split(others)) if (left.includes(name)) left.splice(left.indexOf(name), 1)
  return left
}

/**
 * Takes in the leader, the crew and the desk's staff of both types, with the fallback of
 * deskStaff. It does not check whose turn it is.
 */
export function needPart(record: Lockout, { username }: User) {
  const people = [record.workManage, ...split(record.workUser), ...deskStaff(record, OPERATOR)]
  if (![...people, ...deskStaff(record, ELECTRICIAN)].includes(username)) refuse('您不是该工单的相关人员')
}

export function needLeader(record: Lockout, { username }: User) {
  if (record.workManage !== username) refuse('只有作业负责人可以操作')
}

/** Other areas that have to know when a record is opened. */
export const onRecordOpened: ((record: Lockout) => void)[] = []

export function addRecord(user: User, { energyLockDtlList, ...form }: NewLockout): Lockout {
  if (!form.telMaintenanceTaskId || !form.equipmentCode) refuse('检修任务和设备不能为空')
  if (!form.operationDesk) refuse('挂牌点不能为空')
  if (!['1', '2', '3', '4'].includes(form.energyLock)) refuse('能量锁定不能为空')
  if (!form.workManage) refuse('作业负责人不能为空')
  // The four marks of the halves, locking and unlocking for each column, are not in steps and are
  // gathered separately so that they start blank too.
  const halfMarks = Object.values(pointMarks).flatMap((mark) => [`${mark}Operator`, `${mark}Electrician`] as const)
  // The form is spread after the blanks, so what it sends wins. The number ends in the count of
  // records plus one, in three digits: with seven present it is 008.
  const record = lockouts.add(
    {
      ...nulls('safetyCard mechanicalEnergyIds electricalEnergyIds'),
      ...blankMarks([...Object.values(steps).map(([mark]) => mark), ...halfMarks]),
      ...form,
      workUser: form.workUser || null,
      workUserName: form.workUserName || null,
      number: `GP${stamp().slice(0, 10).replaceAll('-', '')}${String(lockouts.rows.length + 1).padStart(3, '0')}`,
      isTestRun: '0',
    },
    user.username,
  )
  record.qrCode = qrPicture(JSON.stringify({ type: 'energyLock', key: record.id }))
  // The points have to exist before state 3 is reached, because a record without any skips it.
  addTypedPoints(user, record, energyLockDtlList ?? [])
  setOrderStatus(record, { maintenanceStatus: '2', actualStartDate: stamp().slice(0, 10) })
  enter(record, 2)
  // Told last, so that listeners see the record complete and in its first state.
  for (const tell of onRecordOpened) tell(record)
  return record
}

/** Ends one kind's half of locking or unlocking, and with the last half the step. */
export function finishHalf(user: User, record: Lockout, direction: 'lock' | 'unlock', half: string) {
  needPart(record, user)
  const status = direction === 'lock' ? 3 : 8
  if (record.recordStatus !== String(status)) refuse('当前环节不可进行该操作')
  if (!halvesOf(record).includes(half as Half)) refuse('该工单没有此类能量点')
  // Comes before the signing: with points still undone the refusal leaves no mark and no log
  // entry.
  needPointsDone(record, half, direction)
  const { column, staff } = halves[half as Half]
  sign(record, `${pointMarks[direction]}${column}`, user, staff)
  // The mark just signed already counts, so the last half to sign moves the record on.
  const isOver = halvesOf(record).every((one) => record[`${pointMarks[direction]}${halves[one].column}User`])
  // After the first of two halves the record stays put, and only the staff of the open half remain
  // as handlers. Calling enter here would reset the points when unlocking.
  if (isOver) enter(record, status + 1)
  else setHandlers(record, handlersOf(record))
}

export function updateStatus(user: User, record: Lockout, overhaulType?: string) {
  needPart(record, user)
  const status = Number(record.recordStatus)
  if (status === 3 || status === 8) {
    const direction = status === 3 ? 'lock' : 'unlock'
    // With a kind given only that half is ended, otherwise all that the record has.
    const due = overhaulType ? [overhaulType] : halvesOf(record)
    // A loop of its own, so that every half is checked before the first is signed and a refusal
    // leaves none of them ended.
    for (const half of due) needPointsDone(record, half, direction)
    // If one half was signed earlier, ending the other moves the record on. The state is tested
    // again each time, as finishHalf would refuse in the new one.
    for (const half of due) if (record.recordStatus === String(status)) finishHalf(user, record, direction, half)
    return
  }
  // A state that steps does not list has nothing left to sign, so the request is refused.
  const [mark, personType] = steps[status] ?? refuse('该工单已结束')
  if (record.isTestRun === '1') refuse('试机尚未结束')
  sign(record, mark, user, personType)
  // State 6 waits for the whole crew: with A and B named, A's signature leaves B and the record
  // stays; B's then leads to 7. Other states end with one signature.
  if (status !== 6 || !without(record.workUserName, record.startUnlockUser).length) enter(record, status + 1)
}

export function changeCrew(user: User, change: PersonChangeRecord) {
  const record = lockouts.need(change.mainId ?? '')
  needLeader(record, user)
  // Up to state 6 the crew may still change; from 7 on its members have already signed the start
  // of unlocking.
  if (Number(record.recordStatus) > 6) refuse('当前环节不可变动人员')
  if (!change.addPerson || !change.changeReason) refuse('增加作业人和变动原因不能为空')
  const crew = { workUser: change.newPerson, workUserName: change.newPersonName }
  // The list sent replaces the old crew as a whole. Handlers follow afterwards because in state 6
  // they are the crew.
  Object.assign(record, crew)
  setHandlers(record, handlersOf(record))
  // a trial run that has not begun waits for the newcomers too
  const run = runs.rows.find(({ mainId, testRunStatus }) => mainId === record.id && testRunStatus === '2')
  if (run) setHandlers(Object.assign(run, crew), split(crew.workUser))
  crewLog.add(change, user.username)
}

on('POST /el/energyLock/addRecord', ({ user, body }) => ({ data: lockouts.show(addRecord(user, body)) }))

on('POST /el/energyLock/updateStatus', ({ user, body }) => {
  updateStatus(user, lockouts.need(body.id), body.overhaulType)
  return null
})

on('POST /el/energyLock/reject', ({ user, body }) => {
  const record = lockouts.need(body.id)
  needLeader(record, user)
  if (record.recordStatus !== '7') refuse('当前环节不可驳回')
  if (!body.realname) refuse('请选择驳回的作业人')
  // Takes the named worker's signature back, so that state 6 waits for that person again while the
  // others stay signed.
  record.startUnlockUser = join(without(record.startUnlockUser, body.realname)) || null
  enter(record, 6)
  return reply('驳回成功', null)
})

// The two addresses differ only in direction, and both end one half, the one named by
// overhaulType.
for (const [line, direction] of [
  ['POST /el/energyLockOperation/addRecord', 'lock'],
  ['POST /el/energyLockOperation/addUnlockRecord', 'unlock'],
] as const) {
  on(line, ({ user, body }) => {
    finishHalf(user, lockouts.need(body.mainId), direction, body.overhaulType)
    return null
  })
}

on('POST /el/personChangeRecord/addRecord', ({ user, body }) => {
  changeCrew(user, body)
  return null
})
