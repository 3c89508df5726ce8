/*
 * Exercises the supervision form's data without rendering it: how levels and tapped boxes set
 * flags, amount and locks, which missing field is reported first, and what survives from a stored
 * record into the form and back. `act` plays one user step on a Finding in place, and `state`
 * condenses the outcome for the tables. Toasts land in the array `said`.
 */
import { expect, test, vi } from 'vitest'
import { addDays, today } from '@/kit/dates'
import { firstFailing } from '@/kit/form/useForm'
import { toPeople } from '@/kit/pickers/people'
import { join, split } from '@/kit/texts'
import {
  BAN,
  bindLevelChange,
  blank,
  checkboxChange,
  validations,
  hasLeaders,
  NOTICE,
  restore,
  toRecord,
} from './finding'
import type { Finding } from './finding'

/**
 * vi.mock is hoisted above the imports and its factory uses this array, so the array has to be
 * hoisted too.
 */
const said = vi.hoisted((): string[] => [])
vi.mock('@/kit/action/tip', () => ({ tip: { toast: (text: string) => said.push(text) } }))

/** Chooses a level, taps a box or types an amount. */
function act(of: Finding, step: string) {
  const box = { ban: BAN, notice: NOTICE }[step]
  if (box) {
    const before = split(of.boxes)
    // Flips the tapped box and keeps the other: with "1" ticked, a tap on notice gives "1,2".
    of.boxes = join([BAN, NOTICE].filter((one) => before.includes(one) !== (one === box)))
    // violateBan still holds its value from before the tap. checkboxChange needs that to tell an
    // unticked ban, which clears both boxes, from a tap on notice alone.
    checkboxChange(of)
  } else if (step.startsWith('¥')) of.checkMoney = step.slice(1)
  else {
    of.hiddenTroubleLevel = step
    bindLevelChange(of)
  }
}

/** Both flags and the amount, with "!" behind what is locked. */
const state = ({ violateBan, notification, checkMoney, locks }: Finding) =>
  [
    violateBan + (locks.boxes.includes(BAN) ? '!' : ''),
    notification + (locks.boxes.includes(NOTICE) ? '!' : ''),
    checkMoney + (locks.amount ? '!' : ''),
  ].join(' ')

// In "5 ban ban" the first tap raises 1000 to 10000, and the second ends at 500 with both flags
// off, not back at what level 5 prescribed. "¥300 notice" shows that a tap overwrites a typed
// amount.
test.each([
  ['5', '0 1! 1000!'],
  ['6', '0! 1! 1000!'],
  ['6 7', '0 0 500'],
  ['5 8', '0 0 500'],
  ['ban', '1 1! 10000!'],
  ['ban ban', '0 0 500'],
  ['notice ban ban', '0 0 500'],
  ['5 ban ban', '0 0 500'],
  ['ban 5', '0 1! 1000!'],
  ['¥300 notice', '0 1 500'],
  ['notice notice', '0 0 500'],
])('"%s" leaves ban, notice and amount at "%s"', (steps, left) => {
  const of = blank()
  for (const step of steps.split(' ')) act(of, step)
  expect(state(of)).toBe(left)
  expect([of.boxes.includes(BAN), of.boxes.includes(NOTICE)]).toEqual([of.violateBan === '1', of.notification === '1'])
})

test('a stored record is locked nowhere, whatever its level, until a box is tapped', () => {
  const of = restore({ hiddenTroubleLevel: '6', violateBan: '1', notification: '1', checkMoney: 800 })
  expect(state(of)).toBe('1 1 800')
  // This takes notice out of the boxes, but the ban is still ticked, so checkboxChange ticks
  // notice again, locks it and replaces 800.
  act(of, 'notice')
  expect(state(of)).toBe('1 1! 10000!')
})

/** What the user enters after each message, in the order of the validations. */
const mends: Record<string, Partial<Finding>> = {
  '隐患已提报,请勿重复提交': { processInstanceId: null },
  请选择所属部门: { underCheckOrg: '7' },
  请选择隐患类别: { hiddenTroubleType: '1' },
  请选择隐患级别: { hiddenTroubleLevel: '6' },
  请选择违章类别: { illegalType: '2' },
  请输入隐患描述: { hiddenTroubleDescription: '护栏缺失' },
  '输入考核金额，不考核则输入0': { checkMoney: 0 },
  请选择检查人: { checkers: toPeople('1001') },
  请选择整改人: { rectifiers: toPeople('1002') },
  请上传隐患照片: { pic: '/a.jpg' },
  '重点或者重大隐患时【整改要求】必填': { hiddenTroubleLevel: '7' },
  '整改时限已过，请重新选择': { rectifyDate: today() },
}

// Each round mends only the cause of its message, so the next failure must be the next key of
// `mends`. Level 6 makes the requirement compulsory, and level 7 lifts it again.
test('asks for what is missing in its order, and takes an amount of 0', async () => {
  const of = { ...blank(), processInstanceId: '9', illegalType: '', checkMoney: '', rectifyDate: addDays(today(), -1) }
  for (const [text, mend] of Object.entries(mends)) {
    await firstFailing(validations, of)
    expect(said.pop()).toBe(text)
    Object.assign(of, mend)
  }
  expect(await firstFailing(validations, of)).toBe(false)
})

test('a stored record goes back whole, and nothing that only the form knows goes with it', () => {
  const stored = {
    ...toRecord(blank()),
    id: '17',
    troubleNumber: 'DD1',
    checkType: '8',
    checkLeader: '3',
    checkPeople: '1001,1004',
    checkPeopleName: '林晓峰,吴敏',
    rectifyPerson: '1002',
    portalCheckPerson: '1005',
    notification: '1',
    underCheckDepartName: '高炉车间',
    hiddenTroubleTagName: '重复隐患',
  }
  const form = restore(stored)
  expect(form.checkers.map(({ realname }) => realname)).toEqual(['林晓峰', '吴敏'])
  const sent = toRecord(form)
  expect(sent).toEqual({ ...stored, orgFullName: '高炉车间', hiddenTroubleTag: '重复隐患' })
  // toEqual treats a key that holds undefined as missing, so the form's own keys are looked for by
  // name.
  expect(Object.keys(sent).filter((key) => /^(checkers|rectifiers|boxes|locks|wasLed)$/.test(key))).toEqual([])
})

test.each([
  ['5', ['specialProject']],
  ['3', ['specialCheckType']],
  ['1', []],
])('check type %s sends of the special fields %j, and the leaders in any case', (checkType, special) => {
  const sent = toRecord({ ...blank(), checkType, specialProject: '2', specialCheckType: '9', checkLeader: '1' })
  expect(Object.keys(sent).filter((key) => key.startsWith('special'))).toEqual(special)
  expect(sent.checkLeader).toBe('1')
})

test('asks for leaders where they led the check, or are on its photos', () => {
  const records = [{ checkType: '8' }, { checkType: '1', picsLeader: '/a.jpg' }, { checkType: '1', picsLeader: null }]
  expect(records.map((record) => hasLeaders(restore(record)))).toEqual([true, true, false])
})
