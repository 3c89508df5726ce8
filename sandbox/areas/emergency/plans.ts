/*
 * Keeps the emergency plans, answers queries for them and defines the two-step approval that
 * publishes one. The seed creates the first plan as a draft and the others as published; a later
 * seed step then starts the approval of that draft, so the plans must exist before it runs.
 */
import type { EmergencyPlan } from '@/areas/emergency/records'
import { on } from '../../core/answers'
import { at, clock } from '../../core/clock'
import { depart, departTexts } from '../../core/departs'
import { dictionaries } from '../../core/dictionaries'
import { applicant, flow, startRun, type Flowing } from '../../core/flows'
import { idOf } from '../../core/ids'
import { records } from '../../core/records'
import { seed } from '../../core/seeds'

dictionaries({
  plan_type: '1 综合应急预案|2 专项应急预案|3 现场处置方案',
  plan_level: '1 公司级|2 厂级|3 车间级',
})

type Plan = EmergencyPlan & Flowing
type Line = [name: string, type: string, level: string, section: string, controller: string, revised: number]

/**
 * Drills refer to these plans by position, and the approval below starts for position 0, so a new
 * line belongs at the end.
 */
const written: Line[] = [
  ['高炉煤气泄漏专项应急预案', '2', '2', '高炉车间', '周建国', -1],
  ['生产安全事故综合应急预案', '1', '1', '安全环保部', '林晓峰', -200],
  ['变电所火灾现场处置方案', '3', '3', '电气车间', '吴敏', -5],
  ['钢水喷溅灼烫现场处置方案', '3', '3', '转炉车间', '马俊', -21],
  ['有限空间中毒窒息专项应急预案', '2', '1', '安全环保部', '林晓峰', -75],
  ['防汛专项应急预案', '2', '2', '原料车间', '刘洋', -160],
]

/**
 * The number joins type, level and position: type 2, level 2 at position 0 gives YA-22-001. The
 * owning organization is the section's code without its last three characters.
 */
function plan([planName, planType, level, section, controller, revised]: Line, nth: number): Plan {
  const { orgCode } = depart(section)
  const isPublished = nth > 0
  return {
    id: idOf(`emergency plan ${nth}`),
    planNumber: `YA-${planType}${level}-00${nth + 1}`,
    planName,
    planType,
    level,
    planDetail: planName.includes('防汛') ? '自然灾害' : '生产安全',
    belongOrg: orgCode.slice(0, -3),
    belongClass: orgCode,
    controller,
    fixDate: at(revised, '10:30'),
    examine: isPublished ? '陈立新' : null,
    declarer: isPublished ? '林晓峰' : null,
    remarks: isPublished ? null : '按新装煤气柜修订疏散路线',
    bpmStatus: isPublished ? '3' : '1',
    createBy: '1002',
    createTime: at(revised),
  }
}

export const plans = records<Plan>({
  search: ['planName', 'planNumber'],
  texts: { planType: 'plan_type', level: 'plan_level' },
  add: ({ planDetail, belongOrg, belongClass }) => ({
    planDetail_dictText: planDetail,
    belongOrg_dictText: departTexts(belongOrg ?? ''),
    belongClass_dictText: departTexts(belongClass ?? ''),
  }),
  seed: () => written.map(plan),
})

const approval = flow<Plan>({
  key: 'em_plan',
  name: '应急预案审批流程',
  table: 'tem_plan',
  form: 'applyform/planForm',
  of: plans,
  nodes: [
    applicant,
    { key: 'task_examine', name: '系统审核', who: () => ['1003'] },
    { key: 'task_declare', name: '发布批准', who: () => ['1001'] },
  ],
  title: ({ planName }) => `应急预案：${planName}`,
  data: ({ belongOrg, belongClass }) => ({
    belong_org_name: departTexts(belongOrg ?? ''),
    belong_class_name: departTexts(belongClass ?? ''),
  }),
  // Examiner and declarer stay null while the approval runs and are filled once it is done, which
  // gives the row the same names as the plans seeded as published.
  follow(row, state) {
    if (state === 'done') Object.assign(row, { examine: '陈立新', declarer: '林晓峰' })
  },
})

// Runs at 11:00 yesterday, half an hour after the draft's fixDate, and in the name of the user who
// created it.
seed(() => clock.during(at(-1, '11:00'), () => startRun(approval, idOf('emergency plan 0'), '1002')))

on('GET /em/plan/listApp', (call) => plans.page(call))
on('GET /em/plan/getOneById', (call) => plans.page(call))
