/*
 * Browser tests that follow quality findings from the check through plan, rectification and
 * acceptance, and also cover check marks and leave. Each step is taken by the user whose turn it
 * is: a task is opened from the hub, a verdict may be marked, the question is confirmed, and the
 * return to the to-do list shows that it went through. Other tests cut the network at a chosen
 * request and count what was sent, to show that nothing is submitted twice unnoticed.
 */
import { expect, test, top, watchSent, type App, type Page } from '../support/app'
import { addPhoto, at, card, choose, choosePeople, row, said, submit, tab, tap, tile, write } from '../support/form'

/**
 * Exact, because a name such as 合格 would otherwise match 不合格 as well.
 */
const mark = (page: Page, name: string) => top(page).getByRole('radio', { name, exact: true }).click()
/**
 * The dialog is found by its question, so an unexpected one makes the test fail instead of being
 * confirmed.
 */
const answerTo = (page: Page, question: string, name = '确定') =>
  page.getByRole('alertdialog', { name: question }).getByRole('button', { name }).click()

/** Opens a task from the hub, as somebody. */
async function work(app: App, username: string, about: string) {
  const page = await app.open('/pages/quality/middle', username)
  await tile(page, '待办').click()
  // The words must fit a single card among the tasks now waiting for this user.
  await card(page, about).click()
  await at(page, '/pages/quality/myTaskDetail')
  return page
}

async function confirm(page: Page, question = '确认提交吗?') {
  await tap(page, '确认提交')
  await answerTo(page, question)
}

const isDone = (page: Page) => at(page, '/pages/quality/myWaitTask')

/**
 * Fills in the rectification but does not submit it, so a test can look elsewhere or change its
 * verdict first. The space in 纠 正 is part of the label.
 */
async function rectify(page: Page, result: string) {
  await write(page, '结果描述', result)
  await write(page, '原因分析', '取样袋用完')
  await write(page, '预防措施', '每班清点取样袋')
  await write(page, '纠 正', '补标炉次')
  await addPhoto(page)
}

test('an item that does not conform goes from its plan over a rejection to the acceptance', async ({ app }) => {
  const about = '两个铁水样未标炉次'
  const checker = await app.open('/pages/index/index', '1001')
  await tap(checker, '品质点检')
  await tap(checker, '点检任务')
  await card(checker, '1 周/次').click()
  // Kept as a locator and looked up again after the plan is submitted, when the row has to show
  // the verdict as checked.
  const verdict = top(checker).getByRole('row', { name: '铁水取样' }).getByRole('radio', { name: '不符合' })
  await verdict.click()
  await answerTo(checker, '排查项不符合,确定填写整改计划？')
  await expect(card(checker, '检查内容')).toContainText('样品标明炉次')
  await choose(checker, '问题类别', '工艺质量')
  await write(checker, '问题描述', about)
  await write(checker, '整改措施', '补标并重新送检')
  await addPhoto(checker)
  // The first submit is refused for want of a responsible person. The rest must stay filled in,
  // since only the person is added before the second.
  await submit(checker)
  await said(checker, '请选择整改负责人')
  await choosePeople(checker, '整改负责人', '赵海涛')
  await submit(checker)
  await said(checker, '提交成功')
  await expect(verdict).toBeChecked()

  let page = await work(app, '1005', about)
  await mark(page, '驳回到提报人')
  await write(page, '驳回原因', '当班班长是周建国')
  await confirm(page)
  await isDone(page)

  page = await work(app, '1001', about)
  // For the reporter this button opens the plan again instead of asking a question, so confirm()
  // does not fit here. Category and photo have to be there still.
  await tap(page, '确认提交')
  await expect(row(page, '问题类别')).toContainText('工艺质量')
  await expect(row(page, '现场照片').locator('img')).toHaveCount(1)
  await choosePeople(page, '整改负责人', '周建国')
  // A new choice replaces the person, it does not add a second one.
  await expect(row(page, '整改负责人')).not.toContainText('赵海涛')
  await submit(page)
  await isDone(page)

  page = await work(app, '1002', about)
  // The same user has two turns in a row: this one accepts the plan, and the next task under the
  // same words takes the rectification.
  await confirm(page)
  await isDone(page)
  await card(page, about).click()
  await rectify(page, '已补标')
  await confirm(page)
  await isDone(page)

  page = await work(app, '1001', about)
  // Two pictures: one came with the plan, one with the rectification.
  await expect(card(page, '改善后照片').locator('img')).toHaveCount(2)
  await confirm(page)
  await isDone(page)
  await expect(top(page).getByRole('heading', { name: '待办任务', exact: true })).toBeVisible()

  page = await app.open('/pages/quality/middle', '1002')
  await tap(page, '整改记录')
  await tap(page, '其他')
  await page.getByRole('option', { name: '我整改的' }).click()
  await expect(top(page).getByRole('article')).toHaveText([/未标炉次.*已完成/, /测温记录/, /旧版本.*已作废/])
  await card(page, about).click()
  await expect(card(page, '完成情况')).toContainText(/已完成.*已补标/)
  await tab(page, '流程跟踪')
  // The whole history in order, with the rejection and the new report as steps of their own. One
  // entry more or less fails the test.
  await expect(top(page).getByRole('listitem')).toHaveText([
    /开始/,
    /提报.*林晓峰/,
    /赵海涛.*驳回原因：当班班长是周建国/,
    /林晓峰.*重新提报/,
    /周建国.*计划完成时间/,
    /周建国.*整改结果：已补标/,
    /林晓峰.*验收合格/,
    /结束/,
  ])
  // An image that failed to load is still in the page, but has a natural width of 0.
  await expect(top(page).getByAltText('流程图')).not.toHaveJSProperty('naturalWidth', 0)
  await top(page).getByAltText('流程图').click()
  await expect(page).toHaveTitle('图片预览')
  await page.goBack()
  await expect(page).toHaveTitle('质量整改详情')
})

