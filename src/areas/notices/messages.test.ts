/*
 * Checks the title and the text shown for a message, with mails and other messages taking theirs
 * from different fields.
 */
import { expect, test } from 'vitest'
import { abstractOf, titleOf } from './messages'
import type { NoticeMessage } from './records'

const message = (of: Partial<NoticeMessage>) => ({ openType: '', openPage: '', ...of }) as NoticeMessage
/**
 * Meets both conditions of `isMail`: the type is "component" and the page contains "email".
 */
const mail = { openType: 'component', openPage: 'email/list', msgContent: '<p>信</p>' }

// The dots begin at a length of twelve: eleven characters stay whole, fourteen are cut to the
// first twelve.
test.each([
  ['一二三四五六七八九十一', '一二三四五六七八九十一'],
  ['一二三四五六七八九十一二', '一二三四五六七八九十一二...'],
  ['一二三四五六七八九十一二三四', '一二三四五六七八九十一二...'],
  [undefined, ''],
])('the title %s is shown as %s', (titile, shown) => {
  expect(titleOf(message({ titile }))).toBe(shown)
})

test('a mail has a title of its own, where it has one', () => {
  expect(titleOf(message({ ...mail, titile: '通知', emailTitle: '来信' }))).toBe('来信')
  expect(titleOf(message({ ...mail, titile: '通知' }))).toBe('通知')
  // Not a mail, so its `emailTitle` is passed over.
  expect(titleOf(message({ titile: '通知', emailTitle: '来信' }))).toBe('通知')
})

// Without an abstract, `busType` decides which fixed text stands in.
test.each<[Partial<NoticeMessage>, string]>([
  [mail, '<p>信</p>'],
  [{ msgAbstract: '<b>要点</b>', busType: 'hiddenTrouble' }, '<b>要点</b>'],
  [{ msgAbstract: '', busType: 'hiddenTrouble' }, '隐患描述：'],
  [{ msgAbstract: '', busType: '' }, '无摘要'],
])('%o tells %s', (of, told) => {
  expect(abstractOf(message(of))).toBe(told)
})
