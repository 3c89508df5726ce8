/*
 * Plays out what happens when an answer, a photo or a notification arrives after its user has
 * moved on to another page. A fault named 'held' keeps an answer back until `release()`, and
 * `submitReport` holds an upload by a route of its own, so a test can move the user in between and
 * then let the answer come. The tests judge the outcome by the page on top, by the content that
 * comes back on the way home, and by the requests or records counted at the end. Tables of cases
 * feed the loops that declare similar tests.
 */
import type { Route } from '@playwright/test'
import { day } from '../../sandbox/core/clock'
import { idOf } from '../../sandbox/core/ids'
import { bodyTo, expect, test, top, watchSent, type App, type Page } from '../support/app'
import { addPhoto, answer, at, card, choosePeople, press, row, said, submit, tab, tap, write } from '../support/form'
import { writeAnalysis } from '../support/permit'
import { closeBehindCamera, tapNotification } from '../support/phone'
import { BACK_END, fillIn, FORM, known } from '../support/report'

const TO_DO = '/pages/activity/myWaitProcess'
const REPORT = '/pages/checkTask/hiddenTroubleReport'
const HOME = '/pages/index/index'
const EDITOR = '/subPages/specialWork/fireAddEdit'
/**
 * Looked up in the whole document, not only in the page on top. Role queries skip hidden elements,
 * so a count of 0 means that no question is open to the user, even if a page below still holds
 * one.
 */
const question = (page: Page) => page.getByRole('alertdialog')
/** Permits that wait for approval, of twenty days ago. */
const numberOf = (kind: string) => `${kind}-${day(-20).replaceAll('-', '')}-001`
/**
 * Computed when the tests load, because the middle part of each number is a day relative to the
 * sandbox clock, with its dashes taken out.
 */
const numbers = { FL: numberOf('FL'), EU: numberOf('EU'), LS: numberOf('LS') }

/**
 * The default address fits approval tasks; a rectification opens on another page and passes its
 * own. Waiting for the address keeps the caller's next step from acting on the list.
 */
async function openTask(page: Page, words: string, on = '/pages/process/common-task-detail') {
  await card(page, words).click()
  await at(page, on)
}

/** Opens a page above the one on top. */
async function goOn(page: Page, address: string) {
  // Setting the hash changes the route inside the running document, so the pages below and the
  // requests under way live on. The tests about late answers depend on that.
  await page.evaluate((to) => (location.hash = to), address)
  await at(page, address)
}

/**
 * Stops at the tap and leaves the question open. Callers confirm it with `answer`, or walk away
 * first when the signature that precedes the question is held.
 */
async function agree(page: Page) {
  await tab(page, '任务处理')
  await write(page, '处理意见', '同意')
  await tap(page, '确认提交')
}

test('an approver is asked about no other permit than the one he sees', async ({ app }) => {
  app.sandbox.sampleTasks({ pastMeasures: true })
  const page = await app.open(TO_DO, '1001')
  const sent = watchSent(page, '/processComplete')
  await openTask(page, numbers.FL)
  app.sandbox.injectFault('GET /sa/signatureRecord/getCurrentUserSignature', 'held')
  await agree(page)
  await tap(page, '返回')
  await openTask(page, numbers.EU)
  // The wait is set up before the release, since a response that came first would be missed.
  // `finished()` then waits for the whole body, so the first permit's late answer has reached the
  // browser before the second one is approved.
  const signature = page.waitForResponse(/getCurrentUserSignature/)
  app.sandbox.release()
  await (await signature).finished()

  await agree(page)
  await answer(page)
  await at(page, TO_DO)
  // The second permit is gone and the first still waits. Together with the single request counted
  // below, this shows that the one answer given was used for the permit on the screen.
  await expect(card(page, numbers.EU)).toHaveCount(0)
  await expect(card(page, numbers.FL)).toHaveCount(1)
  expect(sent).toHaveLength(1)
})

