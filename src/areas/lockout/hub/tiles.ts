/*
 * Builds the sections of the hub's tiles, with a number on those whose work waits for the user.
 * The entries come from the shared states of records and trial runs and from a table of points
 * here; tilesOf turns each into a tile that opens its list. The number needs two things: the role
 * must pass getShowBadge with the user's rights, and the counts must hold the entry's counter.
 */
import type { HubTile, Section } from '@/kit/page/Hub.vue'
import type { Answer } from '@/service/api'
import type { Counts } from '../records'
import { handleScan } from '../scan'
import { kinds, recordStates, runStates, type Role, type State } from '../states'

type Rights = NonNullable<Answer<'GET /el/devicePlaqueRelation/getOperatorPermis'>>

/** What waits for operators or electricians is only counted for them. */
export function getShowBadge(role: Role | undefined, { electric, mechanical }: Rights): boolean {
  // The joint role needs one of the two rights, an electrician the electrical one.
  if (role === '电工/操作工') return !!(electric || mechanical)
  if (role === '电工') return !!electric
  // Only 操作工 is still tied to a right here; other roles, and no role at all, give true. An
  // operator with electric but not mechanical gets false.
  return role !== '操作工' || !!mechanical
}

type Entry = Pick<State, 'role' | 'icon' | 'list' | 'counter'>

/** A user handles one kind, so the pictures have to tell locking from unlocking. */
// prettier-ignore
const pointEntries: Record<string, Entry> = {
  电能上锁: { role: kinds.电能.role, icon: 'lock', list: 'electricalEnergyList', counter: 'electricEnergyLock' },
  机械能上锁: { role: kinds.机械能.role, icon: 'lock', list: 'mechanicalEnergyList', counter: 'mechanicalEnergyLock' },
  电能解锁: { role: kinds.电能.role, icon: 'unlock', list: 'electricalEnergyUnlockList', counter: 'electricEnergyUnlock' },
  机械能解锁: { role: kinds.机械能.role, icon: 'unlock', list: 'mechanicalEnergyUnlockList', counter: 'mechanicalEnergyUnlock' },
}

const board: HubTile = { title: '数据看板', icon: 'chart', open: 'dataBoard' }
const shiftChange: HubTile = { title: '人员变动', icon: 'team', open: 'shiftChange' }

export function hubSections(counts: Counts<string>, rights: Rights): Section[] {
  const tilesOf = (entries: Record<string, Entry>) =>
    Object.entries(entries).map(([title, { role, icon, list, counter }]): HubTile => {
      // An entry without a role or a counter shows 0, even if getShowBadge would accept it.
      const isCounted = role && counter && getShowBadge(role, rights)
      return { title, icon, hint: role, open: list, count: (isCounted && counts[counter]) || 0 }
    })
  return [
    [
      '',
      [
        board,
        { title: '扫一扫', icon: 'scan', open: handleScan },
        shiftChange,
        { title: '我的任务', icon: 'todo', open: 'myTasks', count: counts.myTasks ?? 0 },
        { title: '我创建的', icon: 'draft', open: 'myCreatedTasks' },
        { title: '历史任务', icon: 'past', open: 'historyTasks' },
      ],
    ],
    ['快捷操作入口', tilesOf(recordStates), 4],
    ['锁定点入口', tilesOf(pointEntries), 4],
    ['试机入口', tilesOf(runStates), 4],
    [
      '其他操作入口',
      [
        { title: '蓝牙锁', icon: 'lock', open: 'bluetoothLock' },
        { title: '蓝牙锁控制台', icon: 'unlock', open: 'bluetoothLockConsole' },
        { title: '设备列表', icon: 'device', open: 'equipmentList' },
        { title: '新增检修工单', icon: 'form', open: 'overhaulTasksAdd' },
        board,
        shiftChange,
      ],
    ],
  ]
}
