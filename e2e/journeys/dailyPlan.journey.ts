/*
 * Follows a daily plan from the form through forecast, approval and start to the sign-ins, checks
 * and history of the people on it. Several accounts use one sandbox, so what one page submits is
 * what the next one opens. Many of the tests are about doubt: a request or its answer goes
 * missing, and the count of recorded requests shows whether the app looked first or sent again.
 * Recorders and altered answers are put in place before the step they concern. The clock is set to
 * ten in the morning for all of them.
 */
import type { MeasureGroup } from '../../src/areas/dailyPlan/records'
import { changeResult, expect, test, top, watchSent, type App, type Page } from '../support/app'
import { holdUp } from '../support/codes'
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
  submit,
  tab,
  tap,
  write,
} from '../support/form'
import { approve, openTask } from '../support/permit'
import { toForeground } from '../support/phone'
import { ask } from '../support/report'

const HUB = '/pages/dailyPlan/taskMiddle'
/**
 * The common beginning of the sign-in requests. The tests append the last part, such as /setSign
 * or /upload, both to record them and to inject faults.
 */
const SIGN = '/om/dailyPlanSignConfirm'
const SAVE = '/om/dailyPlanMeasureList/saveMeasure'
/**
 * Two plans that the sandbox already holds: people can sign in to the first, while the second
 * still waits for its start.
 */
const UNDER_WAY = '2号助燃风机轴承更换'
const TO_START = '除尘器煤气管道法兰检修'

// a plan belongs to its day
test.use({ hour: 10 })

async function idOf(page: Page, workItem: string): Promise<string> {
  // The search takes the first plan that matches, so the text has to single one out. If none
  // matches, reading the id throws.
  const [plan] = await ask(page, `/om/dailyPlan/list?keyWord=${encodeURIComponent(workItem)}`)
  return plan.id
}

/** Opens one of today's plans on a tab. */
async function openPlan(app: App, username: string, workItem: string, onTab: string) {
  const page = await app.open('/pages/dailyPlan/listBegin', username)
  await card(page, workItem).click()
  await tab(page, onTab)
  return page
}

/** The tile of duty users comes late and moves the others. */
async function tapTile(page: Page, title: string) {
  await expect(top(page).getByRole('button', { name: '履职任务' })).toBeVisible()
  await tap(page, title)
}

/**
 * The words may fit several records, as when they are only a label, and then the first is taken.
 * The last step waits for the form, which the caller goes on filling.
 */
async function pick(page: Page, label: string, words: string) {
  await tap(page, `选择${label}`)
  await top(page).getByRole('article').filter({ hasText: words }).first().click()
  await tap(page, '确认')
  await at(page, '/pages/dailyPlan/modules/planForm/planForm')
}

async function pickDates(page: Page) {
  // Each picker is confirmed as it opens, without choosing a day, so the plan gets the dates that
  // the pickers propose.
  for (const label of ['计划日期', '计划结束日期']) {
    await row(page, label).getByRole('button').click()
    await tap(page.getByRole('dialog'), '确定')
  }
}

async function answerAll(page: Page) {
  // all() does not wait: on a list that has not loaded it would return nothing, and the loop would
  // pass without a single answer. Waiting for the first group prevents that.
  await expect(top(page).getByRole('radiogroup').first()).toBeVisible()
  for (const yes of await top(page).getByRole('radio', { name: '是', exact: true }).all()) await yes.click()
}

async function sign(page: Page) {
  await draw(page)
  await tap(page, '使用签名')
}

async function scanPlan(page: Page, workItem: string, button: string) {
  // The code has to be in front of the camera before the scan starts. It carries the plan's id as
  // key, and the type tells it from a personal code.
  await holdUp(page, JSON.stringify({ type: 'dayPlan', key: await idOf(page, workItem) }))
  await tap(page, button)
  await at(page, '/pages/dailyPlan/workerSign')
}

