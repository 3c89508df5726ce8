import { reactive } from 'vue'
import type { TileIcon } from '@/kit/page/tileIcon'
import { http, resultOf } from '@/service/http'
import { statusLists, type StatusName } from './lists'

/** The tiles of the data board. Each counts the list of its status. */
export const countDataList: { text: string; icon: TileIcon; counter: StatusName }[] = [
  { text: '待上锁', icon: 'todo', counter: '待上锁' },
  { text: '已上锁待确认', icon: 'lock', counter: '已上锁待确认' },
  { text: '检修中', icon: 'device', counter: '检修中' },
  { text: '检修完待解锁', icon: 'check', counter: '检修完待解锁' },
  { text: '送电待确认', icon: 'bolt', counter: '可送电待确认' },
  { text: '已解锁待验收', icon: 'unlock', counter: '已解锁待验收' },
  { text: '已完结', icon: 'done', counter: '已完结' },
  { text: '异常状态', icon: 'danger', counter: '已取消' },
]

/** Returns the counts, each of which is "-" until it has come. */
export function loadCounts() {
  const counts = reactive<Record<string, number | '-'>>({})
  for (const { counter } of countDataList) {
    const { path, query } = statusLists[counter]
    counts[counter] = '-'
    resultOf(http.get(path, { ...query, pageNo: 1, pageSize: 1 })).then(
      (page) => (counts[counter] = page?.total ?? '-'),
      () => undefined,
    )
  }
  return counts
}
