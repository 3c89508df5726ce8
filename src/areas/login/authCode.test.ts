/*
 * Checks which code is found in an address, and that a broken or unrelated address gives an empty
 * text rather than an error.
 */
import { expect, test } from 'vitest'
import { findAuthCode } from './authCode'

// A name counts only right after ?, & or #, so `zipcode=430080` does not pass for a code.
test.each([
  ['https://app/?code=abc&state=app', 'abc'],
  ['https://app/?code=abc#/pages/index', 'abc'],
  ['https://app/#code=abc', 'abc'],
  ['https://app/?authCode=xyz', 'xyz'],
  ['https://app/?authCode=xyz&code=abc', 'abc'],
  ['https://app/?code=a%2Bb', 'a+b'],
  ['https://login/?redirect=https%3A%2F%2Fapp%2F%3Fcode%3Dabc', 'abc'],
  ['https://login/?redirect=%E0%A4%A', ''],
  ['https://login/?response_type=code', ''],
  ['https://login/?zipcode=430080', ''],
])('the code of %s', (address, code) => {
  expect(findAuthCode(address)).toBe(code)
})
