/*
 * Fills the sandbox with supervision records at different stages of their flow. Each row of a
 * small text table becomes a body that is saved as a draft or submitted under a clock set back to
 * the row's date. The words in its sixth field are then played in order, a day apart, by whoever
 * holds the first open task at that moment. Audit steps act on the supervision itself and mending
 * steps on the trouble found for it; in the rows the audits come first.
 */
import { at, clock, day } from '../../core/clock'
import { depart } from '../../core/departs'
import { picture } from '../../core/files'
import { openTasks, runs } from '../../core/flows'
import { idOf } from '../../core/ids'
import { namesOf } from '../../core/plant'
import { seed } from '../../core/seeds'
import { accept, rectify } from '../hidden/life'
import { audit, saveDraft, submit, troubleOf, type Body } from './life'

/** What was found: how many days ago, by whom, where, who mends it, its level, what was done since, and in words. */
const found = `2|1004|原料车间|1022|7|draft|2号料场皮带通廊照明大面积损坏|更换灯具并恢复应急照明|7
1|1004|转炉车间|1021|6||转炉炉下渣坑有积水，存在喷爆风险|立即排水并查明水源|7
8|1003|高炉车间|1005|7||出铁场天车司机室无灭火器|配备两具干粉灭火器|3
7|1001|钳工班|1023|7|pass|检修吊装作业未设警戒区|设置警戒线并安排专人监护|6
9|1004|相关方|1007|5|pass|煤气柜检修人员未携带便携式报警仪|停工整顿，配齐报警仪后复工|5
10|1004|原料车间|1022|7|refuse|料场道路扬尘，洒水不及时|每班洒水两次|7
12|1004|转炉车间|1024|7|pass refuse|钢包烘烤器熄火保护被短接|恢复熄火保护并试验|5
5|1004|转炉车间|1021|6|pass pass|连铸平台事故钢包内有杂物|清空事故包并保持干燥|7
6|1001|原料车间|1025|7|pass pass|翻车机检修未执行能量锁定|补办锁定手续并组织学习|9
16|1004|钳工班|1023|7|pass pass mend|乙炔瓶卧放使用|直立固定并加装防倾倒架|3
19|1004|原料车间|1022|7|pass pass mend return|破碎机检修孔盖板未固定|加装联锁并紧固盖板|1
24|1001|转炉车间|1021|5|pass pass confirm mend accept|铁水吊运路线下方设有休息室|搬迁休息室并封闭原址|6
37|1003|高炉车间|1002|7|pass pass mend accept|风口平台煤气报警器被遮挡|移除遮挡物并标定|5
45|1004|气体公司|1011|6|pass pass mend accept|液氧储罐区动火票未做气体分析|停止作业，补做分析后重新办票|8`

const levels: Record<string, Body> = {
  5: { checkMoney: 10_000, violateBan: '1', notification: '1' },
  6: { checkMoney: 1000, notification: '1' },
  7: { checkMoney: 500 },
}

const checkTypes: Body[] = [
  { checkType: '1' },
  { checkType: '8', checkLeader: '1,3', picsLeader: picture('supervision-round', '领导带队检查') },
  { checkType: '5', specialProject: '1' },
  { checkType: '3', specialCheckType: idOf('煤气区域专项检查') },
]

const contractor = (timestamp: number): Body => ({
  projectName: '转炉炉前平台护栏更新',
  projectSapId: 'P2026-047-1',
  relevanceUnits: [
    {
      unitId: `unit_${timestamp}`,
      unitName: `关联单位_${timestamp}`,
      checkMoney: '600',
      checkScore: '2',
      checkPersonAmount: '2',
      rectifyPerson: '1007',
      rectifyPersonName: namesOf('1007'),
      timestamp,
    },
  ],
})

