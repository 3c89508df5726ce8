/*
 * Checks that only the first region is cut, and a bare street stays whole.
 */
import { expect, test } from 'vitest'
import { withoutRegion } from './location'

test.each([
  ['湖北省武汉市青山区', '武汉市青山区'],
  ['广西壮族自治区南宁市', '南宁市'],
  ['北京市东城区', '东城区'],
  ['工人大道', '工人大道'],
])('%s is told as %s', (address, short) => {
  expect(withoutRegion(address)).toBe(short)
})
