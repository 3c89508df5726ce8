import { useLoaded, type LoadOptions } from '@/kit/record/useLoaded'
import type { Envelope, Paged } from '@/service/api'

const nothing: Envelope<null> = { success: true, message: '', code: 200, result: null }

/** Loads what an id names. Without an id nothing is requested: the server would take it for "any record". */
export const useById = <T>(id: string, ask: () => Promise<Envelope<T>>, options?: LoadOptions<T | null>) =>
  useLoaded<T | null>(async () => (id ? ask() : nothing), options)

/** Plans and drills come as a page of one record. */
export async function firstOf<T>(call: Promise<Envelope<Paged<T>>>): Promise<Envelope<T | null>> {
  const answer = await call
  return { ...answer, result: answer.result?.records?.[0] ?? null }
}
