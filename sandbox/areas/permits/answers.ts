/*
 * Answers the calls that create, change, submit, void and list permits, with the same set of
 * routes for each kind. A new permit starts with `bpmStatus` "1"; "2" is under approval, "3"
 * approved and "4" void, and nearly every rule on editing turns on this status. Special work is
 * told from a firm's ordinary permit by having a `constructionStatus` at all. Columns are filtered
 * before they reach the permit, while measures, first analysis and purge sheet go through
 * functions of their own. Refusals come before the first change, so a refused call leaves the
 * permit as it was.
 */
import { isSpecial } from '@/areas/permits/companies'
import { kinds, type Company, type PermitKind } from '@/areas/permits/catalogue'
import type { MeasureEntry, Permit, SavedPermit } from '@/areas/permits/records'
import type { User } from '@/service/records'
import { on, reply, type Call } from '../../core/answers'
import { companyOf, departTexts } from '../../core/departs'
import { advance, endRun, isFor, openTasks, runs } from '../../core/flows'
import { idOf } from '../../core/ids'
import { placePath, who } from '../../core/plant'
import { cut, records } from '../../core/records'
import { refuse } from '../../core/refusal'
import { reports } from '../../core/reports'
import { keepSheet, recordPurge } from './coalGas'
import { keepFirstAnalysis } from './lifeGas'
import { keepMeasures, kindOf, measuresOf, needPermit, nextNumber, permits } from './store'

/** The right that it takes to write a firm's permits. Those of "kb" are written on a desktop. */
const rights: Partial<Record<Company, string>> = { pj: 'dw:add:hv', rw: 'dw:add:rw', tx: 'dw:add:tx', zd: 'dw:add:zd' }

/** What no client writes: the back end's own part of a permit, and what is kept beside it. */
const notWritten = new Set(
  `id createBy createTime dwWorkType tenantId bpmStatus flowId constructionStatus workflowVersion approveTime validEndTime
  qrCode acceptQrCode gasOperator appendixList applyPerson applyPersonName measures gasList analysisPlace analysisTime analysisBy oxygenValue
  acceptUserSign acceptanceTime acceptOpinion acceptDescription`.split(/\s+/),
)

/** What the approvers have read and signed. */
const signed = new Set(
  `workLevel dangerHighLevel workHeight fireWay workType otherMeasure skipProcess workDepartHead workDepartHeadName
  measureVerifier measureVerifierName belongClassPerson belongClassPersonName`.split(/\s+/),
)

/**
 * Makes a new object, so the body still holds its measures and sheet for the functions that keep
 * them.
 */
const without = (body: object, keys: Set<string>): Partial<Permit> =>
  Object.fromEntries(Object.entries(body).filter(([key]) => !keys.has(key)))

/** Keeps a new permit of somebody's. */
export function addPermit(
  kind: PermitKind,
  body: Partial<SavedPermit>,
  { username, realname, relTenantIds }: User,
): Permit {
  if (!body.licenseNo) refuse('作业编号不能为空')
  // Looks through the permits of all kinds, so a number used for digging cannot be used again for
  // hot work.
  if (permits.rows.some(({ licenseNo }) => licenseNo === body.licenseNo)) refuse('该作业编号已存在，请勿重复提交')
  // The back end's own values come after the client's and win. Special companies get a
  // `constructionStatus` of 0 here, and its mere presence decides later how the permit may be
  // edited.
  const permit = permits.add(
    {
      ...without(body, notWritten),
      dwWorkType: kind.code,
      tenantId: Number(relTenantIds),
      applyPerson: realname,
      applyPersonName: realname,
      bpmStatus: '1',
      ...(isSpecial(body.company) && { constructionStatus: 0, workflowVersion: '1' }),
    },
    username,
  )
  // `without` has dropped these three parts from the body, and they can be kept only now that the
  // permit has its id.
  keepMeasures(permit.id, body.measures ?? [])
  keepFirstAnalysis(permit, body)
  keepSheet(permit, body.appendixList)
  return permit
}

