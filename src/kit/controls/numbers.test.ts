/*
 * Runs raw typing through toNumber, then strips the unfinished end with finished, which leaves
 * nothing of "-.".
 */
import { expect, test } from 'vitest'
import { finished, toNumber } from './numbers'

test.each([
  ['1.2.3-4--', '1.234', '1.234'],
  ['--5', '-5', '-5'],
  ['－１２。５元', '-12.5', '-12.5'],
  ['3.', '3.', '3'],
  ['-.', '-.', ''],
])('%s stands as %s, and is left as %s', (typed, shown, left) => {
  expect(toNumber(typed)).toBe(shown)
  expect(finished(shown)).toBe(left)
})
