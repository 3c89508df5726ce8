/*
 * Carries a trial run of a lockout through statuses 1 to 7 and keeps the lockout record's
 * isTestRun in step with it. A run is added at 1 and put to 2 at once; after that advanceRun signs
 * the single steps, and finishRunHalf signs the statuses in which each half unlocks (4) or locks
 * (6) its points. Both hand over to enterRun, which sets the status and then works out anew who
 * has to act. The routes at the end look up the row and pass it on.
 */
import type { Direction, RunMark } from '@/areas/lockout/records'
import { split } from '@/kit/texts'
import type { User } from '@/service/records'
import { on } from '../../core/answers'
import { refuse } from '../../core/refusal'
import { blankMarks, needLeader, needPart, setHandlers, sign, staffOfHalves, without } from './flow'
import { needPointsDone } from './points'
import { halves, halvesOf, lockouts, runs, type Half, type Lockout, type Run } from './store'

/**
 * Keyed by the status in which the mark is signed; the second text goes to sign as the person
 * type. Statuses 4 and 6 have no entry because they are signed for each half under pointMarks.
 */
const steps: Record<string, [RunMark, personType: string]> = {
  2: ['testRunStartUnlock', '4'],
  3: ['testRunAllowUnlock', '1'],
  5: ['testRunCompleted', '1'],
}

const pointMarks = { lock: 'testRunLocked', unlock: 'testRunUnlock' } as const

/**
 * Reads the status from the run, so enterRun must set it first. Status 2 gives the people in
 * workUser, 3 and 5 those in workManage, and 7 has no step and gives an empty list, which leaves a
 * finished run without handlers.
 */
function handlersOf(run: Run, record: Lockout): string[] {
  const { testRunStatus: status } = run
  if (status === '4') return staffOfHalves(record, (column) => run[`testRunUnlock${column}User`])
  if (status === '6') return staffOfHalves(record, (column) => run[`testRunLocked${column}User`])
  return steps[status!] ? split(status === '2' ? run.workUser : run.workManage) : []
}

export function enterRun(run: Run, status: number): void {
  // With no halves there is nobody to sign 4 or 6, so the run would stay there; 3 then leads to 5,
  // and 5 to 7.
  if ([4, 6].includes(status) && !halvesOf(run).length) return enterRun(run, status + 1)
  const record = lockouts.need(run.mainId)
  run.testRunStatus = String(status)
  setHandlers(run, handlersOf(run, record))
  record.isTestRun = status < 7 ? '1' : '0'
  // who was out before the trial run may have gone back in since
  if (status === 7) record.startUnlockUser = record.startUnlockTime = null
}

export function applyForRun(user: User, record: Lockout): Run {
  needLeader(record, user)
  if (record.recordStatus !== '6') refuse('当前环节不可申请试机')
  // The run gets its own copy of these fields, and handlersOf reads workUser and workManage from
  // the run, not from the record.
  const { equipment, equipmentCode, operationDesk, energyLock } = record
  const { workManage, workManageName, workUser, workUserName } = record
  const halfMarks = Object.values(pointMarks).flatMap((mark) => [`${mark}Operator`, `${mark}Electrician`] as const)
  const run = runs.add(
    {
      ...blankMarks([...Object.values(steps).map(([mark]) => mark), ...halfMarks]),
      mainId: record.id,
      testRunStatus: '1',
      equipment,
      equipmentCode,
      operationDesk,
      energyLock,
      workManage,
      workManageName,
      workUser,
      workUserName,
    },
    user.username,
  )
  sign(run, 'testRunApplication', user, '1')
  enterRun(run, 2)
  return run
}

/** The request holds nothing but the run's id: a repeated "试机完成" ends the run with its points still open. */
export function advanceRun(user: User, run: Run) {
  needPart(lockouts.need(run.mainId), user)
  const status = Number(run.testRunStatus)
  if (status >= 7) refuse('该试机已结束')
  const step = steps[status]
  if (step) sign(run, step[0], user, step[1])
  // Status 2 can take several signatures: the run stays there until without leaves no name of
  // workUserName over. The signing above has to come first, so that the last person's own mark
  // counts.
  if (status !== 2 || !without(run.workUserName, run.testRunStartUnlockUser).length) enterRun(run, status + 1)
}

export function finishRunHalf(user: User, run: Run, direction: Direction, half: string) {
  const record = lockouts.need(run.mainId)
  needPart(record, user)
  const status = direction === 'unlock' ? 4 : 6
  if (run.testRunStatus !== String(status)) refuse('当前环节不可进行该操作')
  // Also guards the lookup in halves below, since half comes straight from the request.
  if (!halvesOf(run).includes(half as Half)) refuse('该工单没有此类能量点')
  needPointsDone(record, half, direction)
  const { column, staff } = halves[half as Half]
  sign(run, `${pointMarks[direction]}${column}`, user, staff)
  const isOver = halvesOf(run).every((one) => run[`${pointMarks[direction]}${halves[one].column}User`])
  // Entering the same status again refreshes the handlers after one half has signed. With two
  // halves, the first unlock keeps the run at 4 and the second moves it to 5.
  enterRun(run, isOver ? status + 1 : status)
}

on('POST /el/energyLockTestRun/addRecord', ({ user, body }) => {
  applyForRun(user, lockouts.need(body.id))
  return null
})

on('POST /el/energyLockTestRun/updateStatus', ({ user, body }) => {
  advanceRun(user, runs.need(body.id))
  return null
})

for (const [line, direction] of [
  ['POST /el/energyLockTestRun/trialLock', 'lock'],
  ['POST /el/energyLockTestRun/trialUnlock', 'unlock'],
] as const) {
  on(line, ({ user, body }) => {
    finishRunHalf(user, runs.need(body.testRunId), direction, body.lockPointType)
    return null
  })
}
