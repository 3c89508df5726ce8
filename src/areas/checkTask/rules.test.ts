/*
 * Pins down the plain functions of the rules for check tasks, mostly with tables of inputs and
 * expected results. Nothing is mounted or requested: each case hands over literal values and
 * compares what comes back.
 */
import { expect, test } from 'vitest'
import type { CheckTask } from './records'
import { cycleText, handleUser, isSpecial, mayHoldHazardPost, needsPhoto, shownTask, whetherConfirmed } from './rules'

// Only a frequency above 1 is printed, so 1, 0 and null read alike. Codes 09 and 11 return their
// word untouched, whatever the frequency. An empty word still leaves "1次/3", because cycleText
// looks at the code and not at the word.
test.each([
  ['03', 2, '周', '1次/2周'],
  ['03', 1, '周', '1次/周'],
  ['03', 0, '周', '1次/周'],
  ['03', null, '周', '1次/周'],
  ['09', 3, '作业前', '作业前'],
  ['11', 1, '节假日前', '节假日前'],
  ['04', 3, '', '1次/3'],
])('period %s, once in %s, reads as its cycle', (period, frequency, word, text) => {
  expect(cycleText({ period, frequency: frequency as number }, word)).toBe(text)
})

test('a task is shown, and confirmed, in words; what has no word stays empty', () => {
  const task = { id: '1', status: '01', period: '04', frequency: 3, hiddenTroubleLevel: '3' } as CheckTask
  expect(shownTask(task, '月', '岗位排查')).toMatchObject({
    id: '1',
    status: '待排查',
    period: '1次/3月',
    taskSource: '岗位排查',
    hiddenTroubleLevel: '',
  })
  // Status 03 is neither waiting nor done, so it gets no word. Unlike cycleText, shownTask drops
  // the whole period when its word is empty.
  expect(shownTask({ ...task, status: '03' }, '', '')).toMatchObject({ status: '', period: '' })
})

// The two spaces follow each name, the last one too. A text without "-" is returned as it is,
// without them.
test.each([
  ['周建国-赵海涛-周建国', '周建国  赵海涛  '],
  ['周建国', '周建国'],
  [null, null],
])('the checkers %s are each named once', (names, shown) => expect(handleUser(names)).toBe(shown))

// The photo needs exactly the text '3', so the number 3 fails. The hazard post looks for the digit
// anywhere in the text, so '13' passes.
test.each([
  ['3', true, true],
  ['3,5', false, true],
  ['13', false, true],
  [3, false, true],
  ['11', false, false],
  [undefined, false, false],
])('tenant %j: photo %s, hazard post %s', (tenants, photo, post) => {
  expect([needsPhoto(tenants), mayHoldHazardPost(tenants)]).toEqual([photo, post])
})

test('special checks are told by their type, as a number or as text', () => {
  const types = ['16', '17', 18, '20', 21, '', null]
  expect(types.filter((checkType) => isSpecial({ checkType: checkType as string }))).toEqual(['17', 18, '20'])
})

const waits = { status: '01' }
const checkedBy = (checkRealName: string | null) => ({ status: '02', checkRealName })

// The order of the tests matters: a mix of waiting and done is refused before any name is
// compared. Done without a name proves nothing either way, hence undefined.
test.each([
  ['all still wait', [waits, waits], false],
  ['all are his', [checkedBy('周建国'), checkedBy('周建国')], true],
  ['one is a colleague’s', [checkedBy('周建国'), checkedBy('赵海涛')], { refused: '任务已由他人排查' }],
  ['one still waits', [checkedBy('周建国'), waits], { refused: '部分任务已排查，请刷新后重试' }],
  ['nobody is named', [checkedBy(null)], undefined],
])('a confirmation without an answer, where %s', (_, now, found) => {
  expect(whetherConfirmed(now, '周建国')).toEqual(found)
})
