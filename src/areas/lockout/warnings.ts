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
 * client can prevent that or take it back, so it is told.
 */
export const warningsOf = (now: Situation) =>
  [
    neverLocked(now),
    leftOpen(now),
    openedByOthers(now),
    heldByOthers(now),
    joinedLater(now),
    countedTwice(now),
    confirmedByWorker(now),
  ].filter((text) => text !== undefined)

const statusOf = ({ lockStatus }: LockPoint) => labelOf(lockStatusCode, lockStatus)

const namesOf = (points: LockPoint[]) => points.map(({ energyName }) => `“${energyName ?? ''}”`).join('')

/** A trial run that still waits for the crew or the leader has opened nothing yet. */
const isBeforeUnlock = ({ testRunStatus }: { testRunStatus?: string | null }) =>
  [testRunStatusCode.试机开始, testRunStatusCode.试机确认].some((code) => sameCode(code, testRunStatus))

/** Whether a trial run may have the points open now. */
const mayBeOpen = ({ record, openRuns = [] }: Situation) =>
  isInTrial(record) && !(openRuns.length && openRuns.every(isBeforeUnlock))

const relock = ({ record }: Situation) =>
  `${isInTrial(record) ? '' : '作业负责人再申请一次试机，'}重新上锁后才能继续作业。`

/** A repeated step ends the locking before the points are locked, or even chosen. */
function neverLocked(now: Situation) {
  if (!(['已上锁确认', '同意挂牌', '开始解锁'] as const).some((state) => isAt(state, now)) || mayBeOpen(now))
    return undefined
  const { record, points, failure } = now
  if (points.some((point) => statusOf(point) === '待上锁')) {
    return `有锁定点还没有上锁！任何人都不能进入设备。${relock(now)}`
  }
  if (points.length || failure || !kindsOf(record).length || kindNames.some((kind) => record[kinds[kind].chosenIds]))
    return undefined
  return '工单没有选择锁定点，设备没有上锁！任何人都不能进入设备。'
}

/** A repeated 试机完成 ends the run before the points are locked again, and the work goes on. */
function leftOpen(now: Situation) {
  const isOpen = now.points.some((point) => statusOf(point) === '已解锁')
  if (!isOpen || !isAt('开始解锁', now) || mayBeOpen(now)) return undefined
  return `试机已结束，但锁定点没有重新上锁！所有人马上离开设备。${relock(now)}`
}

/** Another order's trial run opens the padlock that this order relies on, as long as its crew may be in the machine. */
function openedByOthers(now: Situation) {
  const opened = now.points.filter(
    (point) => statusOf(point) === '已上锁' && sameCode(point.bluetoothStatus, lockSwitchCode.开),
  )
  if (!opened.length || !isBeforeUnlocking(now)) return undefined
  return `其他工单打开了${namesOf(opened)}的锁！所有人马上离开设备，重新上锁后才能继续作业。`
}

/** What leads to open padlocks: the crew's step, the leader's, and the unlocking. */
const waysToUnlock = {
  record: ['开始解锁', '可解锁确认', '锁定点解锁'],
  run: ['试机开始', '试机确认', '试机解锁'],
} as const

const wayOf = ({ run }: Situation) => waysToUnlock[run ? 'run' : 'record']
const isOnWay = (now: Situation) => wayOf(now).some((state) => isAt(state, now))

/** A trial run opens shared points too. */
function heldByOthers(now: Situation) {
  const shared = now.points.filter((point) => statusOf(point) !== '已解锁' && isHeldByOthers(point))
  if (!now.run || !isOnWay(now) || !shared.length) return undefined
  return `${namesOf(shared)}还有其他工单锁着，试机会把锁打开。开锁前请当面确认：其他工单的人也都离开了设备。`
}

/** The run keeps the crew of its application, and asks nobody else to come out. */
function joinedLater(now: Situation) {
  if (!now.run || !isOnWay(now)) return undefined
  const asked = crewOf(now.run).map(({ username }) => username)
  const others = crewOf(now.record).filter(({ username }) => !asked.includes(username))
  if (!asked.length || !others.length) return undefined
  const names = others.map(({ realname, username }) => realname || username).join('、')
  return `${names}是申请试机后才加入的，不在试机的作业人中。开锁前请当面确认：${names}也离开了设备。`
}

/** The back end may take the repeat for the start of somebody who is still in the machine. */
function countedTwice(now: Situation) {
  const [start] = wayOf(now)
  const noted = signerOf(stateOf(start).step![1], now)
  const twice = crewOf(jobOf(now)).find((member) => {
    const { all, started } = namesakesOf(member, jobOf(now), noted)
    return started > all
  })
  if (!twice || !isOnWay(now)) return undefined
  return `“${start}”多记了一次${twice.realname}，离开的人数可能不准。开锁前请当面点名。`
}

/** The repeat of the last worker's step is taken for the leader's. */
function confirmedByWorker(now: Situation) {
  const [, confirm, unlock] = wayOf(now)
  const { workManage, workManageName } = jobOf(now)
  const signer = signerOf(stateOf(confirm).step![1], now)
  const isWorker = crewOf(jobOf(now)).some((one) => one.realname === signer && one.username !== workManage)
  if (!signer || !isWorker || signer === workManageName || !isAt(unlock, now)) return undefined
  return `“${confirm}”记的是作业人${signer}，不是作业负责人。开锁前先问作业负责人：人都离开设备了吗？`
}

/** What a step has brought about. */
export async function readWarnings(step: StepName, situation: Loaded<Situation>): Promise<string[]> {
  const now = await situation.read()
  if (step !== '申请试机' || (now.openRuns ?? []).length < 2) return warningsOf(now)
  return ['试机申请重复了，现在有两条试机记录。请大家都办理列表中上面的一条，下面的不要操作。']
}