test('a late question is shown on its own page only', async ({ app }) => {
  app.sandbox.sampleTasks({ pastMeasures: true })
  const page = await app.open(TO_DO, '1001')
  await openTask(page, numbers.FL)
  app.sandbox.injectFault('GET /sa/signatureRecord/getCurrentUserSignature', 'held')
  const signature = page.waitForResponse(/getCurrentUserSignature/)
  await agree(page)
  // The signature is still held here, so the question has not been asked when the report covers
  // the task.
  await goOn(page, REPORT)
  app.sandbox.release()
  await (await signature).finished()
  // The report is empty, and its own check answers the tap. That shows that the page on top still
  // takes taps after the signature came, with no question in front of it.
  await tap(page, '提交')
  await said(page, '请输入具体位置')
  await expect(question(page)).toHaveCount(0)

  await page.goBack()
  // The question has waited on the page of its task, and answering it there still completes the
  // approval.
  await expect(question(page)).toContainText('确认提交审批吗?')
  await answer(page)
  await at(page, TO_DO)
  await expect(card(page, numbers.FL)).toHaveCount(0)
})

test('a confined space is not approved once its gas analysis has run out behind the question', async ({ app }) => {
  app.sandbox.sampleTasks({ pastMeasures: true })
  const page = await app.open(TO_DO, '1001')
  const sent = watchSent(page, '/processComplete')
  await openTask(page, numbers.LS)
  // Just the first check is answered with success here, which lets the question appear. The second
  // one, made after the answer, reaches the sandbox, whose result must stop the approval before
  // `/processComplete` is sent.
  await page.route(/gasAnalysisTimeCheck/, (route) => route.fulfill({ json: { success: true } }), { times: 1 })
  await agree(page)
  await answer(page)
  await said(page, '气体分析已超过2小时，请重新进行气体分析')
  expect(sent).toEqual([])
})

test('a rectification is asked about while its photo is on its way, and goes on without its page', async ({ app }) => {
  const about = '3# 皮带机尾轮护栏缺失'
  const page = await app.open(TO_DO, '1002')
  await openTask(page, about, '/pages/activity/myTaskDetail')
  app.sandbox.injectFault('POST /sys/upload/upload', 'held')
  await addPhoto(page)
  await write(page, '整改结果：', '已加装护栏')
  await tap(page, '确认提交')
  await answer(page)
  await tap(page, '返回')
  // Watched before the release, because the request may follow the upload at once. Its body must
  // hold the path of the stored photo, so the rectification has to wait for the upload although
  // its page is closed.
  const sent = bodyTo(page, '/handlerRectification')
  app.sandbox.release()
  expect(JSON.stringify(await sent)).toContain('/group1/korvane/')
  await page.reload()
  // Waits until the reloaded list has drawn some card. Without this, the count of 0 below would
  // also hold for a list that has not loaded yet.
  await expect(card(page, '')).not.toHaveCount(0)
  await expect(card(page, about)).toHaveCount(0)
})

/** `after` is where its user stands once he is back: what a tap was to show is not shown any more, what was sent is done. */
const lateAnswers: [
  what: string,
  line: string,
  address: string,
  username: string,
  tapIt: (page: Page) => unknown,
  after?: string,
][] = [
  [
    'a supervision',
    'GET /pm/majorHiddenTrouble/queryById',
    TO_DO,
    '1001',
    (page) => card(page, '转炉炉下渣坑有积水').click(),
  ],
  [
    'a running approval',
    'GET /activity/getProcessInfoByFlowId',
    '/pages/dangerWork/fireLicenseList',
    '1011',
    (page) => press(page, /护栏立柱更换.*气体公司/s, '查看流程'),
  ],
  [
    'the letter that was signed',
    'POST /sa/safePromise/setSign/usingOldSign',
    '/pages/user/safePromisePreview',
    '1001',
    async (page) => {
      await tap(page, '开始签署')
      await answer(page)
    },
    '/pages/user/safePromise',
  ],
]