/**
 * Undefined for a permit that was never submitted or whose run is over; callers take that to mean
 * that nobody has to act.
 */
const openTaskOf = ({ flowId }: Permit) => (flowId ? openTasks(runs.need(flowId))[0] : undefined)

/** A ticket sends the permit back by its columns. Only its measures are taken, and only from whoever has to approve it now. */
function setMeasures(permit: Permit, { body, user }: Call<SavedPermit>) {
  const task = openTaskOf(permit)
  if (!task || !isFor(task, user.username)) refuse('只有当前审批人可以修改安全措施')
  keepMeasures(permit.id, body.measures ?? [])
  // A key that was sent empty clears the column, while one that was not sent leaves it alone.
  for (const key of ['otherMeasure', 'other'] as const) if (key in body) permit[key] = body[key]
}

/**
 * Wording and order alone count. A measure whose `other` goes from 0 to 1 gives the same text and
 * so is no change.
 */
const textsOf = (measures: MeasureEntry[]) => measures.map(({ measure }) => measure).join('\n')

/** Special work is kept up to date by whoever stands on the site; what was signed stays as it was. */
function editPermit(permit: Permit, { body, user }: Call<SavedPermit>) {
  const special = permit.constructionStatus !== undefined
  const isOwn = permit.createBy === user.username
  const isCoalGas = kindOf(permit).name === 'gas'
  // Has to come before the check of the writer, because the operators who fill in the sheet need
  // not have written the permit.
  if (isCoalGas && permit.bpmStatus === '3') return recordPurge(permit, body, user)
  // Other special work passes here for any user; what such a user may change is narrowed further
  // down.
  if ((!special || isCoalGas) && !isOwn) refuse('只能修改自己的作业票')
  // Special work can be edited after approval, until it is void. An ordinary permit is closed once
  // it is approved.
  if (special ? permit.bpmStatus === '4' : permit.bpmStatus === '3') refuse('该作业票已结束，不能修改')
  const changesMeasures = body.measures && textsOf(body.measures) !== textsOf(measuresOf(permit.id))
  if (!special && permit.bpmStatus === '2' && changesMeasures) refuse('审批中的作业票，只有当前审批人可以修改安全措施')
  const { licenseNo, company } = permit
  // The number and the company are put back after the spread, so an edit cannot change them; a
  // company is taken only where there was none.
  const sent = { ...without(body, notWritten), licenseNo, company: company ?? body.company }
  // The writer of an ordinary permit, or of special work not yet submitted, may change signed
  // columns as well. Once a special fire permit has status "3", even its writer's `workLevel` is
  // dropped and new measures are passed over without a refusal.
  const isFree = isOwn && (!special || permit.bpmStatus === '1')
  permits.edit(permit.id, isFree ? sent : without(sent, signed))
  if (isFree && body.measures) keepMeasures(permit.id, body.measures)
  keepSheet(permit, body.appendixList)
}

function completeFirstTask(kind: PermitKind, { body, user }: Call<{ flowId: string; id: string }>) {
  const permit = needPermit(kind, body.id)
  // A flow that is not this permit's own is treated like one that has ended.
  const task = permit.flowId === body.flowId ? openTaskOf(permit) : undefined
  if (!task) refuse('流程不存在或已结束')
  if (permit.createBy !== user.username) refuse('只有发起人可以操作')
  // asked again after a lost answer, it has been done
  if (task.node === 'start_user') advance(task, user.username, '提交申请')
  return reply('提交成功', null)
}

