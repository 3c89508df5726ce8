/*
 * Carries special work through briefing, its acceptance, the check of the measures, sign-in, head
 * counts, stops and the final acceptance. A step first checks that its turn has come, then adds a
 * row to its own store or sets fields of the permit. How far the work is gets derived from those
 * rows and fields by isDone, which both the status page and the refusals read, so the two agree.
 * The addresses and the seeds call the same step functions, and seeded permits therefore obey the
 * same rules as those worked on by people.
 */
import type {
  BriefingAcceptRecord,
  BriefingRecord,
  CompletionCheckItem,
  DutySignInRecord,
  MeasureConfirmItem,
  NodeCode,
  NodeStateRecord,
  PersonnelChangeEntry,
} from '@/areas/permits/life/records'
import type { Permit } from '@/areas/permits/records'
import { personnelTypeCode as role, workflowNodeCode } from '@/areas/permits/specialWorkCodes'
import type { BodyOf } from '@/service/api'
import type { User } from '@/service/records'
import { on, reply } from '../../core/answers'
import { day } from '../../core/clock'
import { dictionaries } from '../../core/dictionaries'
import { isFor, openTasks, runs } from '../../core/flows'
import { cut, records, type Kept } from '../../core/records'
import { refuse } from '../../core/refusal'
import { latestAnalysis, needAnalysis, needFreshAnalysis } from './lifeGas'
import { kindOf, measuresOf, permits } from './store'

/** Special work on the site, from its approval to its end. How far a permit is follows from what has been recorded. */

dictionaries({ dw_personnel_type: () => Object.entries(role).map(([text, code]) => [code, text]) })

interface OfPermit extends Kept {
  mainId: string
}

export const briefings = records<BriefingRecord & Kept>({})
const acceptances = records<BriefingAcceptRecord & Kept>({})
/** Measures are confirmed twice: for the approval, and on the site before the work begins. */
const confirmations = records<OfPermit & { onSite: boolean; list: MeasureConfirmItem[] }>({})
const signIns = records<DutySignInRecord & Kept>({ texts: { userType: 'dw_personnel_type' } })
const changes = records<PersonnelChangeEntry & OfPermit>({})
/** With the analysis that was the latest when the work stopped. */
const stops = records<OfPermit & { analysis?: string }>({})
const checkLists = records<OfPermit & { list: CompletionCheckItem[] }>({})

/** The newest first. */
const all = <T extends OfPermit>({ rows }: { rows: T[] }, { id }: Permit) => rows.filter(({ mainId }) => mainId === id)

/**
 * The only place that says when a step counts as done; results are read as true or false. The
 * approval shows in approveTime, which the approval flow sets at its end. Acceptance and finish
 * are kept apart because hot work is accepted first and finished later, by a sign-in.
 */
const isDone: Record<NodeCode, (permit: Permit) => unknown> = {
  apply: (permit) => permit.flowId,
  approve: (permit) => permit.approveTime,
  safetyBrief: (permit) => all(briefings, permit).length,
  acceptBrief: (permit) => all(acceptances, permit).length,
  siteCheck: (permit) => all(confirmations, permit).some(({ onSite }) => onSite),
  completionCheck: (permit) => permit.acceptUserSign,
  finish: (permit) => permit.constructionStatus === 2,
}

/**
 * The order of the entries in workflowNodeCode is the order of the work: both currentNode and
 * needTurn go through this list from its start.
 */
const steps = Object.entries(workflowNodeCode).map(([nodeName, nodeCode]) => ({ nodeCode, nodeName }))

/**
 * The client reads the apply step under the name applyFor, while currentNode keeps the plain node
 * code.
 */
function statesOf(permit: Permit): NodeStateRecord {
  const states = steps.map(({ nodeCode }) => [
    nodeCode === 'apply' ? 'applyFor' : nodeCode,
    isDone[nodeCode](permit) ? 1 : null,
  ])
  // The first step not yet done is the current one. A permit that is sent but not approved stands
  // at approve; with nothing left open it stays at finish.
  const open = steps.find(({ nodeCode }) => !isDone[nodeCode](permit))
  return { ...Object.fromEntries(states), currentNode: open?.nodeCode ?? 'finish' }
}

