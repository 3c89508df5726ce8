/*
 * Fills the sandbox with hidden troubles by playing them through the same report, move, rectify
 * and accept functions that the life module offers, so records, runs and tasks come out
 * consistent. The lines of text in found are numbered in one series, and that number picks the
 * stage, finder, age, level and pictures of each trouble. Every step runs with the clock set back
 * to the day it is meant to have happened. The steps of one trouble must run in order, because
 * each acts on the task that is open at that moment. One draft is saved at the end.
 */
import { at, clock, day } from '../../core/clock'
import { depart } from '../../core/departs'
import { picture } from '../../core/files'
import { openTasks, runs } from '../../core/flows'
import { idOf } from '../../core/ids'
import { seed } from '../../core/seeds'
import * as hidden from './life'

/** Where hidden troubles are found, who mends them, and what: its description, what is asked for, its type. */
const found: [depart: string, place: string, location: string, rectifiers: string, troubles: string][] = [
  [
    '高炉车间',
    '100201',
    '热风炉平台',
    '1002',
    `3# 皮带机尾轮护栏缺失，行人通道可触及转动部位|加装1.1米防护栏并刷安全色|1
热风炉平台东侧爬梯护笼松动|紧固护笼并检查全部焊点|4
助燃风机联轴器防护罩未固定|恢复防护罩并加装防松螺栓|1
平台通道堆放备件，宽度不足0.8米|清理通道并划定备件堆放区|7
热风阀检修平台踢脚板脱落|补装踢脚板|4
炉顶点检照明两盏不亮|更换灯具并检查线路|7
冷却水管接头渗漏，地面湿滑|更换密封垫并清理积水|7
操作室灭火器压力低于绿区|更换灭火器并登记台账|3`,
  ],
  [
    '高炉车间',
    '100202',
    '煤气除尘间',
    '1002,1005',
    `煤气报警仪未按期标定|联系计量部门完成标定并张贴标识|5
除尘间人孔盲板未挂牌|补挂盲板牌并核对盲板图|5
煤气排水器水封液位不足|补水至溢流并记录|5
除尘间入口缺少煤气区域警示牌|补装警示牌|9
空气呼吸器气瓶压力不足20MPa|充装至28MPa以上|5
卸灰阀操作箱门锁损坏|更换门锁|2
煤气管道接地跨接线断开|重新焊接跨接线并测量电阻|5
除尘间应急出口被叉车占用|移走车辆并划禁停线|3`,
  ],
  [
    '电气车间',
    '100301',
    '1号变电所',
    '1004',
    `配电室灭火器压力低于绿区|更换灭火器并登记台账|3
低压开关柜柜门未锁，带电部位外露|上锁并张贴当心触电标识|2
变电所挡鼠板缺失|加装0.5米挡鼠板|2
临时电源箱未接漏电保护器|加装漏电保护器并试验|2
电缆沟盖板破损两块|更换盖板|7
绝缘手套超过试验有效期|送检并更换合格手套|2
变压器室通风机异响|更换轴承并试运行|2
配电室应急灯断电后不亮|更换电池并做放电试验|3`,
  ],
  [
    '能源动力厂',
    '100302',
    '氧气球罐区',
    '1004,1003',
    `氧气球罐区静电释放装置失效|更换装置并测试接地电阻|8
球罐安全阀铅封脱落|校验安全阀并重新铅封|8
罐区围墙内有杂草枯枝|清除杂草并建立每周巡查|3
氧气阀门操作扳手沾有油污|更换为专用禁油扳手|8
罐区消防栓前堆放管材|移走管材并划禁放区|3
压力表超过检定周期|更换已检定压力表|8`,
  ],
  [
    '转炉车间',
    '100501',
    '转炉炉前平台',
    '1021',
    `钢包吊具吊耳磨损超过10%|停用并更换吊耳|6
炉前平台地面有积水|疏通排水沟并清理积水|7
行车限位开关动作不灵敏|更换限位开关并做空载试验|6
氧枪密封圈漏气|更换密封圈|5
炉前工未佩戴防护面罩|现场纠正并开展班组教育|9
吊运路线内有人员停留|设置隔离警戒并加装声光报警|6
钢丝绳断丝超标|报废并更换钢丝绳|6
炉口烟罩水冷管渗水|停炉时补焊并打压试验|7`,
  ],
  [
    '原料车间',
    '',
    '2号料场转运站',
    '1022',
    `皮带机拉绳开关失灵|更换拉绳开关并逐个试验|1
转运站粉尘堆积超过3毫米|清扫粉尘并调整除尘风量|7
料场装载机倒车报警不响|维修倒车报警器|1
皮带头轮清扫器处无防护网|加装防护网|1
筛分楼梯扶手断裂|更换扶手并打磨毛刺|4
振动给料机地脚螺栓缺失|补齐螺栓并做防松标记|1
料仓人孔盖未上锁|上锁并挂有限空间警示牌|9
夜间作业区照度不足|增设两盏投光灯|7`,
  ],
  [
    '钳工班',
    '',
    '检修公司厂房',
    '1023',
    `砂轮机托架与砂轮间隙过大|调整间隙至3毫米以内|1
氧气瓶与乙炔瓶间距不足五米|分开存放并加装防倾倒架|3
手拉葫芦吊钩防脱片缺失|更换吊钩防脱片|6
台钻作业戴线手套|现场纠正并张贴操作规程|9
气割胶管老化开裂|更换胶管并加装回火防止器|3
移动脚手架轮子未锁|更换带刹车的脚轮|4`,
  ],
  [
    '相关方',
    '100201',
    '热风炉检修现场',
    '1007',
    `电焊机二次线接头裸露|重新包扎并更换快速接头|2
高处作业安全带低挂高用|现场纠正并重新交底|4
动火点下方未铺设接火盆|配备接火盆和灭火毯|3
脚手架未验收即投入使用|停止使用，验收挂牌后恢复|4
受限空间作业无人监护|停止作业，安排持证监护人|9
氧气瓶无防震圈|补齐防震圈|3
施工临边未设防护栏杆|搭设双道防护栏杆|4
作业票未在现场公示|在作业点张贴作业票|9`,
  ],
  [
    '气体公司',
    '100302',
    '制氧站空压机房',
    '1011',
    `空压机房噪声超标未设警示|张贴噪声警示并配发耳塞|7
液氧泵区照明非防爆|更换为防爆灯具|8`,
  ],
]

