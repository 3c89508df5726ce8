/*
 * Guards and records the sign-ins to a daily plan. Each step needs an approved forecast for today:
 * duty staff answer the measures with saveMeasures, startWork then writes the one row of type 3
 * that opens the plan, and from then on signIn and confirmSignIn add rows or confirm them. The
 * rows share one store, and "today" is the clock's current day, which seeding can move. The checks
 * run before anything is written, so a refused call leaves no partial row.
 */
import type {
  CheckedSignIn,
  MeasureGroup,
  PlanPersonCheck,
  PlanSignRecord,
  SignFields,
} from '@/areas/dailyPlan/records'
import { certificateState } from '@/areas/persons/states'
import { split } from '@/kit/texts'
import { day } from '../../core/clock'
import { readFile } from '../../core/files'
import { people, who, type Person } from '../../core/plant'
import { records, type Kept } from '../../core/records'
import { refuse } from '../../core/refusal'
import { certificatesOf } from '../user/certificates'
import { approvedDays, crewOf, dutyStaffOf, type Plan } from './plans'

/** The start of work, and who signs in afterwards. The start is a sign-in too, of the type 3. */

type SignIn = Kept & Required<Omit<PlanSignRecord, 'createTime'>> & { mainPlanId: string }

export const signIns = records<SignIn>({})

export const signInsTo = ({ id }: Plan) => signIns.rows.filter(({ mainPlanId }) => mainPlanId === id)
export const signedToday = (plan: Plan) => signInsTo(plan).filter(({ createTime }) => createTime!.startsWith(day()))
export const ownSignIn = (plan: Plan, username: string) => signedToday(plan).find((one) => one.signUser === username)
export const startOf = (plan: Plan) => signInsTo(plan).find(({ userType }) => userType === 3)

/** The kind of certificate that a type of work needs. Other dangerous work takes any. */
const neededKinds: Record<string, string> = {
  1: '高处作业',
  3: '焊接与热切割作业',
  4: '起重机作业',
  5: '电工作业',
  6: '冶金生产安全作业',
}

export function checkPerson(plan: Plan, { id, username, realname, identifyCode }: Person): PlanPersonCheck {
  // A type without an entry adds no kind: "3,2" asks for the kind of 3 alone, while "2" leaves the
  // list empty, and the filter below then lets any certificate through.
  const kinds = split(plan.workType).flatMap((type) => neededKinds[type] ?? [])
  const certList = certificatesOf(id).filter(({ workType }) => !kinds.length || kinds.includes(workType ?? ''))
  // A certificate of status 1 wins; failing that, the first one is taken. noCert is thus 0 even
  // when the one found has another status, and certStatus has to tell the difference.
  const best = certList.find(({ status }) => status === 1) ?? certList[0]
  return {
    id,
    username,
    realname,
    identifyCode,
    signUserFlag: crewOf(plan).includes(username) ? 1 : 0,
    dangerWork: plan.isDanger === '1' && !dutyStaffOf(plan).includes(username) ? 1 : 0,
    noCert: best ? 0 : 1,
    certStatus: (best && certificateState(best)?.text) ?? null,
    certList: best ? certList : null,
  }
}

/**
 * Fills a row from checkPerson and lets values override it, which is how a checker's findings
 * replace the computed ones. The row is created under the username of the person signed in, not
 * the checker's.
 */
function keepSignIn(plan: Plan, username: string, values: Partial<SignIn> & Pick<SignIn, 'userType'>) {
  const { realname, identifyCode, dangerWork, noCert, certStatus } = checkPerson(plan, who(username))
  return signIns.add(
    {
      mainPlanId: plan.id,
      signUser: username,
      signUserName: realname ?? null,
      identifyCode: identifyCode ?? null,
      dangerWork: Number(dangerWork),
      noCert: noCert ?? null,
      certStatus: certStatus ?? null,
      confirmUser: null,
      signAddress: null,
      points: null,
      headPic: null,
      signInPic: null,
      ...values,
    },
    username,
  )
}

function needForecast(plan: Plan) {
  if (!approvedDays(plan).includes(day())) refuse('该计划今日没有审批通过的预报')
}

function needMayStart(plan: Plan, username: string) {
  needForecast(plan)
  if (!dutyStaffOf(plan).includes(username)) refuse('开工确认限岗位人员操作')
  if (startOf(plan)) refuse('该计划已开工')
}

/**
 * The start is looked up over all days but the forecast for today, so a plan started on day -6
 * takes sign-ins on day -1 if that day has its own approval.
 */
function needUnderWay(plan: Plan) {
  needForecast(plan)
  if (!startOf(plan)) refuse('该计划尚未开工')
}

export function saveMeasures(plan: Plan, sent: MeasureGroup[], username: string) {
  needMayStart(plan, username)
  for (const { workType, measureList } of plan.measures) {
    const answered = sent.find((group) => group.workType === workType)?.measureList
    for (const measure of measureList ?? []) {
      // A measure missing from what was sent goes back to null, so a partial answer wipes earlier
      // ones and startWork refuses until all are given. Ids that the plan does not have are
      // ignored.
      const involve = answered?.find(({ id }) => id === measure.id)?.involve ?? null
      measure.involve = involve === null ? null : Number(involve)
    }
  }
}

function signedWith({ headPic, address, points, userType }: SignFields, signInPic: string) {
  // The length is tested separately because every is true for an empty list.
  if (!split(headPic).length || !split(headPic).every(readFile)) refuse('请先上传现场照片')
  return { userType: Number(userType), headPic, signInPic, signAddress: address || null, points }
}

export function startWork(plan: Plan, fields: SignFields, signature: string, username: string) {
  needMayStart(plan, username)
  const measures = plan.measures.flatMap(({ measureList }) => measureList ?? [])
  // An answer of 0 counts as given; null alone blocks the start. A plan without measures passes,
  // since some is false for an empty list.
  if (measures.some(({ involve }) => involve === null)) refuse('请先确认管控措施')
  if (fields.userType !== '3') refuse('用户类型不正确')
  keepSignIn(plan, username, signedWith(fields, signature))
}

export function signIn(plan: Plan, fields: SignFields, signature: string, username: string) {
  needUnderWay(plan)
  if (!['1', '2'].includes(fields.userType)) refuse('用户类型不正确')
  // The start row counts too: whoever started the work today already has a row and is refused
  // here.
  if (ownSignIn(plan, username)) refuse('今日已签到，请勿重复签到')
  keepSignIn(plan, username, signedWith(fields, signature))
}

/** A checker signs somebody in, or confirms the sign-in that they made themselves. */
export function confirmSignIn(plan: Plan, sent: CheckedSignIn, checker: string) {
  needUnderWay(plan)
  if (!dutyStaffOf(plan).includes(checker)) refuse('只有履职人员可以核验')
  const { username } = people.need(sent.signUserId)
  const { dangerWork, noCert, certStatus = null, userType } = sent
  const checked = { dangerWork, noCert, certStatus, confirmUser: who(checker).realname }
  const own = ownSignIn(plan, username)
  if (own?.confirmUser) refuse('该用户今日已签到')
  // A row that exists keeps its own photo, place and type; the userType sent is used just for a
  // new row.
  if (own) signIns.edit(own.id, checked)
  else keepSignIn(plan, username, { ...checked, userType })
}
