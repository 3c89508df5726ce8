/*
 * Builds the filters, status labels and rows from which lists of plans are put together. One
 * `status` field is read in two ways here, by `startStatus` and by `forecastRows`, so a list must
 * use the one that fits its own answer.
 */
import type { Filter } from '@/kit/list/usePagedList'
import { sameCode } from '@/kit/texts'
import type { Content, Option, Row } from '@/kit/types'
import type { DailyPlan } from './records'
import { planSpan } from './rows'

/** What the lists of plans share. */

export const PAGE_SIZE = 5

/** A filter whose key is sent from the start, empty unless `start` says otherwise. */
export const filter = (title: string, key: string, options: Option[], start: Option[0] = ''): Filter => ({
  title,
  key,
  options,
  start,
})

/** `any` is what "不限" sends. */
export const levelFilter = (any: '' | 0) =>
  filter('级别', 'planLevel', [
    [3, '公司级'],
    [2, '厂级'],
    [1, '车间级'],
    [any, '不限'],
  ])

/**
 * Holds for the list of plans to start; in forecast lists the same 1 means a forecast for both
 * days.
 */
export const hasStarted = ({ status }: DailyPlan) => sameCode(status, 1)

export const startStatus = (plan: DailyPlan): Content =>
  hasStarted(plan) ? { text: '已开工', tone: 'done' } : { text: '未开工', tone: 'danger' }

/**
 * Looked up by the code as a key, so 2 and '2' find the same entry and a missing status finds
 * none.
 */
const forecastStatuses: Record<string, Content> = {
  0: { text: '未预报', tone: 'done' },
  1: { text: '今日，明日已预报', tone: 'danger' },
  2: { text: '明日已预报', tone: 'danger' },
  3: { text: '今日已预报', tone: 'danger' },
}

export const workRows: Row<DailyPlan>[] = [
  ['作业内容：', 'workItem', { head: true }],
  ['项目名称：', 'workProject'],
]

export const authorRows: Row<DailyPlan>[] = [
  ['作业申请人：', 'dangerBillPerson'],
  ['计划创建人：', 'createBy'],
]

export const forecastRows: Row<DailyPlan>[] = [
  ...workRows,
  ['作业类型：', 'workType_dictText'],
  ['计划时间：', planSpan],
  ['预报状态：', ({ status }) => forecastStatuses[status ?? '']],
  ...authorRows,
]
