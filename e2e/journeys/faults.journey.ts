/*
 * Breaks the network, the session or the page while a report or a task is being filled in, and
 * checks that the input comes back to the same person, that another account does not get it, and
 * that nothing is filed twice. begin yields a form with one stored photo, expire adds a failed one
 * and ends the session, and work opens a task from the to-do list. Faults are armed by method and
 * path, and a "held" one lasts until sandbox.release. What the server really filed is asked
 * through known, not read off the form.
 */
import { changeResult, expect, test, top, type App, type Page } from '../support/app'
import { addPhoto, at, keptFiles, row, signIn, submit, tap, write } from '../support/form'
import { ask, BACK_END, fillIn, FORM, known } from '../support/report'

const REPORT = `POST ${BACK_END}/manageInfoAdd`
const UPLOAD = 'POST /sys/upload/upload'

const typed = (page: Page, label: string) => row(page, label).getByRole('textbox')
const marked = (page: Page) => top(page).getByText('重新上传')
/**
 * Changing the hash alone does not load the app anew, so whatever it still has under way, such as
 * a held upload or a waiting report, lives on.
 */
const go = (page: Page, address: string) => page.evaluate((to) => (location.hash = to), address)

async function storePhoto(page: Page) {
  // The wait starts together with the adding, so a quick answer cannot slip by. The answer alone
  // is not enough: the form must also have taken it in, which shows when 上传中 goes.
  await Promise.all([page.waitForResponse(/upload$/), addPhoto(page)])
  await expect(top(page).getByText('上传中')).toBeHidden()
}

/** A report that is ready to be sent. */
async function begin(app: App, about: string) {
  const page = await app.open('/pages/index/index', '1001')
  await at(page, '/pages/index/index')
  await go(page, FORM)
  await fillIn(page, about)
  await storePhoto(page)
  return page
}

/** A photo fails and the session ends on the server, which a picker above the form finds out. */
async function expire(app: App, page: Page) {
  // With the photo that begin stored, the form now has two, and only this one is missing on the
  // server. It is therefore the one file that has to be kept on the phone.
  app.sandbox.injectFault(UPLOAD, 'lost')
  await addPhoto(page)
  await expect(marked(page)).toHaveCount(1)
  app.sandbox.endAllSessions()
  await row(page, '所属部门').getByRole('button').click()
  await at(page, '/pages/login/login')
}

test('after an expired session the same person finds texts and photos again', async ({ app }) => {
  const page = await begin(app, '煤气报警器失灵')
  await expire(app, page)
  // The reload empties the page's memory, so text and photo can only come back from what the
  // browser has stored.
  await page.reload()
  await signIn(page, '1001')
  await expect(typed(page, '隐患描述')).toHaveValue('煤气报警器失灵')
  await expect(marked(page)).toHaveCount(1)
  await submit(page)
  await at(page, '/pages/checkTask/checkTaskList')
  const [report, ...more] = await known(page, '煤气报警器失灵')
  // Files are listed with commas between them: 2 means the stored photo and the one that had
  // failed, sent after all. The empty rest rules out a second report.
  expect([report.hiddenTroubleFile.split(',').length, report.hiddenTroubleOrgName, more]).toEqual([2, '高炉车间', []])
  await expect.poll(() => keptFiles(page)).toBe(0)
})

test('after an expired session a report comes back at once, though its photo still hangs', async ({ app }) => {
  const page = await begin(app, '煤气报警器失灵')
  app.sandbox.injectFault(UPLOAD, 'held')
  await addPhoto(page)
  await submit(page)
  app.sandbox.endAllSessions()
  await go(page, '/pages/checkTask/checkTaskList')
  await at(page, '/pages/login/login')
  await signIn(page, '1001')
  // The upload is still held at this point, so the text cannot have waited for it. Releasing
  // sooner would make the check worthless.
  await expect(typed(page, '隐患描述')).toHaveValue('煤气报警器失灵')
  app.sandbox.release()
})

test('after an expired session another person finds nothing, and nothing stays on the phone', async ({ app }) => {
  const page = await begin(app, '煤气报警器失灵')
  await expire(app, page)
  const kept = () => page.evaluate(() => JSON.stringify([localStorage, sessionStorage]))
  // First makes sure that there is something to clear away, or its absence after the other
  // person's sign-in would prove nothing.
  expect([await kept(), await keptFiles(page)]).toEqual([expect.stringContaining('报警器'), 1])
  await signIn(page, '1002')
  await at(page, '/pages/index/index')
  expect(await kept()).not.toContain('报警器')
  await expect.poll(() => keptFiles(page)).toBe(0)
})