for (const kind of kinds) {
  const at = `/dw/${kind.family}` as const
  // Both words lead to the same list, narrowed to the permits of this kind.
  for (const word of ['getList', 'list'] as const) {
    on(`GET ${at}/${word}`, (call) => permits.page(call, ({ dwWorkType }) => dwWorkType === kind.code))
  }
  for (const word of ['queryById', 'getInfoById'] as const)
    on(`GET ${at}/${word}`, ({ query }) => permits.show(needPermit(kind, query.id)))
  // The number is only a proposal; `addPermit` is what refuses one that is already taken.
  on(`GET ${at}/${kind.init}`, ({ user }) => ({ applyDepart: departTexts(user.orgCode), licenseNo: nextNumber(kind) }))
  on(`POST ${at}/addRecord`, ({ body, user }) => {
    // The right depends on the company in the body, not on the kind of permit: with "dw:add:tx" a
    // user may add any kind for "tx" but none for "pj".
    if (!who(user.username).perms.includes(rights[body.company as Company] ?? '')) refuse('您没有新增该作业票的权限')
    return { mainId: addPermit(kind, body, user).id }
  })
  on(`POST ${at}/editRecord`, (call) => {
    // A ticket sends columns in the database's spelling, so the presence of `license_no` tells it
    // from the app's form.
    const edit = 'license_no' in call.body ? setMeasures : editPermit
    edit(needPermit(kind, call.body.id), call)
    return null
  })
  on(`POST ${at}/autoCompleteTask*`, (call) => completeFirstTask(kind, call))
  // the withdrawal has done it already
  if (kind.updatesStatus) on(`GET ${at}/updteBpmStatus`, () => reply('取回成功', null))
}

/**
 * Does not ask who is voiding, so callers have to check that first. The run is ended only while a
 * task is open; a permit that was never submitted or is already approved just changes its status.
 */
export function voidPermit(permit: Permit, by: string) {
  if (openTaskOf(permit)) endRun(runs.need(permit.flowId!), 'void', by)
  permit.bpmStatus = '4'
}

on('POST /dw/dangerousWork/voidedTicket', ({ body, user }) => {
  const permit = permits.need(body.mainId)
  if (permit.createBy !== user.username) refuse('只能作废自己的作业票')
  // Special work whose `constructionStatus` has reached 2 counts as ended, although its
  // `bpmStatus` is not "4".
  if (permit.bpmStatus === '4' || permit.constructionStatus === 2) refuse('该作业票已结束，不能作废')
  voidPermit(permit, user.username)
  return reply('作废成功', null)
})

on('GET /customSys/depart/getCompanyCode/*', ({ rest }) => companyOf(rest))
on('GET /dw/measureList/getMeasureList', ({ query }) => measuresOf(permits.need(query.id ?? '').id))

/** A permit as the lists of all kinds show it. */
const common = (permit: Permit): Permit => ({
  ...permit,
  workType: permit.dwWorkType,
  workContent: permit[kindOf(permit).fields.content],
})
const isValid = ({ bpmStatus }: Permit) => bpmStatus !== '4'

on('GET /dw/common/getList', (call) => cut(permits.find(call, isValid), call, common))

reports({
  dw_alldw: {
    name: '作业票',
    columns: { license_no: '作业票编号', work_content: '作业内容', apply_person: '申请人' },
    search: { license_no: '作业票编号', work_content: '作业内容' },
    // `common` has to run before the columns are picked, since each kind keeps its content under a
    // field of its own. Missing texts become empty strings.
    rows: () =>
      permits.rows
        .filter(isValid)
        .map(common)
        .map(({ id, licenseNo = '', workContent = '', applyPerson = '' }) => ({
          id,
          license_no: licenseNo,
          work_content: workContent,
          apply_person: applyPerson,
        })),
  },
})

const monitors = records({
  search: ['equipmentName', 'placeName'],
  // Two devices for each of six places make twelve. The first device of the second place is
  // numbered "2号" and has the code "JK201".
  seed: () =>
    ['100201', '100202', '100301', '100302', '100501', '1002'].flatMap((place, at) =>
      ['防爆球机', '移动布控球'].map((device, nth) => ({
        id: idOf(`monitor ${place} ${device}`),
        equipmentName: `${at + 1}号${device}`,
        equipmentCode: `JK${at + 1}0${nth + 1}`,
        areaName: placePath(place),
        manufacturer: '宁川安防设备厂',
        placeName: placePath(place),
      })),
    ),
})

on('GET /dw/tdwMonitorEquipment/queryList', (call) => monitors.page(call))
