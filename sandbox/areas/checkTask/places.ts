/*
 * Looks up check tasks, risk notices and major hazards by the code or number in the request. A
 * place or equipment code passes through knownCode and then rowsAt, which picks from the tasks
 * table or the spots of plan.ts; a hazard number goes through hazardOf and tasksOfHazard instead.
 * Tasks are only read here. What is stored is the list of who has signed for the risks of a code,
 * kept in studied.
 */
import type { CheckOccasion, PostEquipment } from '@/areas/checkTask/records'
import { isChecked, isPending } from '@/areas/checkTask/rules'
import { onPublic, on, type Call } from '../../core/answers'
import { day } from '../../core/clock'
import { textOf } from '../../core/dictionaries'
import { picture, seedFile } from '../../core/files'
import { equipmentList, placePath, places } from '../../core/plant'
import { cut, records } from '../../core/records'
import { refuse } from '../../core/refusal'
import film from './film.mp4?inline'
import { hazards, isCurrent, isFor, placeOf, postOf, spots, tasks, type Task } from './plan'

/** The check tasks as they are met on the spot, behind the code of a place, of equipment or of a major hazard. */

const path = '/dc/placeEquipment'

/**
 * A missing code becomes an empty text and is looked up like any other. Callers use the result at
 * once, so they rely on refuse ending the call.
 */
function knownCode(code = ''): string {
  if (![...places, ...equipmentList].some(({ id }) => id === code)) refuse('该二维码不属于任何位置或设备')
  return code
}

/** The stove's fan has a film on how it is stopped before a check. */
const films: Record<string, string> = {
  200101: seedFile('/group1/korvane/seed/fan.mp4', 'video/mp4', Buffer.from(film.split(',')[1]!, 'base64')),
}

/**
 * For a place's own code the equipment name is an empty text, which getCheckEquipmentList uses to
 * fall back on the place's name. Without a film vedioUrl is undefined.
 */
const infoOf = (code: string) => ({
  placeFullname: placePath(placeOf(code)),
  equipment: equipmentList.find(({ id }) => id === code)?.equipmentName ?? '',
  equipmentCode: code,
  vedioUrl: films[code],
})

/** A place's code stands for the equipment there too. */
const rowsAt = <T extends { code: string; duty?: true }>(rows: T[], code: string) =>
  rows.filter((row) => !row.duty && (row.code === code || placeOf(row.code) === code))

/**
 * The code is checked before any row is filtered, so an unknown code is refused, while a known one
 * with nothing to check gives an empty list.
 */
const tasksAt = (code?: string) => rowsAt(tasks.rows, knownCode(code))
const spotsAt = (code?: string) => rowsAt(spots, knownCode(code))

// True only if one and the same task is current, pending and held by the caller; three tasks that
// each meet one condition don't count.
on(`PUT ${path}/validTaskForUser`, ({ body, user }) =>
  tasksAt(body.id).some((task) => isCurrent(task) && isPending(task) && isFor(task, user.username)),
)
on(`GET ${path}/getInfoById`, ({ query }) => infoOf(knownCode(query.id)))

// With a startDate the list shows that earlier period, and taskHour must then match exactly;
// without one it shows what runs now. The date is matched as a prefix, so a day without its time
// is enough. Only the text 'true' in postFlag narrows the list to the caller's posts.
on(`GET ${path}/getTaskList`, ({ query: { id, postFlag, startDate, taskHour }, user }) =>
  tasksAt(id)
    .filter((task) =>
      startDate ? task.startDate.startsWith(startDate) && task.taskHour === taskHour : isCurrent(task),
    )
    .filter((task) => postFlag !== 'true' || isFor(task, user.username)),
)

// Folds the checked tasks into one row for each start and taskHour. Three tasks of one start
// checked by A, B and A give a single row with the names A-B-A: repeated names stay.
on(`GET ${path}/getEveryDayCheckTaskList`, (call) => {
  const occasions = new Map<string, CheckOccasion>()
  for (const { startDate, taskHour, checkRealName = '' } of tasksAt(call.query.id).filter(isChecked)) {
    const key = `${startDate} ${taskHour}`
    const before = occasions.get(key)
    // The object in the map is changed in place, so the row keeps its position and needs no second
    // set.
    if (before) before.checkRealName += `-${checkRealName}`
    else occasions.set(key, { startDate, taskHour, checkRealName })
  }
  // The keyword may match the start, the hour or the joined names, so it can only be applied after
  // grouping. An empty keyword is contained in any text and keeps all rows. Comparing the start
  // texts in reverse puts the latest first.
  const found = [...occasions.values()]
    .filter((occasion) => Object.values(occasion).some((text) => text.includes(call.query.keyword ?? '')))
    .sort((one, other) => other.startDate!.localeCompare(one.startDate!))
  return cut(found, call)
})

