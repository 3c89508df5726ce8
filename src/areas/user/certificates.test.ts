/*
 * Checks which work type and item are preselected from the category tree, and which dates the form
 * of a renewal starts with.
 */
import { expect, test } from 'vitest'
import type { Certificate } from '@/areas/persons/records'
import { defaultKind, renewalOf } from './certificates'
import type { CertTypeNode } from './records'

const node = (typeName: string, ...child: CertTypeNode[]): CertTypeNode => ({ typeName, child })
/**
 * A category is found by position, type '1' being the first node. Type '4' lies beyond this tree,
 * and a null child counts as no items, so both yield '' instead of failing.
 */
const tree = [
  node('特种作业', node('电工', node('高压'), node('低压')), node('焊接', node('熔化焊'))),
  node('特种设备作业', { typeName: '叉车', child: null }),
]

test.each([
  ['1', undefined, '电工', '高压'],
  ['1', '焊接', '焊接', '熔化焊'],
  ['2', undefined, '叉车', ''],
  ['4', undefined, '', ''],
])('below category %s and work type %s stand "%s" and "%s"', (type, chosen, workType, workItem) =>
  expect(defaultKind(tree, type, chosen)).toEqual({ type, workType, workItem }),
)

test('a renewal asks for the next review anew, and knows the first issue by the start of validity', () => {
  const stored = { id: '1', licenseDate: '2020-05-01', reviewDate: '2023-05-01' } as Certificate
  // A partial match, because renewalOf also adds names of category and state.
  expect(renewalOf(stored)).toMatchObject({ ...stored, firstDate: '2020-05-01', reviewDate: '' })
  expect(renewalOf({ ...stored, firstDate: '2014-05-01' }).firstDate).toBe('2014-05-01')
})
