/*
 * Checks how a keeper's count is reconciled with a record that may have changed meanwhile: whether
 * an unanswered save arrived, and which fields stay his when the record is newer.
 */
import { expect, test } from 'vitest'
import { countArrived, countingOf, countOver, type Count } from './supplies'

const four: Count = { suppliseCount: '4', countUnit: null }
const three: Count = { suppliseCount: '3', countUnit: '' }

// True needs the record to hold the count, where a number 3 equals "3" and null equals an empty
// unit. Undefined means that the record cannot tell.
test.each<[string, Count | undefined, Count, boolean | undefined]>([
  ['the record has changed to the count', four, { suppliseCount: 3 as never, countUnit: null }, true],
  ['the record is as it was', four, four, false],
  ['somebody else has changed it otherwise', four, { ...three, countUnit: '箱' }, false],
  ['the count changed nothing', three, three, undefined],
  ['the record before it is not known', undefined, three, undefined],
])('a count without an answer, where %s', (_, before, now, arrived) => {
  expect(countArrived(three, before, now)).toBe(arrived)
})

test('a field that the keeper has changed stays his own until it is saved, though he types the old value again', () => {
  // He began at "4" and typed "5" while the record became "3"; typing "4" again must not bring
  // back "3".
  const tried = countOver(three, { ...countingOf(four), suppliseCount: '5' })
  expect(countOver(three, { ...tried, suppliseCount: '4' })).toMatchObject({ suppliseCount: '4', countUnit: '' })
})

test('a chosen workshop goes with its own name, though the one before had the same', () => {
  // Both workshops share a name, so comparing names alone would pair id "2" with the record's
  // "高炉车间".
  const repair = (belongsOrgDetail: string): Count => ({ belongsOrgDetail, belongOrgDetailName: '检修车间' })
  const moved: Count = { belongsOrgDetail: '3', belongOrgDetailName: '高炉车间' }
  expect(countOver(moved, { ...countingOf(repair('1')), ...repair('2') })).toMatchObject(repair('2'))
})
