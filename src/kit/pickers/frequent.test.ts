/*
 * Checks how choices are tallied and offered again, and how ticks behave, with a Map in place of
 * the phone's store. The helpers take names separated by spaces and give them back the same way,
 * so each expectation reads as one string.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { Logout } from '@/service/session'
import { countUse, frequentUsers } from './frequent'
import { inOrder, type Somebody } from './people'
import { useTicks } from '@/kit/list/ticks'

/**
 * `vi.mock` is moved above the imports, so the Map that its factory uses must be hoisted as well.
 */
const kept = vi.hoisted(() => new Map<string, unknown>())
vi.mock('@/platform/store', () => ({
  ACCESS_TOKEN: 'token',
  USER_INFO: 'user',
  store: {
    get: (key: string) => kept.get(key),
    set: (key: string, value: unknown) => kept.set(key, value),
    remove: (key: string) => kept.delete(key),
  },
}))
vi.mock('./pick', () => ({}))

beforeEach(() => kept.clear())

const KEY = 'choose_user_batch_frequent_users_v1'
const somebody = (username: string): Somebody => ({ username, realname: username, avatar: '', orgCodeTxt: '' })
const use = (names: string, at: number) => countUse(names.split(' ').filter(Boolean).map(somebody), at)
const names = (list: Somebody[]) => list.map(({ username }) => username).join(' ')
const stored = () => names(kept.get(KEY) as Somebody[])

test('keeps the ten most chosen, and offers the three last chosen of them', () => {
  for (let day = 1; day <= 3; day++) use('old', day)
  for (let day = 4; day <= 14; day++) use(`n${day}`, day)
  // Twelve people were used: `old` leads with three uses, the others tie at one and stand newest
  // first, so n5 and n4 drop out.
  expect(stored()).toBe('old n14 n13 n12 n11 n10 n9 n8 n7 n6')
  // `old` has the most uses but was last chosen on day 3, so it is not among the latest three.
  expect(names(frequentUsers())).toBe('n14 n13 n12')
})

test('lists people of one choice by number, then as they were chosen', () => {
  use('zhao 1005', 1)
  use('chen 1001', 1)
  // All four tie in count and time, so the order is that of object keys: whole numbers ascending,
  // then names as they were added.
  expect(stored()).toBe('1001 1005 zhao chen')
  use('', 2)
  kept.set(KEY, 'no list')
  expect(frequentUsers()).toEqual([])
  use('1002', 3)
  expect(stored()).toBe('1002')
})

test('whoever signs in next finds none of them', async () => {
  vi.stubGlobal('fetch', () => Promise.resolve(new Response('{}')))
  use('1002', 1)
  await Logout()
  expect(frequentUsers()).toEqual([])
})

// The last tap repeats a ticked name: it unticks `b` in the first two cases and changes nothing in
// the third.
test.each([
  ['several', { many: true }, 'b 10 9 a', 'b', '9 10 a'],
  ['one, which can be taken back', { many: false, free: true }, 'a b', 'b', ''],
  ['one, which only another replaces', { many: false }, 'a b', 'b', 'b'],
])('ticks %s', (_, how, tapped, again, left) => {
  const ticks = useTicks<Somebody>(({ username }) => username, how)
  for (const name of tapped.split(' ')) ticks.tap(somebody(name))
  ticks.tap(somebody(again))
  expect(names(inOrder(ticks.chosen))).toBe(left)
})
