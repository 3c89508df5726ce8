import { inUseText } from '@/areas/padlocks/records'
import { labelOf, sameCode } from '@/kit/texts'
import { http, resultOf } from '@/service/http'
import { lockPointTypeCode, lockStatusCode, lockSwitchCode } from '../codes'
import { CHANGED, type Move } from '../guarded'
import { isAt, isCurrentHandlerUser, isSignedByUser, signerOf } from '../moves'
import type { Direction, EnergyPoint, LockPoint, PadlockFields } from '../records'
import type { Situation } from '../situation'
import { kindNames, pointSteps, type KindName, type PointStepName } from '../states'

const { 待上锁, 已上锁, 待解锁, 已解锁 } = lockStatusCode

/** One kind's half of a step at the points. */
export interface Half {
  step: PointStepName
  kind: KindName
}

/** What the user enters for a point. */
export interface Evidence {
  time: string
  photos: string
  sign: string
}

/** Whether other records hold a point. Undefined if their number is missing: that is no 0. */
export function isHeldByOthers({ relTaskNumber }: LockPoint): boolean | undefined {
  const others = parseInt(String(relTaskNumber), 10)
  return Number.isNaN(others) ? undefined : others > 0
}

const isIn = ({ lockStatus }: LockPoint, ...codes: string[]) => codes.includes(String(lockStatus))

/**
 * Whether a point still has to be locked or unlocked in a step. So it has if its state or the number of its other holders
 * is missing or unknown: taken for done, it would let a half end with a switch left unlocked, or with a padlock that
 * nobody may open any more.
 */
export function isDue(step: PointStepName, point: LockPoint): boolean {
  if (pointSteps[step].direction === 'lock') return !isIn(point, 已上锁, 待解锁)
  if (step === '试机解锁') return !isIn(point, 待上锁, 已解锁)
  // only the last record that holds a point opens it
  return !isIn(point, 待上锁, 已上锁, 已解锁) && !isHeldByOthers(point)
}

/** Whether the step is under way, the half is not finished, and the user is one of its people. */
export function isOpenTo({ step, kind }: Half, now: Situation): boolean {
  if (step === '试机解锁' && !isAt('开始解锁', now)) return false
  return isAt(step, now) && isCurrentHandlerUser(now) && !signerOf(pointSteps[step][kind].mark, now)
}

/** A point as it is now; undefined if it is no longer the record's. */
export const currentOf = ({ id, energyId }: LockPoint, { points }: Situation) =>
  points.find((point) => point.id === id && point.energyId === energyId)

/** Whether a point may be worked on. `shown` is the row that the user acts on. */
export function mayHandle(half: Half, shown: LockPoint, now: Situation): boolean {
  const point = currentOf(shown, now)
  if (!point || !isOpenTo(half, now) || !isDue(half.step, point)) return false
  if (half.step === '锁定点解锁' && isHeldByOthers(point) === undefined) return false
  // the panel looks for the padlock that the row named
  return half.step === '锁定点上锁' || (point.bluetoothName ?? '') === (shown.bluetoothName ?? '')
}

/** The shut padlock that another record has on a point. It is the only stored state that stands in for a reading. */
export function sharedPadlock(step: PointStepName, point?: LockPoint): PadlockFields | undefined {
  if (step !== '锁定点上锁' || !point?.deviceId || !isHeldByOthers(point)) return undefined
  return sameCode(point.bluetoothStatus, lockSwitchCode.关) ? point : undefined
}

/** The point on which other records have a padlock. `deviceInUse` no longer counts those that are unlocking. */
const sharedPointOf = (padlockName: PadlockFields['bluetoothName'], points: LockPoint[]) =>
  points.find((point) => isHeldByOthers(point) && point.bluetoothName === padlockName)

/** Why a padlock must stay shut for the work on a point; undefined if it may open. */
export function whyNotOpen(half: Half, shown: LockPoint, padlockName: string, now: Situation): string | undefined {
  if (!mayHandle(half, shown, now)) return CHANGED
  // a trial run opens shared points too
  return !pointSteps[half.step].isTrial && sharedPointOf(padlockName, now.points) ? inUseText('开锁') : undefined
}

/** Whether a padlock secures another point. Minutes pass between its confirmation and the submit. */
export async function hangsElsewhere({ bluetoothName }: PadlockFields, { id }: LockPoint, points: LockPoint[]) {
  const shared = sharedPointOf(bluetoothName, points)
  if (shared) return shared.id !== id
  return !!(await resultOf(http.get('/el/energyLockDtl/deviceInUse', { bleLockName: bluetoothName })))
}

/** How a padlock has to read for a lock, and for an unlock. */
export const wantedShackle = { lock: lockSwitchCode.关, unlock: lockSwitchCode.开 }

const proofOf = (direction: Direction, { time, photos, sign }: Evidence) => ({
  [`${direction}Time`]: time,
  [`${direction}Photo`]: photos,
  [`${direction}Sign`]: sign,
})

