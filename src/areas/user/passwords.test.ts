/*
 * Checks the password rule against whole passwords, then against each keyboard mark alone.
 */
import { expect, test } from 'vitest'
import { isGoodPassword } from './passwords'

test.each([
  ['abcde1!x', true],
  ['ABCDE1!X', true],
  ['abcdefghijklmn1~', true],
  ['abcd1!x', false],
  ['abcdefghijklmno1~', false],
  ['abcd1234', false],
  ['1234!@#$', false],
  ['abcd!@#$', false],
  ['abcd 12!', false],
  ['abcd12!密', false],
  ['abcd123！', false],
  ['abcd123!\n', false],
  ['', false],
])('the password %j is good: %s', (password, good) => expect(isGoodPassword(password)).toBe(good))

test('every punctuation mark of the keyboard counts as a special character, except two', () => {
  // Codes 33 to 126 are the 94 visible ASCII characters; without letters and digits 32 marks
  // remain.
  const marks = Array.from({ length: 94 }, (_, at) => String.fromCharCode(33 + at)).filter((one) => /[\W_]/.test(one))
  // The prefix brings seven characters, so the mark is both the eighth and the only special one.
  expect(marks.filter((mark) => !isGoodPassword(`abcd123${mark}`))).toEqual(['\\', '|'])
})
