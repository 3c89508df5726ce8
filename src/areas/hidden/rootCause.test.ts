/*
 * Checks that a tenant id matches only as a whole, whether it comes as text, number or list.
 */
import { expect, test } from 'vitest'
import { isOfTenant } from './rootCause'

test.each<[unknown, boolean]>([
  ['11', true],
  [11, true],
  [[3, '11'], true],
  ['[3, 11]', true],
  ['111', false],
  ['1,1', false],
  ['', false],
  [undefined, false],
])('finds tenant 11 in %j: %s', (ids, found) => expect(isOfTenant('11', ids)).toBe(found))
