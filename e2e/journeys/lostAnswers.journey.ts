/*
 * Plays through requests that never arrive ('lost') and requests that are carried out but whose
 * answer goes missing ('noResponse'). After a failure the page tries to find out by a second
 * request, the look-up, whether its entry was recorded; tests that fail the look-up too leave it
 * in doubt. The checks cover what the page says and, through watchSent, how many requests really
 * left it. The table named recorded yields one test per entry, and rewritten borrows two of its
 * entries. A fault is taken by the next matching request, so it has to be set just before the
 * action it is meant for.
 */
import type { Route } from '@playwright/test'
import { idOf } from '../../sandbox/core/ids'
import { changeResult, expect, test, top, watchSent, type App, type Page } from '../support/app'
import {
  addPhoto,
  answer,
  at,
  card,
  choosePeople,
  draw,
  press,
  row,
  said,
  signIn,
  submit,
  tab,
  tap,
  toTheEnd,
  write,
} from '../support/form'
import { come, confirmAll, openTask, permit, special, writeAnalysis } from '../support/permit'
import { toForeground } from '../support/phone'
import { fillIn, FORM } from '../support/report'

const TO_DO = '/pages/activity/myWaitProcess'
const CHANGE = '/dw/personnelChange/change'
/**
 * This listing gives the number of people and is also the evidence for whether an entry was
 * recorded. When it fails, both are unknown.
 */
const COUNT = 'GET /dw/personnelChange/listByMainId'
const COMPLETE = '/activiti/act/task/processComplete'
const NODE = 'GET /act/process/extActProcessNode/getProcessNodeInfo'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const stale = (page: Page) => top(page).getByRole('button').filter({ hasText: '刷新失败' })
/**
 * toHaveText compares the whole text, so 2人 cannot pass for 12人.
 */
const inside = (page: Page, count: string) =>
  expect(page.getByText('当前人数：').last()).toHaveText(`当前人数：${count}`)

/** The guardian of a confined space in which two are at work. */
async function guard(app: App) {
  const page = await come(app, permit('limit', 'working'), '1021', '监护人')
  await tab(page, '人物情况')
  // The tests count from these two people, so the page must show them before anything is changed.
  await inside(page, '2人')
  return page
}

/**
 * Expects the entry sheet to be open already; it only picks the direction and submits.
 */
async function enter(page: Page, way: string) {
  await page.getByRole('radio', { name: way }).click()
  await tap(page, '提交')
}

test('a man who left without an answer is not counted out twice', async ({ app }) => {
  const page = await guard(app)
  const sent = watchSent(page, CHANGE)
  await tap(page, '人物出入记录')
  await expect(page.getByRole('dialog')).toBeVisible()
  // The exit is recorded, but neither its answer nor the listing comes back. The page can neither
  // confirm nor deny it and must show the count as unknown.
  app.sandbox.injectFault(`POST ${CHANGE}`, 'noResponse')
  app.sandbox.injectFault(COUNT, 'lost')
  await enter(page, '离场')
  await said(page, '不能确定是否已提交')
  await inside(page, '未知')
  await tap(page, '取消')
  await inside(page, '未知')
  // As long as the count is unknown, no further entry is offered, so the same man cannot be
  // counted out again.
  await expect(button(page, '人物出入记录')).toHaveCount(0)

  // neither the sheet nor the page takes the doubt along
  await page.reload()
  await tab(page, '人物情况')
  await tap(page, '人物出入记录')
  // After the reload the listing is readable again: 2 people less the recorded exit leaves 1. The
  // page tells the guardian before it lets him enter anything.
  await expect(page.getByRole('alertdialog')).toContainText(/“离场1人”已经记录.*当前人数：1人/)
  expect(sent).toEqual([expect.objectContaining({ changeType: 1, changeNum: 1 })])

  // the second man: the first one's entry is no evidence of his
  await answer(page, '记录新的出入')
  // This exit does not arrive. The listing still holds one exit by the same guardian, which the
  // page already knew and must not take for the new one.
  app.sandbox.injectFault(`POST ${CHANGE}`, 'lost')
  await enter(page, '离场')
  await said(page, '未提交成功')
  await tap(page, '提交')
  await said(page, '记录成功')
  await inside(page, '0人')
  // One request for the first man, then a lost one and its repetition for the second. Two recorded
  // exits bring the count from 2 to 0.
  expect(sent).toHaveLength(3)
})