test('a plan is written, forecast, approved and started', async ({ app }) => {
  const work = '更换热风阀法兰垫片'
  const author = await app.open('/pages/index/index', '1002')
  const added = watchSent(author, '/om/dailyPlan/add')
  await tap(author, '每日事项')
  await tapTile(author, '每日计划预报')
  await tap(author, '新增每日计划')
  await submit(author)
  await answer(author)
  await said(author, '请选择计划日期')
  await pickDates(author)
  await top(author).getByRole('radio', { name: '危险作业' }).click()
  await pick(author, '关联作业票', '作业票编号')
  // Picking the permit fills in the work. The test waits for that text, because if it came later
  // it could overwrite what is typed below.
  await expect(row(author, '作业内容').getByRole('textbox')).not.toBeEmpty()
  await write(author, '关联作业票', '手写票-17')
  await write(author, '作业内容', work)
  // The contract also brings the name of its project, which nobody types here but which is
  // expected in the request as workProject.
  await pick(author, '关联合同号', 'HT-2026-108')
  await choosePeople(author, '单位负责人', '周建国')
  await choosePeople(author, '车间安全员', '赵海涛', '郑伟')
  // Saying yes adds the fields for the related party and makes them required, so the next
  // submission is refused over a telephone number.
  await row(author, '是否关联相关方').getByRole('radio', { name: '是' }).click()
  await pick(author, '相关方负责人', '何志强')
  await submit(author)
  await answer(author)
  await said(author, '请输入相关方监督人电话')
  await write(author, '相关方监督人电话', '13900000001')
  // The plan arrives and its answer does not. The app still ends on the list with the new card,
  // and a single recorded request shows that it did not send the plan again.
  app.sandbox.injectFault('POST /om/dailyPlan/add', 'noResponse')
  await submit(author)
  await answer(author)
  await expect(card(author, work)).toContainText('未预报')
  expect(added).toHaveLength(1)
  // Only the listed fields are compared. Several people become one text of ids, as in 1005,1008,
  // and the telephone number of the picked person comes along without being typed.
  expect(added[0]).toMatchObject({
    applyDepartName: expect.stringContaining('高炉车间'),
    planDate: expect.any(Number),
    // the applicant of the picked permit went when another number was typed
    dangerBill: '手写票-17',
    dangerBillPerson: '',
    contractId: 'HT-2026-108',
    workProject: '2号高炉热风炉大修',
    responsibility: '1002',
    safeAdmin: '1005,1008',
    isOm: true,
    omBind: true,
    omRespon: '1007',
    omResponPhone: '13800001007',
  })

  await card(author, work).click()
  await author.getByRole('menuitem', { name: '明日预报' }).click()
  // Both dates were left as proposed, and tomorrow lies outside them. The forecast for today is
  // the one that works.
  await said(author, '明日不在计划时间内')
  await press(author, work, '临时开工')
  await expect(author.getByRole('alertdialog')).toContainText('预报成功')
  await answer(author, '取消')
  await expect(card(author, work)).toContainText('今日已预报')

  const approver = await openTask(app, '1003', work)
  // The pattern also fixes the order on the card: project, level, the two safety officers, then
  // the related party.
  await expect(card(approver, '每日计划预报审批')).toContainText(/2号高炉热风炉大修.*厂级.*赵海涛,郑伟.*何志强/)
  await approve(approver)

  const leader = await openPlan(app, '1002', work, '控制措施')
  await answerAll(leader)
  await addPhoto(leader)
  await submit(leader)
  // Submitting the measures opens the pad, and the signature on it is what starts the plan. The
  // code that workers scan is expected after that.
  await sign(leader)
  await said(leader, '开工成功')
  await expect(top(leader).getByRole('img', { name: '二维码' })).toBeVisible()
  await tap(leader, '返回')
  await expect(card(leader, work)).toContainText('已开工')
  await tap(leader, '返回')
  await at(leader, HUB)

  // an approved forecast cannot be recalled
  await author.goto(`${app.origin}/#/pages/activity/myApplyProcessList`)
  await tap(author, '整改中')
  await author.getByRole('option', { name: '已完成' }).click()
  await expect(card(author, work)).toContainText('已验收')
  // The missing button is checked after the card has appeared, since a list that is still empty
  // would have no button either.
  await expect(top(author).locator('.row', { hasText: work }).getByRole('button', { name: '更多操作' })).toHaveCount(0)
})

