import type { Loaded } from '@/kit/record/useLoaded'
import { labelOf } from '@/kit/texts'
import { isTestRunCode, lockStatusCode } from './codes'
import { crewOf, namesakesOf } from './crew'
import { isAt, jobOf, signerOf, stateOf, type StepName } from './moves'
import { readOpenRuns, type Situation } from './situation'

/**
 * Phones and browsers repeat a request by themselves, and the back end takes the repeat for the next step. No client can
 * prevent that or take it back, so the people at the machine are told what has come of it.
 */
export const warningsOf = (now: Situation) =>
  [leftOpen(now), countedTwice(now), confirmedByWorker(now)].filter((text) => text !== undefined)

/** A repeated 试机完成 ends the run before the points are locked again, and the work goes on. */
function leftOpen(now: Situation) {
  const isOpen = now.points.some(({ lockStatus }) => labelOf(lockStatusCode, lockStatus) === '已解锁')
  if (!isOpen || !isAt('开始解锁', now) || now.record.isTestRun !== isTestRunCode.否) return undefined
  return '试机已结束，但锁定点没有重新上锁！所有人马上离开设备。作业负责人再申请一次试机，重新上锁后才能继续作业。'
}

/** What leads to open padlocks: the crew's step, the leader's, and the unlocking. */
const waysToUnlock = {
  record: ['开始解锁', '可解锁确认', '锁定点解锁'],
  run: ['试机开始', '试机确认', '试机解锁'],
} as const

const wayOf = ({ run }: Situation) => waysToUnlock[run ? 'run' : 'record']

/** The back end may take the repeat for the start of somebody who is still in the machine. */
function countedTwice(now: Situation) {
  const [start] = wayOf(now)
  const noted = signerOf(stateOf(start).step![1], now)
  const twice = crewOf(jobOf(now)).find((member) => {
    const { all, started } = namesakesOf(member, jobOf(now), noted)
    return started > all
  })
  if (!twice || !wayOf(now).some((state) => isAt(state, now))) return undefined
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

/** What a step has brought about. Only the list of runs shows that one application has made two. */
export async function readWarnings(step: StepName, situation: Loaded<Situation>): Promise<string[]> {
  const now = await situation.read()
  if (step !== '申请试机') return warningsOf(now)
  if ((await readOpenRuns(now.record.id)).length < 2) return []
  return ['试机申请重复了，现在有两条试机记录。请大家都办理列表中上面的一条，下面的不要操作。']
}
