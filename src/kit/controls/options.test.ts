/*
 * Pins how codes are toggled in a joined text, compared across types, and looked up among regions.
 */
import { expect, test } from 'vitest'
import { sameCode } from '@/kit/texts'
import { toggled } from './options'
import { loadRegions, regionPath } from './regions'

// Whole codes are compared as strings: 2 is not found inside "12,1", and the number 12 matches
// "12".
test.each([
  ['', '2', '2'],
  [null, 1, '1'],
  ['12,1', '2', '12,1,2'],
  ['1,2', 1, '2'],
  [12, '12', ''],
  ['1,gone', '2', '1,gone,2'],
  ['火灾, 触电', '触电', '火灾'],
])('of "%s", a tap on %s leaves "%s"', (before, code, after) => expect(toggled(before, code)).toBe(after))

test.each([
  [1, '1', true],
  [null, undefined, true],
  [0, '', false],
  ['', null, false],
])('%j and %j are the same code: %s', (one, other, same) => expect(sameCode(one, other)).toBe(same))

// 370199 has a known province and city but no district, so its path is empty.
test('a district is told with its city and province', async () => {
  const all = await loadRegions()
  const told = (code: string) => regionPath(all, code).map(({ text }) => text)
  expect(told('370102')).toEqual(['山东省', '济南市', '历下区'])
  expect(told('110101')).toEqual(['北京市', '北京市', '东城区'])
  expect(told('370199')).toEqual([])
})
