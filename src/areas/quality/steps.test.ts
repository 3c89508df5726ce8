/*
 * Checks how a record's `processStatus` decides the steps on offer, what each step demands of the
 * form, and which fields it sends. Validation reports through `tip.toast`, which is replaced by a
 * spy so that its last message can be read.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { firstFailing } from '@/kit/form/useForm'
import { tip } from '@/kit/action/tip'
import { blankHandling, bodyOf, choicesFor, stepAt, steps, type QualityHandling } from './steps'

const toast = vi.spyOn(tip, 'toast').mockImplementation(() => undefined)
// Without this, a row that expects no message would see the one left by the row before.
beforeEach(() => void toast.mockClear())

// A single possible step offers no choice, so 5 gives an empty list yet begins with 6. The
// unlisted 3 and a missing status both fall back to step 1.
test.each([
  [1, [1, 2, 3], 1],
  [2, [2, 3], 2],
  [6, [2, 3], 2],
  [4, [4, 5], 4],
  [5, [], 6],
  [3, [], 1],
  [undefined, [], 1],
])('a record at %s offers the steps %j and begins with %s', (processStatus, offered, first) => {
  expect(choicesFor({ processStatus }).map(([type]) => type)).toEqual(offered)
  expect(stepAt({ processStatus })).toBe(first)
})

// At 2 the steps 2 and 3 are allowed, so the chosen 3 stays; at 5 only 6 is, so it replaces the 3.
test('a step that was chosen before a reload holds only where the record still allows it', () => {
  expect(stepAt({ processStatus: 2 }, 3)).toBe(3)
  expect(stepAt({ processStatus: 5 }, 3)).toBe(6)
})

const rectified = { result: '已补齐', reasonAnalyze: '漏记', measure: '每班核对', redress: '补录' }

// Messages follow the order of the validations, not of the entries. A blank form accepts, so step
// 6 asks for a reason only once `acceptResult` is 0.
test.each<[number, Partial<QualityHandling>, string?]>([
  [1, { planCompletionTime: '' }, '请选择计划完成日期'],
  [2, {}, '请输入结果描述'],
  [2, { result: '已补齐', redress: '补录' }, '请输入原因分析'],
  [2, { ...rectified, measure: '', redress: '' }, '请输入预防措施'],
  [2, { ...rectified, redress: '' }, '请输入纠正'],
  [2, rectified, '请上传改善后照片'],
  [2, { ...rectified, rectifyPicUrl: '/a.jpg' }],
  [3, { abolishReason: '重复' }, '请输入驳回原因'],
  [5, { rejectReason: '不对' }, '请输入废除原因'],
  [6, {}],
  [6, { acceptResult: 0 }, '请输入不合格原因'],
])('step %s with %j lacks: %s', async (type, entered, lack) => {
  await firstFailing(steps[type]!.validations, { ...blankHandling(), ...entered })
  expect(toast.mock.lastCall?.[0]).toBe(lack)
})

// Step 6 sends its reject reason even on acceptance, when the row is hidden. In step 2 the
// untouched `selfAssessment` is undefined, which `toEqual` ignores.
test.each([
  [1, { planCompletionTime: '2027-01-05' }],
  [2, { completion: '1', ...rectified, rectifyPicUrl: '/a.jpg' }],
  [3, { rejectReason: '不对' }],
  [5, { abolishReason: '重复' }],
  [6, { acceptResult: 1, rejectReason: '不对' }],
])('step %s sends nothing of what was entered for the others', (type, body) => {
  const entered = {
    planCompletionTime: '2027-01-05',
    rectifyPicUrl: '/a.jpg',
    rejectReason: '不对',
    abolishReason: '重复',
  }
  expect(bodyOf(steps[type]!, { ...blankHandling(), ...rectified, ...entered })).toEqual(body)
})
