/*
 * Plays the supervision review through its endpoints under several accounts and compares what each
 * of them then sees. 1004 reports, 1001 and 1003 review in that order, 1002 rectifies and 1007
 * speaks for a related unit. `listed` and `waiting` read the records and the tasks, and `review`
 * answers the first waiting task. The last test covers the captcha of violation reports.
 */
import { beforeEach, expect, test } from 'vitest'
import { ask } from '../../ask'
import { clock } from '../../core/clock'
import { depart } from '../../core/departs'
import { reset } from '../../index'

const at = '/pm/majorHiddenTrouble'
/**
 * Both list helpers below filter by this text, so that other records stay out of the results.
 */
const keyWord = '测试盖板缺失'
const found = {
  underCheckOrg: depart('高炉车间').id,
  hiddenTroubleType: '1',
  hiddenTroubleLevel: '7',
  hiddenTroubleDescription: keyWord,
  checkPeople: '1005',
  rectifyPerson: '1002',
  checkMoney: 500,
  pic: '/group1/korvane/a.jpg',
}

const listed = async (by = '1004', query = {}) => (await ask(by, `GET ${at}/queryList`, { keyWord, ...query })).records
const waiting = async (by: string) =>
  (await ask(by, 'GET /activity/myToDoList', { pageSize: 100 })).records.filter(
    ({ htDescribe }: { htDescribe: string }) => htDescribe === keyWord,
  )

async function review(by: string, approve: string, more = {}) {
  // Fails if nothing waits for `by`, so a step out of turn shows up here.
  const [{ taskId, businessKey: id }] = await waiting(by)
  return ask(by, `POST ${at}/audit`, { id, taskId, approve, reviewOpinion: '意见', ...more })
}

beforeEach(reset)

test.each([
  ['the team leader', ['0'], '1004', '组员修改'],
  ['the section chief', ['1', '0'], '1001', '组长审核'],
])('what %s refuses waits for the desktop, or is taken back and sent again', async (_, verdicts, holder, taskName) => {
  await ask('1004', `POST ${at}/save`, found)
  // The position picks the reviewer: the verdicts 1, 0 mean that 1001 passes the record and 1003
  // refuses it.
  for (const [nth, verdict] of verdicts.entries()) await review(['1001', '1003'][nth]!, verdict)
  const [{ id, reviewStatus }] = await listed()
  expect([reviewStatus, await waiting(holder)]).toMatchObject([5, [{ taskName }]])
  expect(await review(holder, '1')).toBe('审核未通过的记录请到电脑端修改')
  expect(await ask('1004', `POST ${at}/edit`, { ...found, id })).toBe('隐患已提报,请勿重复提交')

  expect(await ask('1001', `PUT ${at}/callBackProcess`, { id })).toBe('只能操作自己提报的记录')
  // Withdrawing is open to a refused record too, and is its way back to a draft that can be
  // edited.
  await ask('1004', `PUT ${at}/callBackProcess`, { id })
  expect(await listed()).toMatchObject([{ reviewStatus: 0, processInstanceId: null }])
  // Empty for 1001 because a draft is shown to its creator alone.
  expect([await waiting(holder), await listed('1001')]).toEqual([[], []])
  await ask('1004', `POST ${at}/edit`, { ...found, id })
  expect(await listed('1001')).toMatchObject([{ id, reviewStatus: 1, mySelfFlag: false }])
})

test('the second review makes one hidden trouble, and the unit names who pays', async () => {
  await ask('1004', `POST ${at}/save`, { ...found, relevanceUnits: [{ checkMoney: '300', rectifyPerson: '1007' }] })
  await review('1001', '1')
  expect(await waiting('1002')).toEqual([])
  await review('1003', '1')
  // 300 for two accounts makes 150 each; the main record names nobody to be assessed, so these two
  // are the whole list.
  await review('1007', '1', { ourCheckListList: [{ checkMoney: '300', portalCheckPerson: '1007,1005', isBlack: 0 }] })

  expect(await waiting('1002')).toMatchObject([{ taskName: '整改' }])
  const [{ id, ...row }] = await listed('1005', { type: '2', hiddenTroubleStatus: '01' })
  expect(row).toMatchObject({ reviewStatus: 4, relCheckConfirmPersonName: '何志强' })
  const assessed = await ask('1004', `GET ${at}/listRelevanceCheckListByMainId`, { tpmMajorHiddenTroubleId: id })
  expect(assessed.records).toMatchObject([{ realname: '何志强', checkMoney: 150 }, { realname: '赵海涛' }])
  expect(await ask('1004', `PUT ${at}/callBackProcess`, { id })).toBe('该记录不在审核中，不能撤回')
})

test('a copy is a draft of whoever made it; a deleted record leaves no task behind', async () => {
  await ask('1004', `POST ${at}/save`, found)
  const [{ id }] = await listed()
  await ask('1005', `POST ${at}/copy`, { id })
  expect(await listed('1005', { type: '1' })).toMatchObject([{ reviewStatus: 0, processInstanceId: null }])
  expect(await ask('1005', `DELETE ${at}/delete`, { id })).toBe('只能操作自己提报的记录')
  await ask('1004', `DELETE ${at}/delete`, { id })
  // The copy still exists, but as a draft of 1005 it does not appear for 1004.
  expect([await listed(), await waiting('1001')]).toEqual([[], []])
})

test('a code is good for one violation report, from its own phone, for ten minutes', async () => {
  const wrong = '验证码错误或已失效，请重新获取'
  const code = () => ask('1005', 'POST /pm/violateReport/randomCode/1', { phone: '139' })
  const told = { reporter: '王', reportType: '1', violateDate: '2026-12-26', violatePlace: '料场', scene: '/a.jpg' }
  const send = (captcha: string, createPhone = '139') =>
    ask('1005', 'POST /pm/violateReport/addAndSubmit/2', { ...told, captcha, createPhone })

  const first = await code()
  // The order counts: the wrong phone must not use up the code, the right one does, and the third
  // try finds it spent.
  expect([await send(first, '138'), await send(first), await send(first)]).toEqual([wrong, null, wrong])
  const second = await code()
  // One minute past the ten that a code lasts.
  clock.set(new Date(Date.now() + 11 * 60_000))
  expect(await send(second)).toBe(wrong)
})
