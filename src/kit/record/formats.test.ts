/*
 * Checks the file names made from joined paths: empty entries go, and a name over fifteen
 * characters keeps nine and its ending.
 */
import { expect, test } from 'vitest'
import { parseFileString } from './formats'

test.each([
  ['', []],
  ['/a/plan.pdf,,/b/photo.png', ['plan.pdf', 'photo.png']],
  ['/a/12345678901.pdf', ['12345678901.pdf']], // fifteen characters
  ['/a/高炉检修安全措施确认单.docx', ['高炉检修安全措施确.docx']],
])('names the files of "%s"', (text, names) => {
  expect(parseFileString(text).map(({ fileName }) => fileName)).toEqual(names)
})
