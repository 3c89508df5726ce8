/*
 * Keeps supervision records from draft through review to the hidden trouble they lead to. `submit`
 * checks the form, saves it through `saveDraft` and starts a run of `review`; `audit` then takes
 * one verdict at a time from the leader, the chief and, where there are related units, their
 * people. `reviewStatus` on the record changes beside the run and decides what may still be done:
 * drafts can be edited, records in review can be withdrawn. The chief's approval calls `handOn`,
 * which creates a separate hidden trouble, and the two stay joined by the record's id.
 */
import type { RelatedDepartCheck } from '@/areas/hidden/records'
import {
  AT_CHIEF,
  AT_LEADER,
  DRAFT,
  illegalTypeCode,
  isInReview,
  isSerious,
  REFUSED,
  REVIEWED,
  reviewStatusCode,
  type Audit,
  type Supervision,
  type SupervisionRecord,
} from '@/areas/supervise/records'
import { day, stamp } from '../../core/clock'
import { departOf, departTexts } from '../../core/departs'
import { dictionaries, textOf } from '../../core/dictionaries'
import {
  advance,
  applicant,
  closeTask,
  endRun,
  flow,
  myTask,
  runs,
  sendBack,
  startRun,
  type Flowing,
} from '../../core/flows'
import { namesOf } from '../../core/plant'
import { daysOld, records } from '../../core/records'
import { refuse } from '../../core/refusal'
import { checkPeople, has, report, troubles } from '../hidden/life'

dictionaries({
  review_status: () => reviewStatusCode.map(([value, text]) => [String(value), text]),
  violateBan_flag: '0 否|1 是',
  notification_flag: '0 否|1 是',
  high_leaders: '1 顾长风|2 梁文远|3 秦海峰|4 陆晓岚',
})

export interface Supervised extends SupervisionRecord, Flowing {
  createTime: string
  /** The account of who confirmed what the related units are assessed with. */
  confirmer?: string
}

/** The hidden trouble that came of a record. It has a process of its own. */
export const troubleOf = ({ id }: Supervised) => troubles.rows.find((row) => row.tpmMajorHiddenTroubleId === id)

/** The works that a department belongs to. */
const worksOf = (depart?: string | null) => departOf(depart ?? '').slice(0, 6)

export const supervisions = records<Supervised>({
  search: ['hiddenTroubleDescription', 'troubleNumber', 'orgFullName'],
  texts: { reviewStatus: 'review_status', hiddenTroubleLevel: 'tdc_hidden_trouble_level' },
  filters: {
    hiddenTroubleStatus: (row, value) => troubleOf(row)?.hiddenTroubleStatus === value,
    type: (row, value, { user: { username } }) =>
      value === '1' ? row.createBy === username : has(row.checkPeople, username),
    dayNumber: daysOld,
    // Departments count as one works when their first six characters agree; the value sent is not
    // looked at.
    factoryLimit: (row, _value, { user }) => worksOf(row.underCheckOrg) === worksOf(user.orgCode),
  },
  add: (row) => {
    const hiddenTroubleStatus = troubleOf(row)?.hiddenTroubleStatus ?? ''
    return {
      processInstanceId: row.flowId || null,
      hiddenTroubleStatus,
      hiddenTroubleStatus_dictText: textOf('hidden_trouble_status', hiddenTroubleStatus),
      underCheckDepartName: departTexts(row.underCheckOrg),
      checkLeaderName: textOf('high_leaders', row.checkLeader),
      checkPeopleName: namesOf(row.checkPeople),
      rectifyPersonName: namesOf(row.rectifyPerson),
      hiddenTroubleTypeName: textOf('hidden_trouble_type', row.hiddenTroubleType),
      illegalTypeText: illegalTypeCode.find(([value]) => value === row.illegalType)?.[1] ?? '',
      relCheckDepartName: row.relevanceCheckListList
        .map((check) => check.relevanceCheckDepartName)
        .filter(Boolean)
        .join(','),
      relCheckConfirmPersonName: namesOf(row.confirmer ?? ''),
    }
  },
})

