/*
 * Exercises the check routes as different users through `ask`, and reads the effect of each write
 * back through other routes. A refused request comes back as its message, so refusals are compared
 * as text. The tests change shared records, hence the reset before each of them.
 */
import { beforeEach, expect, test } from 'vitest'
import { ask } from '../../ask'
import { day } from '../../core/clock'
import { idOf } from '../../core/ids'
import { reset } from '../../index'

beforeEach(reset)

const place = '/dc/placeEquipment'
const hazard = { hazardNumber: 'MH-002' }
const waiting = async (username: string) => (await ask(username, 'GET /dc/checkTask/getCheckTaskWaitNum')).waitCheckNum
const itemsAt = (id: string, username = '1002') => ask(username, `GET ${place}/getTaskList`, { id, postFlag: 'true' })

test('one confirmation shows in the count, the place, the hazard, the records and the rate', async () => {
  const rate = async () => {
    const asked = { startDate: day(), endDate: day(), keyWord: '高炉车间' }
    return (await ask('1001', 'GET /dc/hiddenCheckStatistics/queryPageList', asked))[0].completedAmount
  }
  // Measured first, so that the expectations are steps of one and do not depend on how much is
  // seeded.
  const before = [await waiting('1002'), await rate()]
  const [{ id }] = (await ask('1002', 'GET /bd/nrccMajorHazard/getTaskList', hazard)).records
  await ask('1002', 'POST /dc/checkTask/checkTask', { id, location: '除尘间门口', scenePic: '/a.jpg' })

  expect([await waiting('1002'), await rate()]).toEqual([before[0] - 1, before[1] + 1])
  expect(await itemsAt('100202')).toContainEqual(
    expect.objectContaining({ id, status: '02', checkRealName: '周建国', location: '除尘间门口', scenePic: '/a.jpg' }),
  )
  expect((await ask('1002', 'GET /bd/nrccMajorHazard/getTasksInThreeMonths', hazard))[0].id).toBe(id)
  const { records } = await ask('1002', `GET ${place}/getEveryDayCheckTaskList`, { id: '100202' })
  expect(records[0]).toMatchObject({ startDate: `${day()} 00:00:00`, checkRealName: '周建国' })
})

test('a code leads to its tasks for as long as one of them waits for the post', async () => {
  const leads = (username: string) => ask(username, `PUT ${place}/validTaskForUser`, { id: '200101' })
  // 1005 has a task waiting at this place and 1006 has none. Once 1002 confirms the items, 1005 is
  // no longer led there, because the two share them; 1001 still is.
  expect([await leads('1005'), await leads('1006')]).toEqual([true, false])
  await ask('1002', 'POST /dc/checkTask/check', await itemsAt('200101'))
  expect([await leads('1005'), await leads('1001')]).toEqual([false, true])
})

test('several tasks are confirmed together or not at all, by their post, once', async () => {
  const [first, second] = await itemsAt('200101')
  expect(await ask('1001', 'POST /dc/checkTask/check', [first])).toBe('非当前岗位任务，无法操作')
  // Makes the list that 1002 holds half stale: its second task is now done, its first still open.
  await ask('1005', 'POST /dc/checkTask/check', [second])
  const before = await waiting('1002')
  expect(await ask('1002', 'POST /dc/checkTask/check', [first, second])).toContain('已由赵海涛排查')
  // An unchanged count shows that the open first task was not saved before the second was refused.
  expect(await waiting('1002')).toBe(before)
})

test('a special check is confirmed hazard by hazard, by its checkers, while it runs', async () => {
  const bussinessKey = idOf('重大危险源季度专项检查')
  const [one, other] = await ask('1001', 'GET /bd/nrccMajorHazard/getList')
  const signAll = (username: string, { id }: { id: string }, key = bussinessKey) =>
    ask(username, 'POST /dc/customCheckTaskSign/specialSignAll', { bussinessKey: key, majorHazardId: id })
  const count = () => ask('1001', 'GET /dc/customCheckTask/myCountForApp')
  const before = await count()

  expect(await signAll('1005', one)).toBe('您不是该任务的检查人员')
  // 1001 is a checker of this one too, so the refusal comes from its end, ten days ago.
  expect(await signAll('1001', one, idOf('煤气安全专项检查'))).toBe('检查任务已完成,无法提交')
  await signAll('1001', one)
  expect(await count()).toBe(before)

  // who scans its code joins it
  await ask('1005', 'GET /dc/customCheckTask/queryById', { id: bussinessKey })
  // Confirmations count for all checkers: with 1005 doing the other hazard, the check leaves the
  // count of 1001.
  await signAll('1005', other)
  expect(await count()).toBe(before - 1)
})
