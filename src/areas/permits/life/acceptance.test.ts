/*
 * Pins what acceptanceRequest sends for work of code 3, which carries checks, and of code 2, which
 * does not.
 */
import { expect, it } from 'vitest'
import { acceptanceRequest } from './acceptance'

const kept = { acceptUserSign: '/signed.png', acceptOpinion: '', acceptDescription: '' }
const entered = { ...kept, acceptanceTime: '2026-12-26 16:30:00', checked: [7, 2], otherCheck: '地沟已复查' }

it('sends all seven checks of hot work, switched on or not', () => {
  const { list } = acceptanceRequest('9', '3', entered)
  // Serials 7 and 2 were ticked out of order; the flags follow the serials, at positions 6 and 1.
  expect(list!.map(({ executeFlag }) => executeFlag)).toEqual([0, 1, 0, 0, 0, 0, 1])
  expect(list![6]).toEqual({
    serial: 7,
    projectText: '地沟已复查',
    executeFlag: 1,
    other: 1,
    mainId: '9',
    workType: '3',
  })
})

it('sends other work without checks, and the time without seconds', () => {
  // The whole object is compared, so checked and otherCheck must not slip through either.
  expect(acceptanceRequest('9', '2', entered)).toEqual({
    ...kept,
    id: '9',
    workType: '2',
    acceptanceTime: '2026-12-26 16:30',
  })
})