test('a colleague’s entry without a name does not pass for one that was lost', async ({ app }) => {
  // Two pages of the same guardian on the same permit. Only the first gets its listing without
  // names.
  const [page, other] = [await guard(app), await guard(app)]
  await changeResult(page, /listByMainId/, (result) => ({
    ...result,
    list: result.list.map((entry: object) => ({ ...entry, createBy: null })),
  }))
  await page.reload()
  await tab(page, '人物情况')
  // This sheet is opened before the colleague's entry is made, so that entry is new to the page
  // when it looks for its own.
  await tap(page, '人物出入记录')
  await tap(other, '人物出入记录')
  await enter(other, '进入')
  await said(other, '记录成功')
  app.sandbox.injectFault(`POST ${CHANGE}`, 'lost')
  await enter(page, '进入')
  // A new entry of the right kind is there, but nobody's name is on it. The page claims neither
  // success nor failure, and the next submit asks before it sends.
  await said(page, '网络错误')
  await tap(page, '提交')
  await answer(page, '再次提交')
  await said(page, '记录成功')
  // The colleague's entry and the repeated one both count: 2 + 1 + 1 = 4.
  await inside(page, '4人')
})

test('a count that did not reload is unknown, and its entry stays a success', async ({ app }) => {
  const page = await guard(app)
  await tap(page, '人物出入记录')
  await expect(page.getByRole('dialog')).toBeVisible()
  // Set only once the sheet is open, so that it falls on the reload after the entry and not on the
  // entry itself.
  app.sandbox.injectFault(COUNT, 'lost')
  await enter(page, '进入')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await said(page, '记录成功')
  await inside(page, '未知')
  await stale(page).click()
  await inside(page, '3人')

  // without a signal all parts of the page fail: one notice says so, and one tap mends all
  await page.context().setOffline(true)
  // Coming to the foreground makes the page refresh, which must fail without a signal.
  await toForeground(page)
  await inside(page, '未知')
  await expect(stale(page)).toHaveCount(1)
  await page.context().setOffline(false)
  await stale(page).click()
  await inside(page, '3人')
  await expect(button(page, '人物出入记录')).toBeVisible()
})

test('a briefing without an answer is not given again, also after its page was left, and an older one is no evidence', async ({
  app,
}) => {
  const page = await come(app, permit('limit', 'approved'), '1001', '安全交底人')
  const sent = watchSent(page, '/addBriefingRecord')
  const line = 'POST /dw/safetyBriefingRecord/addBriefingRecord'
  const list = 'GET /dw/safetyBriefingRecord/list'
  const brief = async () => {
    // The wait starts before the tap, since a response that came in between would be missed.
    // Awaiting this first read also keeps it from taking the fault that the test sets on the same
    // listing afterwards.
    const read = page.waitForResponse(/safetyBriefingRecord\/list/)
    await tap(page, '安全交底')
    await read
    await signWithMine(page)
  }
  await brief()
  app.sandbox.injectFault(line, 'noResponse')
  app.sandbox.injectFault(list, 'lost')
  await submit(page)
  await said(page, '不能确定是否已提交')
  await tap(top(page), '返回')
  await brief()
  // This submit finds the first briefing in the listing and moves on without sending, which is why
  // only one request is counted below.
  await submit(page)
  await at(page, special('acceptQrCodePage'))
  expect(sent).toHaveLength(1)

  // the second one, a day later, is signed with the same signature
  await tap(page, '返回作业详情')
  await brief()
  // The earlier briefing is in the listing with the same signature, yet it was there before this
  // one began. The page has to report a failure and send again: 1 + 2 = 3 requests.
  app.sandbox.injectFault(line, 'lost')
  await submit(page)
  await said(page, '未提交成功')
  await submit(page)
  await at(page, special('acceptQrCodePage'))
  expect(sent).toHaveLength(3)
})

