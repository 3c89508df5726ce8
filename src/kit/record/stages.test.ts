/*
 * Checks how `stepsOf` judges a record with two stages, and what it tells of each. The states come
 * as four: the start, both stages and the end.
 */
import { expect, test } from 'vitest'
import { stepsOf, type Stage } from './stages'

interface Lock {
  lockUser?: string
  lockTime?: string
  startUser?: string
  startTime?: string
}

/**
 * The first stage is done once it has a person. The second has its own test: '甲' alone gives
 * undefined, which means under way, and no person gives false.
 */
const stages: Stage<Lock>[] = [
  ['上锁', 'lockUser', 'lockTime'],
  ['开始解锁', 'startUser', 'startTime', { done: ({ startUser }) => (startUser === '甲' ? undefined : !!startUser) }],
]

const states = (of: Lock) => stepsOf(stages, of).map(({ state }) => state)

test('each stage is judged by itself, and the end by all of them', () => {
  expect(states({})).toEqual(['next', 'next', 'next', 'next'])
  // One stage that has begun is enough for the start to be done, whereas the end waits for both.
  expect(states({ startUser: '甲,乙' }), 'the second without the first').toEqual(['done', 'next', 'done', 'next'])
  expect(states({ lockUser: '丙', startUser: '甲' }), 'half of the second').toEqual(['done', 'done', 'now', 'next'])
  expect(states({ lockUser: '丙', startUser: '甲,乙' })).toEqual(['done', 'done', 'done', 'done'])
})

test('a stage tells who and when, as far as it is known', () => {
  const [, lock, start] = stepsOf<Lock>(stages, { lockUser: '丙', lockTime: '2026-12-26 09:30:00' })
  expect([lock!.lines, lock!.tag!.text]).toEqual([['丙', '2026-12-26 09:30:00'], '已完成'])
  expect([start!.lines, start!.tag!.text]).toEqual([[], '待完成'])
})
