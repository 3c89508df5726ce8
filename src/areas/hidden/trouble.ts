import { useLoaded } from '@/kit/record/useLoaded'
import { http } from '@/service/http'
import type { RootCause } from './records'

/** One hidden trouble by its id: the heading of a page and all its tabs share it. */
export const useTrouble = (id: string) => useLoaded(() => http.get('/dc/hiddenTroubleManageInf/getInfoById', { id }))

export type LoadedTrouble = ReturnType<typeof useTrouble>

/** Shows the causes that were just saved, without a reload. */
export const showSavedCauses = (trouble: LoadedTrouble, causes: RootCause) =>
  (trouble.data = { ...trouble.data!, ...causes })
