/*
 * Checks that personOfCode keeps all digits of a long userId, and tells foreign codes ('') from
 * plain text (undefined).
 */
import { expect, test } from 'vitest'
import { personOfCode } from './lookUp'

test.each([
  ['{"userId":1700000000000000001}', '1700000000000000001'],
  ['https://host/#/x?a=1&userId=9', '9'],
  ['{"type":"unified","key":"5"}', ''],
  ['null', ''],
  ['x?recordId=5', ''],
  ['AB12', undefined],
])('the code %s names %s', (text, id) => expect(personOfCode(text)).toBe(id))
