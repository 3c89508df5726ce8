/*
 * Drives the question queue and the notice through `tip` with no component mounted, reading the
 * shared `shown` state and answering on the question itself. That state outlives a test, so what
 * one leaves there the next one meets.
 */
import { expect, test, vi } from 'vitest'
import { shown, tip } from './tip'

test('questions wait their turn, and each gets its own answer', async () => {
  const answers = Promise.all([tip.confirm('认证'), tip.confirm('更新'), tip.tell('已保存')])
  for (const [text, agreed] of [
    ['认证', true],
    ['更新', false],
    ['已保存', true],
  ] as const) {
    expect(shown.question?.text).toBe(text)
    shown.question!.answer(agreed)
  }
  expect(await answers).toEqual([true, false, true])
  expect(shown.question).toBeUndefined()
})

test('a question that an answer leads to is not answered by the same double tap', async () => {
  vi.useFakeTimers()
  void tip.confirm('保存草稿').then(() => tip.confirm('再次提交'))
  // The answers in the test before set this flag; once cleared, it can be true below only through
  // this answer.
  shown.early = false
  shown.question!.answer(true)
  await vi.advanceTimersByTimeAsync(150)
  expect(shown).toMatchObject({ question: { text: '再次提交' }, early: true })
  // That makes 550 ms since the answer, beyond the 400 that the flag lasts.
  await vi.advanceTimersByTimeAsync(400)
  expect(shown.early).toBe(false)
  shown.question!.answer()
  vi.useRealTimers()
})

test.each([null, undefined, ''])('a message of %j breaks nothing, and a failure is told all the same', (words) => {
  tip.hide()
  tip.success(words)
  expect(shown.notice).toBeUndefined()
  tip.error(words)
  expect(shown.notice).toEqual({ text: '操作失败', look: 'failed' })
})

test('a failure is confirmed before another message covers it, a success is not', async () => {
  tip.success('删除成功')
  // Returns at once for a success; had it asked, this await would never end.
  await tip.untilRead()
  tip.toast('有效的证件不能删除')
  const read = tip.untilRead()
  expect(shown).toMatchObject({ notice: undefined, question: { text: '有效的证件不能删除', no: '' } })
  shown.question!.answer(true)
  await read
})
