import { isPhone } from './system'

/** The token of the session, and the user record as the server sent it. */
export const ACCESS_TOKEN = 'Access-Token'
export const USER_INFO = 'login_user_info'
/** Set while the session's password was found too weak and has not been changed. */
export const WEAK_PASSWORD = 'weakPassword'

interface Backing {
  read(key: string): string | null | undefined
  write(key: string, text: string): void
  drop(key: string): void
}

const browser: Backing = {
  read: (key) => localStorage.getItem(key),
  write: (key, text) => localStorage.setItem(key, text),
  drop: (key) => localStorage.removeItem(key),
}

let backing = browser

/** On a phone the system may clear a page's own storage, so the app's is used there, read once before the first page. */
export async function openStore() {
  if (!isPhone) return
  const { Preferences } = await import('@capacitor/preferences')
  const kept = new Map<string, string>()
  for (const key of (await Preferences.keys()).keys) kept.set(key, (await Preferences.get({ key })).value ?? '')
  backing = {
    read: (key) => kept.get(key),
    write: (key, value) => {
      kept.set(key, value)
      void Preferences.set({ key, value })
    },
    drop: (key) => {
      kept.delete(key)
      void Preferences.remove({ key })
    },
  }
}

/**
 * What the device keeps between starts. A value comes back with the type that it was written with. If the store is full
 * or blocked, a write is ignored and the app carries on.
 */
export const store = {
  get<T = string>(key: string): T | undefined {
    try {
      const text = backing.read(key)
      return text ? (JSON.parse(text) as T) : undefined
    } catch {
      return undefined
    }
  },
  set(key: string, value: unknown) {
    try {
      backing.write(key, JSON.stringify(value))
    } catch (error) {
      console.warn('Not kept on this device:', key, error instanceof Error ? error.name : '')
    }
  },
  remove(key: string) {
    try {
      backing.drop(key)
    } catch {
      // nothing was kept, so nothing is left
    }
  },
}
