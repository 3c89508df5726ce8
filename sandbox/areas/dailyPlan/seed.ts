/*
 * Builds the sandbox's daily plans in different states, from a finished one to one whose forecast
 * still waits for approval. No row is put into the stores directly: the helpers call the functions
 * of plans and signIns under a clock set to another day, so the rules there apply here too. The
 * order for a plan is therefore fixed: write it, get the day's forecast approved, answer the
 * measures and start work, then sign people in or verify them.
 */
import type { NewPlan, SignFields } from '@/areas/dailyPlan/records'
import { toMilliseconds } from '@/kit/dates'
import { at, clock } from '../../core/clock'
import { picture } from '../../core/files'
import { advance, openTasks } from '../../core/flows'
import { who } from '../../core/plant'
import { seed } from '../../core/seeds'
import { seedSignature } from '../../core/signatures'
import { addPlan, forecast, type Plan } from './plans'
import { checkPerson, confirmSignIn, saveMeasures, signIn, startWork } from './signIns'

/** The contractor's work at the blast furnace: 何志强 plans it, 周建国 and 赵海涛 answer for it, 陈立新 approves. */

const [CONTRACTOR, LEADER, SAFETY_OFFICER, APPROVER] = ['1007', '1002', '1005', '1003']

const sitePhoto = picture('daily-plan-site', '热风炉平台 作业现场')

const common = {
  applyDepartName: '相关方',
  file: '',
  otherMeasure: '',
  contractCode: 'HT-2026-108',
  contractId: 'HT-2026-108',
  workProject: '2号高炉热风炉大修',
  dangerBillPerson: '周建国',
  responsibility: LEADER,
  safeAdmin: SAFETY_OFFICER,
  isOm: true,
  omBind: true,
  omRespon: CONTRACTOR,
  omResponName: '何志强',
  omResponPhone: '13800001007',
  omObserver: '',
  omObserverName: '张敏',
  omObserverPhone: '13800001023',
} satisfies Partial<NewPlan>

/** Does something as of a day from today. What is seeded for today happens at midnight, so that it lies behind at any hour. */
const on = (days: number, time: string, run: () => void) => clock.during(at(days, days ? time : '00:00'), run)

/** A plan from one day to another, counted from today, and written two days before it begins or earlier. */
function plan(workItem: string, workTypes: string[], from: number, to: number): Plan {
  const sent = {
    ...common,
    workItem,
    isDanger: workTypes.length ? '1' : '2',
    dangerBill: `ZY-${at(from).slice(0, 10)}`,
    planDate: toMilliseconds(at(from)),
    planEndDate: toMilliseconds(at(to, '18:00')),
  }
  let made!: Plan
  // A plan that begins later is still written in the past: from 1 gives min(1, 0) - 2 = -2, and
  // from -6 gives -8. addPlan reads the clock for the plan's number, so it has to run inside on.
  on(Math.min(from, 0) - 2, '10:00', () => {
    made = addPlan(sent, { contractName: '2号高炉检修总包合同', workTypes }, CONTRACTOR)
  })
  return made
}

/** The forecast for a day is made and approved on the day before. */
const approved = (of: Plan, days: number) =>
  on(days - 1, '15:00', () => advance(openTasks(forecast(of, 1, CONTRACTOR))[0]!, APPROVER, '同意'))

const fields = ({ id }: Plan, userType: string): SignFields => ({
  mainId: id,
  headPic: sitePhoto,
  address: userType === '3' ? '' : '青山区厂前街2号高炉',
  points: userType === '3' ? ',' : '114.4412,30.6235',
  userType,
})

const started = (of: Plan, days: number) =>
  on(days, '07:50', () => {
    // The first three measures of a group get '1' and later ones '0', so group 3 with its four
    // measures shows both answers.
    const answers = of.measures.map(({ workType, measureList }) => ({
      workType,
      measureList: measureList!.map(({ id }, nth) => ({ id, involve: nth < 3 ? '1' : '0' })),
    }))
    // Has to come before startWork, which refuses while a measure is unanswered. Once work has
    // started, saveMeasures itself refuses.
    saveMeasures(of, answers, LEADER)
    startWork(of, fields(of, '3'), seedSignature(LEADER), LEADER)
  })

const signed = (of: Plan, days: number, username: string, role = '2') =>
  on(days, '08:05', () => signIn(of, fields(of, role), seedSignature(username), username))

/**
 * Sends the result of the check back as the checker's finding. A sign-in of that day gets
 * confirmed; without one, confirmSignIn creates the row, as for the worker on day -12.
 */
const verified = (of: Plan, days: number, username: string) =>
  on(days, '08:20', () => {
    const { id, noCert, certStatus } = checkPerson(of, who(username))
    const sent = { mainPlanId: of.id, signUserId: id, noCert: noCert ? 1 : 0, certStatus } as const
    confirmSignIn(of, { ...sent, dangerWork: 1, userType: 2 }, SAFETY_OFFICER)
  })

seed(() => {
  const past = plan('热风炉平台钢梯更换', ['1'], -12, -11)
  approved(past, -12)
  started(past, -12)
  signed(past, -12, SAFETY_OFFICER, '1')
  verified(past, -12, '1023')

  const underWay = plan('2号助燃风机轴承更换', ['3', '2'], -6, 3)
  // An approval covers one day, so each day up to today needs its own, while work is started once,
  // on day -6.
  for (let days = -6; days <= 0; days++) {
    approved(underWay, days)
    if (days === -6) started(underWay, days)
    if (days < 0) signed(underWay, days, CONTRACTOR)
  }
  verified(underWay, -1, CONTRACTOR)
  signed(underWay, 0, '1023')
  approved(underWay, 1)

  approved(plan('除尘器煤气管道法兰检修', ['6'], 0, 2), 0)
  approved(plan('出铁场行车钢丝绳更换', ['4'], 1, 2), 1)
  plan('热风炉平台照明线路敷设', ['5'], 0, 5)
  const painting = plan('值班室外墙粉刷', [], 0, 7)
  // Sent yesterday for today and not advanced, so today is not among the plan's approved days and
  // work cannot start yet.
  on(-1, '16:30', () => forecast(painting, 1, CONTRACTOR))
})
