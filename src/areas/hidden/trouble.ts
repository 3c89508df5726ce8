import { useLoaded } from '@/kit/record/useLoaded'
import { http } from '@/service/http'

/** One hidden trouble by its id: the heading of a page and all its tabs share it. */
export const useTrouble = (id: string) => useLoaded(() => http.get('/dc/hiddenTroubleManageInf/getInfoById', { id }))

export type LoadedTrouble = ReturnType<typeof useTrouble>