const colours = [
  ['#51677f', '#25313f'],
  ['#8fa1b3', '#2a3542'],
  ['#7a5c43', '#2b2119'],
  ['#5d7a6b', '#1f2d27'],
] as [string, string][]

/**
 * The number is part of the picture's name and also picks its colours: 5 gives trouble-found-5
 * with the second pair, as 5 % 4 is 1.
 */
const photo = (name: string, words: string, nth: number) => picture(`trouble-${name}-${nth}`, words, colours[nth % 4])

/** The assessment that some of them carry. */
const assessed = {
  checkMoney: '200',
  checkScore: '2',
  checkGist: '《现场安全管理考核办法》第12条',
  relevanceCheckListList: [
    {
      relevanceCheckDepartId: depart('相关方').id,
      relevanceCheckDepartName: '相关方',
      checkMoney: '100',
      checkScore: '1',
      portalCheckPerson: '1007',
      portalCheckPersonName: '何志强',
      isBlack: 0,
      isBlack_dictText: '否',
    },
  ],
}

/** How far each one has come. */
const stages = ['open', 'settled', 'mended', 'late', 'settled', 'refused', 'open', 'settled', 'moved'] as const
/**
 * Five finders run against nine stages, so a pairing of finder and stage comes back only after 45
 * troubles.
 */
const finders = ['1001', '1003', '1001', '1005', '1002']

/**
 * Reports one trouble and then carries it as far as its stage says. A line splits at its bars into
 * description, requirement and type, and a missing part becomes an empty string.
 */
