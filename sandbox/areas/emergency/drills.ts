/*
 * Serves the emergency drills: lists them, tells whether the user has signed in to one, and takes
 * a signature as a sign-in. The seed turns the lines of planned into drills dated relative to
 * today, each copying its details from an emergency plan, so that plan has to exist by then.
 * Sign-ins have a store of their own and point to their drill by id.
 */
import type { DrillPlan } from '@/areas/emergency/records'
import { on, reply } from '../../core/answers'
import { at, day } from '../../core/clock'
import { depart, departTexts } from '../../core/departs'
import { dictionaries, textOf } from '../../core/dictionaries'
import { readFile } from '../../core/files'
import { idOf } from '../../core/ids'
import { qrPicture } from '../../core/qr'
import { records, type Kept } from '../../core/records'
import { refuse } from '../../core/refusal'
import { seedSignature } from '../../core/signatures'
import { plans } from './plans'

dictionaries({
  dict_em_status: '1 未开始|2 进行中|3 已完成',
  drill_way: '1 实战演练|2 桌面演练',
  base_type: '1 钢铁基地',
})

type Drill = DrillPlan & Kept
/**
 * Here plan is a position in the seeded emergency plans, and inDays counts from today, negative
 * for the past.
 */
type Line = [name: string, plan: number, unit: string, person: string, way: string, place: string, inDays: number]

const planned: Line[] = [
  ['2号高炉煤气泄漏应急演练', 0, '高炉车间', '周建国', '1', '煤气除尘间', 0],
  ['变电所电缆沟火灾演练', 2, '电气车间', '吴敏', '1', '1号变电所', 9],
  ['转炉喷溅灼烫处置演练', 3, '转炉车间', '马俊', '1', '转炉炉前平台', -6],
  ['有限空间救援演练', 4, '钳工班', '张敏', '1', '热风炉平台', -7],
  ['综合应急桌面推演', 1, '安全环保部', '林晓峰', '2', '应急指挥中心', -45],
]

/**
 * The id follows from the position in planned alone, so sign-ins, QR codes and the change requests
 * in operations can name a drill without searching for it. Reordering planned would attach them to
 * other drills.
 */
export const drillId = (nth: number) => idOf(`drill ${nth}`)

const codes = planned.map((_, nth) => qrPicture(`korvane://mobile/drill?drillPlanId=${drillId(nth)}`))

/**
 * inDays sets the state: -6 gives '3', 0 gives '2' and 9 gives '1'. The actual time and place are
 * filled for a past drill, the QR code for one of today or earlier. createTime goes back 12 days
 * more per line, to -58 for the last, which keeps it before that drill's day, -45.
 */
function drill([drillPlanName, follows, unit, drillPerson, drillWay, drillPlace, inDays]: Line, nth: number): Drill {
  const plan = plans.need(idOf(`emergency plan ${follows}`))
  const { orgCode } = depart(unit)
  const isOver = inDays < 0
  return {
    id: drillId(nth),
    drillPlanName,
    drillYear: day(inDays).slice(0, 4),
    status: isOver ? '3' : inDays ? '1' : '2',
    drillPlanLevel: plan.level,
    drillWay,
    drillPlanUnit: orgCode,
    drillPlanUnitCode: orgCode,
    drillPlanFactory: orgCode.slice(0, 9),
    planName: plan.planName,
    planNumber: plan.planNumber,
    planUnit: plan.belongOrg,
    planClass: plan.belongClass,
    planPerson: plan.controller,
    drillPerson,
    organizer: '林晓峰',
    drillPlanStartDate: day(inDays),
    drillPlace,
    drillTimeAc: isOver ? at(inDays, '14:30') : null,
    drillPlaceAc: isOver ? drillPlace : null,
    examine: '陈立新',
    baseType: '1',
    createByName: '林晓峰',
    remarks: null,
    signInQr: inDays > 0 ? null : codes[nth],
    createBy: '1001',
    createTime: at(-10 - 12 * nth),
  }
}

/** A department's name stands under two keys: lists read one, records the other. */
const unitNames = (row: Drill) =>
  (['drillPlanUnit', 'drillPlanFactory', 'planUnit', 'planClass'] as const).flatMap((field) =>
    [`${field}Text`, `${field}_dictText`].map((key) => [key, departTexts(row[field] ?? '')]),
  )

export const drills = records<Drill>({
  search: ['drillPlanName', 'planName'],
  texts: { drillPlanLevel: 'plan_level', drillWay: 'drill_way', baseType: 'base_type' },
  // The plan_level dictionary is registered by the emergency plans module, so the import of plans
  // is needed for these texts as well as for its store.
  add: (row) => ({
    ...Object.fromEntries(unitNames(row)),
    drillPlanLevelText: textOf('plan_level', row.drillPlanLevel),
    // it is filtered by its code, and answered in words
    status: textOf('dict_em_status', row.status),
  }),
  seed: () => planned.map(drill),
})

const signedAt = (nth: number, createBy: string, createTime: string) => ({
  id: `sign-in ${nth} ${createBy}`,
  drill: drillId(nth),
  signInPic: seedSignature(createBy),
  createBy,
  createTime,
})

export const signIns = records<Kept & { drill: string; signInPic: string }>({
  // The times lie shortly before 14:30, the actual start of a past drill, and the days have to
  // match inDays in planned.
  seed: () => [
    signedAt(2, '1001', at(-6, '14:22')),
    signedAt(2, '1021', at(-6, '14:25')),
    signedAt(3, '1001', at(-7, '14:18')),
    signedAt(4, '1003', at(-45, '14:26')),
  ],
})

const signInOf = (id: string | undefined, username: string) =>
  signIns.rows.find((one) => one.drill === id && one.createBy === username)

on('GET /em/drillPlan/listWithOption', (call) => drills.page(call))
on('GET /em/drillPlan/getOneById', (call) => drills.page(call))
on('GET /em/drillPlan/validSignIn', ({ query, user }) => {
  const found = signInOf(query.drillPlanId, user.username)
  return found ? { signInPic: found.signInPic, signInTime: found.createTime } : null
})
on('POST /em/drillPlan/signIn', ({ body: { drillPlanId, signInPic }, user }) => {
  // The order decides the message: somebody who signed in to a drill that is now over hears that
  // they have signed, not that it has ended. status is compared as its stored code, not as the
  // words that lists show.
  const { status } = drills.get(drillPlanId) ?? refuse('演练不存在')
  if (signInOf(drillPlanId, user.username)) refuse('您已签到，请勿重复签到')
  if (status !== '2') refuse(status === '1' ? '演练尚未开始' : '演练已结束，不能签到')
  if (!readFile(signInPic)) refuse('签名图片不存在')
  signIns.add({ drill: drillPlanId, signInPic }, user.username)
  return reply('签到成功', null)
})
