/*
 * Connects the daily plan routes to the rules in plans.ts and signIns.ts. A request is turned into
 * a plan first, mostly by planOf for queries and plans.need for bodies; the imported functions
 * then decide or change, and the answer is shaped here. The plan lists share pageOf and differ in
 * the condition and the status they pass to it. Signing routes also store the drawn signature
 * before they hand over.
 */
import type { DailyPlan, PlanSignRecord, SignFields } from '@/areas/dailyPlan/records'
import { split } from '@/kit/texts'
import { byAccount } from '../../core/accounts'
import { Call, on } from '../../core/answers'
import { day } from '../../core/clock'
import { textOf } from '../../core/dictionaries'
import { keepFile } from '../../core/files'
import { namesOf, people } from '../../core/plant'
import { qrPicture } from '../../core/qr'
import { cut } from '../../core/records'
import { refuse } from '../../core/refusal'
import { needReport } from '../../core/reports'
import { permits } from '../permits/store'
import {
  addPlan,
  approvedDays,
  crewOf,
  dutyStaffOf,
  forecast,
  forecastStatus,
  hasEnded,
  plans,
  takesPart,
  type Plan,
} from './plans'
import {
  checkPerson,
  confirmSignIn,
  ownSignIn,
  saveMeasures,
  signedToday,
  signIn,
  signIns,
  signInsTo,
  startOf,
  startWork,
} from './signIns'

/**
 * Some calls name the plan mainId, others mainPlanId; the first wins if both are there. With
 * neither, an empty id goes to need.
 */
const planOf = ({ query }: Call) => plans.need(query.mainId ?? query.mainPlanId ?? '')

/* Plans. */

on('GET /om/dailyPlan/validUser', ({ user }) => plans.rows.some((plan) => dutyStaffOf(plan).includes(user.username)))

on('POST /om/dailyPlan/add', (call) => {
  const { body, user } = call
  // Dates must be numbers; a date written as text is refused.
  if (typeof body.planDate !== 'number' || typeof body.planEndDate !== 'number') refuse('计划日期格式不正确')
  // An empty text or a numeric 0 counts as missing here.
  if (![body.isDanger, body.workItem, body.responsibility, body.safeAdmin].every(Boolean)) refuse('计划信息不完整')
  // Each field may hold several accounts parted by commas, so joining the four with commas gives
  // one list to check. One unknown account refuses the whole plan.
  const named = split([body.responsibility, body.safeAdmin, body.omRespon, body.omObserver].join())
  if (!named.every((account) => people.rows.some(({ username }) => username === account))) refuse('用户不存在')

  // The ids are turned into text before comparing, as contractId arrives as a list in text. An id
  // without a contract is passed over; if none matches, contractName is null.
  const contracts = needReport('contract_list')
    .rows(call)
    .filter(({ id }) => split(body.contractId).includes(String(id)))
  // Permits are matched by licenseNo, not by id. Several may share a work type, so the types go
  // through a Set before they are stored with the plan.
  const related = permits.rows.filter(({ licenseNo }) => split(body.dangerBill).includes(licenseNo ?? ''))
  const contractName = contracts.map((one) => one.contract_name).join() || null
  addPlan(
    body,
    { contractName, workTypes: [...new Set(related.flatMap(({ dwWorkType }) => dwWorkType ?? []))] },
    user.username,
  )
  return null
})

/**
 * The status comes from outside because its meaning differs by list: forecast state in some, begun
 * or not in another, null in the rest. Empty texts are answered as null, and signUserPerson names
 * only those who signed today.
 */
const listed = (plan: Plan, status: number | null): DailyPlan => ({
  id: plan.id,
  planDate: plan.planDate,
  planEndDate: plan.planEndDate,
  isDanger: plan.isDanger,
  dangerBill: plan.dangerBill,
  dangerBillPerson: plan.dangerBillPerson || null,
  workItem: plan.workItem,
  workProject: plan.workProject || null,
  createBy: plan.createBy,
  status,
  workType_dictText: textOf('dangerous_work', plan.workType) || null,
  belongFactoryDictText: plan.factory,
  belongClassDictText: plan.workshop,
  signUserPerson: signedToday(plan)
    .map(({ signUserName }) => signUserName)
    .join(),
})

