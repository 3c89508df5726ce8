/*
 * Checks that a move is judged by a situation that is really fresh, and that a request without an
 * answer is looked up correctly. Fake timers let each scripted read take as long as its case says,
 * and http.post is replaced so that the tests can see whether anything was sent.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Loaded } from '@/kit/record/useLoaded'
import { http } from '@/service/http'
import { CHANGED, guarded, stillHolds } from './guarded'
import { stepMove } from './moves'
import type { LockoutRecord } from './records'
import type { Situation } from './situation'

const situation = (record: Partial<LockoutRecord>): Situation => ({
  user: { username: 'u', realname: '张伟' },
  record: { id: 'record', currentHandler: 'u,v', ...record },
  points: [],
})

const due = situation({ recordStatus: '5' })
const takenByOther = situation({ recordStatus: '6', agreeListingUser: '马俊' })
const move = stepMove('同意挂牌', due)

/** Each read takes its seconds and returns its situation. */
function reads(...all: [seconds: number, Situation][]) {
  async function read() {
    // A script is used up read by read, and a read beyond its end throws. So a test also fails if
    // more reads happen than it lists.
    const [seconds, now] = all.shift()!
    vi.advanceTimersByTime(seconds * 1000)
    return now
  }
  return { read } as Loaded<Situation>
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(http, 'post').mockResolvedValue({ success: true } as never)
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('nothing is sent or opened on a read that stalled while a colleague took the step', async () => {
  // Made anew for each use, since a script serves once: 20 seconds for a state that is out of date
  // by then, then the colleague's step.
  const stalled = () => reads([20, due], [1, takenByOther])
  expect(await guarded(stalled(), () => move).send(undefined)).toMatchObject({ success: false, message: CHANGED })
  expect(http.post).not.toHaveBeenCalled()
  expect(await stillHolds(stalled(), move.may)).toBe(false)
})

test('a network that is always slow gets its step through', async () => {
  await guarded(reads([8, due], [8, due]), () => move).send(undefined)
  expect(http.post).toHaveBeenCalledOnce()
})

test.for<[string, Situation, unknown]>([
  ['is still due', due, false],
  ['the user has taken', situation({ recordStatus: '6', agreeListingUser: '张伟' }), true],
  ['a colleague has taken', takenByOther, { refused: CHANGED }],
])('the look-up of a step that %s', async ([, now, found]) => {
  // The look-up reads just once, so one entry is enough.
  expect(await guarded(reads([0, now]), () => move).hasArrived(undefined)).toEqual(found)
})
