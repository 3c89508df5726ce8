import { shallowReactive } from 'vue'
import { store } from '@/platform/store'
import { asText, DRAFTS, fromText } from '@/platform/unsent'
import { captureSession, sessionEpoch } from '@/service/http'

/** A copy in memory of all drafts written since the start, so that input survives when the device's store is full. */
const latest = shallowReactive(new Map<string, string>())

const stored = () => store.get<Record<string, string>>(DRAFTS) ?? {}

/** Whether the device keeps any whose name begins with this word. */
export const hasDrafts = (word: string) => Object.keys(stored()).some((name) => name.startsWith(`${word} `))

/** Input that stays on the device after its page is left or the app is closed. It is removed when its user signs out. */
export function draftOf<T extends object>(name: string) {
  const isSameSession = captureSession()
  const key = `${sessionEpoch.number} ${name}`
  const read = () => latest.get(key) ?? stored()[name]

  function write(text: string) {
    if (!isSameSession()) return
    latest.set(key, text)
    store.set(DRAFTS, { ...stored(), [name]: text || undefined })
  }

  return {
    exists: () => !!read(),
    get: () => fromText(read()) as T | undefined,
    set: (input: T) => write(asText(input)),
    remove: () => write(''),
  }
}