const review = flow<Supervised>({
  key: 'hazardP2',
  name: '巡查督导流程',
  table: 'tpm_major_hidden_trouble',
  of: supervisions,
  nodes: [
    { ...applicant, name: '提报' },
    // opens only when the team leader sends the record back
    { key: 'correct', name: '组员修改', who: (_row, run) => [run.starter], when: () => false },
    { key: 'leader', name: '组长审核', who: () => ['1001'] },
    { key: 'chief', name: '科长审核', who: () => ['1003'] },
    {
      key: 'confirm',
      name: '关联单位整改人确认',
      // Each account comes out once even if several units name it: `1007,1005` and `1007` give two
      // accounts.
      who: (row) => [...new Set(row.relevanceUnits.flatMap(({ rectifyPerson }) => rectifyPerson?.split(',') ?? []))],
      when: (row) => row.relevanceUnits.length > 0,
    },
  ],
  title: () => '巡查督导',
  about: (row) => row.hiddenTroubleDescription,
  status: (row, { state }) => (state === 'withdrawn' ? '已撤回' : textOf('review_status', row.reviewStatus)),
  follow(row, state) {
    // Ending a run as done or void leaves `reviewStatus` alone; a withdrawal makes the record an
    // editable draft again.
    if (state === 'withdrawn' && isInReview(row)) row.reviewStatus = DRAFT
  },
})

/** What the record takes from a form, and its values where the form sends none. The rest is left out. */
const blank = () =>
  ({
    underCheckOrg: '',
    orgFullName: '',
    checkDate: day(),
    checkType: '',
    specialProject: '',
    specialCheckType: '',
    checkLeader: '',
    checkPeople: '',
    projectName: '',
    projectSapId: '',
    hiddenTroubleType: '',
    illegalType: '',
    hiddenTroubleLevel: '',
    hiddenTroubleTag: '',
    hiddenTroubleDescription: '',
    violateBan: '0',
    notification: '0',
    rectifyPerson: '',
    rectifyDate: day(7),
    rectifyRequirement: '',
    checkMoney: '',
    checkScore: '',
    checkPersonAmount: '',
    portalCheckPerson: '',
    pic: null,
    picsLeader: null,
    relevanceCheckListList: [],
    relevanceUnits: [],
    terminal: 2,
  }) satisfies Omit<Supervision, 'id'>

export type Body = Partial<Supervision>

/**
 * Walks the keys of `blank`, so anything else in the body, such as an id or a status, is dropped.
 * `??` keeps an empty text or a 0 and replaces null and absent values, which means that an edit
 * resets the fields it does not send. The clone keeps a copied record from sharing its lists with
 * the source.
 */
const fieldsOf = (body: Body) =>
  Object.fromEntries(
    Object.entries(blank()).map(([key, blankValue]) => [key, structuredClone(body[key as keyof Body]) ?? blankValue]),
  ) as unknown as Omit<Supervision, 'id'>

function own(id: string, by: string) {
  const row = supervisions.need(id)
  return row.createBy === by ? row : refuse('只能操作自己提报的记录')
}

export function saveDraft(body: Body, by: string) {
  if (!body.id) return supervisions.add({ ...fieldsOf(body), reviewStatus: DRAFT }, by)
  // A refused record is no draft either: it has to be withdrawn before it can be edited.
  if (own(body.id, by).reviewStatus !== DRAFT) refuse('隐患已提报,请勿重复提交')
  return supervisions.edit(body.id, fieldsOf(body))
}

/** Numbers are never given twice, also where a record was deleted since. */
function newNumber() {
  // Counts runs, since `remove` ends a run but does not delete it. If one record was sent twice
  // today, that makes two runs, so the next new one gets 003.
  const today = runs.rows.filter((run) => run.flow === review.key && run.startTime.startsWith(day()))
  return `DD${day().replaceAll('-', '')}${String(today.length + 1).padStart(3, '0')}`
}

function checkAmounts(...assessed: { checkMoney?: unknown }[]) {
  // `Number('')` is 0, so empty has to be tested apart. Zero passes; a negative amount or a text
  // that is no number does not.
  if (assessed.some(({ checkMoney }) => (checkMoney ?? '') === '' || !(Number(checkMoney) >= 0)))
    refuse('考核金额不正确')
}

