import { events } from '@/host/events'
import { usePage } from '@/host/page'
import { back } from '@/host/stack'
import { useLoaded } from '@/kit/record/useLoaded'
import { http } from '@/service/http'
import { rowsOf } from '@/service/paging'
import { tabCode } from '../specialWorkCodes'

/** Tells a permit's page which tab to show, by its code. */
export const SHOW_TAB = 'activeNavigateBack'

/** How the page of a step sends what was entered. */
export const submitting = { mask: '正在提交', doneText: '提交成功', wait: 2000 }

/** The permit that the page of a step was opened for. */
export function useStep() {
  const page = usePage()
  return { id: page.requiredId(), workType: page.query.workType ?? '' }
}

/** Back to the permit, at the tab that shows what was done. */
export function backToTab(tab: keyof typeof tabCode) {
  events.emit(SHOW_TAB, tabCode[tab])
  return back()
}

/** These lists are shown whole: without a size they would end after ten. */
export const ALL = { pageSize: 200 }

export const askAnalyses = (mainId: string) => http.get('/dw/gasAnalysisRecord/list', { mainId, ...ALL })

/** The gas analyses of a permit. The back end answers with a page of them, or with the plain list. */
export const useAnalyses = (mainId: string) =>
  useLoaded(
    async () => {
      const { result, ...answer } = await askAnalyses(mainId)
      return { ...answer, result: rowsOf(result) }
    },
    { reload: 'show' },
  )

/** Photos come as a list, or as one text that either comma divides. */
export const scenePhotos = (paths?: string | string[] | null) => ({
  images: (Array.isArray(paths) ? paths : (paths ?? '').split(/[,，]/)).map((path) => path.trim()).filter(Boolean),
})

declare module '@/host/events' {
  interface AppEvents {
    [SHOW_TAB]: [tab: number]
  }
}
