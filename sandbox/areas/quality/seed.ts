/*
 * Fills the quality tables with sample data when the seeds run. The lines of `assignments` become
 * check items, and each row of `found` becomes a rectification that is played through the real
 * functions of `./life` with the clock set back. Runs, tasks and statuses therefore come out as
 * they would from users, and a change to the rules there can make a row here fail. The steps of a
 * row have to form a path that those functions accept.
 */
import type { AuditAssignment } from '@/areas/quality/records'
import { at, clock, day } from '../../core/clock'
import { picture } from '../../core/files'
import { openTasks } from '../../core/flows'
import { seed } from '../../core/seeds'
import * as quality from './life'

interface Assigned {
  by: string
  of: Omit<AuditAssignment, 'realName'>
  /** A line each: type, subject and content; or a heading alone. */
  lines: string
}

const auditor = { roleName: '质量审核员', auditLevel: '2' }

export const assignments: Assigned[] = [
  {
    by: '1001',
    of: { ...auditor, process: '高炉炉前班', postName: '炉前工', period: '3', frequency: 1 },
    lines: `一、工艺执行
工艺质量|铁水测温|每炉次测温并记录，温度不低于1480℃
工艺质量|铁水取样|样品标明炉次，30分钟内送检
工艺质量|炮泥管理|炮泥按批次存放，未超过保质期
二、现场管理
现场5s||出铁场通道畅通，工器具定置摆放
TPM|开口机|润滑到位，点检记录与实际相符`,
  },
  {
    by: '1001',
    of: { ...auditor, process: '转炉冶炼', postName: '炼钢工', period: '4', frequency: 3 },
    lines: `工艺质量|合金称量|料斗秤在校准有效期内
工艺质量|钢包烘烤|烘烤温度和时间符合规程
成本|氧气消耗|吨钢氧耗按班统计，超标有分析`,
  },
  {
    by: '1002',
    of: { roleName: '班组长', auditLevel: '1', process: '高炉炉前班', postName: '炉前工', period: '2', frequency: 1 },
    lines: `工艺质量|铁口维护|铁口深度在规定范围内，泥套完好
安全|劳保用品|当班人员穿戴阻燃服和面罩
现场5s||交班前清理残渣残铁`,
  },
  {
    by: '1003',
    of: { roleName: '厂级领导', auditLevel: '3', process: '原料配料', postName: '配料工', period: '4', frequency: 1 },
    lines: `工艺质量|配料单|现场配比与当日配料单一致
TPM|皮带秤|每周校验，误差不超过0.5%`,
  },
]

/** How far each is: its steps since the plan. */
type Way = ('schedule' | 'rectify' | 'reject' | 'pass' | 'fail' | 'abolish')[]
const settled: Way = ['schedule', 'rectify', 'pass']

const found: [by: string, rectifier: string, type: string, content: string, problem: string, measure: string, Way][] = [
  ['1003', '1022', '3', '现场配比与当日配料单一致', '烧结矿配比高出配料单2%', '按配料单重新设定给料量', []],
  ['1003', '1021', '4', '料斗秤在校准有效期内', '合金料斗秤校准标签已过期', '联系计量室重新校准', ['schedule']],
  ['1003', '1023', '4', '润滑到位', '泥炮回转轴承缺油，有异响', '补加润滑脂并检查轴承', ['schedule', 'rectify']],
  ['1003', '1024', '1', '物料定置摆放', '炉前平台耐材堆放超出定置线', '移回定置区并补画标线', ['reject']],
  ['1003', '1025', '3', '筛网完好', '焦炭振动筛筛网破损，粉末入炉', '更换筛网', ['rectify', 'fail']],
  ['1001', '1002', '3', '每炉次测温并记录', '夜班三个炉次缺少铁水测温记录', '补齐记录并在班前会宣贯', settled],
  ['1001', '1005', '2', '穿戴阻燃服和面罩', '取样时未放下防护面罩', '现场纠正并组织学习规程', settled],
  ['1001', '1021', '5', '吨钢氧耗按班统计', '乙班氧耗连续三天超标且无分析', '查找漏点并提交分析', settled],
  ['1002', '1005', '1', '交班前清理残渣残铁', '主沟两侧残渣未清理', '当班清理完毕', ['rectify', 'pass']],
  ['1001', '1002', '6', '', '作业指导书为旧版本', '更换为现行版本', ['reject', 'abolish']],
  ['1001', '1024', '3', '烘烤温度和时间符合规程', '5号钢包烘烤时间不足', '延长烘烤并复测包衬温度', settled],
  ['1003', '1022', '4', '每周校验', '2号皮带秤两周未校验', '完成校验并列入周计划', settled],
  ['1001', '1005', '3', '炮泥按批次存放', '两个批次的炮泥混放', '分区存放并挂牌', settled],
]

