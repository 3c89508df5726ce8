/*
 * Checks the rules of daily plans that are easy to break unseen: times, evidence that a write
 * arrived, answers to measures, and certificates. The functions are called directly with small
 * records, and the session is replaced by one fixed user. In the evidence tests true means
 * arrived, false means not arrived, and undefined means that nothing can be said.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { forDisplay } from './certificates'
import { findForecast } from './forecast'
import { firstUnanswered, listMeasures, withAnswers } from './measures'
import { blankPlan, toNewPlan } from './planForm'
import type { MeasureGroup, PlanPersonCheck, PlanSignRecord } from './records'
import { findConfirmation, questionsAbout, signInOf } from './verification'

// Takes back the time zone set below, so that it does not reach the other tests.
afterEach(() => vi.unstubAllEnvs())

// The picked 08:00 is meant at +08:00 whatever zone the phone is in; read as UTC it would be eight
// hours off.
test('a plan goes out with the times that were picked, also from a phone set to UTC', () => {
  vi.stubEnv('TZ', 'UTC')
  const plan = toNewPlan({ ...blankPlan(), planDate: '2026-12-26 08:00:00', planEndDate: '2026-12-26 18:00:00' })
  expect(plan.planDate).toBe(Date.parse('2026-12-26T08:00:00+08:00'))
  expect(plan.planEndDate).toBe(Date.parse('2026-12-26T18:00:00+08:00'))
})

// Vitest lifts this call above the imports, so the tested modules already get this user.
vi.mock('@/service/session', () => ({ me: () => ({ username: '1005', realname: '赵海涛' }) }))

const person = (more: Partial<PlanPersonCheck> = {}): PlanPersonCheck => ({ id: '7', username: '1007', ...more })

// Codes come as numbers, texts or booleans. The text '0' is truthy in JavaScript, so a plain truth
// test would fail the row with `signUserFlag: '0'`.
test.each<[Partial<PlanPersonCheck>, string, 0 | 1]>([
  [{ signUserFlag: 1, dangerWork: 1, noCert: 0 }, '', 0],
  [{ signUserFlag: true, dangerWork: true, noCert: '0' }, '', 0],
  [{ signUserFlag: 1, dangerWork: 0, noCert: 1 }, '', 1],
  [{ signUserFlag: 1, dangerWork: 1, noCert: null }, '该用户没', 1],
  [{ signUserFlag: 1, dangerWork: 1 }, '该用户没', 1],
  [{ signUserFlag: '0', dangerWork: '0', noCert: 1 }, '非计划内', 1],
  [{ signUserFlag: null, dangerWork: 1, noCert: 2 }, '非计划内,该用户没', 1],
])('about %o the checker is asked "%s", and noCert goes as %i', (check, asked, noCert) => {
  // Each question is cut to its first four characters and joined by a comma, which keeps the table
  // short but still checks their order.
  expect(
    questionsAbout(person(check))
      .map((text) => text.slice(0, 4))
      .join(),
  ).toBe(asked)
  expect(signInOf('1', person(check)).noCert).toBe(noCert)
})

// The user counts as confirmer by name or by account. A sign-in by the person without that is
// undecided, not false.
test.each<[string, Partial<PlanSignRecord>, boolean | undefined]>([
  ['somebody else', { signUser: '1023', confirmUser: '赵海涛' }, false],
  ['confirmed by my name', { signUser: '1007', confirmUser: '赵海涛' }, true],
  ['confirmed by my account', { signUser: '1007', confirmUser: '1005' }, true],
  ['signed in alone', { signUser: '1007', confirmUser: null }, undefined],
  ['confirmed by a colleague', { signUser: '1007', confirmUser: '周建国' }, undefined],
])('evidence of a confirmation: %s', (_, signIn, found) => {
  expect(findConfirmation([{ id: '1', ...signIn }], person(), 0)).toBe(found)
})

test.each([1, undefined])('a confirmation that may be an earlier one is no evidence: %s before', (before) => {
  expect(findConfirmation([{ id: '1', signUser: '1007', confirmUser: '1005' }], person(), before)).toBeUndefined()
})

// Going from 3 to '1' adds tomorrow to today, so it is evidence; 2 to 2 proves nothing, as the
// plan had that status before.
test.each([
  [0, 2, true],
  [3, '1', true],
  [0, 3, false],
  [2, 2, undefined],
  [0, undefined, undefined],
])("evidence of tomorrow's forecast: status %s, then %s", (before, after, found) => {
  const reloaded = after === undefined ? undefined : { id: '1', status: after }
  expect(findForecast(['1', '2'], before, reloaded)).toBe(found)
})

test('an answer goes to its own measure, also where ids repeat or are missing, and the rest goes back as it came', () => {
  const groups = [
    {
      workType: '1',
      planId: 'p',
      measureList: [
        { id: 'a', involve: 0, sort: 4 },
        { id: 'b', involve: null },
      ],
    },
    { workType: '3', measureList: [{ id: 'b', involve: '' }, { id: null }, { id: null }] },
    { workType: '3', measureList: [{ id: 'b', involve: null }] },
    { workType: '4', measureList: null },
  ] as MeasureGroup[]
  // The first measure is left out because its stored 0 is already an answer. Five remain, among
  // them one with '' and two without an id.
  const [, ...unanswered] = groups.flatMap(listMeasures).map(({ field }) => field)

  const answers = {}
  // Answers are given one by one, and the next open field must follow each time. If two measures
  // shared a field, one answer would fill both and the order would break.
  for (const [at, field] of unanswered.entries()) {
    expect(firstUnanswered(groups, answers)).toBe(field)
    Object.assign(answers, { [field]: at % 2 ? '0' : '1' })
  }
  expect(firstUnanswered(groups, answers)).toBeUndefined()
  // The chosen answers alternate from '1', while the stored 0 stays a number and `planId`, `sort`
  // and the null list survive.
  expect(withAnswers(groups, answers)).toEqual([
    {
      workType: '1',
      planId: 'p',
      measureList: [
        { id: 'a', involve: 0, sort: 4 },
        { id: 'b', involve: '1' },
      ],
    },
    {
      workType: '3',
      measureList: [
        { id: 'b', involve: '0' },
        { id: null, involve: '1' },
        { id: null, involve: '0' },
      ],
    },
    { workType: '3', measureList: [{ id: 'b', involve: '1' }] },
    { workType: '4', measureList: null },
  ])
})

test('a group that joins another of its work type takes over none of its answers', () => {
  const fire: MeasureGroup = { workType: '3', measureList: [{ id: '1', measure: '已配备灭火器', involve: null }] }
  // Alone, the group has the place 0/1 in its field name.
  const answers = { [listMeasures(fire, 0, [fire])[0]!.field]: '1' }
  expect(withAnswers([fire], answers)).toMatchObject([{ measureList: [{ involve: '1' }] }])
  // With two alike the places are 0/2 and 1/2, so the old answer matches neither and both stay
  // null.
  expect(withAnswers([fire, fire], answers)).toEqual([fire, fire])
})

// Times are cut to the day, and one date alone gives no period. The last two rows hold '0' and 0
// apart: the text is looked up, the number is falsy and gets no status text.
test.each([
  [
    { licenseDate: '2024-01-02 00:00:00', expirationDate: '2030-01-01 00:00:00', status: 1 },
    '2024-01-02 至 2030-01-01',
    '有效',
  ],
  [{ licenseDate: '2024-01-02', expirationDate: null, status: '-1' }, '无', '审核未通过'],
  [{ status: '0' }, '无', '待审核'],
  [{ status: 0 }, '无', undefined],
])('the certificate %o shows the period %s and the status %s', (certificate, licenseDate, certStatus) => {
  expect(forDisplay(certificate)).toMatchObject({ licenseDate, certStatus })
})
