import { useLoaded, type LoadOptions } from '@/kit/record/useLoaded'
import type { Envelope } from '@/service/api'
import { dictName } from '@/service/dictionary'
import { http } from '@/service/http'

/** Loads what belongs to the code that a page was opened with. Without a code it sends nothing, and loads null. */
export const useLoadedFor = <T>(code: string, ask: () => Promise<Envelope<T>>, options?: LoadOptions<T>) =>
  useLoaded(async () => {
    const answer: Partial<Envelope<T>> = code ? await ask() : { success: true }
    return { ...answer, result: answer.result ?? null } as Envelope<T>
  }, options)

export const usePlace = (id: string) => useLoadedFor(id, () => http.get('/dc/placeEquipment/getInfoById', { id }))

/** The items of a place: those of the user's posts, or everybody's; of now, or of a day and shift. */
export const usePlaceItems = (id: string, which: { postFlag: boolean; startDate?: string; taskHour?: string | null }) =>
  useLoadedFor(id, () => http.get('/dc/placeEquipment/getTaskList', { id, ...which }))

/** The word for a code; empty until it is known, since within a sentence a bare code would read as a number. */
export const wordOf = (dictionary: string, code: unknown) => dictName(dictionary, code) ?? ''