export function submit(body: Body, by: string) {
  const fields = fieldsOf(body)
  if (!departTexts(fields.underCheckOrg)) refuse('被检查部门不存在')
  if (!fields.hiddenTroubleType || !fields.hiddenTroubleLevel) refuse('隐患类别和隐患级别不能为空')
  if (!fields.hiddenTroubleDescription) refuse('隐患描述不能为空')
  if (!fields.pic) refuse('隐患照片不能为空')
  if (isSerious(fields) && !fields.rectifyRequirement) refuse('整改要求不能为空')
  checkAmounts(fields, ...fields.relevanceUnits, ...fields.relevanceCheckListList)
  checkPeople(fields.checkPeople)
  for (const { rectifyPerson } of [fields, ...fields.relevanceUnits]) checkPeople(rectifyPerson)

  // The form is checked above, before this first write, so a refused form changes nothing.
  const row = saveDraft(body, by)
  // a draft that is sent becomes a record of now
  Object.assign(row, { reviewStatus: AT_LEADER, createTime: stamp(), troubleNumber: row.troubleNumber || newNumber() })
  // Has to come after `newNumber`, which would otherwise count this run as well.
  startRun(review, row.id, by)
  return row
}

/** What has passed its review is to be rectified like any other hidden trouble; whoever found it accepts that. */
function handOn(row: Supervised) {
  const trouble = report(
    {
      ...row,
      id: '',
      hiddenTroubleDescribe: row.hiddenTroubleDescription,
      hiddenTroubleOrgId: row.underCheckOrg,
      hiddenTroubleFile: row.pic ?? '',
      userNames: row.rectifyPerson,
      optionType: '1',
      checkMoney: String(row.checkMoney),
      violateBan: Number(row.violateBan),
      isPortalSupervision: 1,
    },
    row.createBy!,
  )
  // `troubleOf` finds the trouble by this link; the status shown in lists and the notice after the
  // chief's approval depend on it.
  Object.assign(trouble, { tpmMajorHiddenTroubleId: row.id, hiddenTroubleSource: '4' })
}

/**
 * The unit's checks are added to those already there. Amounts and people are checked first, so a
 * refusal leaves the record as it was.
 */
function assess(row: Supervised, checks: RelatedDepartCheck[], by: string) {
  checkAmounts(...checks)
  for (const { portalCheckPerson } of checks) checkPeople(portalCheckPerson)
  Object.assign(row, { relevanceCheckListList: [...row.relevanceCheckListList, ...checks], confirmer: by })
}

export function audit(body: Partial<Audit> & { id: string }, by: string) {
  const { id, taskId = '', approve, reviewOpinion: opinion, ourCheckListList = [] } = body
  const task = myTask(taskId, by)
  const run = runs.need(task.run)
  // The task may be the caller's and yet belong to another record than the one sent.
  if (run.record !== id) refuse('记录状态已变化，请刷新后重试')
  const row = supervisions.need(id)
  // After a refusal a task stays open with the leader or the starter, but it cannot be answered
  // here; `withdraw` ends it.
  if (row.reviewStatus === REFUSED) refuse('审核未通过的记录请到电脑端修改')
  if (!opinion) refuse('审核意见不能为空')

  if (approve === '1') {
    if (task.node === 'confirm') assess(row, ourCheckListList, by)
    if (task.node === 'chief') handOn(row)
    // Comes after `assess`, which may refuse, so nothing has moved by then. A leader's approval
    // leads to the chief; the chief's already gives `REVIEWED`, even while related units have yet
    // to confirm.
    row.reviewStatus = task.node === 'leader' ? AT_CHIEF : REVIEWED
    advance(task, by, opinion)
  } else if (task.node === 'confirm') {
    // the review stands: the unit's objection is on record, and its assessment stays unconfirmed
    closeTask(task, by, 'reject', opinion)
    endRun(run)
  } else {
    row.reviewStatus = REFUSED
    // A chief's refusal goes back to the leader, a leader's to whoever started the run.
    sendBack(task, by, opinion, task.node === 'chief' ? 'leader' : 'correct')
  }
  return { row, node: task.node }
}

export function withdraw(id: string, by: string) {
  const row = own(id, by)
  if (!isInReview(row)) refuse('该记录不在审核中，不能撤回')
  // The status is not set here: `follow` turns the record back into a draft when the run ends.
  endRun(runs.need(row.flowId!), 'withdrawn', by)
}

export function remove(id: string, by: string) {
  // A draft that was never sent has no run, hence `get` and not `need`.
  const run = runs.get(own(id, by).flowId ?? '')
  // nobody is to be asked about a record that is gone
  if (run?.state === 'open') endRun(run, 'void', by)
  supervisions.remove(id)
}
