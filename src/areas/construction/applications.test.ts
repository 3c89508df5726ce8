/*
 * Checks how flags, types and attachments of the two applications turn into text, going through
 * the real row definitions.
 */
import { expect, test } from 'vitest'
import { cellsOf } from '@/kit/record/cells'
import { entry, fileListOf, permit, type ApplicationKind } from './applications'

/**
 * Finds a cell by its exact label, so renaming a label in the cards makes these tests throw.
 */
const shown = <T>({ cards }: ApplicationKind<T>, record: object, label: string) =>
  cellsOf(cards.flat(), record as T).find((cell) => cell.label === label)!.content.text

// An empty text equals 0 in a loose comparison, but null does not.
test.each([
  [0, '否', '否'],
  ['0', '否', '否'],
  ['', '否', '否'],
  [1, '是', '是'],
  ['1', '是', '否'],
  [null, '是', '否'],
])('the flag %j reads %s on a permit and %s on an entry', (specialCondition, onPermit, onEntry) => {
  expect(shown(permit, { specialCondition }, '是否为特殊合同情况：')).toBe(onPermit)
  expect(shown(entry, { specialCondition }, '是否为特殊合同情况：')).toBe(onEntry)
})

test.each([
  [0, '办证'],
  ['1', '换证'],
  [null, ''],
])('the type %j reads "%s"', (applyType, text) => expect(shown(permit, { applyType }, '申请类型：')).toBe(text))

// The record names its fields in another order on purpose, and the trailing comma yields the last,
// nameless entry.
test('files stand in the order of the attachments, each under its own', () => {
  const record = {
    id: '1',
    attachmentUrl: '/a/other.pdf,',
    attachmentInsurance: null,
    attachmentBidNotice: '/a/1.pdf,/b/2.png',
  }
  expect(fileListOf(permit, record).map((file) => `${file.attachmentName} ${file.fileName}`)).toEqual([
    '附件1-中标通知书 1.pdf',
    '附件1-中标通知书 2.png',
    '其他附件 other.pdf',
    '其他附件 ',
  ])
})