test('a report that waits for its photo is not filed under whoever signs in next', async ({ app }) => {
  const page = await begin(app, '吊钩防脱扣缺失')
  app.sandbox.injectFault(UPLOAD, 'held')
  await addPhoto(page)
  await submit(page)
  await go(page, '/pages/common/exit')
  await tap(page, '返回登录')
  await signIn(page, '1002')
  await at(page, '/pages/index/index')
  const sent: string[] = []
  // Listening starts once 1002 is signed in, so the list holds only what is sent in that person's
  // session.
  page.on('request', (request) => sent.push(request.url()))
  const upload = page.waitForResponse(/upload$/)
  // With the upload finished, nothing holds the earlier report back any more. If it were still
  // waiting, it would go out now, under the wrong account.
  app.sandbox.release()
  await (await upload).finished()
  await go(page, FORM)
  await expect(typed(page, '隐患描述')).toHaveValue('')
  await expect(page.getByRole('alertdialog')).toBeHidden()
  expect(sent.join()).not.toContain('manageInfoAdd')
})

test('a form closes when somebody else signs in in another tab', async ({ app }) => {
  const page = await begin(app, '吊钩防脱扣缺失')
  // A second page of the same context shares localStorage with the first, but has a sessionStorage
  // of its own. The form's tab therefore has to notice the change and clear its own.
  const other = await page.context().newPage()
  await other.goto(`${app.origin}/#/pages/common/exit`)
  await tap(other, '返回登录')
  await signIn(other, '1002')
  await expect(page.getByText('登录账号已变更')).toBeVisible()
  await at(page, '/pages/index/index')
  await expect(page.locator(`[data-page="${FORM}"]`)).toHaveCount(0)
  expect(await page.evaluate(() => JSON.stringify(sessionStorage))).not.toContain('吊钩')
})

test("after a gateway's page, a look at the list leads back to the form, which asks before it sends", async ({
  app,
}) => {
  const page = await begin(app, '盖板缺失')
  // nothing tells it from another one about the same
  await changeResult(page, /getInfoById/, (record) => ({ ...record, hiddenTroubleFile: null }))
  app.sandbox.injectFault(REPORT, 'gateway')
  await submit(page)
  await tap(page, '查看我的隐患')
  await at(page, '/pages/activity/processHisList')
  await tap(page, '返回')
  await expect(typed(page, '隐患描述')).toHaveValue('盖板缺失')
  await submit(page)
  await expect(page.getByText('再次提交？')).toBeVisible()
  // The second submit got no further than the question, so this one record is the first report,
  // filed although a gateway's page came back in place of the answer.
  expect(await known(page, '盖板缺失')).toHaveLength(1)
})

test('a reload while the report is on its way neither loses nor doubles it', async ({ app }) => {
  const page = await begin(app, '盖板缺失')
  app.sandbox.injectFault(REPORT, 'held')
  // Waiting for the request makes sure that the reload strikes while the report is on its way, not
  // before it has left.
  await Promise.all([page.waitForRequest(/manageInfoAdd/), submit(page)])
  await page.reload()
  await expect(typed(page, '隐患描述')).toHaveValue('盖板缺失')
  await submit(page)
  await at(page, '/pages/checkTask/checkTaskList')
  expect(await known(page, '盖板缺失')).toHaveLength(1)
})

test('a draft with half an answer is not kept twice unasked', async ({ app }) => {
  const page = await begin(app, '盖板缺失')
  app.sandbox.injectFault(`POST ${BACK_END}/saveDraft`, 'garbled')
  await tap(page, '暂存')
  await tap(page, '保存')
  await tap(page, '关闭')
  // The first draft was filed, though its answer could not be read. Saving again must ask first,
  // and the list of drafts must still hold just one.
  await tap(page, '暂存')
  await tap(page, '保存')
  await expect(page.getByText('再次提交？')).toBeVisible()
  expect(await ask(page, '/pm/majorHiddenTrouble/getDraftList?keyWord=盖板缺失')).toHaveLength(1)
})

test('a draft that could not be read anew is kept by the next try', async ({ app }) => {
  const page = await app.open('/pages/draftBox/draftList', '1001')
  await top(page).getByRole('article').first().click()
  await write(page, '隐患描述', '盖板缺失')
  // Armed only when the draft is open and written in, so the read it strikes is one that the
  // saving makes. The first round then fails, and the same taps succeed in the second.
  app.sandbox.injectFault(`GET ${BACK_END}/getInfoById`, 'lost')
  for (const outcome of ['网络请求失败', '保存成功']) {
    await tap(page, '暂存')
    await tap(page, '保存')
    await expect(page.getByRole('status').filter({ hasText: outcome })).toBeVisible()
  }
})

