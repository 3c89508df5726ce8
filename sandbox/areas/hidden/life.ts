/*
 * Holds the records of hidden troubles and the process that they go through: a report opens a
 * rectification, that opens an acceptance, and a refused acceptance leads back to the
 * rectification. Each step first checks the caller's task, then writes the record, and last moves
 * the run on, because the next task takes its people from the record. Rows store codes and
 * accounts; names, lateness and warnings are worked out when a row is shown or filtered. The
 * finder's drafts lie in the same table and are told apart by bpmStatus.
 */
import type { TaskRef } from '@/areas/hidden/records'
import type { BodyOf } from '@/service/api'
import {
  levels,
  rectifyStatuses,
  statuses,
  type HiddenTroubleRecord,
  type HiddenTroubleReport,
} from '@/areas/hidden/records'
import { day, stamp } from '../../core/clock'
import { depart, departTexts } from '../../core/departs'
import { dictionaries, textOf } from '../../core/dictionaries'
import {
  advance,
  applicant,
  closeTask,
  endRun,
  flow,
  myTask,
  openTask,
  openTasks,
  runs,
  sendBack,
  startRun,
  type Flowing,
} from '../../core/flows'
import { idOf } from '../../core/ids'
import { namesOf, people, placePath } from '../../core/plant'
import { daysOld, records } from '../../core/records'
import { refuse } from '../../core/refusal'

dictionaries({
  common_type: '0 否|1 是',
  common_type_black: '0 否|1 是',
  // Given as functions, these are read only when asked for. The last one needs that, as
  // specialChecks is defined further down.
  hidden_trouble_status: () => statuses,
  hidden_trouble_rectify_status: () => rectifyStatuses,
  hidden_trouble_level_20240220: () => levels,
  tdc_hidden_trouble_level: () => levels,
  hidden_trouble_type:
    '1 机械伤害|2 电气安全|3 消防安全|4 高处坠落|5 煤气安全|6 起重伤害|7 作业环境|8 危险化学品|9 安全管理',
  hidden_trouble_check_type:
    '1 日常检查|2 综合检查|3 专项检查|4 季节性检查|5 专题专项|6 节假日检查|8 领导带队检查|16 包保检查|17 重大危险源检查|18 煤气专项检查|19 防火专项检查|20 特种设备检查',
  special_project: '1 煤气安全专项|2 有限空间专项|3 消防安全专项|4 相关方管理专项',
  patrol_level: '1 公司级|2 厂级|3 车间级',
  hidden_trouble_source: '1 随手提报|2 排查任务|3 专项检查|4 巡查督导|5 隐患快报',
  'tbd_special_check_type,task_name,id': () => specialChecks.rows.map(({ id, taskName }) => [id, taskName]),
})

export const specialChecks = records<{ id: string; taskName: string; status: string }>({
  seed: () =>
    ['煤气区域专项检查', '有限空间专项检查', '特种设备专项检查', '皮带机防护专项检查'].map((taskName) => ({
      id: idOf(taskName),
      taskName,
      status: '2',
    })),
})

/**
 * rectifyPersonId holds the accounts asked to rectify, joined by commas, while rectifier is the
 * one who did. accepters may also be several, until accept narrows it to the one who decided.
 */
export interface Trouble extends HiddenTroubleRecord, Flowing {
  createTime: string
  hiddenTroubleNumber: string
  rectifyPersonId: string
  /** The account of who rectified it, and of those who are to accept that. */
  rectifier: string
  accepters: string
}

/**
 * Compares whole entries: '100' is not found in '1002,1005'.
 */
export const has = (usernames: string | null | undefined, username: string) =>
  !!usernames?.split(',').includes(username)

/** A report that waits in the draft box. */
export const isDraft = ({ bpmStatus }: Trouble) => bpmStatus === '1'
/** What the lists tell of: neither drafts nor what turned out to be no hidden trouble. */
export const isListed = ({ bpmStatus }: Trouble) => bpmStatus !== '1' && bpmStatus !== '4'

/**
 * Compares days as text, year first. The day of the deadline itself is still in time, and once the
 * status leaves '01' nothing is late any more. An open trouble without a deadline counts as late.
 */
const isLate = ({ rectifyStatus, rectifyDate }: Trouble) =>
  rectifyStatus === '01' && (rectifyDate ?? '').slice(0, 10) < day()

/** No step makes a rectification late, only time: so this is worked out for each answer. */
const rectifyStatusOf = (row: Trouble) => (isLate(row) ? '03' : row.rectifyStatus)

