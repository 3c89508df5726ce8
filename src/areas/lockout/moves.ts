import { sameCode, split } from '@/kit/texts'
import { http } from '@/service/http'
import { isTestRunCode, personTypeCode, recordStatusCode, testRunStatusCode } from './codes'
import { crewOf, listsOf, namesakesOf, newcomersTo, type Member } from './crew'
import type { Move } from './guarded'
import type { Mark, RecordOrRun } from './records'
import type { Situation } from './situation'
import { isInTrial, recordStates, runStates, type PointStepName, type RecordState, type RunState } from './states'

/** The moves of a record and of its trial run. Those at the points are in points/moves.ts. */

export type ActiveState = Exclude<RecordState | RunState, '检修任务' | '已完结' | '异常状态'>
/** The states that one tap ends. */
export type StepName = Exclude<ActiveState, PointStepName>

const isRunState = (name: ActiveState): name is ActiveState & RunState => name in runStates

export const stateOf = (name: ActiveState) => (isRunState(name) ? runStates[name] : recordStates[name])

/** Whether the state's page is about an existing trial run. The application is still the record's. */
export const needsRun = (name: ActiveState) => isRunState(name) && name !== '申请试机'

/** What the page acts on: its trial run, if it has one. */
export const jobOf = ({ record, run }: Situation): RecordOrRun => run ?? record

/** The states of a trial run that lead to open padlocks. */
const beforeTrial = new Set<ActiveState>(['试机开始', '试机确认', '试机解锁'])

const hasLaterRun = ({ run, openRuns = [] }: Situation) =>
  openRuns.some(({ id, createTime }) => id !== run?.id && (createTime ?? '') > (run?.createTime ?? ''))

export function isAt(name: ActiveState, now: Situation): boolean {
  const { record, run } = now
  if (!isRunState(name)) return sameCode(record.recordStatus, recordStatusCode[name])
  if (name === '申请试机') return isAt('开始解锁', now) && sameCode(record.isTestRun, isTestRunCode.否)
  // a repeated application makes two runs: once one has ended, the crew is back in the machine, and the other must
  // neither go on nor come back to life with the next trial run
  if (beforeTrial.has(name) && (!isInTrial(record) || hasLaterRun(now))) return false
  return sameCode(run?.testRunStatus, testRunStatusCode[name])
}

export const isWorkManageUser = (now: Situation) => !!now.user.username && jobOf(now).workManage === now.user.username
export const isCurrentHandlerUser = (now: Situation) => split(jobOf(now).currentHandler).includes(now.user.username)

export const signerOf = (mark: Mark, now: Situation) => jobOf(now)[`${mark}User`]
export const isSignedByUser = (mark: Mark, now: Situation) => signerOf(mark, now) === now.user.realname

const namesakes = (mark: Mark, now: Situation) => namesakesOf(now.user, jobOf(now), signerOf(mark, now))

/** The step that each of the crew takes for himself. `shown` is the situation in which the user tapped. */
function crewRule(mark: Mark, shown: Situation): Pick<Move, 'may' | 'hasArrived'> {
  const before = namesakes(mark, shown).started
  return {
    may(now) {
      const { all, started } = namesakes(mark, now)
      const waitsForRun = !now.run && isInTrial(now.record)
      // among namesakes, a start that has come in since the page was read may be the user's own
      return isCurrentHandlerUser(now) && !waitsForRun && started < all && started <= before
    },
    hasArrived(now) {
      const { all, started } = namesakes(mark, now)
      return started >= all || started > before
    },
  }
}

/** Whether one of several namesakes has started. The record cannot tell if that was the user, so he has to. */
export function mayHaveStarted(name: StepName, now: Situation): boolean {
  const { role, step } = stateOf(name)
  return role === '作业人' && namesakes(step![1], now).started > 0
}

/** A state's one step. */
export function stepMove(name: StepName, shown: Situation): Move {
  const { role, step } = stateOf(name)
  const [, mark] = step!
  const isActor = role === '作业负责人' ? isWorkManageUser : isCurrentHandlerUser
  // a record that has come back to a state may still bear the mark of its earlier round
  const isTaken = (now: Situation) => isSignedByUser(mark, now) && !isAt(name, now)
  const rule = role === '作业人' ? crewRule(mark, shown) : { may: isActor, hasArrived: isTaken }
  const may = (now: Situation) => isAt(name, now) && rule.may(now)
  if (name === '申请试机') {
    return {
      may,
      send: ({ record }) => http.post('/el/energyLockTestRun/addRecord', { id: record.id }),
      hasArrived: ({ record }) => isInTrial(record),
    }
  }
  return {
    may,
    send: ({ record, run }) =>
      run
        ? http.post('/el/energyLockTestRun/updateStatus', { id: run.id })
        : http.post('/el/energyLock/updateStatus', record),
    hasArrived: rule.hasArrived,
  }
}

const beforeUnlocking = ['允许上锁确认', '锁定点上锁', '已上锁确认', '同意挂牌', '开始解锁'] as const
export const isBeforeUnlocking = (now: Situation) => beforeUnlocking.some((name) => isAt(name, now))

/**
 * A member as often as he has to be sent: each time takes his name off the started ones once, and whoever stayed on
 * could not start again.
 */
function entriesOf(member: Member, { record }: Situation): Member[] {
  const { all, started } = namesakesOf(member, record, record.startUnlockUser)
  return Array(Math.max(1, 1 + started - all)).fill(member)
}

/** Sends some of the crew back to start unlocking again. */
export function rejection(accounts: string[]): Move {
  const rejected = ({ record }: Situation) => crewOf(record).filter(({ username }) => accounts.includes(username))
  return {
    may: (now) => isAt('可解锁确认', now) && isWorkManageUser(now) && rejected(now).length === accounts.length,
    send(now) {
      const entries = rejected(now).flatMap((member) => entriesOf(member, now))
      return http.post('/el/energyLock/reject', { id: now.record.id, ...listsOf(entries) })
    },
    // nothing else leads back from 可解锁确认
    hasArrived: isBeforeUnlocking,
  }
}

export const mayChangeCrew = (now: Situation) => isWorkManageUser(now) && isBeforeUnlocking(now)

/** Adds people to the crew as it is now. */
export function crewChange(added: Member[], changeReason: string): Move {
  return {
    may: (now) => mayChangeCrew(now) && newcomersTo(now.record, added).added.length === added.length,
    send({ record }) {
      const [newcomers, all] = [listsOf(added), listsOf([...crewOf(record), ...added])]
      return http.post('/el/personChangeRecord/addRecord', {
        mainId: record.id,
        personType: personTypeCode.作业人员,
        originalPerson: record.workUser,
        originalPersonName: record.workUserName,
        addPerson: newcomers.username,
        addPersonName: newcomers.realname,
        newPerson: all.username,
        newPersonName: all.realname,
        recordStatus: record.recordStatus,
        changeReason,
      })
    },
    hasArrived: ({ record }) => added.every(({ username }) => split(record.workUser).includes(username)),
  }
}
