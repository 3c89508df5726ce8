import { reactive, watch, type Ref } from 'vue'
import { onNewDay, usePage } from '@/host/page'
import { areLoaded, useAct } from '@/kit/action/useAct'
import type { Loaded } from '@/kit/record/useLoaded'
import { tip } from '@/kit/action/tip'
import { http, isNoResponse } from '@/service/http'
import { me } from '@/service/session'
import type { ItemCheck, PlaceCheckItem } from './records'
import { isPending, needsPhoto } from './rules'
import { useScenePhotos } from './scene'

type Item = PlaceCheckItem

/** An item, and whether something was found at it. */
type Answer = Item & { found: boolean }

interface ItemCheckOptions {
  items: Loaded<Item[]>
  /** Where the phone is, as far as that is known when an item is confirmed. */
  address: Ref<string>
  /** Opens the report of what an item found. */
  report: (item: Item) => unknown
}

/** Answers the items of a place or a major hazard on the spot. An item that is not in order counts as checked too. */
export function useItemCheck({ items, address, report }: ItemCheckOptions) {
  const page = usePage()
  const withPhoto = needsPhoto(me()?.relTenantIds)
  const scene = useScenePhotos(withPhoto, { single: true, cameraOnly: true })
  /** The items that the back end has accepted since the list last loaded. */
  const accepted = reactive(new Set<string>())
  const isOpen = (item: Item) => isPending(item) && !accepted.has(item.id)

  async function send({ id }: Item) {
    const check: ItemCheck = { id, location: address.value, scenePic: scene.form.data.scenePic }
    const answer = await http.post('/dc/checkTask/checkTask', check)
    if (answer.success) accepted.add(id)
    return answer
  }

  const isByMe = ({ checkRealName }: Item) => !checkRealName || checkRealName === me()?.realname

  /** Its result is whether something was found. */
  const check = useAct<Answer, boolean>({
    needs: [items],
    ask: ({ found }) => (found ? { text: '发现隐患,是否要立即上报？', yes: '继续' } : ''),
    send: async (item) => ({ ...(await send(item)), result: item.found }),
    keptAs: 'checkItems',
    remember: ({ found }) => found,
    async hasArrived({ id, found }, foundBefore: boolean) {
      const now = (await items.read()).find((one) => one.id === id)
      if (!now || isPending(now)) return now && false
      return isByMe(now) ? { result: found || foundBefore } : { refused: '该项目已由他人排查' }
    },
    doneText: '',
    next(found) {
      if (!found) tip.success('排查成功')
      void items.reload()
    },
    leave: (found, item) => found && report(item),
    wait: 0,
  })

  // yesterday's tasks are over
  onNewDay(items.reload)

  watch(
    () => items.data,
    (now) => {
      accepted.clear()
      // an answer that arrived unnoticed: its item has lost its buttons, but what was found must still be reported
      const arrived = now?.find((item) => !isPending(item) && check.isUnanswered({ ...item, found: false }))
      if (arrived) void check.run({ ...arrived, found: false })
    },
  )

  /** Sends one after the other. Returns how many were accepted, and of how many that is unknown. */
  async function sendAll(open: Item[]) {
    let count = 0
    const unanswered = new Set<string>()
    for (const item of open) {
      if (!page.isOpen) break
      await send(item).then(
        ({ success }) => success && count++,
        (failure: unknown) => isNoResponse(failure) && unanswered.add(item.id),
      )
    }
    const now = await items.read().catch(() => undefined)
    if (!now) return { count, unknown: unanswered.size }
    return { count: count + now.filter((item) => unanswered.has(item.id) && !isPending(item) && isByMe(item)).length }
  }

  return {
    withPhoto,
    scene,
    isOpen,
    /** Whether no answer can be given now: one is on its way, or the list is out of date. */
    get busy() {
      return scene.form.busy || check.busy || items.stale
    },
    answer: async (item: Item, found: boolean) => (await scene.checkPhotos()) && check.run({ ...item, found }),
    async bulkConfirm() {
      if (!areLoaded([items]) || !(await scene.checkPhotos('请先上传现场照片'))) return
      const open = (items.data ?? []).filter(isOpen)
      if (!open.length) return tip.toast('没有可一键排查的任务')
      if (!(await tip.confirm(`将确认${open.length}个任务，是否继续？`, { yes: '继续', page }))) return
      const { count, unknown } = await tip.busy('处理中...', sendAll(open))
      if (unknown) tip.error(`网络中断，已确认 ${count} 项，另有 ${unknown} 项不能确定是否已提交`)
      else tip[count ? 'success' : 'error'](`已确认 ${count}/${open.length}`)
    },
  }
}

export type ItemChecking = ReturnType<typeof useItemCheck>
