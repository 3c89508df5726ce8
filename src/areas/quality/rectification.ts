import { useLoaded } from '@/kit/record/useLoaded'
import { http } from '@/service/http'

export const useRectification = (id: string) => useLoaded(() => http.get('/qu/rectificationRecord/getInfoById', { id }))

export const askHistory = (id: string) => http.get('/qu/rectificationRecord/getProcess', { id })