test('a stop without an answer shows as a stop, also on a phone that comes out of a pocket', async ({ app }) => {
  const page = await come(app, permit('high', 'working'), '1003', '作业验收人')
  const other = await come(app, permit('high', 'working'), '1021', '监护人')
  const heading = top(other).locator('.heading')
  // Neither state may be in the heading beforehand, or the check for 停工 further down would prove
  // nothing.
  await expect(heading).not.toContainText(/正常|停工/)
  const stops = watchSent(page, '/stopResumeRecord/stop')
  app.sandbox.injectFault('POST /dw/stopResumeRecord/stop', 'noResponse')
  await tap(page, '停止施工')
  await answer(page)
  await expect(button(page, '恢复施工')).toBeVisible()
  expect(stops).toHaveLength(1)
  // This page was opened before the stop and learns of it only by refreshing when it comes to the
  // foreground.
  await toForeground(other)
  await expect(heading).toContainText('停工')

  app.sandbox.injectFault('POST /dw/stopResumeRecord/resume', 'noResponse')
  app.sandbox.injectFault('GET /dw/highWork/queryById', 'lost')
  await tap(page, '恢复施工')
  await answer(page)
  await expect(top(page)).toContainText('当前施工状态：未知')
  // The pattern covers both 停止施工 and 恢复施工. With the state unknown, neither may be offered, because
  // either could be the wrong one.
  await expect(page.getByRole('button', { name: /施工$/ })).toHaveCount(0)
  await stale(page).click()
  await expect(button(page, '停止施工')).toBeVisible()
})

test('a rectification that never arrived is not done, whatever the look-up says and whoever acted last', async ({
  app,
}) => {
  const page = await app.open(TO_DO, '1002')
  // The real history is fetched and given one more entry at its end, so the last person to act
  // seems to be someone with a finished step. That must not count as proof of this rectification.
  await page.route('**/getTrackList*', async (route) => {
    const json = await (await route.fetch()).json()
    json.result.list.push({ titleName: '流转', assignee: '周建国' })
    await route.fulfill({ json })
  })
  await card(page, '3# 皮带机尾轮护栏缺失').click()
  await addPhoto(page)
  await write(page, '整改结果：', '已加装护栏')
  // The look-up of the task now fails on every call, so the page gets no help from it either.
  await page.route('**/getProcessTaskTransInfo*', (route) => route.fulfill({ json: { success: false } }))
  const sent = watchSent(page, '/handlerRectification')
  app.sandbox.injectFault('POST /dc/hiddenTroubleManageInf/handlerRectification', 'lost')
  await tap(page, '确认提交')
  await answer(page)
  await said(page, '未提交成功')
  await expect(row(page, '整改结果：').getByRole('textbox')).toHaveValue('已加装护栏')
  await tap(page, '确认提交')
  await answer(page)
  await at(page, TO_DO)
  // Exactly two requests with equal content: the form kept its text and photo after the failure,
  // and the retry sent the same again.
  expect(sent).toEqual([sent[0], sent[0]])
})

async function toMeasures(app: App) {
  const page = await openTask(app, '1005', '屋面彩钢板修补', special('processHandling'))
  await tap(page, '措施确认')
  await expect(button(page, '一键确认')).toBeVisible()
  const sent = ['/confirmMeasure', COMPLETE, '/afterCompleteTask'].map((address) => watchSent(page, address))
  // counts reads the lengths anew at each call, so expect.poll can wait for them to grow. Their
  // order is confirmation, completion, follow-up.
  return { page, counts: () => sent.map(({ length }) => length), followUps: sent[2]! }
}