/** The paths of the photos are this very request's: no other can have sent them. */
const isNoted = (direction: Direction, { photos }: Evidence, point?: LockPoint) =>
  !!point && point[`${direction}Photo`] === photos

/** Locks or unlocks one point. `reading` is what the padlock told in this opening of the sheet. */
export function pointMove(half: Half, shown: LockPoint, evidence: Evidence, reading?: PadlockFields): Move {
  const { direction, onePoint } = pointSteps[half.step]
  return {
    may(now) {
      const padlock = reading ?? sharedPadlock(half.step, currentOf(shown, now))
      return mayHandle(half, shown, now) && sameCode(padlock?.bluetoothStatus, wantedShackle[direction])
    },
    send: (now) =>
      http.post(onePoint, {
        ...currentOf(shown, now)!,
        ...reading,
        ...proofOf(direction, evidence),
        [`${direction}User`]: now.user.username,
        [`${direction}UserName`]: now.user.realname,
      }),
    hasArrived: (now) => isNoted(direction, evidence, currentOf(shown, now)),
  }
}

/** Declares a half finished. */
export function finishMove(half: Half): Move {
  const { step, kind } = half
  const row = pointSteps[step]
  const type = lockPointTypeCode[kind]
  return {
    may: (now) =>
      isOpenTo(half, now) &&
      !now.points.some((point) => isDue(step, point)) &&
      (step !== '锁定点上锁' || now.points.length > 0),
    send: ({ record, run, points }) =>
      row.isTrial
        ? http.post(row.finish, {
            mainId: record.id,
            testRunId: run!.id,
            processType: '2',
            lockPointType: type,
            energyList: points,
          })
        : http.post(row.finish, { mainId: record.id, overhaulType: type, operationList: points }),
    hasArrived: (now) => isSignedByUser(row[kind].mark, now),
  }
}

/** Points can be chosen until one carries a padlock of this record's own, or may carry one. */
export const mayChoose = (kind: KindName, now: Situation) =>
  isOpenTo({ step: '锁定点上锁', kind }, now) &&
  now.points.every((point) => isIn(point, 待上锁, 已解锁) || isHeldByOthers(point))

const idsOf = (points: EnergyPoint[]) => String(points.map(({ energyId }) => energyId).sort())

/** Chooses the points to lock. It takes the place of the choice that the user has seen, and of no other. */
export function choiceMove(kind: KindName, chosen: EnergyPoint[], seen: EnergyPoint[]): Move {
  const energyType = lockPointTypeCode[kind]
  const marked = { relTaskNumber: 0, energyType, lockStatus: 待上锁 }
  return {
    may: (now) => mayChoose(kind, now) && idsOf(now.points) === idsOf(seen),
    send: ({ record }) =>
      http.post(
        '/el/energyLockDtl/addEnergyPointList',
        chosen.map((point) => Object.assign({}, point, marked)),
        { id: record.id, energyType },
      ),
    hasArrived: ({ points }) => idsOf(points) === idsOf(chosen),
  }
}

/** The two pages that work without padlocks serve both kinds at once. */
export type PlainStep = '锁定点上锁' | '锁定点解锁'

export function mayHandlePlain(step: PlainStep, shown: LockPoint, now: Situation): boolean {
  const kind = labelOf(lockPointTypeCode, shown.energyType)
  return !!kind && mayHandle({ step, kind }, shown, now)
}

export function plainPointMove(step: PlainStep, shown: LockPoint, evidence: Evidence): Move {
  const { direction } = pointSteps[step]
  return {
    may: (now) => mayHandlePlain(step, shown, now),
    send(now) {
      const { id, energyType, energyName } = currentOf(shown, now)!
      return http.post('/el/energyLockDtl/edit', { id, energyType, energyName, ...proofOf(direction, evidence) })
    },
    hasArrived: (now) => isNoted(direction, evidence, currentOf(shown, now)),
  }
}

export const isAllDone = (step: PlainStep, { points }: Situation) =>
  points.every((point) => isIn(point, step === '锁定点上锁' ? 已上锁 : 已解锁))

/** Their step is offered while points are left. The lock page's speaks for the electrical half. */
export function plainFinishMove(step: PlainStep, shown: Situation): Move {
  const isLock = step === '锁定点上锁'
  const open = (isLock ? (['电能'] as const) : kindNames).filter((kind) => isOpenTo({ step, kind }, shown))
  return {
    may: (now) => open.length > 0 && open.every((kind) => isOpenTo({ step, kind }, now)) && !isAllDone(step, now),
    send: ({ record }) =>
      http.post('/el/energyLock/updateStatus', isLock ? { ...record, overhaulType: lockPointTypeCode.电能 } : record),
    hasArrived: (now) => open.some((kind) => isSignedByUser(pointSteps[step][kind].mark, now)),
  }
}
