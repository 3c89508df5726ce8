/*
 * Fills the sandbox with lock-outs by playing them step by step through the flow, point and trial
 * run functions. For a case, an order is added, a record is made from it and given a second
 * worker, and the record is stepped to its target status, followed by a trial run if one is
 * wanted. The order of calls matters: points are chosen and locked before their half is finished,
 * and a padlock is picked by what is already held. Padlocks left shut are hung once the cases have
 * been played.
 */
import type { Direction } from '@/areas/lockout/records'
import { at, clock, day, stamp } from '../../core/clock'
import { picture } from '../../core/files'
import { equipmentList, namesOf, who } from '../../core/plant'
import { seed } from '../../core/seeds'
import { seedSignature } from '../../core/signatures'
import { hangPadlock, macOf, padlockNames } from '../padlocks/store'
import { operationDesks, staffOf } from './desks'
import { addRecord, changeCrew, enter, finishHalf, updateStatus } from './flow'
import { cataloguePoint, choosePoints, notePoint } from './points'
import { halves, halvesOf, isHeld, nulls, orders, points, pointsOf, type Half, type Lockout } from './store'
import { advanceRun, applyForRun, enterRun, finishRunHalf } from './trialRuns'

/** Orders that wait for their lock-out, and records and trial runs in every state, all led by 周建国. */

const LEADER = '1002'
const CREW = ['1005', '1007']

interface Machine {
  code: string
  name: string
  points: Record<Half, string[]>
}

/**
 * An empty text gives no points, since splitting it leaves one empty string that the filter drops.
 * Without a name, the code must be in equipmentList.
 */
function machine(code: string, mechanical: string, electrical: string, name?: string): Machine {
  name ??= equipmentList.find(({ equipmentCode }) => equipmentCode === code)!.equipmentName
  return { code, name, points: { 1: mechanical.split(' ').filter(Boolean), 2: electrical.split(' ').filter(Boolean) } }
}

const blower = machine(
  '2001',
  '进口导叶执行器 出口切断阀 防喘振放风阀 润滑油站出口阀 动力油总阀 冷却水进水阀 冷却水回水阀 密封氮气阀 盘车装置离合器 拨风阀 仪表气源阀',
  '10kV主电机断路器 励磁柜电源 盘车电机电源',
)
const dustFan = machine('200102', '入口风门', '主电源QF-12')
const burnerFan = machine('200101', '出口蝶阀', '主电源QF-07 加热器电源')

function addOrder({ code, name, points: own }: Machine, work: string, repairReason: string) {
  // A name already known for the machine and half is found again, not added, so several orders for
  // one machine refer to the same points.
  for (const half of ['1', '2'] as const) for (const point of own[half]) cataloguePoint(code, half, point)
  const tags = [
    own[1].length && `关闭并锁定：${own[1].join('、')}`,
    own[2].length && `断电并锁定：${own[2].join('、')}`,
  ]
  return orders.add(
    {
      ...nulls('actualTeamName actualStartDate actualFinishDate performanceAuditStatus cycleUnit'),
      orderNo: `JX${day().replaceAll('-', '')}${String(orders.rows.length + 1).padStart(3, '0')}`,
      maintenanceStatus: '1',
      deviceCode: code,
      deviceName: name,
      safetyTag: tags.filter(Boolean).join('\n'),
      projectCategory: '设备检修',
      repairCategory: '计划检修',
      repairReason,
      repairItemName: name + work,
      workContent: `停机挂牌后${work}，清理现场，试运转合格后交付`,
      constructionCategory: '自修',
      teamLeader: who(LEADER).realname,
      suggestedTeamCode: 'QG01',
      suggestedTeamName: '钳工班',
      dangerCategory: '机械伤害、触电',
      repairLevel: '二级',
      safetyRisk: '设备误启动，残余压力伤人',
      safetyMeasures: '停电验电，泄压，上锁挂牌，专人监护',
      expectedFinishDate: day(2),
      acceptanceStandard: '运转平稳，无异响、无泄漏',
      itemCategory: '机械',
      orderAuditStatus: '已审核',
      planName: '月度检修计划',
      creatorDept: '炼铁厂',
      creatorName: who('1003').realname,
      unitName: '2号高炉',
      repairStandardCode: `BZ-${code}`,
    },
    '1003',
  )
}

/** The first ten padlocks and the last three stay in their box, for whoever tries a lock-out. */
const freePadlock = () =>
  padlockNames.slice(10, -3).find((name) => !points.rows.some((one) => one.bluetoothName === name && isHeld(one)))!

/**
 * The first of the desk's staff for that half does the work, so the desk needs at least one.
 */
const handlerOf = (record: Lockout, half: Half) => who(staffOf(record.operationDesk, halves[half].staff)[0]!)

const photos = { lock: picture('locked', '已上锁挂牌'), unlock: picture('unlocked', '已解锁', ['#3f7a63', '#1d3a30']) }

function handlePoints(record: Lockout, half: Half, direction: Direction, processType: '1' | '2') {
  const user = handlerOf(record, half)
  for (const { id, bluetoothName: hanging } of pointsOf(record.id, half)) {
    // A padlock that hangs already is used again, for the unlock as for a trial run. A free one is
    // looked up point by point, because notePoint has to mark it as held before the next is
    // picked.
    const bluetoothName = hanging ?? freePadlock()
    notePoint(user, direction, processType, {
      id,
      bluetoothName,
      deviceId: macOf(bluetoothName),
      bluetoothMac: macOf(bluetoothName),
      bluetoothStatus: direction === 'lock' ? '2' : '1',
      [`${direction}Time`]: stamp(),
      [`${direction}Photo`]: photos[direction],
      [`${direction}Sign`]: seedSignature(user.username),
      [`${direction}User`]: user.username,
      [`${direction}UserName`]: user.realname,
    })
  }
}

