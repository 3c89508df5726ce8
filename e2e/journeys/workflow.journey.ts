/*
 * Drives approval processes through the phones of the people involved and checks what each of them
 * is told. Each app.open gives a phone with its own sign-in, while all phones of a test share one
 * sandbox, so a step on one changes what the others find. A list already open does not follow such
 * changes by itself here: tests reload it to see them, or leave it stale on purpose to act too
 * late. The usual path is work, then opinion, then submit, then isBack. Broken connections are
 * made with injectFault, which must be set before the request it is to hit.
 */
import { expect, watchSent, test, top, type App, type Page } from '../support/app'
import { answer, at, card, choosePeople, press, row, said, write } from '../support/form'

const bulletins = '/pages/accident/zeroAccidentList'

/** Opens a waiting task, on its handling. */
async function work(page: Page, app: App, text: string) {
  await page.goto(`${app.origin}/#/pages/activity/myWaitProcess`)
  await card(page, text).click()
  await top(page).getByRole('tab', { name: '任务处理' }).click()
}

/**
 * A locator is looked up anew at each use, so this finds the field on whichever page is on top at
 * that moment.
 */
const opinion = (page: Page) => top(page).getByRole('textbox', { name: '处理意见' })

/**
 * The button is followed by a question, which answer settles. Where the form is expected to
 * refuse, the tests press the button themselves, since no question is to be answered then.
 */
async function submit(page: Page) {
  await top(page).getByRole('button', { name: '确认提交' }).click()
  await answer(page)
}

const isBack = (page: Page) => expect(top(page)).toHaveAttribute('data-page', '/pages/activity/myWaitProcess')

/** The bulletin that 周建国 has written and not sent yet. */
const about = '热风炉平台护栏松动'

test('a bulletin goes from its list through two approvers, a rejection and an entrustment', async ({ app }) => {
  const starter = await app.open(bulletins, '1002')
  await press(starter, about, '发起流程')
  await expect(card(starter, about)).toContainText('审批中')

  const director = await app.open('/', '1003')
  await work(director, app, about)
  // No opinion is written yet, so the form must refuse and name what is lacking.
  await top(director).getByRole('button', { name: '确认提交' }).click()
  await said(director, '请填写处理意见')
  await top(director).getByRole('button', { name: '选择常用审批语' }).click()
  // Without exact, Playwright would match any option whose name merely contains these words.
  await director.getByRole('option', { name: '同意', exact: true }).click()
  await submit(director)
  await isBack(director)

  // the task is now open to a group: the first who takes it has it
  const officer = await app.open('/pages/activity/myWaitProcess', '1001')
  // Both lists are loaded before anybody signs for the task. The electrician's therefore still
  // offers it after the officer has taken it, and the tap below comes too late.
  const electrician = await app.open('/pages/activity/myWaitProcess', '1004')
  await expect(card(electrician, about)).toContainText('待签收')
  await card(officer, about).click()
  await answer(officer)
  await expect(card(officer, about)).not.toContainText('待签收')
  await card(electrician, about).click()
  await answer(electrician)
  await said(electrician, '该任务已被他人签收')
  await electrician.reload()
  // Waits for another card of the reloaded list first. A count of 0 would also hold while the list
  // is still empty, and prove nothing.
  await expect(card(electrician, '检修公司一名钳工')).toBeVisible()
  await expect(card(electrician, about)).toHaveCount(0)

  await work(officer, app, about)
  await opinion(officer).fill('请写明整改期限')
  await top(officer).getByRole('radio', { name: '驳回' }).click()
  // Rejecting needs a node to go back to, so the first press is refused although an opinion is
  // written.
  await top(officer).getByRole('button', { name: '确认提交' }).click()
  await said(officer, '请选择驳回节点')
  await top(officer)
    .getByRole('button', { name: /驳回节点/ })
    .click()
  // This node is the director's step: the task turns up in the director's list again, with the
  // officer's opinion on it.
  await officer.getByRole('option', { name: '厂部审核' }).click()
  await submit(officer)
  await isBack(officer)

  await work(director, app, about)
  await expect(top(director).getByText('请写明整改期限')).toBeVisible()
  await top(director).getByRole('button', { name: '委托人办理选择' }).click()
  await top(director).getByText('吴敏').click()
  await top(director).getByRole('button', { name: '确认' }).click()
  await top(director).getByRole('button', { name: '确认委托' }).click()
  await isBack(director)
  await expect(card(director, about)).toHaveCount(0)

  // straight back to whoever had rejected it
  await work(electrician, app, about)
  await opinion(electrician).fill('三日内完成')
  // Skips the steps between: the task returns to the officer who rejected it, and who this time
  // opens it without signing for it again.
  await top(electrician).getByRole('radio', { name: '提交到驳回前节点' }).click()
  await submit(electrician)
  await isBack(electrician)

  await work(officer, app, about)
  await opinion(officer).fill('同意')
  await submit(officer)
  await isBack(officer)

  await starter.reload()
  await expect(card(starter, about)).toContainText('已完成')
  await card(starter, about).click()
  await top(starter).getByRole('tab', { name: '流程历史' }).click()
  // Matches the steps above if signing for the task is not counted: start, approval, rejection,
  // entrustment, the electrician's submit and the final approval.
  await expect(top(starter).getByRole('listitem')).toHaveCount(6)
  await expect(top(starter).getByAltText('流程图')).toHaveJSProperty('complete', true)
})

