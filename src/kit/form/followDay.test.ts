/*
 * Moves a fake clock over midnight and checks which of a form's fields followDay renews and which
 * it leaves.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { nextTick, reactive, ref } from 'vue'
import { now, today } from '@/kit/dates'
import { followDay, keepDay } from './followDay'

/**
 * The mock's factory puts its ref in here, so the test moves the very day that followDay watches.
 */
const day = vi.hoisted(() => ({ value: {} as { value: string } }))
vi.mock('@/host/page', () => (day.value = ref('')) && { day: day.value })

afterEach(() => void vi.useRealTimers())

const start = () => ({ found: today(), month: today().slice(0, 7), locked: now(), place: '' })
type Entered = ReturnType<typeof start>

test.each<[what: string, enter: (data: Entered) => void, after: Partial<Entered>]>([
  ['today and this month follow', () => {}, { found: '2026-04-01', month: '2026-04' }],
  ['a chosen day stays', (data) => (data.found = '2026-03-30'), { found: '2026-03-30', month: '2026-04' }],
  ['so does today, once it was chosen', (data) => keepDay(data, 'found'), { found: '2026-03-31', month: '2026-04' }],
  ['a time tells when something was done', () => {}, { locked: '2026-03-31 23:50:00' }],
  ['what was typed is no day', (data) => (data.place = '2026-03-31'), { place: '2026-03-31' }],
])('over midnight: %s', async (_what, enter, after) => {
  // Months count from zero: 2 is March, 3 is April.
  vi.useFakeTimers({ now: new Date(2026, 2, 31, 23, 50) })
  const data = reactive(start())
  followDay(data, start)
  enter(data)
  vi.setSystemTime(new Date(2026, 3, 1, 0, 10))
  day.value.value = today()
  await nextTick()
  expect(data).toMatchObject(after)
  // Without going back to empty, the next case would set the same day again and no watcher would
  // run.
  day.value.value = ''
})
