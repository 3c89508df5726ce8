import { reactive } from 'vue'
import { setBadgeNumber } from '@/platform/badge'
import { http } from '@/service/http'

/** The numbers on the home's tiles, by the page that each tile opens. */
export function useCounters() {
  const counts = reactive<Record<string, number>>({})

  const loads = [
    async () => {
      const { success, result } = await http.get('/sys/annountCement/listByUser')
      if (!success) return
      counts.noticeList = Number(result.anntMsgTotal)
      counts.systemInfoList = Number(result.sysMsgTotal)
      counts.annotationList = counts.noticeList + counts.systemInfoList
    },
    async () => {
      const { success, result } = await http.get('/activity/myWaitProcessCount')
      if (!success) return
      counts.myWaitProcess = Number(result)
      await setBadgeNumber(counts.myWaitProcess)
    },
    async () => {
      const { success, result } = await http.get('/pm/majorHiddenTrouble/myDraftCount')
      if (success) counts.draftBox = Number(result)
    },
    async () => {
      const { success, result } = await http.get('/dc/customCheckTask/myCountForApp')
      if (success) counts.checkTask = Number(result)
    },
    async () => {
      const { success, result } = await http.get('/dc/checkTask/getDutyTaskWaitNum')
      if (success) counts.dutyTask = Number(result?.waitCheckNum ?? 0)
    },
  ]

  /** A counter that fails to load keeps its number. */
  const loadCount = () => void loads.forEach((load) => load().catch(() => undefined))

  /** Whoever opens the messages has seen that there are new ones. */
  function clearCount(page: string) {
    if (['annotationList', 'noticeList', 'systemInfoList'].includes(page)) counts[page] = 0
  }

  return { counts, loadCount, clearCount }
}
