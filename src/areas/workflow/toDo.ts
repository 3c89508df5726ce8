import { onBackOnTop, onForeground, onShow } from '@/host/page'
import { asMinute } from '@/kit/record/formats'
import { usePagedList } from '@/kit/list/usePagedList'
import type { Row } from '@/kit/types'
import { settleCompletions } from './completion'
import type { WaitTask } from './records'
import { isUnclaimed } from './routing'

/** What waits for the user. Whoever comes back finds it anew: a task that was just done is not there to be tapped. */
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
