/*
 * Seeds maintenance tasks and, for those with a status, an isolation that is driven there through
 * takeStep, so the seeded records satisfy the same checks as requests do. A table row names the
 * equipment, the work, its age and the status to reach. The equipment store supplies names and
 * places. Task and isolation are created under a clock set back to the row's day, and each
 * signature is stamped while its own step's time is in force.
 */
import type { SignedStep, FieldPrefix } from '@/areas/isolation/records'
import { at, clock, stamp } from '../../core/clock'
import { picture } from '../../core/files'
import { who } from '../../core/plant'
import { seed } from '../../core/seeds'
import { seedSignature } from '../../core/signatures'
import { equipment } from './equipment'
import { isolations, stems, takeStep } from './isolations'
import { addTask, tasks, type Task } from './tasks'

/** Tasks that wait for their lock-out, and isolations in every status. */

const LEADER = '1002'
/**
 * Lies beyond the six signed steps, so it is set by hand and not through takeStep.
 */
const CANCELLED = 7

/** Without a status, a task has no isolation yet. */
const work: [equipmentId: string, content: string, reason: string, daysAgo: number, status?: number][] = [
  ['200102', '清理叶轮积灰，做动平衡', '振动超标', 20, 6],
  ['200201', '更换进线柜温控器', '显示失灵', 9, CANCELLED],
  ['200101', '更换联轴器弹性柱销', '运转异响', 1, 6],
  ['200201', '紧固母排螺栓，测量绝缘', '红外测温偏高', 1, 5],
  ['200102', '更换入口风门执行器', '风门卡涩', 1, 4],
  ['200101', '更换电机非驱动端轴承', '轴承温度偏高', 1, 3],
  ['200102', '补焊机壳磨损部位', '机壳漏风', 1, 2],
  ['200201', '更换3号抽屉断路器', '脱扣器失灵', 1, 1],
  ['200101', '清洗入口过滤器', '压差偏高', 1, 0],
  ['200102', '更换传动皮带', '皮带老化', 0],
  ['200201', '清扫柜内积尘', '季度保养', 0],
]

/**
 * Puts the step's prefix before each column: for 'lock' this gives lockTime, lockUser,
 * lockUserName and lockSign. The time is read when called, so call it inside the clock shift of
 * the step it signs.
 */
function signed(prefix: FieldPrefix, username: string) {
  const by = { Time: stamp(), User: username, UserName: who(username).realname, Sign: seedSignature(username) }
  return Object.fromEntries(Object.entries(by).map(([column, value]) => [prefix + column, value]))
}

/** Who takes each step, and what they add to their signature. */
const signers = (): [username: string, more: Partial<SignedStep>][] => [
  ['1004', { lockPhoto: picture('isolation-locked', '已断电上锁') }],
  ['1021', { operatorOpinion: '同意' }],
  [LEADER, { supervisorOpinion: '已完成检修，同意解锁还牌' }],
  ['1003', { allowPowerOpinion: '同意' }],
  ['1004', { unlockPhoto: picture('isolation-unlocked', '已解锁') }],
  ['1001', { acceptOpinion: '同意', acceptPhoto: picture('isolation-accepted', '试运转正常') }],
]

function isolate(task: Task, daysAgo: number, status: number, present: string) {
  const { id: maintenanceTaskId, equipmentName, checkContent, areaName, projectManager } = task
  const ofTask = { maintenanceTaskId, equipment: equipmentName, checkContent, areaName, projectManager }
  // An isolation starts in '0' with the leader's signature for the start of the task.
  const record = isolations.add({ ...ofTask, ...signed('taskStartConfirm', LEADER), recordStatus: '0' }, LEADER)
  // A cancelled one gets no steps, and its task is closed along with it.
  if (status === CANCELLED) {
    record.recordStatus = String(CANCELLED)
    task.taskStatus = '4'
    return
  }
  // Must come before the steps: the last of them sets the task to '3', which this edit would
  // otherwise undo.
  tasks.edit(task.id, { taskStatus: '2', actualStartTime: stamp() })
  if (status) Object.assign(record, { operationDesk: `${equipmentName}主电源`, safetyMeasures: '停电验电,上锁挂牌' })
  // Status 3 takes the first three signers, at 10:15, 11:15 and 12:15; status 0 takes none. The
  // position picks the stem, and one more than it is the status reached.
  for (const [nth, [username, more]] of signers().slice(0, status).entries()) {
    // yesterday's work was accepted just now, so that the lists of today have one that is closed
    const time = nth === 5 && daysAgo === 1 ? present : at(0, `1${nth}:15`)
    clock.during(time, () => takeStep({ id: record.id, ...signed(stems[nth]!, username), ...more }, nth + 1))
  }
}

seed(() => {
  // Read before any shift of the clock, so it holds the real present for later use inside the
  // shifted parts.
  const present = stamp()
  for (const [equipmentId, checkContent, checkType, daysAgo, status] of work) {
    const { equipmentName, equipmentCode, areaName, equipmentType } = equipment.need(equipmentId)
    // Decides more than the trade: the risk type takes the same code, and the project's department
    // follows from it.
    const trade = equipmentType === '配电柜' ? '2' : '1'
    // Rows of zero days use the present itself, not a fixed hour of today.
    clock.during(daysAgo ? at(-daysAgo) : present, () => {
      const task = addTask(
        {
          taskTime: stamp(),
          checkContent,
          checkType,
          equipmentId,
          equipmentName: equipmentName!,
          equipmentCode: equipmentCode!,
          areaName: areaName!,
          planHours: '8',
          planStartTime: at(0, '09:00'),
          planEndTime: at(0, '17:00'),
          constructionDepart: '钳工班',
          projectDepart: trade === '2' ? '能源动力厂' : '高炉车间',
          professionalType: trade,
          riskType: trade,
          projectManager: who(LEADER).realname,
          guardian: who('1005').realname,
          remarks: '',
        },
        LEADER,
      )
      // Compared with undefined because 0 is a real status: that row gets an isolation still
      // waiting for its lock.
      if (status !== undefined) isolate(task, daysAgo, status, present)
    })
  }
})