test('an item whose plan got no answer gets no second one, also after the form was left', async ({ app }) => {
  const page = await app.open('/pages/quality/checkTasksList', '1002')
  // Has to watch before the first submit, or that request would be missed.
  const sent = watchSent(page, '/submission')
  await card(page, '高炉炉前班').click()
  const plan = async () => {
    await top(page).getByRole('row', { name: '劳保用品' }).getByRole('radio', { name: '不符合' }).click()
    await answerTo(page, '排查项不符合,确定填写整改计划？')
    await write(page, '问题描述', '两人未戴面罩')
    await write(page, '整改措施', '班前检查')
    await addPhoto(page)
    await choosePeople(page, '整改负责人', '赵海涛')
    await submit(page)
  }
  // The plan arrives but its answer is lost, and so is the look-up that could settle the matter.
  // The app can then only say that it does not know.
  app.sandbox.injectFault('POST /qu/rectificationRecord/submission', 'noResponse')
  app.sandbox.injectFault('GET /qu/rectificationRecord/getList', 'lost')
  await plan()
  await said(page, '不能确定是否已提交')
  await tap(top(page), '返回')
  // The same plan is filled in and submitted again from a fresh form. The app now finds that the
  // earlier one took effect, so two submits make one request.
  await plan()
  await expect(page.getByRole('alertdialog')).toContainText('上次提交的内容已经生效')
  expect(sent).toHaveLength(1)
})

test('an item is marked only as the back end has taken it', async ({ app }) => {
  const page = await app.open('/pages/quality/checkTasksList', '1002')
  await card(page, '高炉炉前班').click()
  const item = top(page).getByRole('row', { name: '劳保用品' })
  const conforms = item.getByRole('radio', { name: '符合', exact: true })

  await item.getByRole('radio', { name: '不符合' }).click()
  await answerTo(page, '排查项不符合,确定填写整改计划？', '取消')
  app.sandbox.injectFault('POST /qu/checkTask/checkTask', 'lost')
  await conforms.click()
  await said(page, '网络')
  // Neither the cancelled question nor the lost request may leave a mark behind.
  await expect(item.getByRole('radio', { checked: true })).toHaveCount(0)

  await conforms.click()
  await said(page, '排查成功')
  await expect(conforms).toBeChecked()
  // After a reload the mark can only come from the back end.
  await page.reload()
  await expect(item.getByRole('cell').last()).toHaveText('符合')
})

test('a rectification that is found wanting is done again, through a look at the record and a dead spot', async ({
  app,
}) => {
  const about = '泥炮回转轴承缺油'
  let page = await work(app, '1003', about)
  await mark(page, '不合格')
  await tap(page, '确认提交')
  // The verdict 不合格 is not accepted without a reason.
  await said(page, '请输入不合格原因')
  await write(page, '不合格原因', '仍有异响')
  await tap(page, '确认提交')
  await expect(page.getByRole('alertdialog')).toContainText('验收结论：不合格')
  await answerTo(page, '确认提交吗?')
  await isDone(page)

  page = await work(app, '1023', about)
  await rectify(page, '已更换轴承')
  // Switching the verdict and the tab hides the filled form twice. The photo must still be there
  // when it comes back.
  await mark(page, '驳回到提报人')
  await tab(page, '流程跟踪')
  await expect(top(page).getByText('验收不合格：仍有异响')).toBeVisible()
  await tab(page, '任务处理')
  await mark(page, '填写整改记录')
  await expect(row(page, '改善后照片').locator('img')).toHaveCount(1)

  const line = 'POST /qu/rectificationRecord/handleRectifySubmission'
  // Two faults on the same request with opposite outcomes. When the request itself is lost the app
  // asks to submit again; when only the answer is lost it finds that the submission was taken and
  // reports success.
  app.sandbox.injectFault(line, 'lost')
  await confirm(page)
  await said(page, '网络中断，未提交成功，请重新提交')
  app.sandbox.injectFault(line, 'noResponse')
  await confirm(page)
  await said(page, '网络曾中断，已提交成功')
  await isDone(page)
})

