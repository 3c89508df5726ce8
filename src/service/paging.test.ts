/*
 * Runs readWhole over a made-up list of three pages with one row each.
 */
import { expect, test } from 'vitest'
import { readWhole } from './paging'

test('a list is read to its last page, and fails as a whole where a page is refused', async () => {
  const read = (refused: number) =>
    readWhole(async ({ pageNo }) => ({
      success: pageNo !== refused,
      code: 200,
      message: '无权查看',
      result: { records: [pageNo], total: 3, pages: 3 },
    }))
  // Pages count from 1, so 0 refuses none.
  expect(await read(0)).toEqual([1, 2, 3])
  await expect(read(2)).rejects.toThrow('无权查看')
})
