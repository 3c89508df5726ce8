import { shallowReactive } from 'vue'
import { store } from '@/platform/store'
import { asText, DRAFTS, fromText } from '@/platform/unsent'
import { captureSession, sessionEpoch } from '@/service/http'

/** What was written since the app started: a full store costs the memory, never the input itself. */
const latest = shallowReactive(new Map<string, string>())

const stored = () => store.get<Record<string, string>>(DRAFTS) ?? {}

/** Input that stays on the device when its page is left or the app closed. It goes when its person does. */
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