const fitters = {
  relevanceCheckDepartId: depart('检修公司').id,
  relevanceCheckDepartName: '检修公司',
  checkMoney: '600',
  checkScore: '2',
  portalCheckPerson: '1023,1026',
  portalCheckPersonName: '张敏,黄伟',
  isBlack: 0,
  isBlack_dictText: '否',
}

const reviews: Record<string, object> = {
  pass: { approve: '1', reviewOpinion: '情况属实，同意考核' },
  refuse: { approve: '0', reviewOpinion: '隐患级别与现场情况不符，请核实后重新提报' },
  confirm: { approve: '1', reviewOpinion: '已落实到人', ourCheckListList: [fitters] },
}

function seedSupervision(line: string, nth: number) {
  // The split is by position, so an empty field still needs its bars and no text may contain "|".
  const [age, by = '', where = '', rectifyPerson, level = '', done = '', what, demand, type] = line.split('|')
  // Day 0 is the day of the finding: with age 24, step 0 falls 24 days ago and step 4 falls 20
  // days ago.
  const on = (days: number, time: string, act: () => unknown) => clock.during(at(days - Number(age), time), act)

  let row!: ReturnType<typeof submit>
  on(0, '10:25', () => {
    // Later spreads win over earlier keys. The row's position picks the variants: nth 5 gives
    // illegalType "2" and the second check type. The contractor block goes only to converter-shop
    // rows above level 7, here nth 1, 7 and 11; otherwise a false is spread, which adds nothing.
    const body: Body = {
      underCheckOrg: depart(where).id,
      orgFullName: where,
      checkPeople: by === '1001' ? by : `${by},1001`,
      hiddenTroubleType: type,
      illegalType: String((nth % 4) + 1),
      hiddenTroubleLevel: level,
      hiddenTroubleDescription: what,
      rectifyPerson,
      rectifyDate: day(14),
      rectifyRequirement: demand,
      checkScore: '2',
      checkPersonAmount: '1',
      portalCheckPerson: rectifyPerson,
      pic: picture(`supervision-${nth}`, where),
      ...levels[level],
      ...checkTypes[nth % 4],
      ...(where === '转炉车间' && level !== '7' && contractor(1_700_000_000_000 + nth)),
    }
    // Set inside the clock's callback, so that callback has to run at once: the steps below read
    // the row straight away.
    row = (done === 'draft' ? saveDraft : submit)(body, by)
  })
  if (done === 'draft') return

  /** Whoever is next in a record's flow does something. */
  function next<Step>(
    { id, flowId }: { id: string; flowId?: string | null },
    act: (step: Step, by: string) => unknown,
    said: Partial<Step>,
  ) {
    // Takes the first open task and acts as the first person on it, so a step played after the
    // flow has ended would fail here.
    const [task] = openTasks(runs.need(flowId!))
    act({ id, taskId: task!.id, ...said } as Step, task!.people[0]!)
  }
  // These are functions so that the trouble and the dates are looked up when the step is played,
  // under that step's clock.
  const mending: Record<string, () => void> = {
    mend: () =>
      next(troubleOf(row)!, rectify, {
        rectifyRealDate: day(),
        rectifyResult: `已${demand}`,
        rectifyPic: picture(`supervision-mended-${nth}`, '整改后'),
      }),
    accept: () => next(troubleOf(row)!, accept, { acceptResult: '1', acceptDate: day() }),
    return: () => next(troubleOf(row)!, accept, { acceptResult: '2', acceptDate: day(), rejectReason: '联锁未经试验' }),
  }
  // An empty field yields no steps, and the record stays as submitted. A word not found in
  // `mending` is played as an audit with the opinion of that name.
  for (const [days, step] of done.split(' ').filter(Boolean).entries()) {
    on(days, '15:10', mending[step] ?? (() => next(row, audit, reviews[step]!)))
  }
}

// The row's index feeds the picture names and the variants, so a row inserted in the middle
// changes those of the rows after it.
seed(() => found.split('\n').forEach(seedSupervision))