// `after` falls back to `address` for rows without a sixth entry: a held read must open nothing
// once its user has gone. The letter names another page, because its signature was sent and the
// preview is finished with.
for (const [what, line, address, username, tapIt, after = address] of lateAnswers) {
  test(`the way to ${what} closes no page on which its user is typing`, async ({ app }) => {
    const page = await app.open(address, username)
    app.sandbox.injectFault(line, 'held')
    // The second word of the fault line is the path, so 'GET /pm/majorHiddenTrouble/queryById'
    // waits for a URL that contains '/pm/majorHiddenTrouble/queryById'.
    const answered = page.waitForResponse((response) => response.url().includes(line.split(' ')[1]!))
    await tapIt(page)
    await goOn(page, REPORT)
    await write(page, '隐患描述', '护栏松动')
    app.sandbox.release()
    await (await answered).finished()
    // The late answer has arrived by now. The report's own message and the kept text show that it
    // neither closed the page nor emptied its field.
    await tap(page, '提交')
    await said(page, '请输入具体位置')
    await expect(row(page, '隐患描述').getByRole('textbox')).toHaveValue('护栏松动')
    await page.goBack()
    await at(page, after)
  })
}

test('a letter whose answer was lost is not signed twice unasked', async ({ app }) => {
  const page = await app.open('/pages/user/safePromisePreview', '1001')
  const sent = watchSent(page, '/setSign/usingOldSign')
  app.sandbox.injectFault('POST /sa/safePromise/setSign/usingOldSign', 'noResponse')
  await tap(page, '开始签署')
  await answer(page)
  await said(page, '操作失败')
  // After a lost answer the user cannot know whether his signature was stored, so the second tap
  // must ask first. He cancels, and the count of requests stays at 1.
  await tap(page, '开始签署')
  await expect(question(page)).toContainText('再次提交？')
  await answer(page, '取消')
  expect(sent).toHaveLength(1)
})

/**
 * Other messages have the same role, so the text picks out the one that announces restored
 * content.
 */
const restored = (page: Page) => page.getByRole('status').filter({ hasText: '已恢复未提交的内容' })

/** A phone that takes photos. */
async function openOnPhone(app: App, address: string, username = '1001') {
  const plugins = { Camera: { takePhoto: () => ({ webPath: 'logo.svg' }) } }
  const page = await app.open(address, username, { phone: 'android', plugins })
  await expect(top(page)).toBeVisible()
  return page
}

async function takePhoto(page: Page) {
  await tap(page, /^添加/)
  await page.getByRole('option', { name: '拍照' }).click()
}

/** Goes from the to-do list to the start page, where nothing comes back. */
async function goHome(page: Page) {
  await tap(page, '返回')
  await at(page, HOME)
  // A single drawn page means that the start page stands alone. Tests of finished or untouched
  // work end here, since content kept by mistake would come back at this point.
  await expect(page.locator('[data-page]')).toHaveCount(1)
  await expect(restored(page)).toHaveCount(0)
}

test('two tapped notifications throw away nothing that was typed', async ({ app }) => {
  app.sandbox.sampleTasks({ pastMeasures: true })
  const page = await openOnPhone(app, '/')
  await goOn(page, EDITOR)
  await write(page, '作业内容', '铁沟盖板补焊')
  await goOn(page, REPORT)
  // Held over both notifications, so the photo arrives when the page of its report has been
  // closed. It must still be found in the report on the way back.
  app.sandbox.injectFault('POST /sys/upload/upload', 'held')
  await takePhoto(page)
  await expect(page.getByText('上传中')).toBeVisible()
  await tapNotification(page)
  await at(page, TO_DO)
  await openTask(page, numbers.FL)
  await tab(page, '任务处理')
  await write(page, '处理意见', '先看一下')
  await tapNotification(page)
  await at(page, TO_DO)
  app.sandbox.release()

  // The way home runs from the newest page to the oldest: first the opinion, then the report with
  // its photo, then the permit. Each must come back with its own content.
  await tap(page, '返回')
  await expect(restored(page)).toBeVisible()
  await at(page, '/pages/process/common-task-detail')
  await tab(page, '任务处理')
  await expect(row(page, '处理意见').getByRole('textbox')).toHaveValue('先看一下')
  await page.goBack()
  await at(page, REPORT)
  await expect(row(page, '隐患照片').locator('img')).toHaveCount(1)
  await page.goBack()
  await expect(row(page, '作业内容').getByRole('textbox')).toHaveValue('铁沟盖板补焊')
})