test('is abolished by whoever reported it: in its task, or among the launched flows', async ({ app }) => {
  const page = await work(app, '1003', '耐材堆放')
  await mark(page, '废除')
  await write(page, '废除原因', '已自行清理')
  await confirm(page, '确认要废除流程吗?')
  await isDone(page)
  await expect(card(page, '泥炮')).toBeVisible()
  // no task that is done waits below for the back key
  await expect(page.locator('[data-page]')).toHaveCount(1)

  await page.goto(`${app.origin}/#/pages/activity/myApplyProcessList`)
  // Held down for 600 ms, as the menu opens on a long press and a plain click would do something
  // else.
  await card(page, '烧结矿配比').click({ delay: 600 })
  await page.getByRole('menuitem', { name: '作废' }).click()
  await answerTo(page, '确定要作废')
  await said(page, '操作成功,流程已作废')

  await page.goto(`${app.origin}/#/pages/quality/qualityList`)
  // Both ways of abolishing must end here. The two are expected in this order, though other voided
  // cards may stand among them.
  await expect(card(page, '已作废')).toContainText([/烧结矿配比/, /耐材堆放/])
})

test('whoever comes back finds the count and the to-do lists as they are now', async ({ app }) => {
  const hub = await app.open('/pages/quality/middle', '1022')
  const waiting = top(hub).getByRole('button', { name: '待办' })
  await expect(waiting).toContainText('1')
  await waiting.click()
  const general = await app.open('/pages/activity/myWaitProcess', '1022')
  const about = '烧结矿配比'
  // Both pages have the same task open before it is rejected, so the second one holds a task that
  // is about to vanish.
  for (const page of [hub, general]) {
    await card(page, about).click()
    await mark(page, '驳回到提报人')
  }

  // it arrives, but the phone cannot find that out
  await write(hub, '驳回原因', '不是本班的配料')
  app.sandbox.injectFault('POST /qu/rectificationRecord/handleReject', 'noResponse')
  app.sandbox.injectFault('GET /act/task/getProcessTaskTransInfo', 'lost')
  await confirm(hub)
  await said(hub, '不能确定是否已提交')

  // Going back must load the list anew: one page had no certain answer, the other was never told
  // of the rejection.
  for (const page of [hub, general]) {
    await tap(page, '返回')
    await expect(top(page).getByRole('heading', { name: '待办任务' })).toBeVisible()
    await expect(card(page, about)).toHaveCount(0)
  }
  await hub.goBack()
  // The full text is compared, so the 1 seen at the start has to be gone.
  await expect(waiting).toHaveText('待办')
})

test('leave from check duty is granted once for the same days', async ({ app }) => {
  const page = await app.open('/pages/quality/middle', '1001')
  await tap(page, '请假')
  // Taps 申请 and closes the dialog that must contain the given words. Each call covers one missing
  // field, and the last one the success.
  const apply = async (told: string) => {
    await tap(page, '申请')
    await answerTo(page, told)
  }
  await apply('申请时段未填写')
  await row(page, '请假日期').getByRole('button').click()
  // Steps through the date picker without choosing, so the leave takes the days it offers.
  for (const name of ['下一步', '确定']) await page.getByRole('dialog').getByRole('button', { name }).click()
  await apply('请假事由未填写')
  await write(page, '请假缘由', '外出培训')
  await apply('请假成功')
  // it is a GET, and still does not go twice unasked
  const sent = watchSent(page, '/checkTask/applyVacation')
  app.sandbox.injectFault('GET /qu/checkTask/applyVacation', 'lost')
  await tap(page, '申请')
  await said(page, '申请可能已经提交')
  // The second tap only raises the question. The count stays at 1 until 再次提交 is chosen.
  await tap(page, '申请')
  await expect(page.getByRole('alertdialog')).toContainText('再次提交？')
  expect(sent).toHaveLength(1)
  await tap(page, '再次提交')
  // The same days were granted above, so the repeat is refused.
  await answerTo(page, '该时段已有请假记录')

  await tap(page, '请假记录')
  await expect(top(page).getByRole('heading', { name: '请假记录(3)' })).toBeVisible()
  await expect(top(page).getByRole('article').first()).toContainText('外出培训')

  // only a leave that has a task leads anywhere
  await page.route('**/qu/applyVacation/myList*', async (route) => {
    const json = await (await route.fetch()).json()
    // Only the second record is given a task, the first stays without one. The reload below is
    // needed for the changed answer to be used.
    Object.assign(json.result.records[1], { taskId: '7', businessKey: '8' })
    await route.fulfill({ json })
  })
  await page.reload()
  // This click must lead nowhere, or the next card would not be found on the page.
  await card(page, '外出培训').click()
  await card(page, '陪家人就医').click()
  await expect(page).toHaveURL(/myTaskDetail.*businessKey/)
})
