import { onBackOnTop, onForeground, onShow } from '@/host/page'
import { asMinute } from '@/kit/record/formats'
import { usePagedList } from '@/kit/list/usePagedList'
import type { Row } from '@/kit/types'
import { settleCompletions } from './completion'
import type { WaitTask } from './records'
import { isUnclaimed } from './routing'

/** The tasks that wait for the user. The list loads anew when shown again, so that no finished task stays in it. */
export function useToDoList(path: '/activity/myToDoList' | '/activity/myToDoListForYc') {
  const list = usePagedList({ path, query: { keyword: '', status: '', time: '' } })
  onBackOnTop(list.restart)
  onForeground(list.reload)
  onShow(settleCompletions)
  return list
}

export const toDoRows: Row<WaitTask>[] = [
  ['内容：', ({ htDescribe, taskTitle }) => htDescribe || taskTitle, { head: true, lines: 2 }],
  ['', 'taskName', { tag: true }],
  ['', (task) => (isUnclaimed(task) ? { text: '待签收', tone: 'due' } : undefined), { tag: true, empty: 'hide' }],
  ['', 'taskTitle', { show: ({ htDescribe }) => !!htDescribe }],
  ['发起人：', 'startUserName'],
  ['', 'createTime', asMinute],
]
