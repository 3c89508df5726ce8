import { split } from '@/kit/texts'
import type { Job } from './records'

export interface Member {
  username: string
  realname: string
}

/** Pairs accounts and names by position, so that a missing name shifts nobody. */
export function membersOf(accounts?: string | null, names?: string | null): Member[] {
  const known = (names ?? '').split(',')
  return (accounts ?? '')
    .split(',')
    .map((account, at) => ({ username: account.trim(), realname: known[at]?.trim() ?? '' }))
    .filter(({ username }) => username)
}

export const crewOf = ({ workUser, workUserName }: Job) => membersOf(workUser, workUserName)

/** Accounts and names as the two lists that the back end keeps. */
export const listsOf = (members: Member[]): Member => ({
  username: members.map(({ username }) => username).join(','),
  realname: members.map(({ realname }) => realname).join(','),
})

/** The crew, and who of them has started. The back end notes only names, so each noted name counts for one namesake. */
export function progressOf(job: Job, startedNames?: string | null): (Member & { hasStarted: boolean })[] {
  const left = split(startedNames)
  return crewOf(job).map(({ username, realname }) => {
    const at = left.indexOf(realname)
    if (at >= 0) left.splice(at, 1)
    return { username, realname, hasStarted: at >= 0 }
  })
}

/** How many of the crew bear a person's name, and how many of those have started. */
export function namesakesOf(person: Member, job: Job, startedNames?: string | null) {
  const crew = crewOf(job)
  const name = crew.find(({ username }) => username === person.username)?.realname || person.realname
  return {
    all: crew.filter(({ realname }) => realname === name).length || 1,
    started: split(startedNames).filter((one) => one === name).length,
  }
}

/** Who of the picked people can join a crew, and who is left out because a member has the same name. */
export function newcomersTo(job: Job, picked: Member[]) {
  const crew = crewOf(job)
  const outsiders = picked.filter((one) => !crew.some(({ username }) => username === one.username))
  const namesakes = outsiders.filter((one) => crew.some(({ realname }) => realname === one.realname))
  return { added: outsiders.filter((one) => !namesakes.includes(one)), namesakes }
}