/**
 * Used alone by steps that are also allowed before the approval or after the acceptance, where
 * needTurn would refuse.
 */
function needValid({ bpmStatus }: Permit) {
  if (bpmStatus === '4') refuse('该作业票已作废')
}

/** Refuses what comes before a step is done, or after the work was accepted. */
function needTurn(permit: Permit, after: NodeCode) {
  needValid(permit)
  if (isDone.completionCheck(permit)) refuse('该作业已完工验收')
  // The named step is included, so needTurn(permit, 'safetyBrief') asks for the briefing itself as
  // well as what precedes it. The refusal names the earliest gap.
  const before = steps.slice(0, steps.findIndex(({ nodeCode }) => nodeCode === after) + 1)
  const open = before.find(({ nodeCode }) => !isDone[nodeCode](permit))
  if (open) refuse(`请先完成${open.nodeName}`)
}

/**
 * Hands the path back so that it can stand inside the record being built; an empty path is refused
 * like a missing one.
 */
const needSignature = (path?: string | null) => path || refuse('请先签名')
/**
 * For these kinds measures cannot be confirmed without a gas analysis, nor work resumed without a
 * new one.
 */
const needsGas = (permit: Permit) => ['fire', 'limit'].includes(kindOf(permit).name)

/** Something that is done to a permit. It takes what its address is sent, without the keys that name the permit. */
type Step<Path extends string> = (
  permit: Permit,
  body: Omit<BodyOf<`POST /dw/${Path}`>, 'id' | 'mainId' | 'workType'>,
  user: User,
) => void

export const brief: Step<'safetyBriefingRecord/addBriefingRecord'> = (
  permit,
  { briefingText = '', scenePic = '', signPic },
  { username, realname },
) => {
  // Several briefings may be given for one permit, as nothing here refuses a second.
  needTurn(permit, 'approve')
  const record = { mainId: permit.id, workType: permit.dwWorkType!, realName: realname, briefingText, scenePic }
  briefings.add({ ...record, signPic: needSignature(signPic) }, username)
}

export const acceptBriefing: Step<'acceptBriefingRecord/confirmBriefingRecord'> = (
  permit,
  { tdwSafetyBriefingRecordId, signPic },
  { username },
) => {
  needTurn(permit, 'safetyBrief')
  // Searched among this permit's own briefings, so the id of another permit's briefing is refused.
  const briefing =
    all(briefings, permit).find(({ id }) => id === tdwSafetyBriefingRecordId) ?? refuse('该安全交底不存在')
  // Tied to the briefing as well as the account: after a new briefing the same worker can accept
  // again.
  const isAgain = acceptances.rows.some(
    (one) => one.tdwSafetyBriefingRecordId === briefing.id && one.createBy === username,
  )
  // on the briefer's phone one worker signs after the other
  if (isAgain && briefing.createBy !== username) refuse('您已接受过该安全交底')
  const record = { tdwSafetyBriefingRecordId, mainId: permit.id, workType: permit.dwWorkType! }
  acceptances.add({ ...record, signPic: needSignature(signPic) }, username)
}