test('both requests of a measure confirmation lose their answers, and what follows them is sent', async ({ app }) => {
  const { page, counts, followUps } = await toMeasures(app)
  app.sandbox.injectFault('POST /dw/measureConfirmList/confirmMeasure', 'noResponse')
  app.sandbox.injectFault(`POST ${COMPLETE}`, 'noResponse')
  await confirmAll(page)
  await at(page, TO_DO)
  // Both steps were carried out the first time, so none is repeated. The follow-up may leave after
  // the page has changed, hence the poll.
  await expect.poll(counts).toEqual([1, 1, 1])
  expect(followUps[0]).toMatchObject({ company: 'tx', destUserIds: '', reject: false })
})

test('confirmed measures outlast a reload and the session, and another’s "同意" does not end their task', async ({
  app,
}) => {
  const { page, counts } = await toMeasures(app)
  // Only the first look-up of the node fails. The page then has just the position info to go by,
  // where the approval belongs to another step.
  await page.route('**/getProcessNodeInfo*', (route) => route.fulfill({ json: { success: false } }), { times: 1 })
  await page.route('**/getNodePositionInfo*', (route) =>
    route.fulfill({ json: { success: true, result: { hisTasks: [{ taskName: '车间审批', remarks: '同意' }] } } }),
  )
  app.sandbox.injectFault(`POST ${COMPLETE}`, 'lost')
  await confirmAll(page)
  await said(page, '未提交成功')

  await page.reload()
  await expect(top(page)).toContainText('措施已确认，但任务尚未提交')
  // The sessions end at the moment the second completion leaves, so it reaches the sandbox without
  // a valid session and the page asks for a sign-in.
  await page.route(`**${COMPLETE}`, (route) => (app.sandbox.endAllSessions(), route.continue()), { times: 1 })
  await submit(page)
  await signIn(page, '1005')
  // The signature must have survived the sign-in; otherwise the next submit would have nothing to
  // send.
  await expect(button(page, '重新签名').first()).toBeVisible()
  await submit(page)
  await at(page, TO_DO)
  // One confirmation, three completions (lost, sent without a session, accepted) and one
  // follow-up. The measures are not confirmed again although the completion needed three tries.
  await expect.poll(counts).toEqual([1, 3, 1])
})

test('an approval that could not be looked up gets its follow-up after a reload', async ({ app }) => {
  const page = await openTask(app, '1003', '转炉炉前平台')
  const [completions, followUps] = [watchSent(page, COMPLETE), watchSent(page, '/afterCompleteTask')]
  await tab(page, '任务处理')
  await write(page, '处理意见', '同意')
  await tap(page, '确认提交')
  app.sandbox.injectFault(`POST ${COMPLETE}`, 'noResponse')
  app.sandbox.injectFault(NODE, 'lost')
  await answer(page)
  await said(page, '不能确定是否已提交')
  // The follow-up must wait until the completion is known to have happened.
  expect(followUps).toEqual([])
  await page.reload()
  await said(page, '上次的任务已提交成功')
  await tap(page, '返回')
  await at(page, TO_DO)
  expect(completions).toHaveLength(1)
  // The follow-up after the reload names the task of the original completion, so the page must
  // have kept it across the reload.
  expect(followUps).toEqual([expect.objectContaining({ taskId: (completions[0] as { taskId: string }).taskId })])
})

const LAUNCHED = 'GET /activity/queryApplyProcessList'
const BULLETIN = '热风炉平台护栏松动'

async function launchedTroubles(app: App) {
  const page = await app.open('/pages/activity/myApplyProcessList', '1001')
  await tap(page, '类型')
  await page.getByRole('option', { name: '流转整改' }).click()
  return page
}

/**
 * Returns an act for the table. The click is held for 700 ms because the menu opens on a long
 * press.
 */