test('a report does not go without its level because the levels did not come', async ({ app }) => {
  // The last argument makes the fault repeat, so the levels keep failing to load while the form is
  // being filled in and when it is submitted.
  app.sandbox.injectFault('GET /sys/dict/getDictItems/hidden_trouble_level_20240220', 'failed', 99)
  const page = await begin(app, '盖板缺失')
  await submit(page)
  await expect(row(page, '隐患级别')).toContainText('请选择隐患级别')
  await row(page, '隐患级别').getByRole('button').click()
  const again = page.getByRole('dialog').getByRole('button', { name: '网络请求失败' })
  await again.waitFor()
  app.sandbox.injectFault('GET /sys/dict/getDictItems/hidden_trouble_level_20240220', 'held')
  // The request has to be under way before the next check, which is about the picker while it
  // loads: it must not claim that there is no data before an answer has come.
  await Promise.all([page.waitForRequest(/hidden_trouble_level/), again.click()])
  await expect(page.getByRole('dialog')).not.toContainText('暂无数据')
  // Release and click are repeated as a pair. The click gives up after a second, so a request that
  // was held later than the last release is let go in the next round.
  await expect(async () => {
    app.sandbox.release()
    await page.getByRole('option', { name: '重点隐患' }).click({ timeout: 1000 })
  }).toPass()
  await submit(page)
  await at(page, '/pages/checkTask/checkTaskList')
  expect(await known(page, '盖板缺失')).toMatchObject([{ hiddenTroubleLevel: '6' }])
})

/** Opens a task from the to-do list, on its handling. */
async function work(app: App, account: string, about: string) {
  const page = await app.open('/pages/activity/myWaitProcess', account)
  await top(page).getByRole('article').filter({ hasText: about }).click()
  await handle(page)
  return page
}

/**
 * Kept apart from work because the tab has to be opened again after a new sign-in. work may call
 * it from above, as that happens only when a test runs and the constant is set.
 */
const handle = (page: Page) => top(page).getByRole('tab', { name: '任务处理' }).click()

async function confirm(page: Page) {
  await tap(page, '确认提交')
  await tap(page, '确定')
}

test('a failed photo of a rectification outlasts another way, a reload and the session', async ({ app }) => {
  const page = await work(app, '1002', '3# 皮带机尾轮护栏缺失')
  app.sandbox.injectFault(UPLOAD, 'gateway')
  await addPhoto(page)
  await write(page, '整改结果', '已加装护栏')
  await expect(marked(page)).toHaveCount(1)
  // Goes to the other way of handling and back again; the failed photo must still be there
  // afterwards.
  for (const name of ['流转', '整改']) await top(page).getByRole('radio', { name, exact: true }).click()
  await expect(marked(page)).toHaveCount(1)
  await expect.poll(() => keptFiles(page)).toBe(1)

  await page.reload()
  await expect(marked(page)).toHaveCount(1)
  // An img element may be present and still show nothing, in which case its natural width is 0. A
  // width of 10 shows that the kept picture was really decoded.
  await expect(row(page, '整改照片').locator('img')).toHaveJSProperty('naturalWidth', 10)

  app.sandbox.endAllSessions()
  await confirm(page)
  await signIn(page, '1002')
  await expect(typed(page, '整改结果')).toHaveValue('已加装护栏')
  // The handling is filed, but a gateway's page comes back in place of the answer. The page has to
  // look into it and report success instead of asking for another try.
  app.sandbox.injectFault(`POST ${BACK_END}/handlerRectification`, 'gateway')
  await confirm(page)
  await expect(page.getByText('网络曾中断，已提交成功')).toBeVisible()
  await at(page, '/pages/activity/myWaitProcess')
})

test('an opinion outlasts the session, and half an answer is looked into', async ({ app }) => {
  const page = await work(app, '1003', '转炉炉前平台')
  await write(page, '处理意见', '同意，加强巡查')
  await tap(page, '确认提交')
  // The session ends only once the question is open, so it is the final 确定 that meets the ended
  // session.
  await page.getByRole('alertdialog').waitFor()
  app.sandbox.endAllSessions()
  await tap(page, '确定')
  await signIn(page, '1003')
  await handle(page)
  await expect(typed(page, '处理意见')).toHaveValue('同意，加强巡查')
  app.sandbox.injectFault('POST /activiti/act/task/processComplete', 'garbled')
  await confirm(page)
  await expect(page.getByText('网络曾中断，已提交成功')).toBeVisible()
  await at(page, '/pages/activity/myWaitProcess')
})