test('a plan that never arrived is not taken for an earlier one like it', async ({ app }) => {
  const page = await app.open('/pages/dailyPlan/modules/planForm/planForm', '1002')
  const added = watchSent(page, '/om/dailyPlan/add')
  await pickDates(page)
  await top(page).getByRole('radio', { name: '普通作业' }).click()
  await write(page, '关联作业票', '手写票-18')
  await write(page, '作业内容', '清理水渣沟')
  await write(page, '关联合同号', 'HT-1')
  await choosePeople(page, '单位负责人', '周建国')
  await choosePeople(page, '车间安全员', '赵海涛')
  await row(page, '是否关联相关方').getByRole('radio', { name: '否' }).click()

  // The dates are read from the form as it shows them, because the made-up earlier plan has to
  // agree in these too.
  const [start, end] = await Promise.all(
    ['计划日期', '计划结束日期'].map((label) => row(page, label).getByRole('button').first().innerText()),
  )
  // This plan has the same author, work, permit number and dates as the one being written. It is
  // in the list before the first submission, so the app can know that it is not the result of it.
  const earlier = { id: '1', createBy: '1002', workItem: '清理水渣沟', dangerBill: '手写票-18' }
  await changeResult(page, /dailyPlan\/list/, () => ({ records: [{ ...earlier, planDate: start, planEndDate: end }] }))
  app.sandbox.injectFault('POST /om/dailyPlan/add', 'lost')
  await submit(page)
  await answer(page)
  await said(page, '网络错误')
  await submit(page)
  await answer(page)
  // The first question is the usual one. The second comes because the earlier attempt is still in
  // doubt, and the user has to decide on sending again.
  await answer(page, '再次提交')
  await said(page, '提交成功')
  // Two requests are right here: the first was lost on the way, and the similar plan in the list
  // must not pass for its success.
  expect(added).toHaveLength(2)
})

test('a forecast without an answer is not sent twice, and can be recalled', async ({ app }) => {
  const work = '热风炉平台照明线路敷设'
  const page = await app.open('/pages/dailyPlan/listForecast', '1002')
  const sent = watchSent(page, '/generateForcastByMainId')
  app.sandbox.injectFault('GET /om/dailyPlan/generateForcastByMainId', 'noResponse')
  await press(page, work, '明日预报')
  // The answer is missing, yet the app reports success, so it must have found the forecast on the
  // server. One recorded request confirms that it did not ask for a second one.
  await expect(page.getByRole('alertdialog')).toContainText('预报成功')
  await answer(page)
  await expect(card(page, work)).toContainText('明日已预报')
  expect(sent).toHaveLength(1)

  await page.goto(`${app.origin}/#/pages/activity/myApplyProcessList`)
  // The forecast is listed under the work with 明日预报 added in brackets. Recalling it takes two
  // confirmations, and the plan then counts as not forecast again.
  await press(page, `${work}（明日预报）`, '撤回')
  await answer(page)
  await answer(page, '确认')
  await page.goBack()
  await expect(card(page, work)).toContainText('未预报')
})

