/*
 * Checks what a step makes of a record that is read back after a request without an answer, and
 * when a step is closed to another signature. The cases vary one body from `bodyOf`.
 */
import { expect, test } from 'vitest'
import type { IsolationRecord } from '../records'
import { arrivalOf, bodyOf, closedText, steps } from './steps'

const step = steps.waitUnlockDetail
const input = { opinion: '同意', photos: '', signImage: 'mine.png' }
/**
 * Holds the status '4', to which this step leads from '3'.
 */
const sent = bodyOf(step, '7', input, { username: '1003', realname: '陈立新' }, '2026-12-26 09:00:00')
/**
 * Only the signer differs; the equal image, time and status must not pass for an arrival.
 */
const colleague = { ...sent, allowPowerConfirmUser: '1001', allowPowerConfirmUserName: '林晓峰' }

// User, signature and time decide the arrival, so a record that has moved on to '6' still counts.
test.each<[string, IsolationRecord, unknown]>([
  ['it is there', sent, true],
  ['the record has moved further since', { ...sent, recordStatus: '6' }, true],
  ['nothing has changed', { id: '7', recordStatus: '3', allowPowerConfirmUser: null }, false],
  ['the record was cancelled', { id: '7', recordStatus: '7' }, { refused: '该记录已取消，不能提交' }],
  ['a colleague was quicker', colleague, { refused: '该步骤已由林晓峰完成，不能再次提交' }],
  [
    'the same user signed earlier on another phone',
    { ...sent, allowPowerConfirmTime: '2026-12-26 08:00:00' },
    { refused: '该步骤已由陈立新完成，不能再次提交' },
  ],
])('a step without an answer: %s', (_, record, arrival) => {
  expect(arrivalOf(step, record, sent)).toEqual(arrival)
})

// At '3', where this step starts, a name left in the record does not close it.
test.each([
  ['was cancelled takes no step', { id: '7', recordStatus: '7' }, '该记录已取消，不能提交'],
  ['the office has set back can be signed again', { ...colleague, recordStatus: '3' }, ''],
])('a record that %s', (_, record, text) => {
  expect(closedText(step, record)).toBe(text)
})
