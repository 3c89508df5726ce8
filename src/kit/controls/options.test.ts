import { expect, test } from 'vitest'
import { sameCode } from '@/kit/texts'
import type { Option } from '@/kit/types'
import { chosenOf, toggled } from './options'
import { loadRegions, regionPath } from './regions'

const offered: Option[] = [
  [1, '火灾'],
  ['2', '爆炸'],
  ['12', '触电'],
]

test.each([
  ['', '2', '2'],
  [null, 1, '1'],
  ['12,1', '2', '1,2,12'],
  ['1,2', 1, '2'],
  ['12', '12', ''],
  ['1,gone', '2', '1,2'],
])('of "%s", a tap on %s leaves "%s"', (before, code, after) => expect(toggled(offered, before, code)).toBe(after))

test('codes are compared whole, numbers and texts alike', () => {
  expect(chosenOf(offered, '12,1').map(([, text]) => text)).toEqual(['火灾', '触电'])
  expect(chosenOf(offered, undefined)).toEqual([])
})

test.each([
  [1, '1', true],
  [null, undefined, true],
  [0, '', false],
  ['', null, false],
])('%j and %j are the same code: %s', (one, other, same) => expect(sameCode(one, other)).toBe(same))

test('a district is told with its city and province', async () => {
  const all = await loadRegions()
  const told = (code: string) => regionPath(all, code).map(({ text }) => text)
  expect(told('370102')).toEqual(['山东省', '济南市', '历下区'])
  expect(told('110101')).toEqual(['北京市', '北京市', '东城区'])
  expect(told('370199')).toEqual([])
})