const onFirstTrouble = (entry: string) => async (page: Page) => {
  await card(page, '整改中').first().click({ delay: 700 })
  await page.getByRole('menuitem', { name: entry }).click()
}

/** Something that is recorded: its request, the request that looks it up, and what shows that it is done. */
interface Recorded {
  /**
   * Method and path are separated by one space. The loop below splits there to get the path it
   * watches.
   */
  line: `${'PUT' | 'POST'} /${string}`
  lookUp: `GET /${string}`
  open(app: App): Promise<Page>
  /**
   * Runs three times on the same page, so it has to work again from whatever a failed try leaves
   * behind.
   */
  act(page: Page): Promise<unknown>
  /**
   * Set where act ends in a confirmation that the test still has to answer. An entry whose act
   * answers it itself leaves this out.
   */
  asks?: true
  /**
   * Must also hold when the page learns of its success from the look-up alone, as it does on the
   * third try.
   */
  isDone(page: Page): Promise<unknown>
}

/**
 * The id is derived from the name of a seeded permit: step('completionAcceptance', 'high', '1')
 * opens "permit high tx working" with workType=1.
 */
const step = (page: string, permitName: string, workType: string) =>
  `${special(page)}?id=${idOf(`permit ${permitName} tx working`)}&workType=${workType}&accept=1`

async function signWithMine(page: Page) {
  await tap(page, '使用我的签名')
  // Only this button shows that the signature is in place; a submit before it could go out
  // unsigned.
  await expect(button(page, '重新签名')).toBeVisible()
}