test('the pad for the start opens only once the measures are saved', async ({ app }) => {
  app.sandbox.injectFault('GET /om/dailyPlanMeasureList/queryMeasureListByMainId', 'failed')
  // a worker of the plan, who may not start it
  const worker = await openPlan(app, '1007', TO_START, '控制措施')
  const retry = top(worker).getByRole('button', { name: '服务器繁忙' })
  await expect(retry).toBeVisible()
  // While the measures are unknown there is nothing to submit. Otherwise a plan could be started
  // past measures that nobody has seen.
  await expect(top(worker).getByRole('button', { name: '提交' })).toHaveCount(0)
  await retry.click()
  await answerAll(worker)
  await addPhoto(worker)
  await submit(worker)
  await said(worker, '开工确认限岗位人员操作')
  // After the refusal the button has to be usable again, and the page must not have moved on to
  // the pad.
  await expect(top(worker).getByRole('button', { name: '提交' })).toBeEnabled()
  await at(worker, '/pages/dailyPlan/middleBegin')
  // nor does a link lead past them
  await worker.goto(`${app.origin}/#/pages/dailyPlan/writtenBegin?mainId=${await idOf(worker, TO_START)}&headPic=x`)
  await expect(top(worker)).toHaveText(/签名签到.*请先上传现场照片/)
  await expect(worker.locator('canvas')).toHaveCount(0)

  const page = await openPlan(app, '1002', TO_START, '控制措施')
  const [saved, started] = [watchSent(page, SAVE), watchSent(page, `${SIGN}/setSignBegin`)]
  await expect(top(page).getByRole('heading', { name: '煤气作业' })).toBeVisible()
  // One measure is answered and the other left open on purpose. A no counts as an answer, so the
  // complaint has to appear at the second row.
  await top(page).getByRole('radio', { name: '否' }).first().click()
  await addPhoto(page)
  await submit(page)
  await expect(top(page).getByRole('row', { name: '煤气报警仪' })).toContainText('措施有未确认项')
  await tab(page, '核验人员')
  await tap(page, '立即核验')
  // The check of people is barred as well while the measures are not confirmed, even though it is
  // on another tab.
  await said(page, '请先确认管控措施')
  await tab(page, '控制措施')
  await top(page).getByRole('radio', { name: '是' }).last().click()
  await submit(page)
  await at(page, '/pages/dailyPlan/writtenBegin')
  // One saved request means that the incomplete attempt sent nothing. The answer 否 is sent as 0
  // and 是 as 1.
  expect(saved).toMatchObject([{ dataList: [{ workType: '5', measureList: [{ involve: '0' }, { involve: '1' }] }] }])

  // a touch is no signature, and a start that failed keeps its drawing
  await page.locator('canvas').tap()
  await expect(page.getByRole('button', { name: '使用签名' })).toBeDisabled()
  app.sandbox.injectFault(`POST ${SIGN}/setSignBegin`, 'failed')
  await sign(page)
  await said(page, '服务器繁忙')
  app.sandbox.injectFault(`POST ${SIGN}/setSignBegin`, 'gateway')
  // The pad is not drawn on again: the button works because the failed attempt has kept the
  // drawing.
  await tap(page, '使用签名')
  await at(page, '/pages/dailyPlan/middleBegin')
  // The second attempt meets a fault too, yet the page goes on to the plan. Exactly two requests
  // show that no third one was needed for that.
  expect(started).toHaveLength(2)
})

test('a measure that joins the plan while its leader answers the others is not passed over', async ({ app }) => {
  const page = await openPlan(app, '1002', TO_START, '控制措施')
  const saved = watchSent(page, SAVE)
  await answerAll(page)
  await addPhoto(page)
  // a further permit brings a group of its own, which counts its measures anew
  await changeResult(page, /queryMeasureListByMainId/, ([gas]: MeasureGroup[]) => [
    { workType: '1', measureList: [{ ...gas!.measureList![0], measure: '脚手架已验收挂牌', involve: null }] },
    gas,
  ])
  // Submitting reads the measures again before saving. It finds one without an answer, shows it
  // and saves nothing.
  await submit(page)
  const added = top(page).getByRole('row', { name: '脚手架已验收挂牌' })
  await expect(added).toContainText('措施有未确认项')
  expect(saved).toEqual([])

  await added.getByRole('radio', { name: '否' }).click()
  await submit(page)
  await at(page, '/pages/dailyPlan/writtenBegin')
  // Reduces each saved request to the answers by group, in the order in which the server lists the
  // groups.
  const answers = saved.map(({ dataList }) =>
    dataList.map((of: MeasureGroup) => of.measureList?.map((one) => one.involve)),
  )
  // One request with two groups: the new measure with its no, then the two gas measures with the
  // yes they had before. Those answers stayed with their measures although another group moved in
  // front.
  expect(answers).toEqual([[['0'], ['1', '1']]])
})

