/*
 * Takes values through an address and back, and checks that reading ids and JSON keeps each digit.
 */
import { expect, test } from 'vitest'
import { fromAddress, readId, readJson, toAddress } from './address'

test('values come back as they were given, whatever is in them', () => {
  const params = { url: 'https://a.b/?c=1&d=2#e', text: '50% 合格 & "好"', id: '1700000000001000003' }
  const { path, query } = fromAddress(toAddress('/pages/x', { ...params, gone: null, list: [1, 'a,b'] }))
  expect(path).toBe('/pages/x')
  expect(query).toEqual({ ...params, list: '[1,"a,b"]' })
})

test('an address may have a query already, and one that tells it apart', () => {
  // '0.734' has no "=", so it is dropped and adds no key to the query.
  expect(fromAddress(`${toAddress('/pages/x?a=1', { b: '2' })}&0.734`).query).toEqual({ a: '1', b: '2' })
})

test.each([
  ['"1700000000001000003"', '1700000000001000003'],
  ['1700000000001000003', '1700000000001000003'],
  ['42', '42'],
  ['A-7', 'A-7'],
  [undefined, ''],
])('the id %s is read as text', (text, id) => {
  expect(readId(text)).toBe(id)
})

test('JSON of any shape is read without throwing, and no long number is rounded', () => {
  // Digits inside a quoted text are matched together with their quotes, and the fraction as one
  // piece with its point, so neither is put in quotes; only the bare id is.
  expect(readJson('{"key":1700000000001000003,"text":"a 1700000000001000003 \\" b","n":0.30000000000000004}')).toEqual({
    key: '1700000000001000003',
    text: 'a 1700000000001000003 " b',
    n: 0.1 + 0.2,
  })
  expect(readJson('{broken')).toBeUndefined()
})
