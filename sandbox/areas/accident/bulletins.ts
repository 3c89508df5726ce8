/*
 * Keeps the sandbox's accident bulletins, the accident rows under them and their approval flow,
 * and answers the app's requests for them. Rows hang on a bulletin by its id, and the seeded runs
 * find their bulletins by the same `idOf` words, so the words must agree in all three places.
 */
import { bulletinProcess } from '@/areas/accident/bulletins'
import type { AccidentUnit, Bulletin, NewBulletin } from '@/areas/accident/records'
import { on } from '../../core/answers'
import { at, clock, day } from '../../core/clock'
import { dictionaries } from '../../core/dictionaries'
import { advance, applicant, flow, openTasks, startRun } from '../../core/flows'
import { idOf } from '../../core/ids'
import { namesOf } from '../../core/plant'
import { cut, records, type Kept } from '../../core/records'
import { seed } from '../../core/seeds'

dictionaries({
  am_depart_code: '01 炼铁厂|02 炼钢厂|03 能源动力厂|04 检修公司|05 相关方',
  am_zero_level: '1 轻伤事故|2 重伤事故|3 险肇事故|4 设备事故',
})

const bulletins = records<Bulletin & Kept>({
  search: ['safeAccident', 'inspectionNotice'],
  texts: { bpmStatus: 'bpm_status' },
  // Taken from the username of whoever adds the bulletin, so no request has to carry a name.
  add: ({ createBy }) => ({ realName: namesOf(createBy) }),
  seed: () => [
    bulletin(0, '1002', 1, '昨日无安全事故。', '热风炉平台护栏松动一处，已下达整改；煤气报警仪标定齐全。'),
    bulletin(1, '1001', 0, '昨日无安全事故。', '炼钢厂转炉炉前平台通道堆放杂物，已当场清理。'),
    bulletin(2, '1002', -1, '检修公司一名钳工更换托辊时手指挤伤，已送医。', '皮带机检修未挂牌两处，停工整顿。'),
    bulletin(3, '1002', -2, '昨日无安全事故。', '变电所应急灯两盏不亮，当日更换。'),
  ],
})

function bulletin(nth: number, createBy: string, from: number, safeAccident: string, inspectionNotice: string) {
  return {
    id: idOf(`bulletin ${nth}`),
    accidentDate: day(from),
    safeAccident,
    inspectionNotice,
    realName: '',
    bpmStatus: '1',
    createBy,
    createTime: at(from - 1, '16:30'),
  }
}

/**
 * departCode may join several codes with commas: '01,05' names both 炼铁厂 and 相关方.
 */
const units = records<AccidentUnit & Kept & { bulletin: string }>({
  texts: { departCode: 'am_depart_code', level: 'am_zero_level' },
  seed: () => [
    { id: 'unit 0', bulletin: idOf('bulletin 2'), departCode: '04', accidentDate: day(-2), level: '1' },
    { id: 'unit 1', bulletin: idOf('bulletin 2'), departCode: '01,05', accidentDate: day(-2), level: '3' },
  ],
})

const approval = flow<Bulletin>({
  code: bulletinProcess.start.flowCode,
  name: '巡查通报审批流程',
  table: bulletinProcess.link,
  form: bulletinProcess.start.formUrlMobile,
  of: bulletins,
  nodes: [
    applicant,
    { key: 'task_depart_audit', name: '厂部审核', who: () => ['1003'] },
    { key: 'task_safety_audit', name: '安全环保部审核', who: () => ['1001', '1004'] },
  ],
  title: ({ accidentDate }) => `${accidentDate} 巡查通报`,
  about: ({ safeAccident, inspectionNotice }) => [safeAccident, inspectionNotice].join(''),
})

// Leaves the seeds at different stages: bulletin 0 has no run, 1 waits for the first audit, 2 for
// the second, and 3 has passed both. Each run starts the day before its bulletin's date. The open
// tasks are read again before each step, since the second audit is a new task.
seed(() => {
  clock.during(at(-1, '09:10'), () => startRun(approval, idOf('bulletin 1'), '1001'))
  clock.during(at(-2, '08:40'), () => {
    const run = startRun(approval, idOf('bulletin 2'), '1002')
    advance(openTasks(run)[0]!, '1003', '情况属实，同意')
  })
  clock.during(at(-3, '08:30'), () => {
    const run = startRun(approval, idOf('bulletin 3'), '1002')
    advance(openTasks(run)[0]!, '1003', '同意')
    advance(openTasks(run)[0]!, '1001', '同意')
  })
})

on('GET /am/zeroAccident/list', (call) => bulletins.page(call))
on('GET /am/zeroAccident/queryById', ({ query }) => bulletins.show(bulletins.need(query.id ?? '')))
// An id that matches nothing gives no rows and no refusal, unlike `queryById`, which goes through
// `need`.
on('GET /am/zeroAccident/listZeroAccidentDtlByMainId', (call) =>
  cut(
    units.rows.filter((unit) => unit.bulletin === call.query.tamZeroAccidentId),
    call,
    units.show,
  ),
)
// Saves the bulletin without starting its approval.
on('POST /am/zeroAccident/add', ({ body, user }) => {
  const { accidentDate, safeAccident, inspectionNotice, zeroAccidentDtlList } = body as NewBulletin
  const made = bulletins.add(
    { accidentDate, safeAccident, inspectionNotice, realName: '', bpmStatus: '1' },
    user.username,
  )
  // Reversing a copy leaves the list in the request as it came. The rows need the id made above,
  // so the bulletin is added first.
  for (const { departCode, accidentDate: date, level } of [...zeroAccidentDtlList].reverse()) {
    units.add({ bulletin: made.id, departCode, accidentDate: date, level }, user.username)
  }
  return { id: made.id }
})
