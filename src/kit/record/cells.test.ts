/*
 * Checks which rows of a record `cellsOf` shows and with what text: how empty values are replaced
 * or hidden, and how `show` leaves a row out. `told` reduces the cells to pairs of label and text.
 */
import { expect, test } from 'vitest'
import { cellsOf } from './cells'
import { asImages } from './formats'
import type { Row } from '@/kit/types'

interface Thing {
  count: number
  name: string
  photos?: string | null
}

const told = (rows: Row<Thing>[], of: Thing) => cellsOf(rows, of).map(({ label, content }) => [label, content.text])

test('nothing is empty, and nought is something', () => {
  const rows: Row<Thing>[] = [
    ['次数', 'count'],
    ['名称', 'name', { empty: '无' }],
    ['照片', 'photos', { as: asImages, empty: 'hide' }],
  ]
  expect(told(rows, { count: 0, name: '' })).toEqual([
    ['次数', '0'],
    ['名称', '无'],
  ])
  // The entry after the trailing "," is dropped, but one picture remains, so the row stays
  // although its text is undefined.
  expect(told(rows, { count: 1, name: '泵', photos: '/a.jpg,' })).toHaveLength(3)

  // said for the whole record, a row's own word holds
  const links: Row<Thing> = ['作业', ({ count }) => ({ links: count ? [['查看', () => undefined]] : [] })]
  // 'hide' applies to rows without an `empty` of their own: with a count of 0 the links row goes,
  // while the name still has its '无'.
  const shown = (count: number) =>
    cellsOf<Thing>([...rows, links], { count, name: '' }, 'hide').map(({ label }) => label)
  expect([shown(0), shown(1)]).toEqual([
    ['次数', '名称'],
    ['次数', '名称', '作业'],
  ])
})

test('a row shows where its record says so', () => {
  const rows: Row<Thing>[] = [['驳回', ({ count }) => `${count}次`, { show: ({ count }) => count > 0 }]]
  expect([told(rows, { count: 0, name: '' }), told(rows, { count: 2, name: '' })]).toEqual([[], [['驳回', '2次']]])
})