test('whoever comes too late learns why, and keeps what was typed', async ({ app }) => {
  const starter = await app.open(bulletins, '1002')
  await press(starter, about, '发起流程')
  const first = await app.open('/', '1003')
  // The same person on two phones. Both open the handling and type before either submits, so the
  // second holds a form whose task is gone by then.
  const second = await app.open('/', '1003')
  for (const [page, words] of [
    [first, '同意'],
    [second, '情况属实'],
  ] as const) {
    await work(page, app, about)
    await opinion(page).fill(words)
  }
  await submit(first)
  await isBack(first)
  await submit(second)
  await said(second, '该任务已被处理')
  await expect(opinion(second)).toHaveValue('情况属实')

  const officer = await app.open('/pages/activity/myWaitProcess', '1001')
  await card(officer, about).click()
  await answer(officer)
  await work(officer, app, about)
  await opinion(officer).fill('同意发布')
  await press(starter, about, '取回流程')
  // Makes sure that the withdrawal has gone through before the officer submits; otherwise the two
  // requests would race.
  await expect(card(starter, about)).toContainText('待提交')
  await submit(officer)
  await said(officer, '流程已被发起人撤回')
  await expect(opinion(officer)).toHaveValue('同意发布')
})

test('a connection that breaks during the submit leaves no doubt', async ({ app }) => {
  const page = await app.open('/pages/activity/myWaitProcess', '1003')
  await card(page, '转炉炉前平台').click()
  await expect(top(page).getByText('每日安全巡查通报')).toBeVisible()
  // where a tab is first opened without a network, it comes with that
  await page.context().setOffline(true)
  // The wait and the click start together, as the request may fail before a wait begun afterwards
  // could notice. The network returns only after that failure, so the tab really was opened
  // without it.
  await Promise.all([page.waitForEvent('requestfailed'), top(page).getByRole('tab', { name: '任务处理' }).click()])
  await page.context().setOffline(false)
  await opinion(page).fill('同意')
  // a look at the document in between costs nothing
  await top(page).getByRole('tab', { name: '单据' }).click()
  await expect(top(page).getByText('每日安全巡查通报')).toBeVisible()
  // The opinion was typed before this change of tabs and is not typed again, so it has to outlive
  // the change.
  await top(page).getByRole('tab', { name: '任务处理' }).click()

  const line = 'POST /activiti/act/task/processComplete'
  app.sandbox.injectFault(line, 'lost', 2)
  await submit(page)
  await said(page, '未提交成功')
  await expect(opinion(page)).toHaveValue('同意')
  // Unlike after the first fault, the phone must now end as after a plain success: back in the
  // list, with the task gone.
  app.sandbox.injectFault(line, 'noResponse', 1)
  await submit(page)
  await isBack(page)
  await expect(card(page, '转炉炉前平台')).toHaveCount(0)
})