test('a form below a restored page outlasts the next notification, with the record that it was opened with', async ({
  app,
}) => {
  const page = await openOnPhone(app, '/', '1005')
  await goOn(page, '/pages/check/paper/paper')
  await tap(page, '劳保用品')
  await write(page, '申领说明', '粉尘大')
  await goOn(page, REPORT)
  await write(page, '隐患描述', '护栏松动')
  // The second round matters: the first brings back the report on top, while the request below it
  // has not been visited again. The next notification must carry that request along from what was
  // kept of it.
  for (const _ of [1, 2]) {
    await tapNotification(page)
    await at(page, TO_DO)
    await tap(page, '返回')
    await at(page, REPORT)
  }
  await page.goBack()
  await expect(row(page, '申领说明').getByRole('textbox')).toHaveValue('粉尘大')
})

test('whoever finishes the upper one of two restored forms still finds the lower one', async ({ app }) => {
  const page = await openOnPhone(app, '/')
  await goOn(page, EDITOR)
  await write(page, '作业内容', '铁沟盖板补焊')
  await tapNotification(page)
  await at(page, TO_DO)
  await goOn(page, FORM)
  await fillIn(page, '护栏松动')
  await takePhoto(page)
  await expect(row(page, '隐患照片').locator('img')).toHaveCount(1)
  await tapNotification(page)
  await at(page, TO_DO)
  await tap(page, '返回')
  await at(page, FORM)
  await submit(page)
  await at(page, '/pages/checkTask/checkTaskList')
  // Submitting has put the list in the place of the form. One step back must therefore lead to the
  // permit, not past it to the start page.
  await tap(page, '返回')
  await at(page, EDITOR)
  await expect(row(page, '作业内容').getByRole('textbox')).toHaveValue('铁沟盖板补焊')
})

/** How a notification leaves a report whose page has not been drawn since, and what comes back on the way home. */
const undrawn: [how: string, leave: (page: Page) => Promise<Page>, pages: string[]][] = [
  ['after a notification has started the app', (page) => closeBehindCamera(page, { tapped: true }), [REPORT]],
  [
    'below another restored page',
    async (page) => {
      await goOn(page, EDITOR)
      await write(page, '作业内容', '铁沟盖板补焊')
      await tapNotification(page)
      await at(page, TO_DO)
      await tap(page, '返回')
      await at(page, EDITOR)
      // The editor is back on top, but the report below it has not been drawn again. This
      // notification meets the report in its kept form, where a second copy could arise.
      await tapNotification(page)
      return page
    },
    [EDITOR, REPORT],
  ],
]

for (const [how, leave, pages] of undrawn) {
  test(`another notification does not double a report ${how}`, async ({ app }) => {
    const first = await openOnPhone(app, '/')
    await goOn(first, REPORT)
    await write(first, '隐患描述', '护栏松动')
    // `leave` may close the app and hand back a new page, so `first` must not be used after this.
    const page = await leave(first)
    await at(page, TO_DO)
    // The to-do list is on top before and after the tap, so `at` cannot tell whether the
    // notification has been followed. A changed URL can.
    const former = page.url()
    await tapNotification(page)
    await expect(page).not.toHaveURL(former)
    await tap(page, '返回')
    // Walks down the restored pages, such as the editor, then the report, then the start page. A
    // doubled report would stand where the next address is expected.
    for (const address of pages) {
      await at(page, address)
      await page.goBack()
    }
    await at(page, HOME)
  })
}

test('a gas analysis that comes back above its new permit still reaches it', async ({ app }) => {
  const page = await openOnPhone(app, '/', '1002')
  await goOn(page, EDITOR)
  await write(page, '作业内容', '铁沟盖板补焊')
  await row(page, '分析地点').getByRole('button').click()
  await at(page, '/subPages/specialWork/analyze')
  await writeAnalysis(page, '铁沟东侧')
  await tapNotification(page)
  await at(page, TO_DO)
  await tap(page, '返回')
  await at(page, '/subPages/specialWork/analyze')
  // The analysis was opened from the permit, whose page has been closed since. Submitting must
  // bring that permit back with its text and enter the new analysis in it.
  await submit(page)
  await at(page, EDITOR)
  await expect(row(page, '作业内容').getByRole('textbox')).toHaveValue('铁沟盖板补焊')
  await expect(row(page, '分析地点')).toContainText('铁沟东侧')
})