/**
 * Gives '3' when late, '2' when open and due within two days, else '1'. A deadline of day(2) gives
 * '2', one of day(3) still '1'.
 */
function warnStatusOf(row: Trouble) {
  if (isLate(row)) return '3'
  return row.rectifyStatus === '01' && (row.rectifyDate ?? '').slice(0, 10) <= day(2) ? '2' : '1'
}

export const departOfPerson = (username: string) =>
  departTexts(people.rows.find((person) => person.username === username)?.orgCode ?? '')

export const runOf = ({ flowId }: Trouble) => (flowId ? runs.get(flowId) : undefined)

/** Who has it on their list now; nobody once it is settled. */
export function handlersOf(row: Trouble) {
  const run = runOf(row)
  const [task] = run ? openTasks(run) : []
  // A task with a holder is that person's alone; otherwise it waits for the whole group.
  return task ? task.holder || task.people.join(',') : ''
}

/** Who has rectified it, or is still to. */
const isRectifier = (row: Trouble, username: string) =>
  row.rectifier === username || (row.rectifyStatus === '01' && has(row.rectifyPersonId, username))

/**
 * Both limits are inclusive. The time of day is cut off, as with it a report made on the last day
 * would sort after that day and be lost.
 */
const since = ({ createTime }: Trouble, first: string) => createTime.slice(0, 10) >= first
const until = ({ createTime }: Trouble, last: string) => createTime.slice(0, 10) <= last

/**
 * Filters work on stored rows, so those for late or warned troubles have to work out the value
 * themselves. searchType picks from its list by position: 0 takes all, 1 what the user created, 2
 * what the user rectified or is to rectify, 3 what the user accepts; other numbers find nothing.
 */
export const troubles = records<Trouble>({
  search: ['hiddenTroubleDescribe', 'hiddenTroubleNumber'],
  departs: ['hiddenTroubleOrgId'],
  texts: {
    hiddenTroubleStatus: 'hidden_trouble_status',
    hiddenTroubleLevel: 'hidden_trouble_level_20240220',
    hiddenTroubleType: 'hidden_trouble_type',
    hiddenTroubleSource: 'hidden_trouble_source',
    checkType: 'hidden_trouble_check_type',
  },
  filters: {
    hiddenTroubleDescribe: (row, value) => !!row.hiddenTroubleDescribe?.includes(value.replaceAll('*', '')),
    // the department is looked for by its id, so that those below it are found too
    hiddenTroubleOrgName: () => true,
    // A late trouble is found under '03' and no longer under '01', although '01' is what its row
    // stores.
    rectifyStatus: (row, value) => rectifyStatusOf(row) === value,
    warnStatus: (row, value) => warnStatusOf(row) === value,
    checkDateStart: since,
    checkDateEnd: until,
    // The value '0' sets no limit, here and in the filter for time.
    status: ({ hiddenTroubleStatus }, value) => value === '0' || hiddenTroubleStatus === value,
    time: (row, value) => value === '0' || daysOld(row, value),
    searchType: (row, value, { user: { username } }) =>
      [true, row.createBy === username, isRectifier(row, username), has(row.accepters, username)][Number(value)] ??
      false,
    checkDate_begin: since,
    checkDate_end: until,
    hidden_trouble_level: ({ hiddenTroubleLevel }, value) => hiddenTroubleLevel === value,
    hidden_trouble_orgName: ({ hiddenTroubleOrgId }, value) => departTexts(hiddenTroubleOrgId).includes(value),
    // A record that says nothing of it counts as '0'.
    violate_ban: ({ violateBan }, value) => String(violateBan ?? 0) === value,
  },
  // Adds what is shown but not stored, and puts the worked out rectifyStatus over the stored one.
  // Until somebody has rectified it, the fields for the real rectifier show those who were asked.
  // The overtime flag is 1 while it is late, and also afterwards if the real date lies after the
  // deadline.
  add: (row) => {
    const rectifyStatus = rectifyStatusOf(row)
    const finder = row.createBy ?? ''
    return {
      rectifyStatus,
      rectifyStatus_dictText: textOf('hidden_trouble_rectify_status', rectifyStatus),
      warnStatus: warnStatusOf(row),
      procInstId: row.flowId,
      hiddenTroubleOrgName: departTexts(row.hiddenTroubleOrgId),
      placeFullName: placePath(row.placeId ?? ''),
      checkDate: row.createTime,
      checkPersonName: row.checkPersonName || namesOf(finder),
      checkPersonOrgFullName: departOfPerson(finder),
      rectifyPersonName: namesOf(row.rectifyPersonId),
      rectifyRealPersonName: namesOf(row.rectifier || row.rectifyPersonId),
      rectifyPersonOrgFullName: departOfPerson(row.rectifier || row.rectifyPersonId.split(',')[0]!),
      overTimeFlag: isLate(row) || (row.rectifyRealDate ?? '') > (row.rectifyDate ?? '') ? 1 : 0,
      overTimeUntreatedUser: isLate(row) ? namesOf(row.rectifyPersonId) : '',
      acceptPersonName: namesOf(row.accepters),
      taskHandler: namesOf(handlersOf(row)) || null,
    }
  },
})

