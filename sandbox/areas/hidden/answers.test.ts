/*
 * Drives hidden troubles through their whole process by asking the routes as different accounts. A
 * test usually reports one, finds it again by its description, takes steps on its open task and
 * compares the listed row, the track or the refusal. The steps are kept in one table and sent by
 * act, which looks up the open task unless it is given one. All tests work on the same in-memory
 * state, which is reset before each of them.
 */
import { beforeEach, expect, test } from 'vitest'
import { ask } from '../../ask'
import { reset } from '../../index'
import { Call, find } from '../../core/answers'
import { clock, day } from '../../core/clock'
import { depart } from '../../core/departs'
import { openTasks, runs } from '../../core/flows'

const at = '/dc/hiddenTroubleManageInf'
/**
 * Serves both as part of the report and as the list filter, so find1 and the totals see only rows
 * with this text. It must not occur in seeded rows.
 */
const described = { hiddenTroubleDescribe: '测试护栏缺失' }
/**
 * A function, so that the deadline is counted from the day on which the test asks for it.
 */
const report = () => ({
  ...described,
  hiddenTroubleOrgId: depart('高炉车间').id,
  optionType: '1',
  userNames: '1002,1005',
  rectifyDate: day(3),
})

/**
 * Gives undefined when nothing is listed, which is how the tests see that a draft or a dismissed
 * trouble is hidden.
 */
const find1 = async () => (await ask('1001', `GET ${at}/getListForAppOnPage`, described)).records[0]
/**
 * Looks into the runs directly, since the steps need a task id and the listed row is not relied on
 * for it.
 */
const taskOf = ({ id }: { id: string }) => openTasks(runs.rows.find(({ record }) => record === id)!)[0]

const mended = {
  rectifyPic: '/group1/korvane/a.jpg',
  rectifyResult: '已加装',
  // A getter, read when act spreads the body. After a test has moved the clock, the date therefore
  // follows it; a plain value would stay at the day of loading.
  get rectifyRealDate() {
    return day()
  },
}
const steps = {
  rectify: ['handlerRectification', mended],
  accept: ['taskAcceptance', { acceptResult: '1', acceptDate: day() }],
  refuse: ['taskAcceptance', { acceptResult: '2', rejectReason: '高度不足' }],
  move: ['taskMove', { userNames: '1003', reason: '转交' }],
  dismiss: ['invalidProcess', { rejectReason: '不是隐患' }],
} as const

/**
 * The default is looked up at the call. Passing a task by hand allows a step on one that is
 * already closed.
 */
async function act(username: string, name: keyof typeof steps, row: any, task = taskOf(row)) {
  const [path, body] = steps[name]
  return ask(username, `POST ${at}/${path}`, { id: row.id, taskId: task?.id, ...body })
}

// The tests share one description, so without this find1 could pick the row of an earlier test.
beforeEach(reset)

test('goes from the report through a refusal to the acceptance', async () => {
  await ask('1001', `POST ${at}/manageInfoAdd`, report())
  // Each entry has the actor, the step, and the two statuses and the handler expected after it.
  // The report goes to 1002 and 1005, but after the refusal it waits for 1002 alone, who had
  // rectified it.
  const expected: [string, keyof typeof steps, string, string, string | null][] = [
    ['1002', 'rectify', '02', '02', '林晓峰'],
    ['1001', 'refuse', '03', '01', '周建国'],
    ['1002', 'rectify', '02', '02', '林晓峰'],
    ['1001', 'accept', '04', '02', null],
  ]
  for (const [actor, step, hiddenTroubleStatus, rectifyStatus, taskHandler] of expected) {
    expect(await act(actor, step, await find1())).toBeNull()
    expect(await find1()).toMatchObject({ hiddenTroubleStatus, rectifyStatus, taskHandler })
  }
  const row = await find1()
  expect(row.rejectNumber).toBe(1)
  const track = await ask('1001', `GET ${at}/getTrackList`, { id: row.id })
  expect(track.ifCompleted).toBe(true)
  // The refused acceptance keeps its plain node name, so two rounds give five entries: one report,
  // two rectifications and two acceptances.
  expect(track.list.map(({ titleName, assignee }: any) => titleName + assignee)).toEqual([
    '提报林晓峰',
    '整改周建国',
    '验收林晓峰',
    '整改周建国',
    '验收林晓峰',
  ])
})