test('a tapped notification keeps the photo of a sheet', async ({ app }) => {
  const id = idOf('permit high tx approved')
  const page = await openOnPhone(app, `/subPages/specialWork/measureConfirm?id=${id}&workType=3`)
  const sheet = page.getByRole('dialog', { name: '一键确认' })
  await tap(page, '一键确认')
  await takePhoto(page)
  await expect(sheet.locator('img')).toHaveCount(1)
  await tapNotification(page)
  await at(page, TO_DO)
  // The sheet has to go with its page. This also makes the count below meaningful: a picture found
  // there was restored and not simply left standing.
  await expect(sheet).toHaveCount(0)
  await tap(page, '返回')
  await expect(sheet.locator('img')).toHaveCount(1)
})

test('a tapped notification restores and says nothing where nothing was typed', async ({ app }) => {
  const page = await openOnPhone(app, '/')
  const leave = async () => {
    await tapNotification(page)
    await at(page, TO_DO)
    await goHome(page)
  }
  await goOn(page, EDITOR)
  // The app fills in this number itself. Waiting for it makes sure that the form holds content
  // when the notification comes, content that must not count as typed.
  await expect(row(page, '作业编号')).toContainText('FL-')
  await leave()
  await goOn(page, '/pages/draftBox/draftList')
  await top(page).getByRole('article').first().click()
  // The same holds for a draft: its stored text must be in the field before he leaves, and loading
  // it is not typing.
  await expect(row(page, '隐患描述').getByRole('textbox')).not.toHaveValue('')
  await leave()
})

/** Submits a report whose photo is still on its way. Returns how that can end. */
async function submitReport(app: App) {
  const page = await openOnPhone(app, '/')
  await goOn(page, FORM)
  await fillIn(page, '护栏松动')
  let upload: Route | undefined
  // Keeps the route instead of answering it, so the upload hangs until the caller picks its end:
  // `arrive` lets it through, `fail` aborts it. With `times: 1` a later upload passes, which the
  // retry and the second submission rely on.
  await page.route('**/sys/upload/upload', (route) => void (upload = route), { times: 1 })
  await takePhoto(page)
  await expect(page.getByText('上传中')).toBeVisible()
  await submit(page)
  // The message shows that the submission has begun and waits for the photo. From here on the
  // report must finish without its page.
  await said(page, '提交中...')
  return { page, arrive: () => upload!.continue(), fail: () => upload!.abort() }
}

/** How a report ends whose user has followed a notification: he is on the to-do list, or already on the start page. */
type Ending = [how: string, isHome: boolean, end: (of: Awaited<ReturnType<typeof submitReport>>, app: App) => unknown]

async function endReport(app: App, [, isHome, end]: Ending) {
  const submitted = await submitReport(app)
  const { page } = submitted
  await tapNotification(page)
  await at(page, TO_DO)
  // The end is played while the user is on the start page, then a second notification takes him
  // back. Either way the caller gets a page that stands on the to-do list.
  if (isHome) await goHome(page)
  await end(submitted, app)
  if (isHome) await tapNotification(page)
  await at(page, TO_DO)
  return page
}

const isSent = (page: Page) => said(page, '隐患提报成功')

const arrivals: Ending[] = [
  ['once its photo has arrived', false, ({ page, arrive }) => arrive().then(() => isSent(page))],
  ['with its user on the start page', true, ({ page, arrive }) => arrive().then(() => isSent(page))],
  [
    'at the second try',
    false,
    async ({ page, fail }) => {
      // The aborted upload brings up 重试. The route has been used up, so the second try reaches the
      // sandbox.
      await fail()
      await tap(page, '重试')
      await isSent(page)
    },
  ],
]

