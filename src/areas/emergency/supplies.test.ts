import { expect, test } from 'vitest'
import { countArrived, type Count } from './supplies'

const four: Count = { suppliseCount: '4', countUnit: null }
const three: Count = { suppliseCount: '3', countUnit: '' }

test.each<[string, Count | undefined, Count, boolean | undefined]>([
  ['the record has changed to the count', four, { suppliseCount: 3 as never, countUnit: null }, true],
  ['the record is as it was', four, four, false],
  ['somebody else has changed it otherwise', four, { ...three, countUnit: '箱' }, false],
  ['the count changed nothing', three, three, undefined],
  ['the record before it is not known', undefined, three, undefined],
])('a count without an answer, where %s', (_, before, now, arrived) => {
  expect(countArrived(three, before, now)).toBe(arrived)
})
