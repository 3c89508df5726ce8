/*
 * Answers requests about called checks, special checks with items to confirm at each hazard, and
 * safety meetings. Signatures for all of them lie in the one list `signs`, told apart by `of` and,
 * for special checks, by hazard and item. The status of a check is worked out from the clock
 * whenever it is needed, and `running` uses it to guard the writes to a check. Meetings share
 * `signIn` but not that guard.
 */
import type { CustomCheckTask, SafeMeeting } from '@/areas/checkTask/records'
import { isSpecial } from '@/areas/checkTask/rules'
import { on, type Call } from '../../core/answers'
import { tell } from '../../core/channel'
import { at, day, stamp } from '../../core/clock'
import { dictionaries, items } from '../../core/dictionaries'
import { keepFile, picture } from '../../core/files'
import { idOf } from '../../core/ids'
import { namesOf } from '../../core/plant'
import { qrPicture } from '../../core/qr'
import { cut, daysOld, records, type Kept, type Filled } from '../../core/records'
import { refuse } from '../../core/refusal'
import { seedSignature } from '../../core/signatures'
import { hazards } from './plan'

/** Checks and meetings that somebody has called, and who has signed for them. */

dictionaries({
  // a report keeps the type of the check that led to it
  dc_hidden_trouble_check_type: () => items('hidden_trouble_check_type').map(({ value, text }) => [value, text]),
  duty_type: '1 主要负责人|2 技术负责人|3 操作负责人',
})

/**
 * The three omitted fields are not stored: `show` derives them from the times, the checkers and
 * the id.
 */
interface Check extends Omit<
  Filled<CustomCheckTask, 'taskTitle' | 'startTime' | 'endTime'>,
  'status' | 'checkUserRealName' | 'qrCode'
> {
  checkers: string[]
  createTime: string
}

/** Its type, its first and last day counted from today, its title and what it is about. */
const calledChecks: [type: string, from: number, to: number, title: string, content: string][] = [
  ['4', -1, 3, '冬季防寒防冻检查', '检查煤气排水器、消防管网和室外仪表的保温伴热'],
  ['17', -2, 5, '重大危险源季度专项检查', '按检查表逐项核查各重大危险源'],
  ['16', 0, 1, '煤气区域包保责任人履职检查', '核查监测监控、特殊作业和应急器材'],
  ['6', 4, 6, '节前安全大检查', '值班安排、停产检修项目和消防设施'],
  ['19', 7, 12, '防火防爆专项检查', '动火管理、防爆电气和消防通道'],
  ['8', -6, -5, '厂领导带队夜查', '夜班劳动纪律和交接班记录'],
  ['18', -16, -10, '煤气安全专项检查', '煤气设施的隔断、放散和报警装置'],
  ['2', -21, -19, '炼铁厂月度综合检查', '各车间现场管理和隐患整改情况'],
  ['1', -27, -27, '检修现场日常检查', '作业票证、能量隔离和监护人到位情况'],
  ['3', -38, -35, '皮带机防护专项检查', '拉绳开关、防护罩和跨越梯'],
  ['5', -48, -44, '有限空间专项整治', '台账、警示标志和气体检测仪'],
  ['2', -52, -50, '能源动力厂月度综合检查', '变电所和氧气球罐区'],
]

/**
 * Compares times as text, which works because they run from year down to second with leading
 * zeros. Both ends count as running. A check from day -2 to day 5 gives 2, one from day 4 gives 1,
 * one that ended on day -10 gives 3.
 */
const statusOf = ({ startTime, endTime }: Check) => (stamp() < startTime ? 1 : stamp() <= endTime ? 2 : 3)

const checks = records<Check>({
  search: ['taskTitle', 'taskContent', 'number'],
  texts: { checkType: 'dc_hidden_trouble_check_type' },
  filters: {
    // The status is no field of the row, and the query carries it as text.
    status: (row, status) => String(statusOf(row)) === status,
    dayNumber: daysOld,
  },
  // Ids come from the titles, so no two checks may share one. The third check, starting today,
  // gets JC, today's eight digits and 03. Checks ahead were called four days ago, others the day
  // before they began: from 4 gives -4, from -2 gives -3.
  seed: () =>
    calledChecks.map(([checkType, from, to, taskTitle, taskContent], nth) => ({
      id: idOf(taskTitle),
      number: `JC${day(from).replaceAll('-', '')}${String(nth + 1).padStart(2, '0')}`,
      taskTitle,
      taskContent,
      checkType,
      startTime: at(from, '00:00'),
      endTime: at(to, '23:59'),
      checkers: ['1001', '1003', nth % 2 ? '1004' : '1002'],
      dutyUserRealName: checkType === '16' ? namesOf('1003') : '',
      dutyType: checkType === '16' ? '1' : '',
      createBy: '1001',
      createTime: at(Math.min(from, 0) - (from > 0 ? 4 : 1), '15:30'),
    })),
})

const show = (row: Check) => ({
  ...checks.show(row),
  status: statusOf(row),
  checkUserRealName: namesOf(row.checkers.join()),
  qrCode: qrPicture(JSON.stringify({ type: 'customCheckTask', key: row.id })),
})

