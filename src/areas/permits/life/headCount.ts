import { tip } from '@/kit/action/tip'
import { parseDate } from '@/kit/dates'
import { draftOf } from '@/kit/form/drafts'
import { useLoaded } from '@/kit/record/useLoaded'
import { http } from '@/service/http'
import { me } from '@/service/session'
import type { PersonnelChangeEntry } from './records'

export type Change = Pick<PersonnelChangeEntry, 'tool' | 'changeNum' | 'changeType'>

export interface PeopleInside {
  currentCount: number
  list: PersonnelChangeEntry[]
}

/** A change that was sent, and how many entries just like it the permit had before. */
export interface SentChange {
  mainId: string
  change: Change
  before: number
}

/** The last change from this phone. It is kept, since a repeat of it may land after its sheet has closed. */
const lastChange = () => draftOf<SentChange & { isRepeated?: boolean }>('headCount')

/** How many people are inside a confined space, and how they went in and out. */
export const useHeadCount = (mainId: string) =>
  useLoaded<PeopleInside>(
    async () => {
      const answer = await http.get('/dw/personnelChange/listByMainId', { mainId })
      return {
        ...answer,
        result: { currentCount: Number(answer.result?.currentCount ?? 0), list: answer.result?.list ?? [] },
      }
    },
    {
      reload: 'show',
      refusedText: '获取措施确认数据失败',
      onLoaded: (peopleInside) => warnOfRepeat(mainId, peopleInside),
    },
  )

/** A change without an answer belongs to its permit, and is kept under this name. */
export const changeKeptAs = (mainId: string) => `headCount ${mainId}`

/** The back end may not say whose an entry is. */
const entriesAlike = ({ list }: PeopleInside, { changeType, changeNum }: Change) =>
  list.filter(
    (entry) =>
      Number(entry.changeType) === changeType &&
      Number(entry.changeNum) === changeNum &&
      (!entry.createBy || entry.createBy === me()?.username),
  )

export function noteChange(mainId: string, peopleInside: PeopleInside, change: Change): SentChange {
  const sent = { mainId, change: { ...change }, before: entriesAlike(peopleInside, change).length }
  lastChange().set(sent)
  return sent
}

/**
 * The count alone proves nothing: another guardian may have changed it too. Nor does an entry that may be his: then it
 * returns undefined.
 */
export function isListed(peopleInside: PeopleInside, { change, before }: SentChange): boolean | undefined {
  const alike = entriesAlike(peopleInside, change)
  if (alike.length <= before) return false
  return alike.every(({ createBy }) => createBy) || undefined
}

const A_MINUTE = 60_000

/** A repeat follows at once. A later entry like it is another one: a colleague's, or from the user's other phone. */
export function isListedTwice(peopleInside: PeopleInside, { change, before }: SentChange): boolean {
  const times = entriesAlike(peopleInside, change).map(({ createTime }) => +parseDate(createTime ?? ''))
  const [own, next] = times.sort((one, other) => one - other).slice(before)
  return next !== undefined && next - own! < A_MINUTE
}

/** Phones repeat a request by themselves: then one change is listed twice, and the count may say that nobody is inside. */
function warnOfRepeat(mainId: string, peopleInside: PeopleInside) {
  const sent = lastChange().get()
  if (sent?.mainId !== mainId || sent.isRepeated || !isListedTwice(peopleInside, sent)) return
  lastChange().set({ ...sent, isRepeated: true })
  void tip.tell(`“${changeText(sent.change)}”记录了两次，当前人数可能不对。请立即清点里面的人数，并补记更正。`)
}

/** Whether the user has been told that the last change is listed twice. */
export const isRepeated = (mainId: string) => {
  const sent = lastChange().get()
  return sent?.mainId === mainId && !!sent.isRepeated
}

export const directionText = ({ changeType }: Pick<Change, 'changeType'>) => (Number(changeType) ? '离场' : '进入')
export const changeText = (change: Change) => `${directionText(change)}${change.changeNum}人`
