/*
 * Checks which ways of handling a record's two statuses, option type and supervision id allow,
 * which way a task begins with, and what a rectification sends.
 */
import { expect, test } from 'vitest'
import type { PickedUser } from '@/kit/pickers/people'
import type { User } from '@/service/records'
import { firstWay, ways, waysFor, type TroubleHandling } from './handling'

const at = (hiddenTroubleStatus: string, rectifyStatus: string, optionType = '1', tpmMajorHiddenTroubleId = '') => ({
  hiddenTroubleStatus,
  rectifyStatus,
  optionType,
  tpmMajorHiddenTroubleId,
})

// Each row gives the state, the texts in the order of `ways`, and the first way's number. That
// order is not numeric: 作废 is 3 but stands last.
test.each([
  ['open', at('01', '01'), '整改 流转 作废', 1],
  ['found by a supervision', at('01', '01', '1', '77'), '整改 流转', 1],
  ['rectified by its finder', at('01', '01', '2'), '整改', 1],
  ['late', at('01', '03'), '整改 流转 作废', 1],
  ['late with its finder', at('01', '03', '2'), '整改', 1],
  ['refused', at('03', '01'), '整改 流转 作废', 1],
  ['refused and late', at('03', '03'), '整改 流转 作废', 1],
  ['rectified', at('02', '02'), '验收', 4],
  ['settled', at('04', '02'), '', 1],
])('offers what fits a hidden trouble that is %s', (_, of, offered, first) => {
  expect(
    waysFor(of)
      .map(({ text }) => text)
      .join(' '),
  ).toBe(offered)
  // A settled record still gets 1, though `waysFor` offers nothing, so the number alone doesn't
  // prove that the way is allowed.
  expect(firstWay(of)).toBe(first)
})

test('sends accept persons only where somebody rectifies alone', () => {
  // Relies on 整改 standing first in `ways`.
  const [rectify] = ways
  const form = { acceptPersonList: [{ username: '1001' }, { username: '1003' }] as PickedUser[] } as TroubleHandling
  const me = { id: '9', username: '1002' } as User
  expect(rectify!.body(form, me, true)).toMatchObject({ userNames: '1001,1003', rectifyRealPersonName: '1002' })
  // The form still holds both people here; `alone` decides, not whether the list is filled.
  expect(rectify!.body(form, me, false)).toMatchObject({ userNames: '' })
})