/** Who has signed for a check or a meeting, or confirmed one item of a special check at one hazard. */
interface Sign extends Kept {
  /**
   * The id of the check or meeting.
   */
  of: string
  signAddress?: string
  signPic?: string
  scenePic?: string
  itemId?: string
  majorHazardId?: string
}

const signs = records<Sign>({
  // Reads the rows of `checks`, so those must be seeded first. Only finished ordinary checks get
  // signatures, which leaves the running ones open to be signed.
  seed: () =>
    checks.rows
      .filter((row) => statusOf(row) === 3 && !isSpecial(row))
      .flatMap(({ id, startTime, taskTitle }) =>
        ['1001', '1003'].map((createBy) => ({
          id: idOf(`sign ${id} ${createBy}`),
          of: id,
          createBy,
          createTime: `${startTime.slice(0, 10)} 10:20:00`,
          signPic: seedSignature(createBy),
          scenePic: picture(`custom-${id}`, taskTitle),
        })),
      ),
})

/**
 * A confirmed item also has `of` and `createBy`; without the test for `itemId` it would pass for a
 * sign-in.
 */
const signOf = (id: string, username: string) =>
  signs.rows.find(({ of, createBy, itemId }) => of === id && createBy === username && !itemId)

/** What special checks look at: how, by which rule, where, and the points that a fault costs; 0 fails the whole. */
const specialItems = (
  [
    ['温度、压力和气体浓度连续监测，记录保存不少于 30 天', '查现场、查记录', '重大危险源管理制度第 8 条', [0, 10]],
    ['安全阀、压力表在检验有效期内', '查现场、查报告', '特种设备管理制度第 12 条', [5]],
    ['警示牌写明包保责任人和应急处置办法', '查现场', '重大危险源管理制度第 15 条', []],
  ] as const
).map(([itemContent, checkWay, checkBasis, points], nth) => ({
  item: { id: idOf(itemContent), sort: nth + 1, itemContent, checkWay, checkBasis, applicablePlace: '储存及生产单元' },
  rules: points.map((deductPoint) => ({
    isReject: deductPoint ? '0' : '1',
    deductPoint,
    deductIllustrate: deductPoint ? `每发现一处不符合扣 ${deductPoint} 分` : '装置未投用的，判定为不合格',
  })),
}))

/**
 * Does not ask who signed: an item that one checker has confirmed is done for all of them.
 */
const isConfirmed = (of: string, majorHazardId: string, itemId: string) =>
  signs.rows.some((sign) => sign.of === of && sign.majorHazardId === majorHazardId && sign.itemId === itemId)

/**
 * An ordinary check waits for each checker's own signature, a special one until every item is
 * confirmed at every hazard, by whomever. With two hazards and the three items above, that takes
 * six confirmations.
 */
const waitsFor = (row: Check, username: string) =>
  statusOf(row) === 2 &&
  row.checkers.includes(username) &&
  (isSpecial(row)
    ? hazards.some(({ id }) => specialItems.some(({ item }) => !isConfirmed(row.id, id, item.id)))
    : !signOf(row.id, username))

on('GET /dc/customCheckTask/listForApp', (call) => {
  const own = checks.find(call, ({ checkers }) => checkers.includes(call.user.username))
  return cut(own, call, show)
})
on(
  'GET /dc/customCheckTask/myCountForApp',
  ({ user }) => checks.rows.filter((row) => waitsFor(row, user.username)).length,
)

/** Only a scanned code asks for it, and who scans it joins the checkers. */
on('GET /dc/customCheckTask/queryById', ({ query, user: { username } }) => {
  const row = checks.need(query.id ?? '')
  // Joining is possible before the start and while the check runs; a finished check is shown but
  // gains no checker.
  if (statusOf(row) !== 3 && !row.checkers.includes(username)) {
    row.checkers.push(username)
    tell([username])
  }
  return show(row)
})

on('GET /dc/customCheckTask/getSignRecordById', ({ query, user }) => {
  const { id, taskContent } = checks.need(query.id ?? '')
  const sign = signOf(id, user.username)
  return {
    customCheckTaskSign: sign
      ? { createTime: sign.createTime!, scenePic: sign.scenePic!, signPic: sign.signPic! }
      : null,
    itemList: [taskContent, '上次检查所提问题的整改情况', '岗位人员对风险和应急措施的掌握情况'].map(
      (itemContent, nth) => ({
        id: idOf(id + itemContent),
        sort: nth + 1,
        itemContent,
      }),
    ),
  }
})

/** A check that somebody may work on now. */
function running(id: string, username: string): Check {
  // An unknown id is refused first, then a stranger, then the wrong time. So a stranger to a
  // finished check hears that he is no checker, not that it is over.
  const row = checks.need(id)
  if (!row.checkers.includes(username)) refuse('您不是该任务的检查人员')
  if (statusOf(row) !== 2) refuse(statusOf(row) === 1 ? '检查任务未开始,无法提交' : '检查任务已完成,无法提交')
  return row
}