for (const ending of arrivals) {
  test(`a report that goes out without its page, ${ending[0]}, never comes back as not sent`, async ({ app }) => {
    const page = await endReport(app, ending)
    await goHome(page)
    // `goHome` has shown that nothing was restored; exactly one record shows that the report was
    // neither lost nor sent twice.
    expect(await known(page, '护栏松动')).toHaveLength(1)
  })
}

test('a report that goes out while the app is hidden does not come back when the phone has closed it', async ({
  app,
}) => {
  const { page, arrive } = await submitReport(app)
  const again = await closeBehindCamera(page, { meanwhile: () => arrive().then(() => isSent(page)) })
  // The values below are read once, without retrying, so the page must be drawn first. Otherwise
  // an empty list of fields would pass.
  await top(again).locator('main').waitFor()
  const texts = await top(again)
    .locator('textarea')
    .evaluateAll((fields) => fields.map((field) => (field as HTMLTextAreaElement).value))
  expect(texts).not.toContain('护栏松动')
})

test('a photo that arrives while the camera is open for the next one outlasts the app', async ({ app }) => {
  const page = await openOnPhone(app, '/')
  await goOn(page, FORM)
  app.sandbox.injectFault('POST /sys/upload/upload', 'held')
  await takePhoto(page)
  await expect(page.getByText('上传中')).toBeVisible()
  const again = await closeBehindCamera(page, {
    async meanwhile() {
      app.sandbox.release()
      // Waits until the app has taken in the finished upload, because the phone closes it right
      // after `meanwhile`.
      await expect(page.getByText('上传中')).toHaveCount(0)
    },
  })
  await at(again, FORM)
  // The camera's own picture is logo.svg. A source with `group1` is the stored file, so the
  // address from the server has been kept and not just the local picture.
  await expect(row(again, '隐患照片').locator('img')).toHaveAttribute('src', /group1/)
})

test('whoever signs out while his report still waits for its photo is asked, and only then', async ({ app }) => {
  const { page, arrive } = await submitReport(app)
  await page.goBack()
  await at(page, HOME)
  await goOn(page, '/pages/user/setting')
  await tap(page, '退出Korvane')
  await expect(question(page)).toContainText('尚未提交')
  await answer(page, '取消')
  await arrive()
  await isSent(page)
  // With the report sent, the same tap signs him out directly; a question here would keep the
  // message below from appearing.
  await tap(page, '退出Korvane')
  await said(page, '退出成功')
})

test('the next report begins empty while the last one waits for its photo, and outlasts it', async ({ app }) => {
  const { page, arrive } = await submitReport(app)
  await tapNotification(page)
  await at(page, TO_DO)
  await goHome(page)
  await goOn(page, '/pages/checkTask/checkTaskList')
  await tap(page, '隐患提报')
  await at(page, FORM)
  // The waiting report still has its content, but a new one must not take it over.
  await expect(row(page, '隐患描述').getByRole('textbox')).toHaveValue('')
  await write(page, '隐患描述', '盖板缺失')
  // The first report ends while the second is being written. Clearing away what was kept of the
  // first must leave 盖板缺失 alone, which the next notification puts to the test.
  await arrive()
  await isSent(page)
  await tapNotification(page)
  await at(page, TO_DO)
  await tap(page, '返回')
  await at(page, FORM)
  await expect(row(page, '隐患描述').getByRole('textbox')).toHaveValue('盖板缺失')
  expect(await known(page, '护栏松动')).toHaveLength(1)
})

test('a permit comes back with the start page while a report above it still waits for its photo', async ({ app }) => {
  const page = await openOnPhone(app, '/')
  await goOn(page, EDITOR)
  await write(page, '作业内容', '铁沟盖板补焊')
  await goOn(page, FORM)
  await fillIn(page, '护栏松动')
  app.sandbox.injectFault('POST /sys/upload/upload', 'held')
  await takePhoto(page)
  await submit(page)
  await said(page, '提交中...')
  await tapNotification(page)
  await at(page, TO_DO)
  // The report lay above the permit, but it is still being submitted, so it is passed over and the
  // permit comes first. Restoring the report too would let it be sent twice.
  await tap(page, '返回')
  await expect(restored(page)).toBeVisible()
  await at(page, EDITOR)
  await expect(row(page, '作业内容').getByRole('textbox')).toHaveValue('铁沟盖板补焊')
  app.sandbox.release()
  await isSent(page)
})