test('a bulletin is written with its units, and sent off at once', async ({ app }) => {
  const page = await app.open(bulletins, '1002')
  await top(page).getByRole('button', { name: '安全巡查通报' }).click()
  await top(page).getByRole('textbox', { name: '事故通报:' }).fill('一人手指挤伤')
  await top(page).getByRole('textbox', { name: '巡查通报:' }).fill('检修未挂牌一处')
  await top(page).getByRole('button', { name: '添加事故涉及单位' }).click()
  // Both this sheet and the form below it have a button 提交. Looking inside the dialog picks the
  // sheet's own, while the options and 确定 are looked up on the whole page.
  const sheet = page.getByRole('dialog', { name: '事故涉及单位明细' })
  await sheet.getByRole('button', { name: /事故单位/ }).click()
  await page.getByRole('option', { name: '检修公司' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  // Pressed with the unit alone, to see that the sheet asks for the date and stays open for the
  // rest.
  await sheet.getByRole('button', { name: '提交' }).click()
  await said(page, '请选择事故日期！')
  await sheet.getByRole('button', { name: /事故日期/ }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await sheet.getByRole('button', { name: /事故级别/ }).click()
  await page.getByRole('option', { name: '轻伤事故' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await sheet.getByRole('button', { name: '提交' }).click()
  await expect(card(page, '检修公司')).toContainText('轻伤事故')
  await top(page).getByRole('button', { name: '提交' }).click()
  await answer(page)
  await said(page, '保存成功')
  // Nobody has pressed 发起流程 here: saving the form has to start the process too.
  await expect(card(page, '一人手指挤伤')).toContainText('审批中')
})

for (const message of [null, '']) {
  test(`an approval that is taken with the message ${JSON.stringify(message)} is told as done`, async ({ app }) => {
    const page = await app.open('/', '1003')
    // The real request goes through first, so the approval does take place; only the message in
    // its answer is replaced. The phone then has to find its own words for success.
    await page.route('**/processComplete', async (route) => {
      const response = await route.fetch()
      await route.fulfill({ response, json: { ...(await response.json()), message } })
    })
    await work(page, app, '转炉炉前平台')
    await opinion(page).fill('同意')
    await submit(page)
    await said(page, '操作成功')
    await isBack(page)
  })
}

test('a task goes to the entrustee who was chosen last, though its history never came', async ({ app }) => {
  const page = await app.open('/', '1003')
  // Set before the task is opened, so the history fails from the first request on. Entrusting must
  // work without it.
  app.sandbox.injectFault('GET /act/task/getProcessTaskTransInfo', 'failed', 9)
  await work(page, app, '转炉炉前平台')
  await choosePeople(page, '委托人办理', '林晓峰')
  await choosePeople(page, '委托人办理', '吴敏')
  // The second choice replaces the first instead of joining it.
  await expect(row(page, '委托人办理')).not.toContainText('林晓峰')
  await top(page).getByRole('button', { name: '确认委托' }).click()
  await isBack(page)
  await expect(card(await app.open('/pages/activity/myWaitProcess', '1004'), '转炉炉前平台')).toBeVisible()
})

// The bulletin is saved in both cases. Either its process does not start, or the process cannot be
// linked to it, and the dialog has to say which.
for (const [line, words] of [
  ['POST /act/process/extActProcess/startMutilProcess', '流程未发起'],
  ['GET /activity/updateProcInsId', '未能关联'],
] as const) {
  test(`a bulletin that is saved but "${words}" goes on from its list, and stays one`, async ({ app }) => {
    const page = await app.open(bulletins, '1002')
    await top(page).getByRole('button', { name: '安全巡查通报' }).click()
    await write(page, '事故通报:', '一人脚踝扭伤')
    await write(page, '巡查通报:', '通道积水')
    app.sandbox.injectFault(line, 'failed')
    await top(page).getByRole('button', { name: '提交' }).click()
    await answer(page)
    await expect(page.getByRole('alertdialog')).toContainText(words)
    await answer(page)
    await at(page, bulletins)
    await press(page, '一人脚踝扭伤', '发起流程')
    await said(page, '操作成功')
    // An array of one pattern demands exactly one matching card. A second bulletin, made by
    // starting again, would fail here.
    await expect(card(page, '一人脚踝扭伤')).toHaveText([/审批中/])
    // the list that the form was opened from
    await page.goBack()
    // Counts hidden pages as well, so going back must leave the list alone in the document, with
    // no other page beneath it.
    await expect(page.locator('[data-page]')).toHaveCount(1)
    await expect(card(page, '一人脚踝扭伤')).toHaveText([/审批中/])
  })
}

const OTHER_TASK = '任务与本页内容不符'

test('whatever an address says, a task is ended only with its own record and at its own node', async ({ app }) => {
  const tasks = app.sandbox.sampleTasks()
  const of = (kind: string) => tasks.find((one) => one.kind === kind)!.row
  const ends: string[] = []
  const visit = async (username: string, address: string, query: object) => {
    const page = await app.open(`${address}?${new URLSearchParams(Object.entries(query))}`, username)
    // Notes the address of every POST that the page sends from here on. The list is shared by all
    // visits below and must still be empty at the end, which shows that the refusals came before
    // anything was sent.
    page.on('request', (request) => void (request.method() === 'POST' && ends.push(request.url())))
    return page
  }

  // the forms that send both keys
  for (const [kind, username, address] of [
    ['task1003 accept', '1001', '/pages/activity/myTaskHandle'],
    ['quality1001 accept', '1003', '/pages/quality/myTaskHandle'],
    ['hazardP2 chief', '1003', '/pages/supervise/superviseTaskDetail'],
  ] as const) {
    // Another task of the same user, so the task in the address is one that this person may
    // handle, but it does not belong to the record beside it.
    const other = tasks.find((one) => one.username === username && one.kind !== kind)!.row
    const page = await visit(username, address, { taskId: other.taskId, businessKey: of(kind).businessKey })
    if (kind === 'hazardP2 chief') await write(page, '审核意见', '同意')
    await submit(page)
    await said(page, OTHER_TASK)
  }

  // measures and their task go in two requests: neither is offered
  const { taskId } = of('process_dhzy measure_confirm')
  const approval = of('fire')
  const type = 'processHandling'
  const measures = '/subPages/specialWork/measureConfirm'
  // The first row joins the record of one special work with the task of another. The second has a
  // matching pair, but an approval on the page for measures. The last two give a task alone, on a
  // page meant for another kind.
  for (const [username, address, query] of [
    ['1005', measures, { id: of('process_dzzy measure_confirm').businessKey, workType: 4, type, taskId }],
    ['1001', measures, { id: approval.businessKey, workType: 3, type, taskId: approval.taskId }],
    ['1001', '/subPages/specialWork/processHandling', { taskId: approval.taskId }],
    ['1005', '/pages/process/common-task-detail', { taskId }],
  ] as const) {
    const page = await visit(username, address, query)
    // Waiting for these words first makes the check on the buttons count, since a page that is
    // still loading has none either.
    await expect(top(page)).toContainText(OTHER_TASK)
    await expect(top(page).getByRole('button', { name: /确认|提交/ })).toHaveCount(0)
  }
  expect(ends).toEqual([])
})

test('two of one’s processes that are voided one right after the other both end', async ({ app }) => {
  const page = await app.open('/pages/activity/myApplyProcessList', '1001')
  const sent = watchSent(page, '/activity/invalidProcess')
  // The first request is held until release, so the second process is voided while the first is
  // still under way.
  app.sandbox.injectFault('PUT /activity/invalidProcess', 'held')
  for (const nth of [0, 1]) {
    // The press of 700 ms opens the menu. The held process still stands in the list as 整改中, so
    // position 1 is the second process.
    await card(page, '整改中').nth(nth).click({ delay: 700 })
    await page.getByRole('menuitem', { name: '作废' }).click()
    // Only the first question is answered here. The second process is met with 请稍候, and its
    // question is answered after the release.
    if (!nth) await answer(page)
  }
  await said(page, '请稍候')
  app.sandbox.release()
  await answer(page)
  // Counts different ids, so the same process sent twice would give 1 and fail. It polls because
  // the second request may leave only after the answer.
  await expect.poll(() => new Set(sent.map(({ processInstanceId }) => processInstanceId)).size).toBe(2)
})