/* The process of a hidden trouble: each step closes one task and opens the next. */

const nodes = [
  { ...applicant, key: 'report', name: '提报' },
  { key: 'rectify', name: '整改', who: (row: Trouble) => row.rectifyPersonId.split(',') },
  { key: 'accept', name: '验收', who: (row: Trouble) => row.accepters.split(',') },
]

/**
 * Both flows share the nodes and this behaviour and differ in key and name only. The nodes read
 * their people from the row, so a step must set rectifyPersonId or accepters before the task that
 * needs them is opened.
 */
const defineFlow = (key: string, name: string) =>
  flow<Trouble>({
    key,
    name,
    table: 'tdc_hidden_trouble_manage_inf',
    of: troubles,
    nodes,
    title: () => name,
    about: ({ hiddenTroubleDescribe }) => hiddenTroubleDescribe,
    // the launched list offers its actions by these words
    status: ({ hiddenTroubleStatus }, { state }) =>
      ({ withdrawn: '已撤回', void: '已作废' })[state as string] ??
      textOf('hidden_trouble_status', hiddenTroubleStatus),
    // A withdrawn report loses both statuses, so it is no longer open and cannot become late in
    // the draft box.
    follow(row, state) {
      if (state === 'withdrawn') Object.assign(row, { hiddenTroubleStatus: '', rectifyStatus: '' })
    },
  })

/** By how it is to be rectified: handed on, or by its finder. */
const flows = { 1: defineFlow('task1003', '隐患流转整改流程'), 2: defineFlow('task1002', '隐患自查自改流程') }

/**
 * The two statuses are set together, as one of these four pairs.
 */
export const open = { hiddenTroubleStatus: '01', rectifyStatus: '01' }
const rectified = { hiddenTroubleStatus: '02', rectifyStatus: '02' }
/**
 * The rectification is open again, so the deadline and the lateness apply as before the first
 * attempt.
 */
const refused = { hiddenTroubleStatus: '03', rectifyStatus: '01' }
const accepted = { hiddenTroubleStatus: '04', rectifyStatus: '02' }

/** What the record takes from a report. Whatever else comes with it, such as a whole check task, is left out. */
const reportFields = [
  'hiddenTroubleDescribe',
  'hiddenTroubleType',
  'hiddenTroubleLevel',
  'firstHiddenTroubleType',
  'secondHiddenTroubleType',
  'checkType',
  'specialProject',
  'specialCheckType',
  'coordinate',
  'illegalType',
  'hiddenTroubleOrgId',
  'placeId',
  'location',
  'projectName',
  'hiddenTroubleFile',
  'optionType',
  'rectifyDate',
  'rectifyRequirement',
  'rectifyMeasure',
  'checkMoney',
  'checkScore',
  'checkGist',
  'violateBan',
  'isPortalSupervision',
  'patrolLevel',
  'portalCheckPerson',
  'relevanceCheckListList',
  'isSafeProvement',
  'remark',
  'checkTaskId',
  'customTaskId',
  'placeEquipmentId',
  'submissionType',
  'terminal',
] as const satisfies (keyof HiddenTroubleRecord)[]

type Body = Partial<HiddenTroubleReport>

function fieldsOf(body: Body) {
  // Takes only keys that the body has, so an edit keeps the columns that were not sent. The people
  // are the exception: without userNames they become empty.
  const fields = Object.fromEntries(
    reportFields.filter((key) => key in body).map((key) => [key, body[key as keyof Body]]),
  )
  return { ...fields, rectifyPersonId: body.userNames ?? '' } as Partial<Trouble>
}

/**
 * Every new record starts from these values, with the sent fields laid over them, so the code can
 * split and compare the text fields without asking whether they exist.
 */