test('an answer holds only for the words that its leader has read', async ({ app }) => {
  const page = await openPlan(app, '1002', TO_START, '控制措施')
  const saved = watchSent(page, SAVE)
  await answerAll(page)
  await addPhoto(page)
  // The first measure gets a new wording and keeps its other fields, and the rest stay as they
  // were. That alone has to open it again, because the earlier yes was given to different words.
  await changeResult(page, /queryMeasureListByMainId/, ([gas]: MeasureGroup[]) => {
    const [first, ...others] = gas!.measureList!
    return [{ ...gas, measureList: [{ ...first, measure: '带煤气作业，已备空气呼吸器' }, ...others] }]
  })
  await submit(page)
  await expect(top(page).getByRole('row', { name: '带煤气作业' })).toContainText('措施有未确认项')
  expect(saved).toEqual([])
})

test('a worker scans the plan and signs with a lost answer, and there is one sign-in', async ({ app }) => {
  const page = await app.open('/pages/index/index', '1007')
  await page.context().grantPermissions(['geolocation'])
  await page.context().setGeolocation({ latitude: 30.62, longitude: 114.44 })
  const [uploads, signatures] = [watchSent(page, `${SIGN}/upload`), watchSent(page, `${SIGN}/setSign`)]
  // The wait is set up before the scan that causes the request and is awaited later. Set up
  // afterwards, it could miss an answer that was quick.
  const named = page.waitForResponse(/geocoder/)
  await scanPlan(page, UNDER_WAY, '扫码')
  await tap(page, '施工人员')
  await expect(card(page, '熔化焊接与热切割作业')).toContainText(/证件状态：\s*有效/)
  // The address has to be there before the sign-in, as it is expected in the stored record at the
  // end.
  await (await named).finished()
  await tap(page, '立即签到')
  await said(page, '请先上传现场照片')
  await addPhoto(page)
  await tap(page, '立即签到')
  await at(page, '/pages/dailyPlan/written')

  app.sandbox.injectFault(`POST ${SIGN}/setSign`, 'noResponse')
  // The second fault hits the look-up that would settle whether the signature arrived. With both
  // gone the app can only say that it does not know.
  app.sandbox.injectFault(`GET ${SIGN}/queryDetailByMainId`, 'lost')
  await sign(page)
  await said(page, '不能确定是否已提交')
  // The same drawing is used again. This time the look-up works and finds the sign-in, so there is
  // still one upload and one signature in all.
  await tap(page, '使用签名')
  await expect(top(page).getByText('今日已签到')).toBeVisible()
  await expect(card(page, '已履职人员')).toContainText('张敏,何志强')
  expect([uploads.length, signatures.length]).toEqual([1, 1])
  let stored: unknown
  // The function hands the answer on unchanged, as an assignment has the assigned value. It only
  // takes a copy for the check below.
  await changeResult(page, new RegExp(`${SIGN}/queryDetailByMainId`), (result) => (stored = result))
  await toForeground(page)
  // Longitude comes first in points. The latitude was given as 30.62 and is stored as 30.61 and
  // more digits, so the position is converted on its way and cannot be compared with the raw
  // numbers.
  await expect
    .poll(() => stored)
    .toMatchObject({
      userType: 2,
      points: expect.stringMatching(/^114\.44\d+,30\.61\d+$/),
      signAddress: '武汉市青山区厂前街道工人大道',
    })

  await page.unrouteAll({ behavior: 'wait' })

  // the role holds for the next plan
  await tap(page, '返回')
  await expect(top(page).getByRole('button', { name: '扫一扫' })).toBeVisible()
  // No role is chosen after this scan. The row for the worker's own photo appears at once because
  // the choice from the first plan still holds.
  await scanPlan(page, TO_START, '扫一扫')
  await expect(row(page, '现场自拍照片')).toBeVisible()
  await expect(top(page).locator('.card', { hasText: '煤气报警仪' }).getByRole('heading')).toHaveText('煤气作业')
})