// 1004 has no part in the task at all. 1002 does hold it, but it is a task of the rectify node, so
// accepting is refused.
test.each<[string, string, keyof typeof steps, string]>([
  ['by somebody else', '1004', 'rectify', '您不是该任务的处理人'],
  ['that is not its turn', '1002', 'accept', '隐患状态已变化，请刷新后重试'],
])('refuses a step %s', async (_, actor, step, words) => {
  await ask('1001', `POST ${at}/manageInfoAdd`, report())
  expect(await act(actor, step, await find1())).toBe(words)
})

test('takes a step once, whoever of two was faster', async () => {
  await ask('1001', `POST ${at}/manageInfoAdd`, report())
  const row = await find1()
  // Taken before the first step; afterwards taskOf would give the acceptance task instead of the
  // closed one.
  const task = taskOf(row)
  expect(await act('1002', 'rectify', row, task)).toBeNull()
  for (const actor of ['1002', '1005']) {
    expect(await act(actor, 'rectify', row, task)).toBe('该任务已被处理，请刷新待办列表')
  }
  expect(await find1()).toMatchObject({ rectifyRealPersonName: '周建国' })
})

test('is late once its day has passed, and can still be rectified and accepted', async () => {
  await ask('1001', `POST ${at}/manageInfoAdd`, report())
  // The deadline is day(3) and the clock goes five days on, so the report is late without any step
  // having been taken.
  clock.set(new Date(Date.now() + 5 * 86_400_000))
  expect(await find1()).toMatchObject({ rectifyStatus: '03', warnStatus: '3', overTimeUntreatedUser: '周建国,赵海涛' })
  // The stored status is still '01'; the filter has to compare the worked out '03' to find the
  // row.
  const late = await ask('1001', `GET ${at}/getListForAppOnPage`, { ...described, rectifyStatus: '03' })
  expect(late.total).toBe(1)
  await act('1002', 'rectify', await find1())
  // Being late ends with the rectification, but the flag stays at 1, because the real date lies
  // after the deadline.
  expect(await find1()).toMatchObject({ hiddenTroubleStatus: '02', rectifyStatus: '02', overTimeFlag: 1 })
})

test('moves to others, and keeps its deadline', async () => {
  await ask('1001', `POST ${at}/manageInfoAdd`, report())
  await act('1002', 'move', await find1())
  expect(await find1()).toMatchObject({ taskHandler: '陈立新', rectifyDate: day(3) })
})

test('is found by whom it waits for, and later by who rectified it', async () => {
  // The search type '2' asks for troubles that the account has rectified or is still to rectify.
  // Once 1002 has done it, 1005 drops out.
  const found = async (username: string) =>
    (await ask(username, `GET ${at}/getListForAppOnPage`, { ...described, searchType: '2' })).total
  await ask('1001', `POST ${at}/manageInfoAdd`, report())
  expect(await Promise.all(['1001', '1002', '1005'].map(found))).toEqual([0, 1, 1])
  await act('1002', 'rectify', await find1())
  expect(await Promise.all(['1001', '1002', '1005'].map(found))).toEqual([0, 1, 0])
})

test('reaches the safety officer as a stranger’s quick report, and goes on to its end', async () => {
  const path = `${at}/simpleAdd`
  const body = { ...described, location: '北门', checkPersonName: '路人' }
  // ask needs an account to act as, and a stranger has none, so the registered handler is run
  // directly.
  await find('POST', path)!.entry.handler(new Call('POST', path, '', {}, body, undefined, ''))
  const { id } = await find1()
  expect(JSON.stringify(await ask('1001', 'GET /activity/myToDoList'))).toContain(id)
  const messages = await ask('1001', 'GET /sys/announcementSend/getMyAnnouncementSend', { msgCategory: '2' })
  expect(messages.records).toContainEqual(expect.objectContaining({ busId: id }))
  // 1001 is the first handler and also the accepter, as there is no finder's account. Handing it
  // to 1003 puts another person between the two.
  await act('1001', 'move', await find1())
  await act('1003', 'rectify', await find1())
  await act('1001', 'accept', await find1())
  const { ifCompleted, list } = await ask('1001', `GET ${at}/getTrackList`, { id })
  // Without an account, the first entry shows the name typed into the report.
  expect([ifCompleted, list[0].assignee]).toEqual([true, '路人'])
})