export const blank = {
  hiddenTroubleDescribe: '',
  hiddenTroubleType: '',
  hiddenTroubleLevel: '',
  checkType: '',
  hiddenTroubleOrgId: '',
  hiddenTroubleOrgName: '',
  optionType: '1',
  rectifyDate: '',
  rectifyRequirement: '',
  hiddenTroubleNumber: '',
  hiddenTroubleStatus: '',
  rectifyStatus: '',
  rectifyPersonId: '',
  rectifier: '',
  accepters: '',
  rejectNumber: 0,
  hiddenTroubleSource: '1',
}

/**
 * Counts the numbers already given today and adds one: after two reports the next ends in 003.
 * Past 999 the number just grows longer, as padStart does not cut.
 */
export function newNumber() {
  const start = `YH${day().replaceAll('-', '')}`
  const before = troubles.rows.filter(({ hiddenTroubleNumber }) => hiddenTroubleNumber.startsWith(start)).length
  return start + String(before + 1).padStart(3, '0')
}

/** The record that a form sends back: an own draft, or an own report that came back. */
function reopened(id: string | undefined, by: string) {
  const row = id ? troubles.get(id) : undefined
  if (!row) return undefined // new, or with the id of the check task that led to it
  if (row.createBy !== by) refuse('只能修改自己提报的隐患')
  return row
}

/**
 * Asks for no field, so a half filled form can be kept. An existing record must still be a draft:
 * a report on its way cannot be turned back by saving it.
 */
export function saveDraft(body: Body, by: string) {
  const row = reopened(body.id, by)
  if (!row) return troubles.add({ ...blank, ...fieldsOf(body), bpmStatus: '1' }, by)
  if (!isDraft(row)) refuse('该隐患已提报，不能存为草稿')
  return troubles.edit(row.id, fieldsOf(body))
}

export function report(body: Body, by: string) {
  if (!body.hiddenTroubleDescribe) refuse('隐患描述不能为空')
  if (!body.hiddenTroubleOrgId) refuse('所属部门不能为空')
  if (!body.rectifyDate) refuse('整改时限不能为空')
  // Like the checks above it, this comes before any write, so a refused report leaves the record
  // as it was.
  checkPeople(body.userNames)
  const row = reopened(body.id, by)
  const run = row && runOf(row)
  // Finds the task of a report that came back to its finder while its run is still open. Such a
  // report goes on in that run instead of starting a second one.
  const back = run?.state === 'open' ? openTasks(run).find(({ node }) => node === 'report') : undefined
  if (row && !isDraft(row) && !back) refuse('该隐患已提报，请勿重复提交')

  // Coming after the sent fields, the pair in open wins over them. The source is '2' for a report
  // that names a check task, otherwise '1'.
  const fields = { ...fieldsOf(body), ...open, hiddenTroubleSource: body.checkTaskId ? '2' : '1' }
  const kept = row ? troubles.edit(row.id, fields) : troubles.add({ ...blank, ...fields }, by)
  // Only an empty number is filled, so a report that is sent again after a withdrawal keeps its
  // old one.
  kept.hiddenTroubleNumber ||= newNumber()
  kept.accepters = by
  if (back) advance(back, by)
  else {
    // a draft that is sent becomes a report of now
    kept.createTime = stamp()
    // Comes last, because the run takes its people from the finished record. Anything but '2' as
    // optionType leads to the first flow.
    startRun(flows[kept.optionType === '2' ? 2 : 1], kept.id, by)
  }
  return kept
}

/**
 * The account that handles strangers' reports, and that accepts whenever the finder has no
 * account.
 */
const SAFETY_OFFICER = '1001'

/** Anybody may tell of a hidden trouble, in a few words. The safety officer takes it from there. */
export function reportQuickly(body: Partial<Trouble>, by: string) {
  const { hiddenTroubleDescribe, location, checkPersonName, projectName, hiddenTroubleFile } = body
  if (!location || !hiddenTroubleDescribe) refuse('具体位置和隐患描述不能为空')
  // Needs no deadline, department or handler from the sender, so all are set here: seven days, and
  // the safety officer to handle it. A sender with an account becomes the accepter.
  const row = troubles.add(
    {
      ...blank,
      ...open,
      hiddenTroubleDescribe,
      location,
      checkPersonName,
      projectName,
      hiddenTroubleFile,
      hiddenTroubleOrgId: depart('安全环保部').id,
      hiddenTroubleLevel: '7',
      hiddenTroubleNumber: newNumber(),
      hiddenTroubleSource: '5',
      rectifyDate: day(7),
      rectifyPersonId: SAFETY_OFFICER,
      accepters: by || SAFETY_OFFICER,
    },
    by,
  )
  // The first flow goes with optionType '1' from blank, which lets the officer hand the
  // rectification on by move.
  startRun(flows[1], row.id, by)
  return row
}