/** A page of the plans that fit. Each list reads its own filters; the search and the level are those of all. */
function pageOf(call: Call, fits: (plan: Plan) => boolean, status: (plan: Plan) => number | null = () => null) {
  const { keyWord = '', planLevel = '' } = call.query
  // A planLevel of '0' asks for all levels and is emptied, so that it doesn't filter.
  const query = { keyWord, planLevel: planLevel === '0' ? '' : planLevel }
  // The search gets a call with these two filters alone. Otherwise fields such as status, which a
  // list reads in its own way, would reach plans.find as well. The page is still cut by the
  // original call.
  const shared = new Call(call.method, call.path, '', query, null, undefined, call.token)
  return cut(plans.find(shared, fits), call, (plan) => listed(plan, status(plan)))
}

on('GET /om/dailyPlan/list', (call) => pageOf(call, () => true, forecastStatus))

on('GET /om/dailyPlan/myPlanListCanForecast', (call) =>
  pageOf(call, (plan) => takesPart(plan, call.user.username) && !hasEnded(plan), forecastStatus),
)

on('GET /om/dailyPlan/myHistoryPlanList', (call) =>
  pageOf(call, (plan) => takesPart(plan, call.user.username) && hasEnded(plan)),
)

// Only the duty staff of a plan see it here, and only on a day that has been approved. A
// typeSelect is looked for among the plan's work types.
on('GET /om/dailyPlan/myTodayPlanList', (call) => {
  const { typeSelect } = call.query
  return pageOf(
    call,
    (plan) =>
      dutyStaffOf(plan).includes(call.user.username) &&
      approvedDays(plan).includes(day()) &&
      (!typeSelect || split(plan.workType).includes(typeSelect)),
  )
})

/**
 * The numbers are those that the status filter of the next list sends: 1 for begun, 2 for not yet
 * begun.
 */
const startStatus = (plan: Plan) => (startOf(plan) ? 1 : 2)

on('GET /om/dailyPlan/myTodayPlanListBegin', (call) => {
  const { status, daySelect = '', typeSelect } = call.query
  const { username, realname } = call.user
  // '1' asks for today and '2' for tomorrow. Any other value gives undefined, which lets each
  // approved day through.
  const wanted = { 1: day(), 2: day(1) }[daySelect]
  // A plan without approved days never fits, even when no day is asked for, since some finds
  // nothing in an empty list. Here typeSelect means the caller's part: '1' for who started the
  // work, '2' for who is named in dangerBillPerson, which is compared by real name and not by
  // account.
  const fits = (plan: Plan) =>
    takesPart(plan, username) &&
    approvedDays(plan).some((date) => !wanted || date === wanted) &&
    (!status || Number(status) === startStatus(plan)) &&
    (typeSelect !== '1' || startOf(plan)?.signUser === username) &&
    (typeSelect !== '2' || split(plan.dangerBillPerson).includes(realname))
  return pageOf(call, fits, startStatus)
})

on('GET /om/dailyPlan/queryDetailByMainId', (call) => {
  const plan = planOf(call)
  // The names omRespon and omObserver are given only if isOm is set; otherwise they are null even
  // when the plan holds them. The QR code carries the plan's id as key, together with the type
  // dayPlan.
  const { id, dailyPlanNumber, planDate, planEndDate, isDanger, workItem, contractName, isOm } = plan
  return {
    id,
    dailyPlanNumber,
    planDate,
    planEndDate,
    isDanger,
    workItem,
    contractName,
    projectName: plan.workProject || null,
    responsibility: namesOf(plan.responsibility),
    safeAdmin: namesOf(plan.safeAdmin),
    omRespon: (isOm && plan.omResponName) || null,
    omObserver: (isOm && plan.omObserverName) || null,
    qrCode: qrPicture(JSON.stringify({ type: 'dayPlan', key: id })),
  }
})

/**
 * Makes one handler for each offset in days: 1 for the usual route, 0 for the Temp one. Both are
 * GET calls that act on the plan and answer null.
 */
const forecastIn = (days: 0 | 1) => (call: Call) => {
  forecast(planOf(call), days, call.user.username)
  return null
}
on('GET /om/dailyPlan/generateForcastByMainId', forecastIn(1))
on('GET /om/dailyPlan/generateForcastByMainIdTemp', forecastIn(0))

