/*
 * Checks the list of recent names against a store that is a plain `Map`, emptied before each test
 * so that no case sees the names of another.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { getLocalKey, setLocalHistory } from './recent'

/**
 * `vi.mock` is moved above the imports, so the map that its factory uses has to be created by
 * `vi.hoisted`.
 */
const kept = vi.hoisted(() => new Map<string, unknown>())
vi.mock('@/platform/store', () => ({
  store: { get: (key: string) => kept.get(key), set: (key: string, value: unknown) => kept.set(key, value) },
}))

beforeEach(() => kept.clear())

test.each([
  ['a new one comes first, the sixth goes', 'abcde', ['f'], ['f', 'a', 'b', 'c', 'd']],
  ['a known one moves to the front', 'abcde', ['c'], ['c', 'a', 'b', 'd', 'e']],
  ['a group stays together', 'abcde', ['x,y'], ['x,y', 'a', 'b', 'c', 'd']],
  ['until the next time', 'abcde', ['x,y', 'z'], ['z', 'x', 'y', 'a', 'b']],
  ['nobody is not remembered', 'ab', [''], ['a', 'b']],
])('%s', (_, before, added, after) => {
  // The latest name comes first, so "abcde" is entered from "e" to "a".
  for (const name of before.split('').reverse()) setLocalHistory('key', name)
  for (const names of added) setLocalHistory('key', names)
  expect(getLocalKey('key')).toEqual(after)
})

test.each(['a,b', '{}', '[', '7'])('what is no list counts as none: %s', (text) => {
  kept.set('key', text)
  expect(getLocalKey('key')).toBeUndefined()
})