test('a signature without an answer is followed by no second sign-in', async ({ app }) => {
  // Brings a worker as far as the pad and starts recording there, so the requests counted later
  // are those of the signature alone.
  async function toPad(username: string) {
    const page = await openPlan(app, username, UNDER_WAY, '控制措施')
    await tap(page, '施工人员')
    await addPhoto(page)
    await tap(page, '立即签到')
    return [page, watchSent(page, `${SIGN}/setSign`)] as const
  }

  // the request is slow: it has not arrived when the worker leaves the pad, and has when he signs again
  const [page, sent] = await toPad('1007')
  // The signature does reach the sandbox, but the look-up is made to answer that there is none. To
  // the app this looks like a request still on its way.
  await changeResult(page, new RegExp(`${SIGN}/queryDetailByMainId`), () => null)
  app.sandbox.injectFault(`POST ${SIGN}/setSign`, 'noResponse')
  await sign(page)
  await said(page, '未提交成功')
  await page.goBack()
  await addPhoto(page)
  await tap(page, '立即签到')
  await at(page, '/pages/dailyPlan/written')
  // From here on the look-up tells the truth. Waiting lets handlers that are still running finish
  // before the next signature.
  await page.unrouteAll({ behavior: 'wait' })
  await sign(page)
  // The second signature finds the first one, which has arrived by now. The app reports it as
  // submitted without sending another.
  await said(page, '已提交成功')
  await expect(top(page).getByText('今日已签到')).toBeVisible()
  expect(sent).toHaveLength(1)

  // the request never arrives, and a checker has signed the worker in meanwhile
  const [other] = await toPad('1026')
  const checker = await openPlan(app, '1005', UNDER_WAY, '核验人员')
  await tap(checker, /1026/)
  await tap(checker, '立即核验')
  await tap(checker.getByRole('dialog'), '确认签到')
  await answer(checker, '确认')
  await said(checker, '签到成功')
  // This request does not arrive at all, but the look-up finds the sign-in made by the checker.
  // The worker is told so and returns to the plan with nothing left to sign.
  app.sandbox.injectFault(`POST ${SIGN}/setSign`, 'lost')
  await sign(other)
  await said(other, '今日已签到')
  await at(other, '/pages/dailyPlan/workerSign')
})

test('duty staff sign in on the plan page with several photos, which outlast a look at another tab', async ({
  app,
}) => {
  const page = await app.open(HUB, '1005')
  await tap(page, '履职任务')
  await card(page, UNDER_WAY).click()
  await tab(page, '控制措施')
  await tap(page, '履职人员')
  const uploads = watchSent(page, '/sys/upload/upload')
  for (let taken = 0; taken < 3; taken++) await addPhoto(page)
  // All three uploads have to be under way before one photo is deleted, or the count at the end
  // could be that of a photo never sent.
  await expect.poll(() => uploads.length).toBe(3)
  await tap(page, '删除照片2')
  await tab(page, '任务详情')
  await tab(page, '控制措施')
  await tap(page, '立即签到')
  // some back ends send the code as text
  await page.evaluate(() => {
    // Keeps the real fetch for the replacement to call. Calling window.fetch from inside it would
    // call the replacement itself without end.
    const send = window.fetch
    window.fetch = async (...request) => {
      const response = await send(...request)
      // Only the answer to the signature is rebuilt, with the same contents and its code as the
      // text 200. All other answers are passed on untouched.
      return response.url.endsWith('/setSign') ? Response.json({ ...(await response.json()), code: '200' }) : response
    }
  })
  await sign(page)
  await said(page, '签到成功')
  // Three photos were taken and one was deleted, so two must be in the record, in spite of the
  // visit to the other tab.
  await expect(card(page, '现场照片').getByRole('button', { name: /^图片/ })).toHaveCount(2)

  // the tab below no longer offers a sign-in
  await page.goBack()
  await at(page, '/pages/dailyPlan/middle')
  await expect(top(page).getByText('今日已签到')).toBeVisible()
})

