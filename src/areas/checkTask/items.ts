import { reactive } from 'vue'
import type { Row } from '@/kit/types'
import { http } from '@/service/http'
import { wordOf } from './loads'
import type { PlaceCheckItem } from './records'
import { cycleText, isChecked, isPending } from './rules'
import { taskState } from './tasks'

type Item = PlaceCheckItem

/** Returns the name of an item's post. Each is fetched once; until it has come, the id is shown. */
export function usePostNames() {
  const names = reactive(new Map<string, string>())
  const asked = new Set<string>()
  return ({ postId }: Item) => {
    if (postId && !asked.has(postId)) {
      asked.add(postId)
      http
        .get('/bd/post/queryById', { id: postId })
        .then(({ success, result }) => success && result?.postName && names.set(postId, result.postName))
        .catch(() => undefined)
    }
    return postId && (names.get(postId) ?? postId)
  }
}

/** What is to be checked. Some pages label a row in their own way. */
export const itemRows = (
  postOf: (item: Item) => string | null | undefined,
  { item = '排查项目:', standard = '排查标准:', post = '岗位:', cycle = '周期:' } = {},
): Row<Item>[] => [
  [item, 'checkItem', { head: true }],
  [standard, 'checkStandard'],
  ['作业活动:', 'remark', { empty: 'hide' }],
  [post, postOf],
  [cycle, (of) => cycleText(of, wordOf('period', of.period))],
]

/** The result of the check. */
export const resultRows = (checker: string, location: string): Row<Item>[] => [
  ['', (of) => taskState(isPending(of) ? '待排查' : '已排查'), { tag: true }],
  [checker, (of) => [of.checkRealName, of.checkTime].join(' '), { show: isChecked }],
  [location, 'location', { show: isChecked, empty: 'hide' }],
]