const recorded: Record<string, Recorded> = {
  'confirming several tasks': {
    line: 'POST /dc/checkTask/check',
    lookUp: 'GET /dc/checkTask/getOneById',
    async open(app) {
      const page = await app.open('/pages/checkTask/checkTaskList', '1002')
      // Wait for the second task, so that 全选 really selects several.
      await expect(card(page, '待排查').nth(1)).toBeVisible()
      await tap(page, '全选')
      return page
    },
    act: (page) => tap(page, '排查确认'),
    isDone: (page) => said(page, '任务排查成功'),
  },
  'confirming a duty task': {
    line: 'POST /dc/checkTask/check',
    lookUp: 'GET /dc/checkTask/getOneById',
    async open(app) {
      const page = await app.open('/pages/customCheckTask/dutyTaskList', '1001')
      await card(page, '联锁的投用情况').click()
      return page
    },
    act: (page) => tap(page, '排查确认'),
    isDone: (page) => expect(top(page).getByRole('heading', { level: 1 })).toHaveText('包保任务(1/2)'),
  },
  'a signature for a meeting': {
    line: 'POST /dc/safeMeeting/signIn',
    lookUp: 'GET /dc/safeMeeting/getMySignRecordById',
    async open(app) {
      const page = await app.open(`/pages/checkTask/safeMeetingDetail?id=${idOf('炼铁厂安全生产月度例会')}`, '1005')
      await tap(page, '签名')
      await draw(page)
      return page
    },
    act: (page) => tap(page, '使用签名'),
    isDone: (page) => expect(card(page, '我的签名：').locator('img')).toBeVisible(),
  },
  'accepting a briefing': {
    line: 'POST /dw/acceptBriefingRecord/confirmBriefingRecord',
    lookUp: 'GET /dw/acceptBriefingRecord/list',
    async open(app) {
      const page = await app.open(step('acceptSafetyBriefing', 'fire', '3'), '1003')
      await signWithMine(page)
      return page
    },
    act: submit,
    isDone: (page) => at(page, '/pages/index/index'),
  },
  'a gas analysis': {
    line: 'POST /dw/gasAnalysisRecord/confirmGasAnalysis',
    lookUp: 'GET /dw/gasAnalysisRecord/list',
    async open(app) {
      const page = await come(app, permit('fire', 'working'), '1003', '作业验收人')
      await tap(page, '气体分析')
      await writeAnalysis(page, '护栏立柱根部')
      return page
    },
    act: submit,
    isDone: (page) => at(page, special('fireDetail')),
  },
  'the acceptance of finished work': {
    line: 'POST /dw/dangerousWork/acceptance',
    lookUp: 'GET /dw/highWork/queryById',
    async open(app) {
      const page = await app.open(step('completionAcceptance', 'high', '1'), '1003')
      await signWithMine(page)
      return page
    },
    act: submit,
    isDone: (page) => said(page, '提交成功'),
  },
  'a change of a permit': {
    line: 'POST /dw/highWork/editRecord',
    lookUp: 'GET /dw/highWork/queryById',
    async open(app) {
      const page = await app.open(`${special('highAddEdit')}?id=${idOf('permit high tx written')}`, '1002')
      await write(page, '监 护 人', '马俊')
      return page
    },
    async act(page) {
      await submit(page)
      await answer(page)
    },
    isDone: (page) => said(page, '提交成功'),
  },
  'an improvement card': {
    line: 'POST /dc/safeProvement/addSafeProvementSub',
    lookUp: 'GET /dc/safeProvement/listSafeProvementSubByMe',
    async open(app) {
      const page = await app.open('/pages/checkTask/SafeProvement', '1001')
      for (const field of ['检查发现问题', '现场纠正', '措施', '具体位置']) await write(page, field, '无')
      return page
    },
    act: submit,
    // The four fields share one word, so a card recorded twice would show up as a second match.
    isDone: (page) => expect(card(page, '无')).toHaveCount(1),
  },
  'a hidden trouble': {
    line: 'POST /dc/hiddenTroubleManageInf/manageInfoAdd',
    lookUp: 'GET /dc/hiddenTroubleManageInf/myHiddenTroubleList',
    async open(app) {
      const page = await app.open(FORM, '1001')
      await fillIn(page, '通道堆放杂物')
      await addPhoto(page)
      return page
    },
    act: submit,
    isDone: (page) => said(page, '隐患提报成功'),
  },
  'a quality plan': {
    line: 'POST /qu/rectificationRecord/submission',
    lookUp: 'GET /qu/rectificationRecord/getList',
    async open(app) {
      const page = await app.open('/pages/quality/submission', '1001')
      await write(page, '问题描述', '漏测')
      await write(page, '整改措施', '补测')
      await addPhoto(page)
      await choosePeople(page, '整改负责人', '周建国')
      return page
    },
    act: submit,
    isDone: (page) => said(page, '提交成功'),
  },
  'claiming a task': {
    line: 'PUT /act/task/claim',
    lookUp: 'GET /activity/myToDoList',
    open: (app) => app.open(TO_DO, '1004'),
    act: (page) => card(page, '检修公司一名钳工').click(),
    asks: true,
    isDone: (page) => expect(card(page, '检修公司一名钳工')).not.toContainText('待签收'),
  },
  'entrusting a task': {
    line: 'PUT /act/task/taskEntrust',
    lookUp: 'GET /activiti/act/task/processHistoryList',
    async open(app) {
      const page = await openTask(app, '1003', '转炉炉前平台')
      await tab(page, '任务处理')
      await choosePeople(page, '委托人办理', '吴敏')
      return page
    },
    act: (page) => tap(page, '确认委托'),
    isDone: (page) => at(page, TO_DO),
  },
  'withdrawing a bulletin': {
    line: 'PUT /activiti/act/task/callBackProcess',
    lookUp: LAUNCHED,
    async open(app) {
      const page = await app.open('/pages/accident/zeroAccidentList', '1002')
      await press(page, BULLETIN, '发起流程')
      // The bulletin must be under approval before there is a process to withdraw.
      await expect(card(page, BULLETIN)).toContainText('审批中')
      return page
    },
    act: (page) => press(page, BULLETIN, '取回流程'),
    isDone: (page) => expect(card(page, BULLETIN)).toContainText('待提交'),
  },
  'withdrawing a hidden trouble': {
    line: 'PUT /dc/hiddenTroubleManageInf/callBackProcess',
    lookUp: LAUNCHED,
    open: launchedTroubles,
    act: onFirstTrouble('撤回'),
    asks: true,
    isDone: (page) => expect(page.getByRole('alertdialog')).toContainText('撤回成功'),
  },
  'voiding a hidden trouble': {
    line: 'PUT /activity/invalidProcess',
    lookUp: LAUNCHED,
    open: launchedTroubles,
    act: onFirstTrouble('作废'),
    asks: true,
    isDone: (page) => said(page, '作废成功'),
  },
  'voiding a permit': {
    line: 'POST /dw/dangerousWork/voidedTicket',
    lookUp: 'GET /dw/digWork/queryById',
    open: (app) => app.open('/pages/dangerWork/digWorkList', '1002'),
    // The s flag lets the pattern run across the line breaks within a card.
    act: (page) => press(page, /接地网改造.*待提交.*高炉车间/s, '作废'),
    isDone: (page) => expect(card(page, /接地网改造.*待提交.*高炉车间/s)).toHaveCount(0),
  },
}