test('a checker verifies people by code and by account, and "取消" sends nothing', async ({ app }) => {
  const page = await openPlan(app, '1005', UNDER_WAY, '核验人员')
  const sent = watchSent(page, `${SIGN}/dailyPlanUserSign`)
  const sheet = page.getByRole('dialog')

  // A plan's code is not a person's, so the checker is told to ask for the personal one and no
  // sheet opens.
  await holdUp(page, JSON.stringify({ type: 'dayPlan', key: '1' }))
  await tap(page, '扫码')
  await said(page, '请出示个人码')

  const outsider = app.sandbox.who('1021')
  await holdUp(page, JSON.stringify({ userId: outsider.id }))
  await tap(page, '扫码')
  await expect(sheet).toContainText('证件列表(0)')
  // Each inner list answers one attempt: refusing the first question, refusing the second,
  // agreeing to both. The check at the start of each round shows that the refusals before it sent
  // nothing.
  for (const answers of [['取消'], ['确认', '取消'], ['确认', '确认']]) {
    expect(sent).toEqual([])
    await tap(sheet, '确认签到')
    for (const [nth, name] of answers.entries()) {
      // The index of the answer picks the expected question: 0 is the person outside the plan, 1
      // the missing certificate.
      await expect(page.getByRole('alertdialog')).toContainText(nth ? '没有相关特种作业证' : '非计划内用户')
      await answer(page, name)
    }
  }
  await expect(card(page, '1021 马俊')).toContainText(/持有相关证件：\s*否/)
  // Exactly one request has gone out, and it carries what the checker agreed to, with noCert set
  // to 1.
  expect(sent).toMatchObject([{ signUserId: outsider.id, dangerWork: 1, noCert: 1, userType: 2 }])

  await tap(page, /1007\s*何志强/)
  await tap(page, '立即核验')
  await expect(sheet).toContainText(/焊接与热切割作业.*证件状态：\s*有效/)
  app.sandbox.injectFault(`POST ${SIGN}/dailyPlanUserSign`, 'noResponse')
  // Signing in and looking it up both fail, so it stays open whether the person was signed in. The
  // app has to remember this for that person.
  app.sandbox.injectFault(`GET ${SIGN}/getTodaySignEdUserList`, 'lost')
  await tap(sheet, '确认签到')
  await said(page, '不能确定是否已提交')
  // the doubt outlasts the sheet and the tab
  await tap(sheet, '关闭')
  await tab(page, '任务详情')
  await tab(page, '核验人员')
  await top(page).getByPlaceholder('请输入账号').fill('1007')
  await tap(page, '立即核验')
  await tap(sheet, '确认签到')
  // The sheet closes because the sign-in is found to exist. The name of the checker on the card
  // shows whose it is.
  await expect(sheet).toHaveCount(0)
  await expect(card(page, '1007 何志强')).toContainText('赵海涛')
  await expect(top(page).getByRole('button', { name: '何志强' })).toHaveCount(0)
  // The first request belongs to the person from outside the plan and is skipped. One more is
  // left, although 确认签到 was tapped twice for the second person.
  expect(sent.slice(1)).toMatchObject([{ noCert: 0, certStatus: '有效' }])

  await tap(page, '返回')
  await at(page, '/pages/dailyPlan/listBegin')
})

test('one plan signed on six days shows six records', async ({ app }) => {
  const page = await app.open(HUB, '1007')
  await tap(page, '签到记录')
  // The fifth card is scrolled to before counting, so that a list which loads further on scrolling
  // reaches its end.
  await card(page, UNDER_WAY).nth(4).scrollIntoViewIfNeeded()
  await expect(card(page, UNDER_WAY)).toHaveCount(6)

  const oldest = card(page, UNDER_WAY).last()
  // The time is taken from the card and looked for in the detail. As six records share one plan,
  // it is what shows that the tapped one was opened.
  const [time] = (await oldest.innerText()).match(/\d{4}-\d\d-\d\d \d\d:\d\d/)!
  await oldest.click()
  await expect(card(page, '我的签名')).toContainText(time)
  await expect(top(page).getByRole('row', { name: '接火盆' })).toContainText('否')
})

test('the history tells who signed in to a past plan, and who did not', async ({ app }) => {
  const page = await app.open('/pages/dailyPlan/historyList', '1002')
  await card(page, '热风炉平台钢梯更换').click()
  await tab(page, '签到情况')
  // The pattern relies on the order of the two lists: the absent come first with their number and
  // names, then the heading with the number of those who signed.
  await expect(top(page)).toContainText(/未签到人员列表\(2\).*何志强.*黄伟.*已签到人员列表\(3\)/)
  await tab(page, '控制措施')
  await expect(top(page).getByRole('row', { name: '安全带' })).toContainText('是')
})
