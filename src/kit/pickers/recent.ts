import { store } from '@/platform/store'
import { savePreference } from '@/service/session'
import { split } from '@/kit/texts'

/** The store's key for the people whom most forms offer first. */
export const RECENT_PEOPLE = 'historyAPPList'

/** What a form remembered of the people it was sent with, the newest first; undefined if it never did. */
export function getLocalKey(key: string): string[] | undefined {
  try {
    const list: unknown = JSON.parse(store.get(key) ?? '')
    return Array.isArray(list) ? list.map(String) : undefined
  } catch {
    return undefined
  }
}

/**
 * Remembers whom a form was sent with, one account or several joined by ",", for the pickers to offer first next time.
 * Five entries are kept, each as it was given until the next time.
 */
export function setLocalHistory(key: string, names?: string | null) {
  if (!split(names).length) return
  const known = split(getLocalKey(key)?.join(','))
  savePreference(key, JSON.stringify(Array.from(new Set([names, ...known])).slice(0, 5)))
}