// Three tries per entry. The first never arrives, the second is recorded but loses both its answer
// and its look-up, and the third must find the record and send nothing.
for (const [name, { line, lookUp, open, act, asks, isDone }] of Object.entries(recorded)) {
  test(`${name} goes again if it never arrived, and not if only its answer was lost`, async ({ app }) => {
    const page = await open(app)
    const sent = watchSent(page, line.split(' ')[1]!)
    app.sandbox.injectFault(line, 'lost')
    await act(page)
    if (asks) await answer(page)
    await said(page, '未提交成功')

    // the second try is looked up before it leaves; the look-up after it fails
    const loseLookUp = (route: Route) => (app.sandbox.injectFault(lookUp, 'lost'), route.continue())
    await page.route(`**${line.split(' ')[1]}`, loseLookUp, { times: 1 })
    app.sandbox.injectFault(line, 'noResponse')
    await act(page)
    if (asks) await answer(page)
    await said(page, '不能确定是否已提交')

    await act(page)
    await isDone(page)
    // This checks the number and the content at once: two requests, the second equal to the first.
    expect(sent).toEqual([sent[0], sent[0]])
  })
}

/** What a look-up reads may be written in another way than it was sent. */
const rewritten: [
  what: string,
  of: Pick<Recorded, 'line' | 'open' | 'act' | 'isDone'>,
  RegExp,
  (result: any) => object,
][] = [
  [
    'a gas analysis whose time is listed without seconds',
    recorded['a gas analysis']!,
    /gasAnalysisRecord\/list\?/,
    (list) => ({
      records: list.records.map((one: any) => ({ ...one, analysisTime: one.analysisTime.slice(0, 16) })),
    }),
  ],
  [
    'a draft whose process comes as "flowId" alone',
    {
      ...recorded['a hidden trouble']!,
      // Replaces only the way in: the form is filled from a draft, while request, submit and proof
      // of success stay those of a new report.
      async open(app) {
        const page = await app.open('/pages/draftBox/draftList', '1001')
        await card(page, '除尘风机电机接线盒盖缺失').click()
        await write(page, '整改要求', '补装盒盖')
        return page
      },
    },
    /getInfoById/,
    (record) => ({ ...record, procInstId: undefined }),
  ],
]

// Here the look-up itself works, so a single try must end in success although the listed record
// differs in form from what was sent. For the analysis time, the first 16 characters keep the date
// and hh:mm and drop the seconds.
for (const [what, { line, open, act, isDone }, answers, rewrite] of rewritten) {
  test(`${what} is known by it when its own answer was lost`, async ({ app }) => {
    const page = await open(app)
    await changeResult(page, answers, rewrite)
    app.sandbox.injectFault(line, 'noResponse')
    await act(page)
    await isDone(page)
  })
}

