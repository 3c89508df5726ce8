import { expect, test } from 'vitest'
import { personOfCode, readAllPages } from './lookUp'

test.each([
  ['{"userId":1700000000000000001}', '1700000000000000001'],
  ['https://host/#/x?a=1&userId=9', '9'],
  ['{"type":"unified","key":"5"}', ''],
  ['null', ''],
  ['x?recordId=5', ''],
  ['AB12', undefined],
])('the code %s names %s', (text, id) => expect(personOfCode(text)).toBe(id))

test('a list is read to its last page, and fails as a whole where a page is refused', async () => {
  const read = (refused: number) =>
    readAllPages(async ({ pageNo }) => ({
      success: pageNo !== refused,
      code: 200,
      message: '',
      result: { records: [pageNo], total: 3, pages: 3 },
    }))
  expect(await read(0)).toMatchObject({ success: true, result: [1, 2, 3] })
  expect(await read(2)).toMatchObject({ success: false })
})
