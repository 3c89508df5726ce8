/*
 * Checks when `discover` really starts a scan, with the plugin mocked and the clock faked. Each
 * mocked start notes its second in `starts`. The tests move time with `pass` and then compare
 * those notes.
 */
import { BleClient } from '@capacitor-community/bluetooth-le'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

vi.mock('@capacitor-community/bluetooth-le', () => ({
  BleClient: { disableQueue: vi.fn(), isEnabled: async () => true, requestLEScan: vi.fn(), stopLEScan: async () => {} },
}))
vi.mock('./system', () => ({ platform: 'android' }))

const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)
let discover: (typeof import('./bluetooth'))['discover']
let starts: number[]

beforeEach(async () => {
  vi.useFakeTimers()
  // The scan times and the queue live in the module, so each test needs a fresh copy.
  vi.resetModules()
  ;({ discover } = await import('./bluetooth'))
  starts = []
  vi.mocked(BleClient.requestLEScan).mockImplementation(async () => void starts.push(Date.now() / 1000))
})
afterEach(() => void vi.useRealTimers())

test('searches that are started and stopped without rest never start a sixth scan within 30 s', async () => {
  let stop!: AbortController
  for (let searches = 0; searches < 8; searches++) {
    stop?.abort()
    stop = new AbortController()
    void discover(() => {}, stop.signal)
    await pass(1)
  }
  expect(starts).toHaveLength(5)
  // The sixth start waits until 31 s after the first; by then only the last search isn't aborted.
  await pass(30)
  expect(starts).toHaveLength(6)
  expect(starts[5]! - starts[0]!).toBeGreaterThan(30)
})

test('a search that is asked for again goes on, and later starts anew: Bluetooth may have been off meanwhile', async () => {
  const { signal } = new AbortController()
  const counts = []
  // Asks at 0, 5 and 11 s: only the second falls within 10 s of the start.
  for (const seconds of [0, 5, 6]) {
    await pass(seconds)
    await discover(() => {}, signal)
    counts.push(starts.length)
  }
  expect(counts).toEqual([1, 1, 2])
})