export const confirmMeasures: Step<'measureConfirmList/confirmMeasure'> = (
  permit,
  { confirmList = [] },
  { username, realname },
) => {
  // Only a void permit is refused here, since measures are confirmed both before and after the
  // approval; the branches below check the rest.
  needValid(permit)
  // coal-gas work has no steps on the site: its measures are confirmed from its form, at any time
  const isCoalGas = kindOf(permit).name === 'gas'
  // The approval decides which of the two confirmations this is. The flag is stored with the row,
  // and siteCheck counts rows with onSite true only.
  const onSite = !isCoalGas && !!isDone.approve(permit)
  if (onSite) {
    needTurn(permit, 'acceptBrief')
    if (permit.measureVerifier && permit.measureVerifier !== username) refuse('您不是该作业票的措施确认人')
  } else if (!isCoalGas) {
    // Before the approval the first open task of the flow must be the confirmation of measures and
    // be meant for this user. A permit that was not sent has no flow, hence no task, and is
    // refused too.
    const [task] = permit.flowId ? openTasks(runs.need(permit.flowId)) : []
    if (task?.node !== 'measure_confirm' || !isFor(task, username)) refuse('当前没有需要您确认的措施')
  }
  // The first check on the site needs an analysis that still holds. For the approval, or when the
  // site check is repeated, an older one will do.
  if (needsGas(permit)) (onSite && !isDone.siteCheck(permit) ? needFreshAnalysis : needAnalysis)(permit)

  // Built from the permit's own measures, so serials it does not have are ignored. One measure
  // without a signature refuses the whole list, and nothing has been stored by then.
  const list = measuresOf(permit.id).map((measure): MeasureConfirmItem => {
    const sent = confirmList.find(({ serial }) => serial === measure.serial)
    if (!sent?.signPic) refuse(`第${measure.serial}条措施未确认`)
    const { involve, scenePic, signPic } = sent
    // The measure is copied in last, so its own serial and wording stand, whatever the client sent
    // for them. The new object keeps the permit's measure unchanged.
    return Object.assign({ involve, scenePic, signPic, confirmUser: realname }, measure)
  })
  confirmations.add({ mainId: permit.id, onSite, list }, username)
}

/**
 * Types of people that the dictionary offers but that cannot sign in for duty; most of them act
 * through steps of their own.
 */
const withoutDuty = new Set<string>([role.措施确认人, role.作业验收人, role.安全交底人, role.其他人员])

export const signIn: Step<'executionSignIn/confirm'> = (permit, { userType, signPic }, { username, realname }) => {
  // hot work ends when its own people confirm the acceptance
  const ends = userType === role.作业方完工验收
  needValid(permit)
  // The closing sign-in comes after the acceptance, where needTurn would refuse it. It is
  // therefore checked separately: hot work only, and only once accepted.
  if (!ends) needTurn(permit, 'approve')
  else if (kindOf(permit).name !== 'fire' || !isDone.completionCheck(permit)) refuse('请先完成完工验收')
  if (!Object.values<string>(role).includes(userType) || withoutDuty.has(userType)) refuse('该人员类型不能履职签到')
  // createTime begins with the date, so its start tells today's rows. The same person may sign in
  // today in another role, or tomorrow in the same one.
  const today = all(signIns, permit).filter(({ createTime }) => createTime!.startsWith(day()))
  if (today.some((one) => one.createBy === username && one.userType === userType)) refuse('您今天已签到，请勿重复签到')
  signIns.add({ mainId: permit.id, realName: realname, userType, signPic: needSignature(signPic) }, username)
  // This ends hot work; for the other kinds acceptWork sets the same status.
  if (ends) permit.constructionStatus = 2
}

/**
 * Each change stores the total after it, so the newest row holds the number inside. With no
 * changes yet it is 0.
 */
const inside = (permit: Permit) => all(changes, permit)[0]?.currentCount ?? 0

export const countPeople: Step<'personnelChange/change'> = (
  permit,
  { changeType, changeNum, tool = '' },
  { username },
) => {
  if (kindOf(permit).name !== 'limit') refuse('只有受限空间作业需要记录人员出入')
  // 0 is for going in and 1 for coming out. The number must be whole and at least 1, as a negative
  // one would turn the direction round.
  if (![0, 1].includes(changeType) || !Number.isInteger(changeNum) || changeNum < 1) refuse('作业人数不正确')
  // nothing keeps anybody from coming out
  if (changeType === 0) {
    needTurn(permit, 'siteCheck')
    if (permit.constructionStatus === 1) refuse('作业已停工，不能进入')
  }
  // With 2 inside, 1 leaving gives 1 and is stored; 3 leaving would give -1 and is refused.
  const currentCount = inside(permit) + (changeType ? -changeNum : changeNum)
  if (currentCount < 0) refuse('离场人数，不能超过当前人数')
  changes.add({ mainId: permit.id, changeType, changeNum, tool, currentCount }, username)
}

/**
 * constructionStatus is 1 while the work is stopped, 0 after it is resumed and 2 once it has
 * ended.
 */
