/*
 * Registers two reports, each with an html function that builds its table from the in-memory rows
 * of plans, drills and sign-ins. The rows are read when html is called, not at registration.
 */
import { items } from '../../core/dictionaries'
import { escape } from '../../outside'
import { playReport } from '../../reportServer'
import { drills, signIns } from './drills'
import { plans } from './plans'

const style =
  '<style>h1{font-size:20px}th,td+td{white-space:nowrap}table{width:100%;font-size:14px;border-collapse:collapse}td,th{padding:6px;border:1px solid #c9d1dc}</style>'

/**
 * Escapes each cell, so that a name holding markup stays text. Null and undefined give an empty
 * cell, while 0 is still shown.
 */
const line = (tag: string, cells: unknown[]) =>
  `<tr>${cells.map((cell) => `<${tag}>${escape(String(cell ?? ''))}</${tag}>`).join('')}</tr>`

const table = (heads: string[], rows: unknown[][]) =>
  `${style}<table>${line('th', heads)}${rows.map((cells) => line('td', cells)).join('')}</table>`

playReport('emergencyPlans', {
  file: '应急预案统计工作报表.cpt',
  ref: '4088f55b-e7cd-4fc0-a012-b8bd05ce4e3b',
  html() {
    const levels = items('plan_level')
    // Compares codes, not shown texts. A pair without plans gives 0, so each row has as many cells
    // as the head.
    const count = (type: string, level: string) =>
      plans.rows.filter((plan) => plan.planType === type && plan.level === level).length
    return table(
      ['预案种类'].concat(levels.map(({ text }) => text)),
      items('plan_type').map((type) => [type.text].concat(levels.map(({ value }) => String(count(type.value, value))))),
    )
  },
})

playReport('emergencyDrills', {
  file: '应急演练统计工作报表.cpt',
  ref: 'c8cf1bd0-9a4e-430a-ac85-4c1b9a88376c',
  html: () =>
    table(
      ['演练名称', '状态', '签到人数'],
      drills.rows
        .map(drills.show)
        .map(({ id, drillPlanName, status }) => [
          drillPlanName,
          status,
          signIns.rows.filter(({ drill }) => drill === id).length,
        ]),
    ),
})
