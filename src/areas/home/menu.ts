import { reactive } from 'vue'
import { store } from '@/platform/store'
import { http } from '@/service/http'
import type { MenuItem } from './records'

interface Group {
  type: number
  title: string
  /** Under this the device keeps the group until the next logout or app version. */
  key: string
  items: MenuItem[]
  /** The server has no entries in it for this person. */
  isEmpty?: boolean
}

const group = (type: number, title: string, key: string): Group => ({ type, title, key, items: [] })

/** The home menu, from the device or the server. `onRefused` gets the server's reason for refusing the first group. */
export function useMenu(onRefused: (message: string) => void) {
  const groups = reactive([
    group(1, '常用服务', 'commonList'),
    group(2, '双控体系', 'doubleControlList'),
    group(3, '安全教育', 'safeTrainingList'),
    group(5, '相关方', 'omList'),
    group(4, '其他', 'otherList'),
  ])

  async function load(one: Group, tell?: typeof onRefused) {
    one.items = store.get<MenuItem[]>(one.key) ?? []
    if (one.items.length) return
    const { success, result, message } = await http.get('/appHomeMenu/queryAppMenuList', { type: one.type })
    if (success) {
      one.items = result ?? []
      one.isEmpty = !one.items.length
      if (one.items.length) store.set(one.key, one.items)
    } else if (one.type === 1) tell?.(message)
  }

  /** A group that fails to load stays empty until the home is shown again. */
  const getAppMenu = () => void groups.forEach((one) => load(one, onRefused).catch(() => undefined))

  /** Loads, without telling refusals, the groups that failed before or that the device has dropped since. */
  function fillGaps() {
    for (const one of groups) if (!one.isEmpty && !store.get(one.key)) load(one).catch(() => undefined)
  }

  getAppMenu()
  return { groups, getAppMenu, fillGaps }
}
