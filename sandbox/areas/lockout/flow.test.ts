/*
 * Checks the lock-out flow against the seeded store. The first test runs the client's own warnings
 * over every record and its runs; the second unlocks a record through real requests and watches
 * its points. The second needs a seeded record in state 8 with two points and both kinds of
 * halves.
 */
import { expect, test } from 'vitest'
import { warningsOf } from '@/areas/lockout/warnings'
import { ask } from '../../ask'
import { lockouts, pointsOf, runs } from './store'

test('ordinary steps, whatever state they lead to, warn of nothing', () => {
  const user = { username: '1002', realname: '周建国' }
  for (const record of lockouts.rows) {
    const points = pointsOf(record.id)
    // The leading undefined tests the record by itself, without a trial run.
    for (const run of [undefined, ...runs.rows.filter(({ mainId }) => mainId === record.id)]) {
      expect(warningsOf({ user, record, run, points }), record.equipment!).toEqual([])
    }
  }
})

test('the end of one half of the unlocking closes no point again', async () => {
  const { id: mainId } = lockouts.rows.find(({ recordStatus }) => recordStatus === '8')!
  const points = pointsOf(mainId)
  const statuses = () => pointsOf(mainId).map(({ lockStatus }) => lockStatus)
  for (const point of points) {
    const proof = { unlockTime: '2026-12-26 09:00:00', unlockPhoto: '/a.jpg', unlockSign: '/s.png' }
    await ask('1004', 'POST /el/energyLockDtl/listingUnlock', { ...point, ...proof })
  }
  for (const overhaulType of ['1', '2']) {
    const answer = await ask('1004', 'POST /el/energyLockOperation/addUnlockRecord', { mainId, overhaulType })
    // Entering state 8 sets points to '3', so a repeated entry after the first half would show up
    // here.
    expect([answer, ...statuses()]).toEqual([null, '4', '4'])
  }
  // Only when both halves have ended may the record leave state 8.
  expect(lockouts.need(mainId).recordStatus).toBe('9')
})
