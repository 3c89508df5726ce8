import { useLoaded } from '@/kit/record/useLoaded'
import { tip } from '@/kit/action/tip'
import type { Option } from '@/kit/types'
import type { Envelope } from '@/service/api'
import { http, type Query } from '@/service/http'

export const askSupervision = (id: string) => http.get('/pm/majorHiddenTrouble/queryById', { id })
export const askChecks = (id: string) => http.get('/pm/majorHiddenTrouble/queryRelevanceCheckListByMainId', { id })
export const askHistory = (id: string) => http.get('/pm/majorHiddenTrouble/getProcessHis', { id })

/** One record by its id: the heading of a page and all its tabs share it. */
export const useSupervision = (id: string) => useLoaded(() => askSupervision(id))

/** A record with both of its lists. If one of the three fails, all do: a missing list would be saved as empty. */
export async function askWithLists(id: string) {
  const [record, checks, units] = await Promise.all([
    askSupervision(id),
    askChecks(id),
    http.get('/pm/majorHiddenTrouble/queryRelevanceUnitsByMainId', { id }),
  ])
  if (!record.result) return record
  const result = { ...record.result, relevanceCheckListList: checks.result ?? [], relevanceUnits: units.result ?? [] }
  return { ...([checks, units].find(({ success }) => record.success && !success) ?? record), result }
}

/** Makes a draft of the user's own with what a record says. */
export const copySupervision = (id: string) => http.post('/pm/majorHiddenTrouble/copy', { id })

/** The entries to choose from. A refusal is shown and thrown, so that the next tap asks again. */
function offered<T>({ success, result }: Envelope<T[]>, refused: string): T[] {
  if (success) return result ?? []
  tip.error(refused)
  throw new Error(refused)
}

/** The departments of the user's level. */
export const levelDeparts = (query?: Query) => ({
  async fetch(): Promise<Option[]> {
    const answer = await http.get('/customSys/depart/queryMeLevelDeptTreeList', query)
    return offered(answer, '获取失败!').map(({ departId, departName }) => [departId, departName])
  },
})

/** The group's leaders, who may lead a check. */
export const leaders = {
  async fetch(): Promise<Option[]> {
    const answer = await http.get('/sys/dict/getDictItems/high_leaders')
    return offered(answer, '获取带队领导数据失败!').map(({ value, text }) => [value, text])
  },
}