test('a signature that is an upload does not go twice unasked', async ({ app }) => {
  const page = await app.open('/pages/signature/signature', '1002')
  app.sandbox.injectFault('POST /sa/signatureRecord/uploadSignature', 'noResponse')
  await draw(page)
  await tap(page, '提交')
  // The page does not claim to know whether the upload arrived, so the second submit has to ask
  // first.
  await said(page, '网络错误')
  await tap(page, '提交')
  await expect(page.getByRole('alertdialog')).toContainText('再次提交？')
})

test('a list keeps its place when the app comes back, and says when it could not be refreshed', async ({ app }) => {
  const page = await app.open(TO_DO, '1003')
  const last = top(page).getByRole('article').last()
  // with rows still to come, the request for them would take the fault that is meant for the reload
  await toTheEnd(page)
  await last.scrollIntoViewIfNeeded()
  app.sandbox.injectFault('GET /activity/myToDoList', 'lost')
  await toForeground(page)
  // The list is scrolled to its end at this point, and the notice must be visible there, not just
  // at the top.
  await expect(stale(page)).toBeInViewport()
  await stale(page).click()
  await expect(stale(page)).toHaveCount(0)
  await expect(last).toBeInViewport()
})

test('a deletion whose answer is lost is told by the list, and is not sent for a row that has gone', async ({
  app,
}) => {
  const page = await app.open('/pages/checkTask/SafeProvementList', '1001')
  /** When the newest card was written: all else is the same in several. */
  const newest = async () => (await top(page).getByRole('article').first().innerText()).match(/\d{4}-.*/)![0]
  const about = await newest()
  const sent = watchSent(page, '/deleteSafeProvementSub')
  app.sandbox.injectFault('DELETE /dc/safeProvement/deleteSafeProvementSub', 'noResponse')
  await press(page, about, '删除')
  // The answer is missing, but the row has gone from the list, and that counts as success.
  await said(page, '删除成功')
  await expect(card(page, about)).toHaveCount(0)

  const next = await newest()
  app.sandbox.injectFault('DELETE /dc/safeProvement/deleteSafeProvementSub', 'lost')
  await press(page, next, '删除')
  await said(page, '未提交成功')
  await press(page, next, '删除')
  await expect(card(page, next)).toHaveCount(0)
  // One request for the first card and two for the second, whose first try never arrived and left
  // its row in place.
  expect(sent).toHaveLength(3)
})

test('of two deletions in a row, the first one’s refusal is read before the second is sent', async ({ app }) => {
  const page = await app.open('/pages/checkTask/SafeProvementList', '1001')
  const cards = top(page).getByRole('article')
  // allInnerTexts does not wait for rows, so the list must be complete before it is read.
  await expect(cards).toHaveCount(10)
  const [first, second] = (await cards.allInnerTexts()).map((text) => text.match(/\d{4}-.*/)![0])
  let refuse!: () => void
  // Holds back the first answer until refuse is called, which gives time to ask for the second
  // deletion while the first is still open.
  const refused = new Promise<void>((done) => (refuse = done))
  const json = { success: false, code: 500, message: '该改善卡正在处理', result: null }
  // Only the first deletion is refused here; the second goes through to the sandbox.
  await page.route(/deleteSafeProvementSub/, (route) => refused.then(() => route.fulfill({ json })), { times: 1 })
  await press(page, first!, '删除')
  await press(page, second!, '删除')
  refuse()
  await expect(page.getByRole('alertdialog', { name: json.message })).toBeVisible()
  // While the refusal is on screen the second card is still listed: its deletion waits for the
  // answer to the dialog.
  await expect(card(page, second!)).toHaveCount(1)
  await answer(page)
  await said(page, '删除成功')
  await expect(card(page, second!)).toHaveCount(0)
  await expect(card(page, first!)).toHaveCount(1)
})