async function signIn(of: string, { body: { signAddress, scenePic }, file, user: { username } }: Call) {
  if (!file?.size) refuse('请先签名')
  const signPic = await keepFile(file)
  // Stands after the wait for the file, with no other wait before `add`; tested earlier, two
  // requests sent together could both pass and sign twice.
  if (signOf(of, username)) refuse('您已签到，请勿重复签到')
  signs.add({ of, signAddress, scenePic, signPic }, username)
  tell([username])
  return '签到成功'
}

on('POST /dc/customCheckTaskSign/userSignIn', (call) => {
  const { id } = running(call.body.bussinessKey, call.user.username)
  // Asked only for checks; a meeting is signed without a picture.
  if (!call.body.scenePic) refuse('请上传现场照片')
  return signIn(id, call)
})

/**
 * The item list asks by hazard number, the writes by id. No value matches no hazard and is
 * refused.
 */
const hazardBy = (key: 'id' | 'hazardNumber', value?: string) =>
  hazards.find((hazard) => hazard[key] === value) ?? refuse('请选择重大危险源')
const itemBy = (id?: string) => specialItems.find(({ item }) => item.id === id) ?? refuse('该检查项不存在')

on('GET /dc/customCheckTaskItem/getCheckItemByMainId', ({ query }) => {
  const { id } = checks.need(query.id ?? '')
  const hazard = hazardBy('hazardNumber', query.hazardCode)
  // Copies into a new object, because the items are shared by all checks and hazards.
  return specialItems.map(({ item }) => Object.assign({ checkEd: Number(isConfirmed(id, hazard.id, item.id)) }, item))
})
// The points [0, 10] gave two rules, one that rejects and one that deducts 10; an item with no
// points answers an empty list.
on('GET /dc/customCheckTaskScore/getList', ({ query }) => itemBy(query.mainId).rules)

/** What a colleague has confirmed meanwhile stays his. */
function confirmItems(chosen: typeof specialItems, { body, user: { username } }: Call) {
  // The check and the hazard are both settled before the loop, so a refusal leaves nothing half
  // confirmed.
  const { id: of, checkers } = running(body.bussinessKey, username)
  const { id: majorHazardId } = hazardBy('id', body.majorHazardId)
  const { signAddress, scenePic } = body
  for (const { item } of chosen) {
    if (isConfirmed(of, majorHazardId, item.id)) continue
    signs.add({ of, majorHazardId, itemId: item.id, signAddress, scenePic }, username)
  }
  // Goes to all checkers, not only to the one who signed, since the waiting count of each may have
  // changed.
  tell(checkers)
  return '排查成功'
}

// A single item takes the same path as all of them, as a list of one. An unknown item is refused
// before the check is looked up.
on('POST /dc/customCheckTaskSign/specialSign', (call) => confirmItems([itemBy(call.body.itemId)], call))
on('POST /dc/customCheckTaskSign/specialSignAll', (call) => confirmItems(specialItems, call))

const dangers = records<Kept & { of: string; majorHazardId: string; itemId: string }>({})

// Ties a danger to check, hazard and item but does not confirm the item, which still needs a sign.
on('POST /dc/nrccCheckDanger/add', ({ body, user: { username } }) => {
  const { id: of } = running(body.tdcCustomTaskId, username)
  const { id: majorHazardId } = hazardBy('id', body.tbdNrccMajorHazardId)
  return { id: dangers.add({ of, majorHazardId, itemId: itemBy(body.tdcCustomCheckItemId).item.id }, username).id }
})

const meetings = records<Filled<SafeMeeting, 'endTime'>>({
  seed: () =>
    (
      [
        [0, '炼铁厂安全生产月度例会', '通报本月隐患整改情况，布置 2号助燃风机检修的安全措施', '安全例会'],
        [-7, '煤气事故案例学习会', '学习煤气中毒事故案例，复盘应急处置', '专题会议'],
      ] as const
    ).map(([when, meetingTitle, meetingContent, meetingTypeText]) => ({
      id: idOf(meetingTitle),
      meetingTitle,
      meetingContent,
      meetingTypeText,
      startTime: at(when, '14:00'),
      endTime: at(when, '16:00'),
      createBy: '1001',
    })),
})

on('GET /dc/safeMeeting/queryById', ({ query }) => {
  const meeting = meetings.need(query.id ?? '')
  return { ...meeting, qrCode: qrPicture(`korvane://mobile/safeMeeting?meetingId=${meeting.id}`) }
})
// Null stands for no signature yet, since undefined has no form in JSON.
on('GET /dc/safeMeeting/getMySignRecordById', ({ query, user }) => signOf(query.id ?? '', user.username) ?? null)
on('POST /dc/safeMeeting/signIn', (call) => {
  const { id, endTime } = meetings.need(call.body.bussinessKey)
  // A full time is compared with a bare date, so a meeting that ended today at 16:00 can still be
  // signed until midnight, while one from a week ago is refused. There is no list of participants
  // to be on.
  if (endTime < day()) refuse('会议已结束，无法签到')
  return signIn(id, call)
})