const failures: Ending[] = [
  ['given up', false, ({ page, fail }) => fail().then(() => tap(page, '放弃'))],
  ['given up on the start page', true, ({ page, fail }) => fail().then(() => tap(page, '放弃'))],
  [
    'refused',
    false,
    async ({ page, arrive }) => {
      const json = { success: false, message: '所属部门已停用' }
      // Set before the photo arrives, because the report is sent right after it. It refuses once,
      // so the submission after the return reaches the sandbox.
      await page.route('**/manageInfoAdd', (route) => route.fulfill({ json }), { times: 1 })
      await arrive()
      await said(page, json.message)
    },
  ],
  [
    'lost',
    false,
    async ({ page, arrive }, app) => {
      app.sandbox.injectFault(`POST ${BACK_END}/manageInfoAdd`, 'lost')
      await arrive()
      await said(page, '网络中断，未提交成功，请重新提交')
    },
  ],
]

for (const ending of failures) {
  test(`a report that is ${ending[0]} after its user has left comes back with the start page`, async ({ app }) => {
    const page = await endReport(app, ending)
    await tap(page, '返回')
    await expect(restored(page)).toBeVisible()
    await at(page, FORM)
    // The photo must be there even where its upload was aborted, because the submission that
    // follows has to succeed with it.
    await expect(row(page, '隐患照片').locator('img')).toHaveCount(1)
    await submit(page)
    await isSent(page)
    expect(await known(page, '护栏松动')).toHaveLength(1)
  })
}

test('a report whose answer was lost after its user had left is not sent again unasked', async ({ app }) => {
  const { page, arrive } = await submitReport(app)
  await tapNotification(page)
  await at(page, TO_DO)
  app.sandbox.injectFault(`POST ${BACK_END}/manageInfoAdd`, 'noResponse')
  // Two faults are needed: the first takes away the answer, the second the list by which the app
  // could find out whether the report was stored. Hence the message that it cannot tell.
  app.sandbox.injectFault(`GET ${BACK_END}/myHiddenTroubleList`, 'lost')
  await arrive()
  await said(page, '网络中断，不能确定是否已提交')
  await tap(page, '返回')
  await at(page, FORM)
  await submit(page)
  // Both ends are accepted: the app asks before it sends again, or it finds the stored report and
  // announces success. Either way there must be one record.
  await expect(question(page).or(page.getByRole('status').filter({ hasText: '成功' }))).toBeVisible()
  expect(await known(page, '护栏松动')).toHaveLength(1)
})

/** Begins an opinion, and follows a notification. */
async function considerAndLeave(page: Page) {
  await tab(page, '任务处理')
  await write(page, '处理意见', '先看一下')
  await tapNotification(page)
  await at(page, TO_DO)
}

async function approve(page: Page, permit: string) {
  await openTask(page, permit)
  await agree(page)
  await answer(page)
  await at(page, TO_DO)
}

/** How an approver comes to the end of a task whose page a notification had closed. */
const approvals: [how: string, finish: (page: Page, app: App) => unknown][] = [
  [
    'its answer was slow',
    async (page, app) => {
      app.sandbox.injectFault('POST /activiti/act/task/processComplete', 'held')
      // Registered before the tap and awaited before the notification, so that the approval has
      // left the phone when its page is closed. Its answer comes only after the release.
      const leaving = page.waitForRequest(/processComplete/)
      await agree(page)
      await answer(page)
      await leaving
      await tapNotification(page)
      await at(page, TO_DO)
      app.sandbox.release()
      await said(page, '操作成功')
    },
  ],
  [
    'he had opened it anew',
    async (page) => {
      // Leaves an unsent opinion on the permit, then approves the same permit from a newly opened
      // page. The kept opinion has lost its task and must go too.
      await considerAndLeave(page)
      await approve(page, numbers.FL)
    },
  ],
  [
    'he had handed it on, with a slow answer',
    async (page, app) => {
      await tab(page, '任务处理')
      // Handing the task on ends it for this approver just as an approval does, though by another
      // request.
      await choosePeople(page, '委托人办理', '吴敏')
      app.sandbox.injectFault('PUT /act/task/taskEntrust', 'held')
      const leaving = page.waitForRequest(/taskEntrust/)
      await tap(page, '确认委托')
      await leaving
      await tapNotification(page)
      await at(page, TO_DO)
      app.sandbox.release()
      await said(page, '成功')
    },
  ],
]

