import type { Loaded } from '@/kit/record/useLoaded'
import { labelOf, sameCode } from '@/kit/texts'
import { lockStatusCode, lockSwitchCode, testRunStatusCode } from './codes'
import { crewOf, namesakesOf } from './crew'
import { isAt, isBeforeUnlocking, jobOf, signerOf, stateOf, type StepName } from './moves'
import { isHeldByOthers } from './points/moves'
import type { LockPoint } from './records'
import type { Situation } from './situation'
import { isInTrial, kindNames, kinds, kindsOf } from './states'

/**
 * What the people at the machine have to know before they go in, or before a padlock opens. Phones and browsers repeat a
 * request by themselves, and the back end takes the repeat for the next step; orders share points; people join late. No
 * client can prevent that or take it back, so it is told. Whoever has `seen` an earlier situation is told only what is
 * about a point or somebody that it did not warn of.
 */
export const warningsOf = (now: Situation, seen?: Situation): string[] =>
  [neverLocked, leftOpen, openedByOthers, heldByOthers, joinedLater, countedTwice, confirmedByWorker].flatMap(
    (find) => {
      const warning = find(now)
      const known = (seen && find(seen)?.about) ?? []
      return warning?.about.some((name) => !known.includes(name)) ? warning.text : []
    },
  )

interface Warning {
  /** What tells the points or people apart. */
  about: string[]
  text: string
}

const statusOf = ({ lockStatus }: LockPoint) => labelOf(lockStatusCode, lockStatus)

const namesOf = (points: LockPoint[]) => points.map(({ energyName }) => `“${energyName ?? ''}”`)

/** A trial run that still waits for the crew or the leader has opened nothing yet. */
const isBeforeUnlock = ({ testRunStatus }: { testRunStatus?: string | null }) =>
  [testRunStatusCode.试机开始, testRunStatusCode.试机确认].some((code) => sameCode(code, testRunStatus))

/** Whether a trial run may have the points open now. */
const mayBeOpen = ({ record, openRuns = [] }: Situation) =>
  isInTrial(record) && !(openRuns.length && openRuns.every(isBeforeUnlock))

const relock = ({ record }: Situation) =>
  `${isInTrial(record) ? '' : '作业负责人再申请一次试机，'}重新上锁后才能继续作业。`

/** A repeated step ends the locking before the points are locked, or even chosen. */
function neverLocked(now: Situation): Warning | undefined {
  if (!(['已上锁确认', '同意挂牌', '开始解锁'] as const).some((state) => isAt(state, now)) || mayBeOpen(now))
    return undefined
  const { record, points, failure } = now
  const waiting = points.filter((point) => statusOf(point) === '待上锁')
  if (waiting.length) {
    return { about: namesOf(waiting), text: `有锁定点还没有上锁！任何人都不能进入设备。${relock(now)}` }
  }
  if (points.length || failure || !kindsOf(record).length || kindNames.some((kind) => record[kinds[kind].chosenIds]))
    return undefined
  return { about: kindsOf(record), text: '工单没有选择锁定点，设备没有上锁！任何人都不能进入设备。' }
}

/** A repeated 试机完成 ends the run before the points are locked again, and the work goes on. */
function leftOpen(now: Situation): Warning | undefined {
  if (!isAt('开始解锁', now) || mayBeOpen(now)) return undefined
  const about = namesOf(now.points.filter((point) => statusOf(point) === '已解锁'))
  return { about, text: `试机已结束，但锁定点没有重新上锁！所有人马上离开设备。${relock(now)}` }
}

/** Another order's trial run opens the padlock that this order relies on, as long as its crew may be in the machine. */
function openedByOthers(now: Situation): Warning | undefined {
  if (!isBeforeUnlocking(now)) return undefined
  const about = namesOf(
    now.points.filter((point) => statusOf(point) === '已上锁' && sameCode(point.bluetoothStatus, lockSwitchCode.开)),
  )
  return { about, text: `其他工单打开了${about.join('')}的锁！所有人马上离开设备，重新上锁后才能继续作业。` }
}

/** What leads to open padlocks: the crew's step, the leader's, and the unlocking. */
const waysToUnlock = {
  record: ['开始解锁', '可解锁确认', '锁定点解锁'],
  run: ['试机开始', '试机确认', '试机解锁'],
} as const

const wayOf = ({ run }: Situation) => waysToUnlock[run ? 'run' : 'record']
const isOnWay = (now: Situation) => wayOf(now).some((state) => isAt(state, now))

/** A trial run opens shared points too. */
function heldByOthers(now: Situation): Warning | undefined {
  if (!now.run || !isOnWay(now)) return undefined
  const shared = now.points.filter((point) => statusOf(point) !== '已解锁' && isHeldByOthers(point))
  // one more order on a point is news, one less is not
  const about = shared.flatMap(({ id, relTaskNumber }) =>
    Array.from({ length: Number(relTaskNumber) }, (_, nth) => `${id} ${nth}`),
  )
  const text = `${namesOf(shared).join('')}还有其他工单锁着，试机会把锁打开。开锁前请当面确认：其他工单的人也都离开了设备。`
  return { about, text }
}

/** Until it has ended, a trial run keeps the crew of its application, and asks nobody else to come out. */
function joinedLater({ record, run, openRuns = [] }: Situation): Warning | undefined {
  const asked = (run ? [run, ...openRuns] : openRuns).flatMap(crewOf).map(({ username }) => username)
  if (!isInTrial(record) || !asked.length) return undefined
  const others = crewOf(record).filter(({ username }) => !asked.includes(username))
  const about = others.map(({ realname, username }) => realname || username)
  const names = about.join('、')
  const text = `${names}是申请试机后才加入的，不在试机的作业人中。试机时设备会启动：${names}必须离开，重新上锁前不能进入。请当面确认！`
  return { about, text }
}

/** The back end may take the repeat for the start of somebody who is still in the machine. */
function countedTwice(now: Situation): Warning | undefined {
  if (!isOnWay(now)) return undefined
  const [start] = wayOf(now)
  const noted = signerOf(stateOf(start).step![1], now)
  const twice = crewOf(jobOf(now)).filter((member) => {
    const { all, started } = namesakesOf(member, jobOf(now), noted)
    return started > all
  })
  const about = Array.from(new Set(twice.map(({ realname }) => realname)))
  return { about, text: `“${start}”多记了一次${about.join('、')}，离开的人数可能不准。开锁前请当面点名。` }
}

/** The repeat of the last worker's step is taken for the leader's. */
function confirmedByWorker(now: Situation): Warning | undefined {
  const [, confirm, unlock] = wayOf(now)
  const { workManage, workManageName } = jobOf(now)
  const signer = signerOf(stateOf(confirm).step![1], now)
  const isWorker = crewOf(jobOf(now)).some((one) => one.realname === signer && one.username !== workManage)
  if (!signer || !isWorker || signer === workManageName || !isAt(unlock, now)) return undefined
  const text = `“${confirm}”记的是作业人${signer}，不是作业负责人。开锁前先问作业负责人：人都离开设备了吗？`
  return { about: [signer], text }
}

/** What a step has brought about. `shown` is the situation in which the user took it. */
export async function readWarnings(step: StepName, situation: Loaded<Situation>, shown: Situation): Promise<string[]> {
  const now = await situation.read()
  if (step !== '申请试机' || (now.openRuns ?? []).length < 2) return warningsOf(now, shown)
  return ['试机申请重复了，现在有两条试机记录。请大家都办理列表中上面的一条，下面的不要操作。']
}
