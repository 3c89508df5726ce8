import { watch } from 'vue'
import { events } from '@/host/events'
import { onReturn, usePage } from '@/host/page'
import { back } from '@/host/stack'
import { useLoaded, type Loaded } from '@/kit/loaded'
import { tip } from '@/kit/tip'
import type { Envelope } from '@/service/api'
import { http } from '@/service/http'
import { tabCode } from '../specialWorkCodes'

/** Tells a permit's page which tab to show, by its code. */
export const SHOW_TAB = 'activeNavigateBack'

/** How the page of a step sends what was entered. */
export const submitting = { mask: '正在提交', done: '提交成功', wait: 2000 }

/** The permit that the page of a step was opened for. */
export function useStep() {
  const page = usePage()
  return { id: page.id(), workType: page.query.workType ?? '' }
}

/** Back to the permit, at the tab that shows what was done. */
export function backToTab(tab: keyof typeof tabCode) {
  events.emit(SHOW_TAB, tabCode[tab])
  return back()
}

/** Gives a refusal without words those of the page. */
export async function orElse<T>(refused: string, asked: Promise<Envelope<T>>): Promise<Envelope<T>> {
  const answer = await asked
  return { ...answer, message: answer.message || refused }
}

/** What has come once stays in sight where it fails to come again: that is said, lest it be taken for the latest. */
export function tellingFailures<T>(loaded: Loaded<T>): Loaded<T> {
  watch(
    () => loaded.failure,
    (failure) => loaded.ready && tip.toast(failure),
  )
  return loaded
}

/** Records that the steps change: asked for again whenever the user comes back from one. */
export function useCurrent<T>(ask: () => Promise<Envelope<T>>, refused = ''): Loaded<T> {
  const loaded = tellingFailures(useLoaded(() => orElse(refused, ask())))
  onReturn(loaded.reload)
  return loaded
}

/** These lists are shown whole: without a size they would end after ten. */
export const ALL = { pageSize: 200 }

export const useAnalyses = (mainId: string) =>
  useCurrent(() => http.get('/dw/gasAnalysisRecord/list', { mainId, ...ALL }))

/** Photos come as a list, or as one text that either comma divides. */
export const scenePhotos = (paths?: string | string[] | null) => ({
  images: (Array.isArray(paths) ? paths : (paths ?? '').split(/[,，]/)).map((path) => path.trim()).filter(Boolean),
})
