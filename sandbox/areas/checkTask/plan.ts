/*
 * Holds the plan of checks and turns it into dated tasks. Each measure of a spot goes through
 * tasksOf, which lays periods end to end from the current one backwards and marks most past ones
 * as done; the seed of the tasks table collects them. Who may act on a task follows from its
 * postId through postOf and isFor, and when from isCurrent. The confirm function is where a
 * pending task becomes a checked one, after the whole selection has passed its tests.
 */
import type { MajorHazard, PlaceCheckItem } from '@/areas/checkTask/records'
import { isChecked, isPending } from '@/areas/checkTask/rules'
import { tell } from '../../core/channel'
import { at, day, stamp } from '../../core/clock'
import { departs, departTexts } from '../../core/departs'
import { dictionaries } from '../../core/dictionaries'
import { picture } from '../../core/files'
import { idOf } from '../../core/ids'
import { equipmentList, namesOf, placePath } from '../../core/plant'
import { post, posts, type PostName } from '../../core/posts'
import { records, type Filled } from '../../core/records'
import { refuse } from '../../core/refusal'

/** What is checked where and by whom, and the one table of tasks that comes of it. */

dictionaries({
  hiddenTroubleCheckTaskSource: '1 岗位排查|2 设备点检|3 重大危险源|4 季节性检查',
  checkTaskStatus: '01 待排查|02 已排查',
  period: '01 班|02 日|03 周|07 旬|04 月|05 季|06 年|09 作业前|11 节假日前',
})

/** Who checks, how often ("03x2": every second week), what, how it should be, and how it is when it isn't. */
type Measure = [post: PostName, cycle: string, item: string, standard: string, outOfControl: string]

/**
 * One kind of work at one code. A code may occur twice, once with duty and once without, as 100202
 * and 100302 do.
 */
export interface Spot {
  /** The code of the place or equipment. */
  code: string
  /**
   * Becomes the remark of each task and the name of the rule file in places.ts.
   */
  work: string
  risk: string
  riskLevel: string
  /**
   * Passed on to the tasks, where it sets taskSource to '3' and hiddenTroubleLevel to '2'.
   */
  hazardNumber?: string
  /** Managers answer for it in person: its tasks stand apart from the periodic ones. */
  duty?: true
  measures: Measure[]
}

/**
 * Spread into a periodic spot and a duty spot, and read again for hazards, so that code and
 * hazardNumber agree in all three.
 */
const tanks = { code: '100302', riskLevel: '重大风险', hazardNumber: 'MH-001' }
const gas = { code: '100202', riskLevel: '重大风险', hazardNumber: 'MH-002' }

/**
 * The position of a measure within its spot is the turn given to tasksOf. Inserting one in the
 * middle therefore shifts the missed periods, check times and picture names of those after it.
 */
