import type { Envelope, Paged } from '@/service/api'

/** The server answers one plan or drill as a page of one record. */
export async function firstOf<T>(call: Promise<Envelope<Paged<T>>>): Promise<Envelope<T | null>> {
  const answer = await call
  return { ...answer, result: answer.result?.records?.[0] ?? null }
}
