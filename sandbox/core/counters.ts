import type { User } from '@/service/records'

type Counter = (user: User) => number

const counters = {
  customTasks: [] as Counter[],
  dutyChecks: [] as Counter[],
}

/** Lets an area add to a badge of the home menu: `count('dutyChecks', ({ username }) => …)`. */
export const count = (badge: keyof typeof counters, counter: Counter) => void counters[badge].push(counter)

/** What a badge shows somebody now. */
export const counted = (badge: keyof typeof counters, user: User) =>
  counters[badge].reduce((sum, counter) => sum + counter(user), 0)