for (const [how, finish] of approvals) {
  test(`a task that its approver has finished does not come back, although ${how}`, async ({ app }) => {
    app.sandbox.sampleTasks({ pastMeasures: true })
    const page = await openOnPhone(app, TO_DO)
    await openTask(page, numbers.FL)
    await finish(page, app)
    await goHome(page)
  })
}

test('an opinion comes back although its approver has finished another task', async ({ app }) => {
  app.sandbox.sampleTasks({ pastMeasures: true })
  const page = await openOnPhone(app, TO_DO)
  await openTask(page, numbers.FL)
  await considerAndLeave(page)
  // The counterpart to the finished tasks above: completing EU must clear what was kept for EU and
  // leave the opinion on FL.
  await approve(page, numbers.EU)
  await tap(page, '返回')
  await expect(restored(page)).toBeVisible()
  await tab(page, '任务处理')
  await expect(row(page, '处理意见').getByRole('textbox')).toHaveValue('先看一下')
})

/** Fills in a request for protective gear, and has it stored. */
async function storeRequest(page: Page) {
  // Ends at the question whether to start the process. By then the request is stored, but its
  // process has not begun.
  await goOn(page, '/pages/check/paper/paper')
  await tap(page, '劳保用品')
  await row(page, '用品名称').getByRole('button').click()
  await page.getByRole('dialog').getByText('防尘口罩').click()
  await write(page, '申领数量', '2')
  await write(page, '申领说明', '粉尘大')
  await submit(page)
}

const requests: [what: string, store: (page: Page) => Promise<unknown>][] = [
  ['a new request', storeRequest],
  [
    'a request from the drafts',
    async (page) => {
      await storeRequest(page)
      // Declining leaves the request among the drafts. It is opened from there and stored again
      // with 3 instead of 2, so this case works on an existing record.
      await answer(page, '取消')
      await at(page, '/pages/check/paper/paper')
      await goOn(page, '/pages/check/draft/draft')
      await top(page).getByText('粉尘大').click()
      await write(page, '申领数量', '3')
      await submit(page)
    },
  ],
]

for (const [what, store] of requests) {
  test(`${what} that is stored but not started comes back until its process has started`, async ({ app }) => {
    const page = await openOnPhone(app, '/', '1005')
    const starts = watchSent(page, '/startMutilProcess')
    await store(page)
    await expect(question(page)).toContainText('确认提交流程吗?')
    await tapNotification(page)
    await at(page, TO_DO)
    await tap(page, '返回')
    await expect(restored(page)).toBeVisible()
    // A reload drops what the app holds in memory alone, so the text has to come from what it
    // stored.
    await page.reload()
    await expect(row(page, '申领说明').getByRole('textbox')).toHaveValue('粉尘大')
    await submit(page)
    app.sandbox.injectFault('POST /act/process/extActProcess/startMutilProcess', 'held')
    await answer(page, '确认')
    // Waits for the start request to leave before the notification closes the page. The list is
    // filled by an event, so its length is polled.
    await expect.poll(() => starts.length).toBe(1)
    await tapNotification(page)
    await at(page, TO_DO)
    app.sandbox.release()
    await said(page, '成功')
    await goHome(page)
    await goOn(page, '/pages/check/draft/draft')
    // An empty list shows that the started request has left the drafts and that storing it again
    // made no second one.
    await expect(top(page)).toContainText('暂无相关数据')
  })
}