/** Takes the step that is due. */
function step(record: Lockout, { points: own }: Machine) {
  const { recordStatus: status } = record
  // In status 6 the whole crew takes its turn within one step, not just the first handler.
  if (status === '6') return CREW.forEach((worker) => updateStatus(who(worker), record))
  if (status !== '3' && status !== '8') return updateStatus(who(record.currentHandler!.split(',')[0]!), record)
  const direction = status === '3' ? 'lock' : 'unlock'
  for (const half of halvesOf(record)) {
    const chosen = own[half].map((name) => cataloguePoint(record.equipmentCode!, half, name))
    // Only when locking: choosing again replaces the points and would lose the proof of their
    // lock.
    if (direction === 'lock') choosePoints(handlerOf(record, half), record, half, chosen)
    handlePoints(record, half, direction, '1')
    finishHalf(handlerOf(record, half), record, direction, half)
  }
}

function trialRun(record: Lockout, upTo: number) {
  const run = applyForRun(who(LEADER), record)
  // With upTo 7 the turns are the crew at 2, the leader at 3, unlocking at 4, the leader at 5 and
  // locking at 6. With upTo 2 the loop does not run, and the run stays as it was applied for.
  for (let status = 2; status < upTo; status++) {
    // The abnormal state is entered on the first pass, without the steps between.
    if (upTo === 8) return enterRun(run, 8)
    const direction = status === 4 ? 'unlock' : 'lock'
    // Status 2 is even too, so it has to be caught before the branch that handles the points at 4
    // and 6.
    if (status === 2) for (const worker of CREW) advanceRun(who(worker), run)
    else if (status % 2) advanceRun(who(LEADER), run)
    else {
      for (const half of halvesOf(record)) {
        handlePoints(record, half, direction, '2')
        finishRunHalf(handlerOf(record, half), run, direction, half)
      }
    }
  }
}

/** Each row: the machine, its kinds of energy, the record's status, its trial run's, and the desk if not the first. */
const cases: [name: string, energyLock: string, status: number, runStatus?: number, desk?: number][] = [
  ['炉顶液压站', '3', 11],
  ['1号振动筛', '2', 11, 0, 3],
  ['泥炮', '3', 10],
  ['开铁口机', '3', 9],
  ['冲渣泵', '1', 12],
  ['1号上料皮带机', '3', 8],
  ['2号上料皮带机', '3', 7],
  ['软水循环泵', '3', 6, 7],
  ['磨煤机', '2', 6, 8],
  ['喷煤给料机', '3', 6, 6],
  ['布料溜槽', '3', 6, 5],
  ['矿槽除尘器', '3', 6, 4],
  ['焦炭给料机', '2', 6, 3],
  ['粒化渣转鼓', '1', 6, 2],
  ['氧枪升降机', '2', 6, 0, 2],
  ['净环水泵', '3', 5],
  ['摆动溜嘴', '3', 4],
  ['炉前天车', '3', 3],
  ['重力除尘卸灰机', '3', 2],
]

function play([name, energyLock, status, runStatus, desk = 0]: (typeof cases)[number], nth: number) {
  const own = machine(String(3001 + nth), '隔离阀', '主电源开关', name)
  const order = addOrder(own, '定期检修', '到检修周期')
  const record = addRecord(who(LEADER), {
    telMaintenanceTaskId: order.orderNo!,
    operationDesk: operationDesks[desk]!,
    safetyCard: order.safetyTag!,
    equipment: name,
    equipmentCode: own.code,
    energyLock,
    workManage: LEADER,
    workManageName: namesOf(LEADER),
    workUser: CREW[0]!,
    workUserName: namesOf(CREW[0]!),
  })
  // The second worker joins before the first step, so that the crew is complete when status 6
  // calls on both.
  changeCrew(who(LEADER), {
    mainId: record.id,
    personType: '4',
    recordStatus: record.recordStatus,
    addPerson: CREW[1],
    addPersonName: namesOf(CREW[1]!),
    newPerson: CREW.join(','),
    newPersonName: namesOf(CREW.join(',')),
    changeReason: '工作量增加，协力单位派人配合',
  })
  // Compared as numbers, since '10' comes before '9' as text. An abnormal record is first brought
  // to 4, which locks its points, and is then put into 12.
  while (Number(record.recordStatus) < (status === 12 ? 4 : status)) step(record, own)
  if (status === 12) enter(record, 12)
  if (runStatus) trialRun(record, runStatus)
}

seed(() => {
  cases.forEach((one, nth) => {
    // Completed and abnormal cases are spread over earlier days: index 0 lies 12 days back, index
    // 4 lies 8. The rest are played yesterday.
    const daysAgo = one[2] > 10 ? 12 - nth : 1
    // The hour follows the index, from 03:20 for the first case to 21:20 for index 18, which keeps
    // yesterday's cases ahead of the orders added at 22:00.
    clock.during(at(-daysAgo, `${String(nth + 3).padStart(2, '0')}:20`), () => play(one, nth))
  })
  // Points opened for a trial run are still held but have bluetoothStatus 1, so their padlocks are
  // not hung.
  for (const point of points.rows) if (isHeld(point) && point.bluetoothStatus === '2') hangPadlock(point.bluetoothName!)
  clock.during(at(-1, '22:00'), () => {
    addOrder(burnerFan, '叶轮清灰', '风量下降')
    addOrder(blower, '年度解体检修', '轴振动逐月上升')
    // two jobs on one machine share its points
    addOrder(dustFan, '更换联轴器', '联轴器异响')
    addOrder(dustFan, '更换轴承', '轴承温度偏高')
  })
})
