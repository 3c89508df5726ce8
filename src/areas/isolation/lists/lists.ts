/*
 * Describes the lists of the isolation area as data: the path and query that fetch them, their
 * filters, their rows, and what a row or a foot button opens. `ofStatus` builds the lists that are
 * bound to one record status, and `lists` takes these in under the same keys beside those of
 * tasks, equipment and energy locking. The data board counts by the path and query in
 * `statusLists`, so a change to either there also changes what a tile counts.
 */
import { handleScan } from '@/areas/lockout/scan'
import { open } from '@/host/stack'
import type { Filter } from '@/kit/list/usePagedList'
import type { Row } from '@/kit/types'
import { energyStatusCode, isolationPages, taskStatusCode } from '../codes'
import type { EquipmentRecord, IsolationRecord, MaintenanceTask } from '../records'
import { asEquipmentStatus, asTaskStatus } from '../states'
import { byArea, byDateRange, byDays, byEquipmentStatus, byEquipmentType, taskFilters } from './filters'

/**
 * The type does not tell which of the three records a row is, so a column must be one that the
 * list's own path delivers.
 */
export type Listed = IsolationRecord & MaintenanceTask & EquipmentRecord

interface FootButton {
  text: string
  run: () => unknown
  /** The main button, with the scanner's icon. */
  scans?: true
}

export interface IsolationList {
  title: string
  path:
    | `/el/energyIsolation/${'listItem' | 'mobile/queryList'}`
    | `/el/maintenanceTask/${'list' | 'mobile/queryList'}`
    | '/el/equipmentInfo/list'
  query?: { recordStatus: string }
  /** Gets the page's own query. */
  filters?: (query: { all?: string }) => Filter[]
  notice?: string
  rows: Row<Listed>[]
  open: (row: Listed) => unknown
  foot?: FootButton[]
}

const taskItem: Row<Listed>[] = [
  ['检修内容：', 'checkContent', { head: true, lines: 2 }],
  ['任务状态：', 'taskStatus', { as: asTaskStatus, tag: true, empty: 'hide' }],
  ['检修区域：', 'areaName', { lines: 1 }],
  ['项目负责人：', 'projectManager', { lines: 1 }],
]

const equipmentItem: Row<Listed>[] = [
  ['设备名称：', 'equipmentName', { head: true, lines: 2 }],
  ['设备状态：', 'equipmentStatus', { as: asEquipmentStatus, tag: true, empty: 'hide' }],
  ['设备类型：', 'equipmentType', { lines: 1 }],
  ['设备编号：', 'equipmentCode', { lines: 1 }],
  ['区域名称：', 'areaName', { lines: 1 }],
]

const scan: FootButton = { text: '扫一扫', run: handleScan, scans: true }

/**
 * The record's own id goes as `id` and that of its task as `taskId`: `{ id: '7',
 * maintenanceTaskId: '3' }` gives `{ taskId: '3', id: '7' }`.
 */
export const keysOf = ({ maintenanceTaskId, id }: IsolationRecord) => ({ taskId: maintenanceTaskId, id })

export type StatusName = keyof typeof energyStatusCode

/**
 * `own` is spread last, so it replaces a default but leaves the others: 已完结 has another path and
 * still asks for the status '6'.
 */
function ofStatus(name: StatusName, title: string, own: Partial<IsolationList> = {}): IsolationList {
  const recordStatus = energyStatusCode[name]
  return {
    title,
    path: '/el/energyIsolation/listItem',
    query: { recordStatus },
    rows: taskItem,
    // The page follows the status of the list, not that of the row: in 待上锁, whose code is '0',
    // every row opens `waitLockDetail`.
    open: (row) => open(isolationPages[recordStatus], keysOf(row)),
    ...own,
  }
}

/**
 * `satisfies` demands a list for each status, so a code added to `energyStatusCode` does not
 * compile until it has one here.
 */
export const statusLists = {
  待上锁: ofStatus('待上锁', '待上锁任务', {
    foot: [scan, { text: '临时上锁', run: () => open('temporarilyLockedAdd') }],
  }),
  已上锁待确认: ofStatus('已上锁待确认', '已上锁待确认列表'),
  检修中: ofStatus('检修中', '检修中任务列表'),
  检修完待解锁: ofStatus('检修完待解锁', '检修完待解锁', { filters: () => taskFilters() }),
  可送电待确认: ofStatus('可送电待确认', '送电待确认'),
  已解锁待验收: ofStatus('已解锁待验收', '已解锁待验收列表'),
  已完结: ofStatus('已完结', '已完成', { path: '/el/energyIsolation/mobile/queryList' }),
  已取消: ofStatus('已取消', '异常状态'),
} satisfies Record<StatusName, IsolationList>

const ofTasks = {
  notice: '当前页面默认展示今日数据，快捷操作入口按工作状态分类，按钮下方蓝色文字提示对应角色进入操作。',
  rows: taskItem,
  // These rows are the tasks themselves, so `id` is already the task's and `keysOf` is not needed.
  open: ({ id }: Listed) => open('overhaulTasksDetail', { id }),
}

export const lists = {
  ...statusLists,
  energyLockingList: {
    title: '今日能量锁定',
    path: '/el/energyIsolation/mobile/queryList',
    // Being a function, it lets `byArea` read `settings.isolationAreas` when the filters are asked
    // for, not when the module loads.
    filters: () => [byEquipmentStatus, byArea('设备区域'), byDays],
    rows: taskItem,
    open: ({ id }) => open('energyLockingDetail', { id }),
    foot: [scan, { text: '历史能量锁定', run: () => open('energyLockingHistorical') }],
  },
  energyLockingHistorical: {
    title: '历史能量锁定',
    path: '/el/energyIsolation/listItem',
    filters: () => [byDateRange],
    rows: taskItem,
    open: (row) => open('energyLockingDetail', keysOf(row)),
  },
  overhaulTasksList: {
    ...ofTasks,
    title: '今日检修任务',
    path: '/el/maintenanceTask/mobile/queryList',
    // With `all` in the page's query no status is chosen at first; without it the list starts at
    // '1', 待执行.
    filters: ({ all }) => taskFilters(all ? undefined : taskStatusCode.待执行),
    foot: [
      { text: '新增检修', run: () => open('overhaulTasksAdd') },
      scan,
      { text: '历史检修', run: () => open('overhaulTasksHistorical') },
    ],
  },
  overhaulTasksHistorical: {
    ...ofTasks,
    title: '历史检修任务',
    path: '/el/maintenanceTask/list',
    // The wrapper keeps the page's query out of `taskFilters`, which would take it for `start`.
    filters: () => taskFilters(),
    foot: [scan],
  },
  equipmentList: {
    title: '设备列表',
    path: '/el/equipmentInfo/list',
    filters: () => [byEquipmentStatus, byArea('设备区域'), byEquipmentType],
    rows: equipmentItem,
    open: ({ id }) => open('equipmentDetail', { id }),
  },
} satisfies Record<string, IsolationList>