on(`GET ${path}/getRiskInfFileById`, ({ query }) => {
  const here = spotsAt(query.id)
  return {
    picList: here.map(({ code, risk }) => picture(`risk-${code}`, `风险告知：${risk}`, ['#c9772b', '#6b3410'])),
    fileList: here.map(({ work, measures }) =>
      seedFile(
        `/group1/korvane/seed/${work}规程.txt`,
        'text/plain; charset=utf-8',
        measures.map(([, , item, standard]) => `${item}：${standard}`).join('\n'),
      ),
    ),
  }
})

// Nests each spot as one work with one hazard and its measures. Code 200101 gives four measures:
// the three of 热风炉工 become 工程技术, the one of 安全员 becomes 管理措施. The placeId field carries the full
// name of the place, not its code.
on(`GET ${path}/getRiskInfById`, ({ query }) =>
  spotsAt(query.id).map(({ code, work, risk, riskLevel, measures }) => {
    const { placeFullname, equipment } = infoOf(code)
    const listMeasure = measures.map(([post, , item, standard, outControlSituation]) => ({
      controlMeasureType: post === '安全员' ? '管理措施' : '工程技术',
      controlMeasure: `${item}：${standard}`,
      outControlSituation,
    }))
    const listHazard = [{ hazardName: risk, riskLevel, listMeasure }]
    return { placeId: placeFullname, equipment, taskworkList: [{ taskworkContent: work, listHazard }] }
  }),
)

const studied = records<{ id: string; code: string; createBy?: string; createTime?: string }>({})

// One signature counts per user, code and day. The code is compared as given, so signing at a
// place doesn't sign for the equipment in it.
on(`GET ${path}/signRiskInfById`, ({ query, user: { username } }) => {
  const code = knownCode(query.id)
  if (studied.rows.some((one) => one.code === code && one.createBy === username && one.createTime!.startsWith(day()))) {
    return '今日已签到，无需重复签到'
  }
  studied.add({ code }, username)
  return '签到成功'
})

// Gives one row for each pair of code and post, so two posts at one place stay apart. The row is
// made before the pending test, which keeps a place in the list with 0 when all its tasks are
// done.
on('GET /dc/riskControlMeasurePost/getCheckEquipmentList', ({ user }) => {
  const rows = new Map<string, PostEquipment>()
  for (const task of tasks.rows.filter((one) => !one.duty && isCurrent(one) && isFor(one, user.username))) {
    const { postName } = postOf(task)
    const key = `${task.code} ${postName}`
    const { placeFullname, equipment } = infoOf(task.code)
    const name = equipment || placeFullname.split('/').pop()!
    if (!rows.has(key)) rows.set(key, { equipment: name, placeFullname, postName, currentTaskNumber: 0 })
    if (isPending(task)) rows.get(key)!.currentTaskNumber!++
  }
  return [...rows.values()]
})

const hazardOf = ({ query }: Call) =>
  hazards.find(({ hazardNumber }) => hazardNumber === query.hazardNumber) ?? refuse('该重大危险源不存在')

/**
 * Duty tasks are included here, unlike in rowsAt, because only the hazard number is compared.
 */
function tasksOfHazard(call: Call): Task[] {
  const { hazardNumber } = hazardOf(call)
  return tasks.rows.filter((task) => task.hazardNumber === hazardNumber)
}

on('GET /bd/nrccMajorHazard/getList', () => hazards)
onPublic('GET /bd/nrccMajorHazard/queryByHazardNumber', hazardOf)
on('GET /bd/nrccMajorHazard/validPost', (call) => tasksOfHazard(call).some((task) => isFor(task, call.user.username)))

/** Who has tasks there sees his own; anybody else sees all. */
onPublic('GET /bd/nrccMajorHazard/getTaskList', (call) => {
  // The fallback looks at current tasks only: somebody whose tasks there have all run out sees the
  // whole current list. Object.assign fills a new object, so the added texts don't reach the
  // stored task.
  const all = tasksOfHazard(call).filter(isCurrent)
  const own = all.filter((task) => isFor(task, call.query.userAccount ?? ''))
  const rows = (own.length ? own : all).map((task) =>
    Object.assign({ postRealName: postOf(task).postName, statusText: textOf('checkTaskStatus', task.status) }, task),
  )
  return { records: rows, total: rows.length, pages: 1 }
})

// An unchecked task has no checkTime and compares as an empty text, which is below any date. It
// drops out here, and the sort can count on a checkTime.
onPublic('GET /bd/nrccMajorHazard/getTasksInThreeMonths', (call) =>
  tasksOfHazard(call)
    .filter(({ checkTime }) => (checkTime ?? '') >= day(-90))
    .sort((one, other) => other.checkTime!.localeCompare(one.checkTime!)),
)
