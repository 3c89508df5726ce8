/*
 * Sends permit calls as various users and checks both the answer and what the store then holds. A
 * refusal comes back as its text, so the tests look for words in the answer instead of catching an
 * error.
 */
import { beforeEach, expect, it } from 'vitest'
import { reset } from '../..'
import { ask } from '../../ask'
import { measuresOf, permits } from './store'
import { seededPermit } from './seed'

beforeEach(reset)

/**
 * Its wording has to differ from the seeded measures, since `editPermit` compares nothing but the
 * wording.
 */
const one = [{ serial: 9, measure: '已接地', other: 0 }]

it.each([
  ['its writer', '1011'],
  ['an approver whose turn has not come', '1003'],
])('lets %s set no measures on a ticket', async (_, username) => {
  const id = seededPermit('fire', 'pj', 'running')
  const before = measuresOf(id)
  // The key `license_no` is what makes this a ticket and leads it to `setMeasures`.
  expect(await ask(username, 'POST /dw/fireLicense/editRecord', { id, license_no: '', measures: one })).toContain(
    '只有当前审批人',
  )
  expect(measuresOf(id)).toEqual(before)
})

it('lets the writer mend a running permit of a firm, but not undo its measures that way', async () => {
  const id = seededPermit('fire', 'pj', 'running')
  const before = measuresOf(id)
  const edit = (measures: object[]) =>
    ask('1011', 'POST /dw/fireLicense/editRecord', { id, guardianName: '马俊', measures })
  expect(await edit(one)).toContain('只有当前审批人')
  // The same wording sent back is no change, so the new guardian gets through.
  await edit(before)
  expect(permits.need(id).guardianName).toBe('马俊')
  expect(measuresOf(id)).toEqual(before)
})

it('keeps what the approvers have signed when the site changes a permit', async () => {
  const id = seededPermit('fire', 'tx', 'approved')
  const before = measuresOf(id)
  await ask('1005', 'POST /dw/fireLicense/editRecord', {
    id,
    guardianName: '马俊',
    workLevel: '0',
    bpmStatus: '1',
    measures: one,
  })
  // `workLevel` was signed and `bpmStatus` is never taken from a client, so only the guardian
  // changes.
  expect(permits.need(id)).toMatchObject({ guardianName: '马俊', workLevel: '1', bpmStatus: '3' })
  expect(measuresOf(id)).toEqual(before)
})

it('takes a number once, and a permit only from those who may write it', async () => {
  const add = async (username: string, company: string) =>
    ask(username, 'POST /dw/digWork/addRecord', { company, licenseNo: 'DI-1' })
  expect(await add('1002', 'pj')).toContain('权限')
  expect(await ask('1002', 'POST /dw/digWork/addRecord', { company: 'tx' })).toContain('作业编号')
  // The number is still free, because the attempt for "pj" failed on the right before anything was
  // kept.
  await add('1002', 'tx')
  expect(await add('1002', 'tx')).toContain('已存在')
})
