/*
 * Checks in tables of cases what a course page offers for given flags, where a moment lies in the
 * sign-in window, how the clock text reads and which certificate a result earns. Flags, courses
 * and times go in as plain values, so no result hangs on the current time.
 */
import { expect, test } from 'vitest'
import { certificateOf } from './certificates'
import type { StudentCourseFlags } from './records'
import { clockText, offersOf, signInWindow } from './standing'

/**
 * These bases are spread into the cases, and what follows a spread overrides it: 'missed' turns
 * the courseOverTime of `over` from false to true.
 */
const waiting = { canAppointFlag: true, appointFlag: false, canSignFlag: true, signedFlag: false }
const signed = { appointFlag: true, signedFlag: true, canSignFlag: true }
const over = { courseEndFlag: true, courseOverTime: false }

// The last column names the offers that hold, in the order of the keys in offersOf, so reordering
// them there fails rows here. The type as text loses signAgain because '2' === 2 is false.
test.each<[string, StudentCourseFlags, object, string]>([
  ['nothing is known', {}, {}, ''],
  ['a missing flag is not false', { canAppointFlag: true, canSignFlag: true, appointFlag: null }, {}, ''],
  ['a walk-in', waiting, {}, 'book signIn'],
  ['booked', { ...waiting, appointFlag: true }, {}, 'booked signIn'],
  ['signed by hand', signed, { signInType: 2 }, 'signed signAgain files'],
  ['the type as text', signed, { signInType: '2' }, 'signed files'],
  ['the exam is to come', { ...signed, canExamFlag: false }, { examStartTime: '2026-03-05' }, 'signed examNote files'],
  ['no make-up or evaluation before the end', { canReSignFlag: true, canEffectFlag: true, effectFlag: false }, {}, ''],
  ['missed', { ...waiting, ...over, courseOverTime: true, canReSignFlag: true }, {}, 'timeUp makeUp'],
  [
    'over, and to be evaluated',
    { ...signed, ...over, canExamFlag: true, canEffectFlag: true, effectFlag: false },
    { signInType: 2 },
    'ended evaluate exam files',
  ],
  ['evaluated', { ...over, canEffectFlag: true, effectFlag: true }, {}, 'ended evaluation'],
])('%s', (_, flags, course, offered) => {
  const offers = Object.entries(offersOf(flags, course)).flatMap(([name, holds]) => (holds ? name : []))
  expect(offers.join(' ')).toBe(offered)
})

// Both ends belong to the window: 09:00:00 is not later than the end and still open, one second
// more is past.
test.each([
  ['07:59:59', 'early'],
  ['08:00:00', 'open'],
  ['09:00:00', 'open'],
  ['09:00:01', 'past'],
])('at %s the sign-in is %s', (time, state) => {
  const course = { signInStartTime: '2026-03-05 08:00:00', signInEndTime: '2026-03-05 09:00:00' }
  expect(signInWindow(course, new Date(`2026-03-05T${time}`))).toBe(state)
})

test('only the clock has leading zeros', () => {
  expect(clockText(new Date(2026, 2, 1, 9, 7))).toBe('2026-3-1 09:07 星期日')
})

test.each([
  ['10', '1', { name: '合格证', isFlipMachine: false }],
  ['3', '1', { name: '翻机合格证', isFlipMachine: true }],
  ['3', '0', undefined],
  ['10', null, undefined],
  ['1', '1', undefined],
])('type %s with the result %s earns %o', (trainingType, passStatus, certificate) => {
  expect(certificateOf({ trainingType, passStatus })).toEqual(certificate)
})
