import { ref, shallowRef } from 'vue'
import { http, type Query } from '@/service/http'
import { usePagedList } from '@/kit/list/usePagedList'
import { inOrder, peopleOf, type PeopleQuery, type PickedUser } from './people'
import { getLocalKey } from './recent'
import { split } from '@/kit/texts'
import { useTicks } from '@/kit/list/ticks'
import { tip } from '@/kit/action/tip'

const ALL = '05'

/** The people that a picker offers, and those who are ticked: they stay so whatever is searched for. */
export function usePeople(of: PeopleQuery) {
  const { optionType, historyType = '', permissionOption, bpmTaskKey, selectedUsers, selected } = of
  const scope = ref(optionType)
  const caption = ref('全部用户')
  const query = (): Query => ({ optionType: scope.value, option: permissionOption, bpmTaskKey: bpmTaskKey || null })

  const start = selected ?? split(selectedUsers).map((username) => ({ username, realname: username }) as PickedUser)
  const ticks = useTicks<PickedUser>(({ username }) => username, {
    many: of.userType !== 0,
    free: of.userType !== 0,
    start,
  })
  const told = peopleOf(start.map(({ username }) => username))
    .then(ticks.renew)
    .catch(() => undefined) // they stay as the opener named them

  const list = usePagedList({
    path: '/customSys/user/listById',
    search: (keyWord) => ({ keyWord: keyWord || null }),
    query,
  })

  const recent = shallowRef<PickedUser[]>([])
  const history = getLocalKey(historyType)?.join(',')
  if (history) {
    http
      .get('/customSys/user/getHistory', { history, pageNo: 1, pageSize: 10, ...query() })
      .then(({ result }) => {
        recent.value = (result ?? []).filter(({ id }, at, all) => all.findIndex((one) => one.id === id) === at)
      })
      .catch(() => undefined) // nobody is offered first
  }

  return {
    list,
    ticks,
    recent,
    /** What the button says that widens the next search to everybody, or takes that back. */
    caption,
    toggle() {
      const all = scope.value === ALL
      scope.value = all ? undefined : ALL
      caption.value = all ? '切换为全部用户' : '切换为查询下级用户'
    },
    /** Those who are ticked, by their names. */
    async chosen(): Promise<PickedUser[]> {
      if (start.length) await tip.busy('加载中...', told)
      return inOrder(ticks.chosen)
    },
  }
}