/**
 * Splitting an empty text gives one empty entry, so a missing choice is found too and gets its own
 * message. '1002,,1005' is refused in the same way. The test is against undefined because the
 * entry found may be ''.
 */
export function checkPeople(usernames?: string | null) {
  const unknown = (usernames ?? '').split(',').find((one) => !people.rows.some(({ username }) => username === one))
  if (unknown !== undefined) refuse(unknown ? `用户${unknown}不存在` : '请选择处理人')
}

/** What a step sends: the record, the task that it ends, and its own fields. */
type StepBody<Name extends string> = BodyOf<`POST /dc/hiddenTroubleManageInf/${Name}`>

/** Refuses a step unless its task is open, is the caller's own and belongs to this record and node. */
function checkStep({ id, taskId }: TaskRef, by: string, node: string) {
  // Comes first, so that somebody without a right to the task, or with one already closed, learns
  // that rather than something about the record.
  const task = myTask(taskId, by)
  const run = runs.need(task.run)
  // A task of another record, or of another step of this one, does not count, even if it is the
  // caller's own.
  if (run.record !== id || task.node !== node) refuse('隐患状态已变化，请刷新后重试')
  return { task, run, row: troubles.need(id) }
}

export function rectify(body: StepBody<'handlerRectification'>, by: string) {
  const { task, row } = checkStep(body, by, 'rectify')
  if (!body.rectifyPic) refuse('整改照片不能为空')
  if (!body.rectifyResult) refuse('整改结果不能为空')
  // In a self check the finder rectifies, so somebody else is named in userNames to accept. In the
  // other flow userNames is ignored and the finder accepts.
  if (row.optionType === '2') checkPeople(body.userNames)
  const { rectifyRealDate, rectifyMoney, rectifyPic, rectifyResult } = body
  Object.assign(row, rectified, { rectifyRealDate, rectifyMoney, rectifyPic, rectifyResult, rectifier: by })
  // Must stand before advance, since the acceptance task is opened for the accepters found in the
  // row.
  row.accepters = row.optionType === '2' ? body.userNames : row.createBy || SAFETY_OFFICER
  advance(task, by, `整改结果:${rectifyResult}`)
  return row
}

export function accept(body: StepBody<'taskAcceptance'>, by: string) {
  const { task, row } = checkStep(body, by, 'accept')
  const { acceptResult, acceptDate, rejectReason, advice } = body
  // Everything but '1' is a refusal and needs a reason.
  const good = acceptResult === '1'
  if (!good && !rejectReason) refuse('不合格原因不能为空')
  // From here on accepters is the one who decided; after a refusal the next rectification sets it
  // anew.
  Object.assign(row, { acceptResult, acceptDate, accepters: by }, good ? accepted : refused)
  if (good) advance(task, by, advice ? `验收合格:${advice}` : '验收合格')
  else {
    // Counts the refusals: the first one makes 0 or a missing number 1. sendBack then opens the
    // rectification again, where advance would go forward.
    Object.assign(row, { rejectReason, rejectNumber: (row.rejectNumber ?? 0) + 1 })
    sendBack(task, by, `验收不合格:${rejectReason}`, 'rectify')
  }
  return row
}

/** Hands the rectification to others. The deadline stays. */
export function move(body: StepBody<'taskMove'>, by: string) {
  const { task, run, row } = checkStep(body, by, 'rectify')
  // In a self check the finder has taken the rectification on, so it stays there.
  if (row.optionType === '2') refuse('自查自改的隐患不能流转')
  checkPeople(body.userNames)
  // Replaces the whole list, so those who were asked before no longer have it, and the task opened
  // below finds the new people.
  row.rectifyPersonId = body.userNames
  // Closes the task without going on to the acceptance; the next line opens the same node again in
  // the same run.
  closeTask(task, by, 'entrust', `流转原因:${body.reason}`)
  openTask(run, 'rectify')
  return row
}

export function dismiss(body: StepBody<'invalidProcess'>, by: string) {
  const { run, row } = checkStep(body, by, 'rectify')
  // Self checks and records tied to a major hidden trouble have to be carried to their end.
  if (row.optionType === '2' || row.tpmMajorHiddenTroubleId) refuse('该隐患不能作废')
  if (!body.rejectReason) refuse('作废原因不能为空')
  // Ends the run instead of moving it on, so no acceptance follows. The reason is kept as the
  // remark, which the track shows.
  endRun(run, 'void', by, `作废原因:${body.rejectReason}`)
  return row
}
