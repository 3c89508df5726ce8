/*
 * Keeps a tally of chosen people in the phone's store. Counting and offering both read it through
 * `stored`, which drops entries without an account and fills in missing fields, so damaged data
 * cannot upset the sorting.
 */
import { store } from '@/platform/store'
import { savePreference } from '@/service/session'
import type { Somebody } from './people'

const FREQUENT_USERS = 'choose_user_batch_frequent_users_v1'

/** Somebody whom this phone chose before. */
export interface FrequentUser extends Somebody {
  useCount: number
  lastUsedAt: number
}

function stored(): FrequentUser[] {
  const list = store.get<Partial<FrequentUser>[]>(FREQUENT_USERS)
  if (!Array.isArray(list)) return []
  return list.flatMap((one) => {
    if (!one?.username) return []
    const { username, realname = '', avatar = '', orgCodeTxt = '' } = one
    // Anything that is not a number counts as 0, since NaN would make the comparisons in the sorts
    // meaningless.
    const [useCount, lastUsedAt] = [Number(one.useCount) || 0, Number(one.lastUsedAt) || 0]
    return [{ username, realname, avatar, orgCodeTxt, useCount, lastUsedAt }]
  })
}

/** Counts a choice. The ten most chosen are kept. */
export function countUse(chosen: Somebody[], lastUsedAt = Date.now()) {
  const known: Record<string, FrequentUser> = Object.fromEntries(stored().map((one) => [one.username, one]))
  for (const { username, realname, avatar, orgCodeTxt } of chosen) {
    const useCount = (known[username]?.useCount ?? 0) + 1
    known[username] = { username, realname, avatar, orgCodeTxt, useCount, lastUsedAt }
  }
  // With ten people at two uses each, a newcomer with one comes eleventh, is cut off, and starts
  // from one again next time.
  const list = Object.values(known).sort(
    (one, other) => other.useCount - one.useCount || other.lastUsedAt - one.lastUsedAt,
  )
  savePreference(FREQUENT_USERS, list.slice(0, 10))
}

/** The three last chosen of those. */
export const frequentUsers = () =>
  stored()
    .sort((one, other) => other.lastUsedAt - one.lastUsedAt)
    .slice(0, 3)
