import type { ListedUser } from '@/service/directory'
import { http, resultOf } from '@/service/http'
import { openPicker } from './pick'
import { join, split } from '@/kit/texts'

/** A person whom the user chose. */
export type PickedUser = ListedUser

/** How the people's picker is opened. */
export interface PeopleQuery {
  /** 0: one person. */
  userType?: 0 | 1
  /** Whom it offers: 01 上报, 02 下达, 03 验收人, 04 同级, 05 所有人, 06 the approvers of `bpmTaskKey`; else one's own people. */
  optionType?: string | null
  /** Lets the user widen it to everybody. */
  isAllUser?: 1
  /** Where the form remembers whom it was sent with: these are offered first. */
  historyType?: string
  permissionOption?: string
  bpmTaskKey?: string | null
  /** Accounts joined by ",", ticked from the start. */
  selectedUsers?: string
  /** The same with their names, where the opener knows them. */
  selected?: PickedUser[]
}

/** Lets the user choose people; returns undefined if the user went back. */
export const pickPeople = ({ selected, ...query }: PeopleQuery = {}) =>
  openPicker<PickedUser>('chooseUser', { ...query }, selected)

/** Their accounts, joined by ",". */
export const accountsOf = (people: Somebody[]) => join(people.map(({ username }) => username))

/** Accounts joined by ",", with the names that belong to them as far as they are known. */
export function toPeople(accounts?: string | null, names?: string | null): PickedUser[] {
  const known = (names ?? '').split(',')
  return split(accounts).map((username, at) => ({ username, realname: known[at] || username }) as PickedUser)
}

/** What a person is called: the account stands in for a missing name. */
export const nameOf = ({ realname, username }: Pick<PickedUser, 'realname' | 'username'>) => realname || username

/** Their names, joined by ",". */
export const namesOf = (people: Somebody[]) => people.map(nameOf).join(',')

/** Adds people to others, without those who are there already. */
export const mergePeople = (list: PickedUser[], added: PickedUser[]): PickedUser[] => [
  ...list,
  ...added.filter(({ username }) => !list.some((one) => one.username === username)),
]

/** What the pickers show of a person. */
export type Somebody = Pick<PickedUser, 'username' | 'realname' | 'avatar' | 'orgCodeTxt'>

/** The picker with a lasting tally and the people whom this phone chose most. */
export const pickPeopleBatch = (maxSelectCount?: 1) => openPicker<Somebody>('chooseUserBatch', { maxSelectCount })

/** Chosen people as they are returned: accounts that are numbers by their size, then the others as they were chosen. */
export const inOrder = <T extends Somebody>(chosen: T[]): T[] =>
  Object.values(Object.fromEntries(chosen.map((one) => [one.username, one])))

/** People by their accounts. */
export async function peopleOf(accounts: string[]): Promise<PickedUser[]> {
  if (!accounts.length) return []
  const result = await resultOf(http.get('/sys/user/appUserList', { username: accounts.join(',') }))
  return result?.records ?? []
}

/** Returns people who are known by their accounts alone, with their names and faces. */
export async function recognise(people: PickedUser[]): Promise<PickedUser[]> {
  const known = await peopleOf(people.map(({ username }) => username))
  return people.map((one) =>
    Object.assign(
      {},
      one,
      known.find(({ username }) => username === one.username),
    ),
  )
}
