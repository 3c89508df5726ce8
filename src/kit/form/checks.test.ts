/*
 * Runs both patterns over tables whose rejected rows each break the form in one place.
 */
import { expect, test } from 'vitest'
import { isIdentityCode, isMobile } from './checks'

test.each([
  ['13800001001', true],
  ['19912345678', true],
  ['12800001001', false],
  ['1380000100', false],
  ['138000010011', false],
])('mobile number %s: %s', (text, expected) => expect(isMobile(text)).toBe(expected))

// Month 13, days 32 and 00 and the year 1785 fail by the pattern alone; a small x passes at the
// end.
test.each([
  ['420106198501012345', true],
  ['42010619850131234x', true],
  ['42010619850101234', false],
  ['4201061985010123456', false],
  ['420106198513012345', false],
  ['420106198501322345', false],
  ['420106198501002345', false],
  ['42010619850101234A', false],
  ['420106178501012345', false],
  ['020106198501012345', false],
])('identity number %s: %s', (text, expected) => expect(isIdentityCode(text)).toBe(expected))