function seedRectification(
  [by, rectifyUserName, type, checkContent, problem, measure, way]: (typeof found)[number],
  nth: number,
) {
  // Row 0 is 4 days old and row 12 is 28. Steps follow one a day, so three of them after even the
  // youngest report would still end yesterday.
  const age = 4 + nth * 2
  const plan = {
    type,
    checkContent,
    checkType: checkContent && '分层审核',
    problemDescription: problem,
    measure,
    scenePicUrl: picture(`quality-found-${nth}`, '整改前'),
    rectifyUserName,
    terminal: 2,
  }
  // `day` is called here under the present clock, so the deadline is ten days after the report. At
  // age 14 it lies 4 days back, yet still after the planning day, 13 days back, which `schedule`
  // insists on.
  const steps: Record<Way[number], [typeof quality.rectify, object]> = {
    schedule: [quality.schedule, { planCompletionTime: day(10 - age) }],
    rectify: [
      quality.rectify,
      {
        completion: '1',
        result: `已${measure}`,
        reasonAnalyze: '交接班检查不到位',
        measure: '列入班组每日点检',
        redress: measure,
        rectifyPicUrl: picture(`quality-mended-${nth}`, '整改后', ['#3f8f6b', '#1f4d3a']),
      },
    ],
    reject: [quality.reject, { rejectReason: '不属于本班组负责，请核实' }],
    pass: [quality.accept, { acceptResult: 1 }],
    fail: [quality.accept, { acceptResult: 0, rejectReason: '现场复查问题仍然存在' }],
    abolish: [quality.abolish, { abolishReason: '与已有记录重复' }],
  }
  clock.during(at(-age, '09:20'), () => quality.submit(plan, by))
  // Takes the first row for the one just submitted, which holds as long as `add` puts new rows in
  // front.
  const row = quality.rectifications.rows[0]!
  way.forEach((name, days) => {
    const [act, sent] = steps[name]
    // Each step closes one task and may open the next, so the task is looked up afresh; acting as
    // its holder satisfies `taskInTurn`.
    const { id: taskId, holder } = openTasks(quality.runOf(row))[0]!
    clock.during(at(days + 1 - age, '14:10'), () => act({ id: row.id, taskId, ...sent }, holder))
  })
}

seed(() => {
  for (const { by, of, lines } of assignments) {
    const { auditLevel, process } = of
    // Headings take no number: the first assignment counts 1 to 5 across its two headings.
    let serial = 0
    for (const line of lines.split('\n')) {
      // A heading has no bars, so `checkContent` is undefined. A line with an empty subject
      // between its bars still counts as an item.
      const [checkType = '', checkItem, checkContent] = line.split('|')
      const item = checkContent
        ? { serialNumber: String(++serial), checkType, checkItem, checkContent, status: 1 }
        : { checkContent: line }
      const { id } = quality.checkItems.add({ ...item, auditLevel: auditLevel!, process: process! }, by)
      // `serial` stays 1 on a heading that follows the first item, hence the test for content too.
      if (checkContent && serial === 1) quality.evaluate(id, 1, by)
    }
  }
  found.forEach(seedRectification)
})
