import { reactive, type Ref } from 'vue'
import { usePage } from '@/host/page'
import { useAct, type Act } from '@/kit/action/useAct'
import type { Loaded } from '@/kit/record/useLoaded'
import { tip } from '@/kit/action/tip'
import { http } from '@/service/http'
import { me } from '@/service/session'
import type { ItemCheck, PlaceCheckItem } from './records'
import { isPending, needsPhoto } from './rules'
import { useScenePhotos } from './scene'

type Item = PlaceCheckItem

interface ItemCheckOf {
  items: Loaded<Item[]>
  /** Where the phone is, as far as that is known when an item is confirmed. */
  address: Ref<string>
  /** Opens the report of what an item found. */
  report: (item: Item) => unknown
}

/** Answers the items of a place or a major hazard on the spot. An item that is not in order counts as checked too. */
export function useItemCheck({ items, address, report }: ItemCheckOf) {
  const page = usePage()
  const withPhoto = needsPhoto(me()?.relTenantIds)
  const scene = useScenePhotos(withPhoto, { single: true, cameraOnly: true })
  /** What the back end has taken, whether or not the list could be had again. */
  const taken = reactive(new Set<string>())
  const isOpen = (item: Item) => isPending(item) && !taken.has(item.id)

  async function send({ id }: Item) {
    const check: ItemCheck = { id, location: address.value, scenePic: scene.form.data.scenePic }
    const answer = await http.post('/dc/checkTask/checkTask', check)
    if (answer.success) taken.add(id)
    return answer
  }

  /** Sent without an answer: they may have been taken. */
  const unanswered = new Set<string>()

  /** An item is taken once: where no answer came, the list tells whether it was, at once or when the next try is refused. */
  function findingOut(goOn: (item: Item) => unknown): Pick<Act<Item>, 'onNoResponse' | 'refusals'> {
    async function hadArrived(item: Item) {
      await items.reload()
      const arrived = items.data?.some((one) => one.id === item.id && !isPending(one))
      if (arrived) goOn(item)
      return arrived
    }
    return {
      async onNoResponse(item) {
        unanswered.add(item.id)
        if (!(await hadArrived(item))) tip.error('网络错误,请稍后重试')
      },
      refusals: {
        async other({ message }, item) {
          if (!unanswered.has(item.id) || !(await hadArrived(item))) tip.toast(message || '操作失败')
        },
      },
    }
  }

  const next = () => void items.reload()
  const normal = useAct<Item>({ send, doneText: '排查成功', next, ...findingOut(() => tip.success('排查成功')) })
  const abnormal = useAct<Item>({
    ask: { text: '发现隐患,是否要立即上报？', yes: '继续' },
    send,
    doneText: '',
    next,
    leave: (_, item) => report(item),
    wait: 0,
    ...findingOut((item) => page.later(0, () => report(item))),
  })

  /** One after the other. Answers how many were taken: the others stay open. */
  async function sendAll(open: Item[]) {
    for (const item of open) if (page.open) await send(item).catch(() => undefined)
    return open.filter(({ id }) => taken.has(id)).length
  }

  return {
    withPhoto,
    scene,
    isOpen,
    get busy() {
      return scene.form.busy || normal.busy || abnormal.busy
    },
    answer: async (item: Item, found: boolean) => (await scene.areThere()) && (found ? abnormal : normal).run(item),
    async bulkConfirm() {
      if (!(await scene.areThere('请先上传现场照片'))) return
      const open = (items.data ?? []).filter(isOpen)
      if (!open.length) return tip.toast('没有可一键排查的任务')
      if (!(await tip.confirm(`将确认${open.length}个任务，是否继续？`, { yes: '继续' }))) return
      const count = await tip.busy('处理中...', sendAll(open))
      tip[count ? 'success' : 'error'](`已确认 ${count}/${open.length}`)
      next()
    },
  }
}

export type ItemChecking = ReturnType<typeof useItemCheck>
