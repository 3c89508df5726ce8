/*
 * Checks the remembered people of each form through the real store: their order, the limit of
 * five, what signing out removes, and unreadable entries.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { store } from '@/platform/store'
import { Logout } from '@/service/session'
import { getLocalKey, setLocalHistory } from './recent'

beforeEach(() => localStorage.clear())

test.each([
  ['a new one comes first, the sixth goes', 'abcde', ['f'], ['f', 'a', 'b', 'c', 'd']],
  ['a known one moves to the front', 'abcde', ['c'], ['c', 'a', 'b', 'd', 'e']],
  ['a group stays together', 'abcde', ['x,y'], ['x,y', 'a', 'b', 'c', 'd']],
  ['until the next time', 'abcde', ['x,y', 'z'], ['z', 'x', 'y', 'a', 'b']],
  ['nobody is not remembered', 'ab', [''], ['a', 'b']],
])('%s', (_, before, added, after) => {
  // Each name goes to the front, so they are stored backwards to make the list read a to e.
  for (const name of before.split('').reverse()) setLocalHistory('key', name)
  for (const names of added) setLocalHistory('key', names)
  expect(getLocalKey('key')).toEqual(after)
})

test('the picks of every form outlast an expired session, and no sign-out', async () => {
  vi.stubGlobal('fetch', () => Promise.resolve(new Response('{}')))
  const forms = ['report', 'leave']
  for (const key of forms) setLocalHistory(key, '1002')
  await Logout({ expired: true })
  expect(forms.map(getLocalKey)).toEqual([['1002'], ['1002']])
  await Logout()
  expect(forms.map(getLocalKey)).toEqual([undefined, undefined])
})

// `{}` and `7` parse but are no arrays, while `a,b` and `[` make the parser throw; both ways end
// in undefined.
test.each(['a,b', '{}', '[', '7'])('what is no list counts as none: %s', (text) => {
  store.set('key', text)
  expect(getLocalKey('key')).toBeUndefined()
})
