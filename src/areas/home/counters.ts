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
      const { anntMsgTotal: noticeList, sysMsgTotal: systemInfoList } = result
      Object.assign(counts, { noticeList, systemInfoList, annotationList: noticeList + systemInfoList })
    },
    async () => {
      const { success, result } = await http.get('/activity/myWaitProcessCount')
      if (!success) return
      counts.myWaitProcess = result
      await setBadgeNumber(result)
    },
    async () => {
      const { success, result } = await http.get('/pm/majorHiddenTrouble/myDraftCount')
      if (success) counts.draftBox = result
    },
    async () => {
      const { success, result } = await http.get('/dc/customCheckTask/myCountForApp')
      if (success) counts.checkTask = result
    },
    async () => {
      const { success, result } = await http.get('/dc/checkTask/getDutyTaskWaitNum')
      if (success) counts.dutyTask = result?.waitCheckNum ?? 0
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