export const spots: Spot[] = [
  {
    code: '200101',
    work: '助燃风机运行巡检',
    risk: '机械伤害',
    riskLevel: '一般风险',
    measures: [
      ['热风炉工', '01', '联轴器防护罩', '防护罩齐全、固定牢靠', '防护罩缺失或松动'],
      ['热风炉工', '01', '轴承温度与振动', '轴承温度不超过 70 ℃，无异响', '轴承过热、振动超标'],
      ['热风炉工', '03x2', '急停按钮', '按下后风机立即停机，标识清晰', '急停按钮失灵'],
      ['安全员', '03', '电机接地线', '连接牢固，无锈蚀、断股', '接地线松脱或断裂'],
    ],
  },
  {
    code: '100201',
    work: '热风炉换炉操作',
    risk: '高处坠落、灼烫',
    riskLevel: '较大风险',
    measures: [
      ['热风炉工', '02', '平台护栏与爬梯', '护栏高度不低于 1.1 米，无开焊', '护栏开焊或缺失'],
      ['热风炉工', '07', '热风管道外壳', '无发红、无跑风', '管道外壳发红、跑风'],
      ['热风炉工', '09', '便携式煤气报警仪', '随身佩戴，电量充足', '未佩戴报警仪进入煤气区域'],
      ['安全员', '04', '安全警示标志', '齐全、醒目、无破损', '警示标志缺失或褪色'],
      ['安全员', '11', '平台灭火器', '压力在绿区，铅封完好', '灭火器失压或过期'],
    ],
  },
  {
    code: '200102',
    work: '除尘风机运行巡检',
    risk: '机械伤害',
    riskLevel: '一般风险',
    measures: [
      ['热风炉工', '02', '地脚螺栓', '紧固，防松标记未错位', '地脚螺栓松动'],
      ['煤气防护员', '05', '风机轴封', '氮封压力正常，无泄漏', '轴封处煤气泄漏'],
      ['安全员', '04x2', '检修平台', '无积灰、无杂物', '平台积灰，通道受阻'],
    ],
  },
  {
    ...gas,
    work: '煤气净化系统巡检',
    risk: '煤气中毒、爆炸',
    measures: [
      ['煤气防护员', '01', '固定式煤气报警仪', '在校验期内，显示正常', '报警仪失灵或超期未校验'],
      ['煤气防护员', '02', '排水器水封', '保持溢流，水封高度足够', '水封击穿，煤气外泄'],
      ['煤气防护员', '03', '空气呼吸器', '气瓶压力不低于 25 MPa', '气瓶压力不足'],
      ['煤气防护员', '06', '防雷接地', '检测合格，报告在有效期内', '接地电阻超标'],
    ],
  },
  {
    code: '200201',
    work: '变电所值班巡视',
    risk: '触电、火灾',
    riskLevel: '较大风险',
    measures: [
      ['值班电工', '01', '柜门与闭锁', '柜门关闭，闭锁完好', '柜门敞开，带电部位外露'],
      ['值班电工', '03', '绝缘垫与绝缘工具', '无破损，在试验期内', '绝缘工具超期未试验'],
      ['安全员', '05', '变电所应急照明', '断电后自动点亮', '断电后应急灯不亮'],
    ],
  },
  {
    ...tanks,
    work: '氧气储存与输送',
    risk: '火灾、容器爆炸',
    measures: [
      ['球罐区值守', '01', '球罐压力', '不超过 3.0 MPa，就地与远传一致', '球罐超压'],
      ['球罐区值守', '02', '消防通道', '畅通无占用', '通道被占用，消防车无法通行'],
      ['球罐区值守', '03', '安全阀', '根部阀全开，铅封完好', '安全阀被隔断或超期未校验'],
      ['制氧工', '02', '阀门与法兰', '无泄漏、无油脂', '阀门沾染油脂'],
    ],
  },
  {
    code: '100501',
    work: '转炉兑铁与出钢',
    risk: '高温熔融金属喷溅',
    riskLevel: '较大风险',
    measures: [
      ['炉前工', '01', '炉下渣道', '干燥，无积水', '渣道积水'],
      ['炉前工', '02', '挡火门', '开闭灵活，观察窗完好', '挡火门关闭不严'],
      ['安全员', '07', '吊运通道', '无人员停留，无可燃物', '吊运区域内有人员停留'],
    ],
  },
  {
    ...gas,
    duty: true,
    work: '重大危险源包保履职',
    risk: '监控失效',
    measures: [
      ['厂长', '05', '包保履职', '组织一次煤气除尘系统安全风险隐患排查', '未按期组织排查'],
      ['厂长', '06', '包保履职', '组织煤气泄漏专项应急演练', '未按期组织演练'],
      ['煤气防护员', '03', '包保履职', '核查煤气区域特殊作业的安全措施', '作业措施未落实'],
    ],
  },
  {
    ...tanks,
    duty: true,
    work: '重大危险源包保履职',
    risk: '监控失效',
    measures: [
      ['安全员', '04', '包保履职', '核查球罐区监测监控与联锁的投用情况', '联锁被擅自摘除'],
      ['安全员', '05', '包保履职', '审查外来施工单位的资质与安全管理情况', '施工单位资质不全'],
    ],
  },
]

/**
 * The tuples are fixed by as const, so that destructuring keeps the type of each position.
 */
export const hazards: MajorHazard[] = (
  [
    [tanks, '1000 m³ 氧气球罐', '能源动力厂'],
    [gas, '高炉煤气干法除尘系统', '炼铁厂'],
  ] as const
).map(([{ code, hazardNumber }, equipment, departName]) => ({
  id: idOf(hazardNumber),
  hazardNumber,
  equipment,
  departName,
  place: placePath(code),
}))

/**
 * The code may be that of a place or of equipment; placeOf resolves it. The postId must name an
 * existing post, since postOf doesn't allow for a miss.
 */
export interface Task extends Filled<PlaceCheckItem, 'startDate' | 'endDate'> {
  code: string
  postId: string
  hazardNumber?: string
  duty?: true
}

/** The place that a code stands at: its own, or that of its equipment. */
export const placeOf = (code: string) => equipmentList.find(({ id }) => id === code)?.place ?? code

/**
 * Days in one period. Codes that aren't listed, such as 01, 02 and 09, count as one day in
 * tasksOf.
 */
const days: Record<string, number> = { '03': 7, '07': 10, '04': 30, '05': 90, '06': 365, '11': 30 }

