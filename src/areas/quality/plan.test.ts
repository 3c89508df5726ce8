/*
 * Follows a rectification plan between the stored record and its form: `planOf` fills the form,
 * `toRecord` builds what is sent. It covers a plan from an item, one from nothing and one that was
 * returned.
 */
import { expect, test } from 'vitest'
import type { PickedUser } from '@/kit/pickers/people'
import { planOf, toRecord } from './plan'
import type { RectificationRecord } from './records'

const fields = { problemDescription: '漏测', measure: '补测', scenePicUrl: '/a.jpg' }
const plan = { ...fields, type: '3', rectifyPersonList: [{ username: '1002' } as PickedUser] }
const sent = { ...fields, type: '3', rectifyUserName: '1002', terminal: 2 }

test('a plan names the item that it comes of, or none', () => {
  const item = { id: '17', checkType: '工艺质量', checkContent: '每炉测温', status: 1 }
  expect(toRecord(plan, { item })).toEqual({
    ...sent,
    checkTaskId: '17',
    checkType: '工艺质量',
    checkContent: '每炉测温',
  })
  // The empty type falls back to that of the record, and there is none. `toEqual` passes over keys
  // that are undefined, so `checkType` and `checkContent` need no mention.
  expect(toRecord({ ...plan, type: '' }, {})).toEqual({ ...sent, type: undefined, checkTaskId: '' })
})

test('a returned record without a type goes back without one', () => {
  const record = { ...fields, id: '9', type: null, rectifyUserName: '1005' } as RectificationRecord
  expect(toRecord(planOf(record), { record }).type).toBeNull()
})

test('a returned record shows all its people, and goes out whole, as edited, with the first', () => {
  const people = { rectifyUserName: '1005,1002', rectifyUserRealName: '赵海涛' }
  const record = { ...fields, ...people, id: '9', checkTaskId: '17', type: '4', terminal: 1 } as RectificationRecord
  const again = planOf(record)
  // Two accounts but one name: the second position has no name and shows '无'.
  expect(again.rectifyPersonList.map(({ realname }) => realname)).toEqual(['赵海涛', '无'])
  // The stored record is spread first, so the edited measure and the new `terminal` replace its
  // values.
  expect(toRecord({ ...again, measure: '重测' }, { record })).toEqual({
    ...record,
    measure: '重测',
    rectifyUserName: '1005',
    terminal: 2,
  })
})
