import { useLoaded } from '@/kit/record/useLoaded'
import { http } from '@/service/http'
import { me } from '@/service/session'
import type { PersonnelChangeEntry } from './records'

export type Change = Pick<PersonnelChangeEntry, 'tool' | 'changeNum' | 'changeType'>

export interface Counted {
  currentCount: number
  list: PersonnelChangeEntry[]
}

/** A change that was sent, and how many entries just like it the permit had before. */
export interface SentChange {
  change: Change
  before: number
}

/** How many people are inside a confined space, and how they went in and out. */
export const useHeadCount = (mainId: string) =>
  useLoaded<Counted>(
    async () => {
      const answer = await http.get('/dw/personnelChange/listByMainId', { mainId })
      return { ...answer, result: { currentCount: answer.result?.currentCount ?? 0, list: answer.result?.list ?? [] } }
    },
    { reload: 'show', refusedText: '获取措施确认数据失败' },
  )

/** A change without an answer belongs to its permit, and is kept under this name. */
export const changeKeptAs = (mainId: string) => `headCount ${mainId}`

const countAlike = ({ list }: Counted, { changeType, changeNum }: Change) =>
  list.filter(
    (entry) =>
      Number(entry.changeType) === changeType &&
      Number(entry.changeNum) === changeNum &&
      (!entry.createBy || entry.createBy === me()?.username),
  ).length

export const sentChange = (counted: Counted, change: Change): SentChange => ({
  change: { ...change },
  before: countAlike(counted, change),
})

/** The count alone proves nothing: another guardian may have changed it too. */
export const isListed = (counted: Counted, { change, before }: SentChange) => countAlike(counted, change) > before

export const wordFor = ({ changeType }: Pick<Change, 'changeType'>) => (Number(changeType) ? '离场' : '进入')