/** The task of the period that runs now, and those of the last weeks, of which a few were missed. */
function tasksOf({ code, work, hazardNumber, duty }: Spot, measure: Measure, turn: number): Task[] {
  // Cycle '03x2' splits into period '03' and every '2', which makes a length of 14 days. Cycle
  // '02' has no second part and keeps every at '1'.
  const [postName, cycle, checkItem, checkStandard, outControlSituation] = measure
  const [period = '', every = '1'] = cycle.split('x')
  const { id: postId, holders } = post(postName)
  const length = (days[period] ?? 1) * Number(every)
  // The number of tasks shrinks as periods grow: a daily measure gets 1 + 24 = 25, one of 14 days
  // gets 1 + 2 = 3, one of 365 days gets 2.
  return Array.from({ length: 1 + Math.ceil(24 / length) }, (_, back): Task => {
    // The current period began a third of its length ago, so back 0 covers today whatever the
    // length. With 14 days the starts are -4, -18 and -32, and the ends 9, -5 and -19, without gap
    // or overlap.
    const start = -Math.floor(length / 3) - back * length
    // The current period is always left pending. Among the past ones turn 0 misses back 11 and 22,
    // while turn 1 misses back 8 and 19, so the gaps don't fall together.
    const done = back > 0 && (back + turn * 3) % 11 !== 0
    // The id is made from code, standard and back, so two measures at one code need different
    // standards, even across a periodic and a duty spot. The first matching rule sets taskSource:
    // hazard, then quarterly, then place or equipment. The checked fields are spread in only when
    // done, and take turns between the first two holders; the post needs at least one. Minutes run
    // 10, 17, 24 and so on, which stays below 60 up to turn 7.
    return {
      id: idOf(`check ${code} ${checkStandard} ${back}`),
      code,
      hazardNumber,
      duty,
      postId,
      remark: work,
      checkItem,
      checkStandard,
      outControlSituation,
      period,
      frequency: Number(every),
      startDate: at(start, '00:00'),
      endDate: at(start + length - 1, '23:59'),
      taskHour: period === '01' ? '白班' : '全天',
      taskSource: hazardNumber ? '3' : period === '05' ? '4' : placeOf(code) === code ? '1' : '2',
      firstHiddenTroubleType: duty ? '基础管理' : '现场管理',
      secondHiddenTroubleType: duty ? '责任制落实' : '设备设施',
      hiddenTroubleLevel: hazardNumber ? '2' : '3',
      status: done ? '02' : '01',
      ...(done && {
        checkRealName: namesOf(holders[(back + turn) % Math.min(2, holders.length)]!),
        checkTime: at(start, `09:${10 + turn * 7}`),
        location: '武汉市青山区厂前街道工人大道',
        scenePic: picture(`check-${code}-${turn}`, checkItem),
      }),
    }
  })
}

export const postOf = ({ postId }: Task) => posts.find(({ id }) => id === postId)!

export const tasks = records<Task>({
  search: ['checkItem', 'checkStandard'],
  texts: { status: 'checkTaskStatus', period: 'period', taskSource: 'hiddenTroubleCheckTaskSource' },
  // a report that begins with a task knows from it where it is, and whose
  add(task) {
    // The post's orgCode must belong to one of departs, as the lookup doesn't allow for a miss.
    const { orgCode } = postOf(task)
    return {
      placeId: placeOf(task.code),
      hiddenTroubleOrgId: departs.find((one) => one.orgCode === orgCode)!.id,
      hiddenTroubleOrgName: departTexts(orgCode),
    }
  },
  // The turn counts within one spot and starts again at 0 for the next.
  seed: () => spots.flatMap((spot) => spot.measures.flatMap((measure, turn) => tasksOf(spot, measure, turn))),
})

/**
 * Dates are compared as texts. The start is cut to its day, because with its time it would sort
 * after today's bare date on the first day. The end can keep its time: it then sorts after the
 * bare date, so the last day still counts.
 */
export const isCurrent = ({ startDate, endDate }: Task) => startDate.slice(0, 10) <= day() && day() <= endDate
export const isFor = (task: Task, username: string) => postOf(task).holders.includes(username)

/** What waits stands before what is done. */
export const pendingFirst = (rows: Task[]) => [...rows.filter(isPending), ...rows.filter(isChecked)]

/** Confirms all of these tasks, or none. Whoever shares the post sees it at once. */
export function confirm(ids: string[], by: string, found: Pick<Task, 'location' | 'scenePic'> = {}) {
  // An unknown id is dealt with by need before anything is changed. An id given twice passes the
  // tests twice and is written twice.
  const chosen = ids.map(tasks.need)
  if (!chosen.length) refuse('没有待排查记录')
  // All tests run before the first edit; this order is what keeps a refusal from leaving half of
  // the tasks confirmed. It relies on refuse ending the call.
  for (const task of chosen) {
    if (!isFor(task, by)) refuse('非当前岗位任务，无法操作')
    if (!isPending(task)) refuse(`“${task.checkItem}”已由${task.checkRealName}排查`)
    if (!isCurrent(task)) refuse(`“${task.checkItem}”已过排查期限`)
  }
  // The values in found come first, so they can't replace the status, the name or the time.
  for (const { id } of chosen)
    tasks.edit(id, { ...found, status: '02', checkRealName: namesOf(by), checkTime: stamp() })
  tell(chosen.flatMap((task) => postOf(task).holders))
}
