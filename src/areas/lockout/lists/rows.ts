/*
 * Holds the lines that make up an item in the lists of records, trial runs and maintenance orders.
 * elListItem and orderItem give the fixed lines and take what differs from list to list; the other
 * lines here can be passed to them. asTag is shared by the lines that show a state as a tag.
 */
import { labelOf } from '@/kit/texts'
import type { Content, Row } from '@/kit/types'
import type { WithDictText } from '@/service/api'
import { recordStatusCode } from '../codes'
import { orderStates } from '../record/orderRows'
import { CREW, DESK, recordTone } from '../record/rows'
import type { MaintenanceOrder, Mark, RecordOrRun } from '../records'
import { isInTrial } from '../states'

/** A record or a trial run in a list, with the lines that its list adds. */
export const elListItem = (...more: Row<RecordOrRun>[]): Row<RecordOrRun>[] => [
  ['设备名称：', 'equipment', { head: true }],
  [`${DESK}：`, 'operationDesk'],
  [`${CREW}：`, 'workUserName'],
  ['作业负责人：', 'workManageName'],
  ...more,
  ['创建时间：', 'createTime'],
]

const asTag = { tag: true, empty: 'hide' } as const

export const recordStatusLine: Row<RecordOrRun> = [
  '当前环节：',
  ({ recordStatus }) => ({ text: labelOf(recordStatusCode, recordStatus), tone: recordTone(recordStatus) }),
  asTag,
]

export const runStatusLine: Row<RecordOrRun> = ['试机状态：', 'testRunStatus_dictText', asTag]

/**
 * Always has a text, so unlike the status lines it needs no rule for an empty one.
 */
export const isTestRunLine: Row<RecordOrRun> = [
  '是否试机：',
  (row): Content => (isInTrial(row) ? { text: '是', tone: 'danger' } : { text: '否', tone: 'done' }),
]

/** Whether one kind's half is done. */
export const halfLine = (mark: Mark): Row<RecordOrRun> => [
  '状态：',
  (row): Content => (row[`${mark}User`] ? { text: '已完成', tone: 'done' } : { text: '待完成', tone: 'act' }),
  asTag,
]

type Order = WithDictText<MaintenanceOrder>

export const orderItem = (last: Row<Order>): Row<Order>[] => [
  ['项目名称：', 'repairItemName', { head: true, lines: 2 }],
  ['设备名称：', 'deviceName', { lines: 1 }],
  ['请修原因：', 'repairReason', { lines: 1 }],
  ['检修类别：', 'repairCategory', { half: true }],
  last,
]

/**
 * The text comes with the row and only the tone from orderStates; an unknown status keeps its text
 * and gets the idle tone.
 */
export const orderStatusLine: Row<Order> = [
  '检修状态：',
  ({ maintenanceStatus, maintenanceStatus_dictText: text }) => ({
    text: text ?? undefined,
    tone: orderStates[maintenanceStatus ?? '']?.tone ?? 'idle',
  }),
  asTag,
]

/** Orders are also searched by the name of their project. */
export const orderSearch = (typed: string) => ({
  equipment: `*${typed}*`,
  repairItemName: typed ? `*${typed}*` : null,
})