function seedTrouble(nth: number, [departName, placeId, location, rectifiers]: (typeof found)[number], line: string) {
  const [hiddenTroubleDescribe = '', rectifyRequirement = '', hiddenTroubleType = ''] = line.split('|')
  const stage = stages[nth % stages.length]!
  const [rectifier = ''] = rectifiers.split(',')
  // In these cases (8, 21, 34 and so on) the finder is also the one who mends, so optionType is
  // '2' and only the first rectifier is named.
  const alone = nth % 13 === 8
  const finder = alone ? rectifier : finders[nth % finders.length]!
  // Days since the report. A settled trouble 10 is 16 days old, a late trouble 3 is 12, and the
  // other stages get 3 to 6. The least age of 3 keeps the judging, two days after the report, in
  // the past.
  const age = { settled: 6 + nth, late: 9 + (nth % 5) }[stage as string] ?? 3 + (nth % 4)

  let id = ''
  // Days given inside this callback count from the shifted clock. A late trouble is due 4 days
  // after a report that is at least 9 days old, so it is overdue today; the others fall due
  // tomorrow at the earliest.
  clock.during(at(-age, '09:12'), () => {
    const report = {
      hiddenTroubleDescribe,
      rectifyRequirement,
      hiddenTroubleType,
      hiddenTroubleLevel: ['7', '4', '3', '7', '2', '6'][nth % 6]!,
      checkType: ['1', '2', '3', '1', '5', '8'][nth % 6]!,
      specialProject: '1',
      specialCheckType: idOf('煤气区域专项检查'),
      hiddenTroubleOrgId: depart(departName).id,
      placeId,
      location,
      hiddenTroubleFile: photo('found', '整改前', nth),
      violateBan: nth % 7 === 6 ? 1 : 0,
      coordinate: 0,
      ...(nth % 5 === 0 && assessed),
      optionType: alone ? '2' : '1',
      userNames: alone ? rectifier : rectifiers,
      rectifyDate: day(stage === 'late' ? 4 : age + 1 + (nth % 9)),
      terminal: 2,
    }
    id = hidden.report(report, finder).id
  })

  /** What the next one in turn does, so many days after the report. */
  function next<Step>(days: number, time: string, act: (step: Step, by: string) => void, more: Partial<Step>) {
    // Requires that the report has set id and that its run still has an open task; the first one
    // is taken. The step is done by the task's holder, or by the first person it is offered to if
    // nobody holds it.
    const [task] = openTasks(runs.rows.find(({ record }) => record === id)!)
    clock.during(at(days - age, time), () =>
      act({ id, taskId: task!.id, ...more } as Step, task!.holder || task!.people[0]!),
    )
  }
  // The dates here are worked out before the clock shifts, so day(1 - age) counts from today and
  // lands one day after the report. Money is filled for every third trouble: number 3 gets '230',
  // number 4 an empty string.
  const mend = () =>
    next(1, '15:40', hidden.rectify, {
      rectifyRealDate: day(1 - age),
      rectifyMoney: nth % 3 ? '' : String(200 + nth * 10),
      rectifyResult: `已${rectifyRequirement}`,
      rectifyPic: [photo('mended', '整改后', nth), photo('mended-near', '整改后近照', nth + 1)].join(','),
      userNames: '1001',
    })
  // The verdict is spread last, so it adds the result and its reason to the date of acceptance.
  const judge = (verdict: object) => next(2, '08:05', hidden.accept, { acceptDate: day(2 - age), ...verdict })

  // Trouble 8 has the stage 'moved' but its finder mends it alone, so it stays as reported;
  // trouble 17 is really passed on.
  if (stage === 'moved' && !alone)
    next(1, '10:20', hidden.move, { userNames: '1005', reason: '需要高炉车间当班人员配合' })
  // Mending has to come before judging, since the judging step takes whichever task is open by
  // then.
  if (['mended', 'settled', 'refused'].includes(stage)) mend()
  if (stage === 'settled') judge({ acceptResult: '1', advice: nth % 2 ? '' : '请纳入日常点检' })
  if (stage === 'refused') judge({ acceptResult: '2', rejectReason: '照片看不出整改部位，请重新整改并拍照' })
}

seed(() => {
  // Numbers run on across the groups: the first line of the second group is trouble 8. Inserting a
  // line therefore changes the stage, age and finder of all lines after it.
  const all = found.flatMap((group) => group[4].split('\n').map((line) => [group, line] as const))
  all.forEach(([group, line], nth) => seedTrouble(nth, group, line))
  // Number 100 lies beyond the 62 troubles above, so the draft's picture shares its name with none
  // of theirs.
  hidden.saveDraft(
    {
      hiddenTroubleDescribe: '除尘风机电机接线盒盖缺失',
      hiddenTroubleOrgId: depart('高炉车间').id,
      hiddenTroubleType: '2',
      hiddenTroubleLevel: '7',
      hiddenTroubleFile: photo('found', '整改前', 100),
      userNames: '1002',
      rectifyDate: day(7),
    },
    '1001',
  )
})
