import { shallowRef } from 'vue'
import { store } from '@/platform/store'
import { readPoints } from '../situation'

/** A padlock that this phone has opened, or found open, at a point where everybody else still takes it for shut. */
export interface OpenPadlock {
  name: string
  recordId: string
  equipmentCode?: string | null
  equipment?: string | null
  pointId: string
  energyName?: string | null
  /** The photo of the point's last unlock before: a new one shows that this opening was noted. */
  unlockPhoto?: string | null
}

const KEY = 'openPadlocks'

/** Also in memory, in case the device's store is full. They belong to the phone, whoever uses it. */
let kept: OpenPadlock[] | undefined
const all = () => (kept ??= store.get<OpenPadlock[]>(KEY) ?? [])

/** Those that nobody is working on: the people are reminded of them. */
export const leftOpen = shallowRef<OpenPadlock[]>([])

export function remind() {
  leftOpen.value = all()
  leftOpen.value.forEach(forgetIfNoted)
}

/** A colleague may have noted the opening since, or this phone's own submit has arrived without an answer. */
async function forgetIfNoted({ name, recordId, equipmentCode, pointId, unlockPhoto }: OpenPadlock) {
  const points = await readPoints({ id: recordId, equipmentCode }).catch(() => [])
  const point = points.find(({ id }) => id === pointId)
  if (point && (point.unlockPhoto ?? '') !== (unlockPhoto ?? '')) forgetOpen(name)
}

export function noteOpen(padlock: OpenPadlock) {
  kept = [...all().filter(({ name }) => name !== padlock.name), padlock]
  store.set(KEY, kept)
}

/** The opening was noted, or the padlock was read as shut. */
export function forgetOpen(padlockName?: string | null) {
  if (!all().some(({ name }) => name === padlockName)) return
  kept = all().filter(({ name }) => name !== padlockName)
  store.set(KEY, kept)
  leftOpen.value = leftOpen.value.filter(({ name }) => name !== padlockName)
}

export const isKnownOpen = (padlockName?: string | null) => all().some(({ name }) => name === padlockName)
