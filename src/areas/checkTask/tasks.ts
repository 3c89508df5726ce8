/*
 * Describes the two kinds of check tasks as data and holds the options for confirming either. Each
 * kind joins its endpoints and page names with the rows for its list and for a single task. List
 * rows read the server's records with their dictionary texts, while subject rows read a ShownTask,
 * whose status is already a word.
 */
import type { RouteName } from '@/host/pages'
import { asMinute } from '@/kit/record/formats'
import type { Content, Row } from '@/kit/types'
import type { WithDictText } from '@/service/api'
import { http, resultOf } from '@/service/http'
import { me } from '@/service/session'
import type { CheckTask } from './records'
import { interval, whetherConfirmed, type ShownTask } from './rules'

export type ListedTask = WithDictText<CheckTask>

/** What the periodic tasks and the duty tasks differ in. */
export interface TaskKind {
  title: string
  /**
   * Both paths answer with the same type in Api, so a caller can use either kind without telling
   * them apart.
   */
  list: '/dc/checkTask/queryPageList' | '/dc/checkTask/queryDutyPageList'
  count: '/dc/checkTask/getCheckTaskWaitNum' | '/dc/checkTask/getDutyTaskWaitNum'
  listPage: RouteName
  detailPage: RouteName
  /** Their list has a tab for each period, and a button for a report. */
  periodic?: true
  listRows: Row<ListedTask>[]
  /** What is to be checked, on the page of one task. */
  subject: Row<ShownTask>[]
}

/**
 * The tone hangs on the displayed word, not on the status code: 待排查 is danger, any other text
 * done, and an empty or missing one idle. A changed wording for waiting tasks has to be changed
 * here too.
 */
export const taskState = (text?: string): Content => ({
  text,
  tone: text ? (text === '待排查' ? 'danger' : 'done') : 'idle',
})

const state: Row<ListedTask> = ['', 'status_dictText', { tag: true, as: taskState }]
/**
 * Frequency 2 with the word 周 reads "1 次/ 2周"; frequency 1 leaves out the count.
 */
const cycle: Row<ListedTask> = ['周期：', (task) => `1 次/ ${interval(task, task.period_dictText ?? '')}`]
const status: Row<ShownTask> = ['任务状态：', 'status', { tag: true, as: taskState, empty: 'hide' }]

export const periodicTasks: TaskKind = {
  title: '排查任务',
  list: '/dc/checkTask/queryPageList',
  count: '/dc/checkTask/getCheckTaskWaitNum',
  listPage: 'checkTaskList',
  detailPage: 'checkTaskDetail',
  periodic: true,
  listRows: [
    ['排查项目', 'checkItem', { head: true, lines: 2 }],
    state,
    ['开始时间: ', 'startDate', asMinute],
    cycle,
    ['班时：', 'taskHour'],
  ],
  subject: [
    ['排查项目：', 'checkItem', { head: true }],
    status,
    ['排查标准：', 'checkStandard'],
    ['失控形式：', 'outControlSituation'],
  ],
}

/**
 * Here checkStandard stands under the label 排查项目, where periodic tasks show checkItem.
 */
export const dutyTasks: TaskKind = {
  title: '包保任务',
  list: '/dc/checkTask/queryDutyPageList',
  count: '/dc/checkTask/getDutyTaskWaitNum',
  listPage: 'dutyTask',
  detailPage: 'dutyTaskDetail',
  listRows: [
    ['排查项目', 'checkStandard', { head: true, lines: 2 }],
    state,
    ['开始时间：', 'startDate', asMinute],
    cycle,
  ],
  subject: [['排查项目：', 'checkStandard', { head: true }], status],
}

/** Confirms tasks without being on the spot. */
export const confirmOptions = {
  send: (tasks: { id: string }[]) => http.post('/dc/checkTask/check', tasks),
  // Reads every task again, all at once, and lets whetherConfirmed judge them together by the
  // user's name. One rejected request rejects the whole answer, and an empty list gives false.
  async hasArrived(tasks: { id: string }[]) {
    const now = tasks.map(({ id }) => resultOf(http.get('/dc/checkTask/getOneById', { id })))
    return whetherConfirmed(await Promise.all(now), me()?.realname)
  },
  doneText: '任务排查成功',
  offlineText: '网络错误,请重新操作',
}