export const stop: Step<'stopResumeRecord/stop'> = (permit, _body, { username }) => {
  needTurn(permit, 'safetyBrief')
  if (permit.constructionStatus === 1) refuse('该作业已停工')
  // The id of the latest analysis is kept so that resume can tell whether a newer one has been
  // made since.
  stops.add({ mainId: permit.id, analysis: latestAnalysis(permit)?.id }, username)
  permit.constructionStatus = 1
}

const resume: Step<'stopResumeRecord/resume'> = (permit) => {
  needTurn(permit, 'safetyBrief')
  if (permit.constructionStatus !== 1) refuse('该作业未停工')
  // The same id means that no analysis followed the stop. This also covers a permit without any:
  // undefined equals undefined, and the work stays stopped.
  if (needsGas(permit) && latestAnalysis(permit)?.id === all(stops, permit)[0]?.analysis) {
    refuse('恢复施工前请重新进行气体分析', 101)
  }
  permit.constructionStatus = 0
}

export const acceptWork: Step<'dangerousWork/acceptance'> = (permit, body, { username }) => {
  const { acceptUserSign, acceptanceTime, acceptOpinion = '', acceptDescription = '', list = [] } = body
  needTurn(permit, 'siteCheck')
  // Only confined-space work records head counts, so for other kinds this is 0 and lets them pass.
  if (inside(permit)) refuse('作业人员未离开，无法验收')
  needSignature(acceptUserSign)
  if (!acceptanceTime) refuse('未选择验收时间')
  // With acceptUserSign set, completionCheck is done, and from then on needTurn refuses further
  // steps. All checks must therefore come before this line.
  Object.assign(permit, { acceptUserSign, acceptanceTime, acceptOpinion, acceptDescription })
  // Hot work keeps its check list and is not finished yet: that waits for the closing sign-in of
  // its own people.
  if (kindOf(permit).name === 'fire') checkLists.add({ mainId: permit.id, list }, username)
  else permit.constructionStatus = 2
}

/**
 * Address, step and the words for success. A refused step does not get as far as the words.
 */
const answers = [
  ['POST /dw/safetyBriefingRecord/addBriefingRecord', brief, '提交成功'],
  ['POST /dw/acceptBriefingRecord/confirmBriefingRecord', acceptBriefing, '接受安全交底成功'],
  ['POST /dw/measureConfirmList/confirmMeasure', confirmMeasures, '确认成功'],
  ['POST /dw/executionSignIn/confirm', signIn, '签到成功'],
  ['POST /dw/personnelChange/change', countPeople, '记录成功'],
  ['POST /dw/stopResumeRecord/stop', stop, '已停止施工'],
  ['POST /dw/stopResumeRecord/resume', resume, '已恢复施工'],
  ['POST /dw/dangerousWork/acceptance', acceptWork, '验收成功'],
] as const

// The permit is named by mainId in some bodies and by id in others. The cast is needed because the
// loop sees the steps as a union, whose bodies differ.
for (const [line, step, done] of answers) {
  on(line, ({ body, user }) => {
    step(permits.need('mainId' in body ? body.mainId : body.id), body as never, user)
    return reply(done, null)
  })
}

on('GET /dw/workflowConfig/getFlowConfig', () => steps)
on('GET /dw/statusRecord/getByMainId/*', ({ rest }) => statesOf(permits.need(rest)))
on('POST /dw/dangerousWork/getTicketInfoById', ({ body }) => permits.show(permits.need(body.id)))
on('GET /dw/safetyBriefingRecord/list', (call) => briefings.page(call))
on('GET /dw/acceptBriefingRecord/list', (call) => acceptances.page(call))
on('GET /dw/executionSignIn/list', (call) => signIns.page(call))
// Pages through the measures of the newest confirmation, not through the confirmations. Before the
// site check that is the one made for the approval.
on('GET /dw/measureConfirmList/list', (call) =>
  cut(all(confirmations, permits.need(call.query.businessKey ?? ''))[0]?.list ?? [], call),
)
on(
  'GET /dw/measureConfirmList/getByMainId',
  ({ query }) => all(confirmations, permits.need(query.mainId ?? ''))[0]?.list ?? [],
)
on('GET /dw/personnelChange/listByMainId', ({ query }) => {
  const permit = permits.need(query.mainId ?? '')
  return { currentCount: inside(permit), list: all(changes, permit) }
})