test('ends when it turns out to be none', async () => {
  await ask('1001', `POST ${at}/manageInfoAdd`, report())
  const row = await find1()
  await act('1002', 'dismiss', row)
  // Gone from the list, yet the track can still be read by the id kept in row.
  expect(await find1()).toBeUndefined()
  const { ifCompleted, list } = await ask('1001', `GET ${at}/getTrackList`, { id: row.id })
  expect(ifCompleted).toBe(true)
  expect(list[1]).toMatchObject({ titleName: '作废', comment: '作废原因:不是隐患' })
})

test('waits as a draft, is sent once, and comes back when it is withdrawn', async () => {
  const drafts = async () => (await ask('1002', 'GET /pm/majorHiddenTrouble/getDraftList', { keyWord: '测试' })).records
  await ask('1002', `POST ${at}/saveDraft`, described)
  const [{ id }] = await drafts()
  expect(await find1()).toBeUndefined()
  expect(await ask('1001', `POST ${at}/manageInfoAdd`, { ...report(), id })).toBe('只能修改自己提报的隐患')

  expect(await ask('1002', `POST ${at}/manageInfoAdd`, { ...report(), id })).toBeNull()
  expect(await drafts()).toEqual([])
  // The first sending started a run, so the same id is neither a draft nor a report that came
  // back.
  expect(await ask('1002', `POST ${at}/manageInfoAdd`, { ...report(), id })).toBe('该隐患已提报，请勿重复提交')

  const { hiddenTroubleNumber } = await find1()
  expect(await ask('1001', `PUT ${at}/callBackProcess`, { hiddenTroubleNumber })).toBe('只能撤回自己提报的隐患')
  expect(await ask('1002', `PUT ${at}/callBackProcess`, { hiddenTroubleNumber })).toBeNull()
  expect(await drafts()).toHaveLength(1)
  expect(await find1()).toBeUndefined()
  expect(await ask('1002', `POST ${at}/manageInfoAdd`, { ...report(), id })).toBeNull()
  // The number given at the first sending survives the withdrawal.
  expect((await find1()).hiddenTroubleNumber).toBe(hiddenTroubleNumber)
})

test('leaves the launched processes readable when it is withdrawn and deleted', async () => {
  await ask('1002', `POST ${at}/manageInfoAdd`, report())
  const { id, hiddenTroubleNumber } = await find1()
  const launched = () => ask('1002', 'GET /activity/queryApplyProcessList', { bmpStatus: '0' })
  const { total } = await launched()
  await ask('1002', `PUT ${at}/callBackProcess`, { hiddenTroubleNumber })
  // Only drafts can be deleted; this works because the withdrawal made the report one again.
  expect(await ask('1002', `DELETE ${at}/delete`, { id })).toBeNull()
  expect((await launched()).total).toBe(total - 1)
})

test('counts by department what was found and what was rectified', async () => {
  const asked = { hidden_trouble_orgName: '高炉' }
  // Departments without any trouble are left out of the answer, so this needs a seeded one in the
  // department. The counts are then compared as differences.
  const [before] = await ask('1001', `GET ${at}/exportCountForApp`, asked)
  await ask('1001', `POST ${at}/manageInfoAdd`, report())
  await act('1002', 'rectify', await find1())
  const [after] = await ask('1001', `GET ${at}/exportCountForApp`, asked)
  expect(after).toEqual({ departName: '高炉车间', createSum: before.createSum + 1, rectifySum: before.rectifySum + 1 })
})