/* Measures. */

on('GET /om/dailyPlanMeasureList/queryMeasureListByMainId', (call) => planOf(call).measures)
on('GET /om/dailyPlanMeasureList/queryMeasureHisListByMainId', (call) => planOf(call).measures)
// True until work on the plan has started, false afterwards.
on('GET /om/dailyPlanMeasureList/checkConfirmMeasure', (call) => !startOf(planOf(call)))
on('POST /om/dailyPlanMeasureList/saveMeasure', ({ body, user }) => {
  saveMeasures(plans.need(body.mainId), body.dataList, user.username)
  return null
})

/* Sign-ins. */

const signedBy =
  (act: typeof signIn, doneText: string) =>
  async ({ body, file, user }: Call<SignFields>) => {
    // Stands before the plan is looked up, so a call without a file is refused whatever its
    // mainId.
    if (!file) refuse('请先签名')
    // Arguments are evaluated from left to right: the plan is found before the file is stored, so
    // an unknown plan leaves no file behind. A refusal by act itself comes after storing.
    act(plans.need(body.mainId), body, await keepFile(file), user.username)
    return doneText
  }
// Starting work and signing in take the same arguments, so they differ here only in the function
// and the text answered.
on('POST /om/dailyPlanSignConfirm/setSignBegin', signedBy(startWork, '开工成功'))
on('POST /om/dailyPlanSignConfirm/setSign', signedBy(signIn, '签到成功'))
on('POST /om/dailyPlanSignConfirm/upload', ({ file }) => keepFile(file))

// The plan is looked up first, then the account; a missing userName is tried as an empty one.
on('GET /om/dailyPlan/queryUserInfoByUserName', (call) =>
  checkPerson(planOf(call), byAccount(call.query.userName ?? '') ?? refuse('该用户不存在')),
)
on('POST /om/dailyPlanSignConfirm/dailyPlanUserSign', ({ body, user }) => {
  confirmSignIn(plans.need(body.mainPlanId), body, user.username)
  return null
})

/**
 * Gives the crew members who have no sign-in in the list that signed returns. The caller chooses
 * that list, so the same code serves for one day and for the whole plan.
 */
const missingFrom = (signed: (plan: Plan) => PlanSignRecord[]) => (call: Call) =>
  crewOf(planOf(call))
    .filter((username) => !signed(planOf(call)).some(({ signUser }) => signUser === username))
    .map((username) => ({ username, realname: namesOf(username) }))

// Answers those who have not signed today; somebody who signed only yesterday is in it again.
on('GET /om/dailyPlanSignConfirm/getSignUserList', missingFrom(signedToday))
// Answers those who have no sign-in to the plan at all.
on('GET /om/dailyPlanSignConfirm/getNoSignUserList', missingFrom(signInsTo))
on('GET /om/dailyPlanSignConfirm/getTodaySignEdUserList', (call) => signedToday(planOf(call)))
on('GET /om/dailyPlanSignConfirm/getSignEdUserList', (call) => signInsTo(planOf(call)))
// Reversing works on the new array made by map, so the list from signedToday keeps its order.
on('GET /om/dailyPlanSignConfirm/getSignUserGroup', (call) =>
  signedToday(planOf(call))
    .map(({ signUserName }) => ({ signUserName }))
    .reverse(),
)
// Having no sign-in is a normal state, answered with null and not refused. The plan itself must
// exist.
on('GET /om/dailyPlanSignConfirm/queryDetailByMainId', (call) => ownSignIn(planOf(call), call.user.username) ?? null)
on('GET /om/dailyPlanSignConfirm/queryDetailById', ({ query }) => signIns.get(query.id ?? '') ?? null)

// Lists the caller's sign-ins over all plans, each joined with its plan. The id is the plan's and
// signId the sign-in's, so the two must not be mixed up when a detail is opened.
on('GET /om/dailyPlanSignConfirm/mySignList', (call) =>
  cut(
    signIns.find(call, ({ signUser }) => signUser === call.user.username),
    call,
    ({ id: signId, mainPlanId, createTime, signAddress, confirmUser }) => {
      const { id, workItem, isDanger } = plans.need(mainPlanId)
      return { id, workItem, isDanger, signId, createTime, signAddress, confirmUser }
    },
  ),
)
