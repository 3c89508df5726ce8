/*
 * Follows approved permits through the work itself: briefing, confirmation of the measures,
 * signing in, gas analysis, the count of people inside, stops and the final acceptance. `come`
 * opens the same address for several users in their roles, each with a page of his own, and what
 * one of them hands in opens or blocks the step of another. The order of the steps across the
 * pages is therefore part of each test. Other tests break off a step by a lost answer, a reload or
 * a camera, and check that it is neither lost nor done twice. A fault is ordered just before the
 * request it is meant for.
 */
import { idOf } from '../../sandbox/core/ids'
import { changeResult, expect, test, top, watchSent, type App, type Page } from '../support/app'
import { addPhoto, answer, at, draw, row, said, submit, tab, tap, write } from '../support/form'
import {
  actAs,
  come,
  confirmAll,
  openTask,
  permit,
  pickNow,
  sign,
  special,
  useDrawing,
  writeAnalysis,
} from '../support/permit'
import { closeBehindCamera, toForeground } from '../support/phone'

/**
 * Looks in the whole page, so it also finds buttons in dialogs. The exact name tells 签名 from 重新签名
 * and 使用我的签名.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/**
 * The same text may also stand in a hidden part of the page, so only visible matches count, and
 * the first of them is enough.
 */
const shows = (page: Page, text: string) =>
  expect(top(page).getByText(text).filter({ visible: true }).first()).toBeVisible()
const isAt = (page: Page, step: string) => expect(top(page).locator('[aria-current=true]')).toContainText(step)

/**
 * 重新签名 appears once a signature is in place. Waiting for it keeps the caller from submitting too
 * early.
 */
async function signWithMine(page: Page) {
  await tap(page, '使用我的签名')
  await expect(button(page, '重新签名')).toBeVisible()
}

/** Scans, from the start page of one phone, the code that another one shows. */
async function scanFrom(app: App, shown: Page, username: string) {
  // The picture is loaded by the test itself, not by the page, and Node's `fetch` takes no
  // relative address. The bytes are then given to the album input, which stands in for the camera.
  const picture = await fetch((await top(shown).locator('figure img').getAttribute('src'))!)
  const buffer = Buffer.from(await picture.arrayBuffer())
  const page = await app.open('/pages/index/index', username)
  await tap(page, '扫码')
  await page.getByLabel('相册').setInputFiles({ name: 'code.png', mimeType: 'image/png', buffer })
  return page
}

test('confined-space work goes from its approval to its end, each on his own phone', async ({ app }) => {
  // One address for all five users of this test: each finds the permit in the state the one before
  // has left.
  const address = permit('limit', 'approved')

  const briefer = await come(app, address, '1001', '安全交底人')
  await isAt(briefer, '安全交底')
  await tap(briefer, '安全交底')
  await submit(briefer)
  await said(briefer, '未进行安全交底签名')
  await signWithMine(briefer)
  await addPhoto(briefer)
  // The text is taken from the stored ones; the worker who scans the code must see it on his own
  // phone.
  await tap(briefer, '引用')
  await briefer.getByRole('radio').first().click()
  await tap(briefer, '确认')
  await submit(briefer)
  await shows(briefer, '请接受交底人员扫码完成交底签字')

  const worker = await scanFrom(app, briefer, '1007')
  await shows(worker, '先通风、再检测、后作业')
  await sign(worker)
  await submit(worker)
  await at(worker, '/pages/index/index')

  // a worker without a phone signs on the briefer's
  await tap(briefer, '接受安全交底')
  await shows(briefer, '接收安全交底签名')
  // The stored signature belongs to the user of the phone, and the worker who signs here is
  // somebody else, so it must not be offered.
  await expect(button(briefer, '使用我的签名')).toHaveCount(0)
  await sign(briefer)
  await submit(briefer)
  await tap(briefer, '返回作业详情')
  await isAt(briefer, '现场验票')
  await tab(briefer, '安全交底')
  // Three signatures: the briefer's, that of the worker who scanned, and that of the worker on the
  // briefer's phone.
  await expect(button(briefer, '签名')).toHaveCount(3)

  // yesterday's analysis does not do, and what was signed waits for the new one
  const confirmer = await come(app, address, '1005', '措施确认人')
  await tap(confirmer, '措施确认')
  await submit(confirmer)
  await said(confirmer, '第1条措施未提交签名')
  await addPhoto(confirmer)
  await confirmAll(confirmer)
  await expect(confirmer.getByRole('alertdialog')).toContainText('提示：气体分析已超过2小时')
  await answer(confirmer)
  await writeAnalysis(confirmer, '风箱人孔内1米')
  await submit(confirmer)
  await at(confirmer, special('measureConfirm'))
  // Submitted again without signing again: the signatures and the photo have outlasted the way to
  // the analysis and back.
  await submit(confirmer)
  await isAt(confirmer, '完工验收')
  await expect(top(confirmer).getByRole('tab', { selected: true })).toHaveText('措施确认')
  // The confirmation was submitted more than once, but its photo is there only once.
  await expect(button(confirmer, '图片1')).toHaveCount(1)

  const guardian = await come(app, address, '1021', '监护人')
  await tap(guardian, '履职签到')
  await useDrawing(guardian)
  await tab(guardian, '人员记录')
  await shows(guardian, '马俊')
  await tab(guardian, '人物情况')
  await tap(guardian, '人物出入记录')
  const people = guardian.getByRole('textbox', { name: '作业人数' })
  // An empty field and a zero get the same refusal.
  for (const none of ['', '0']) {
    await people.fill(none)
    await tap(guardian, '提交')
    await said(guardian, '请输入作业人数')
  }
  // A full-width digit with a unit behind it counts as 1, and 增加 makes it 2, which is the count
  // shown after the submit.
  await people.fill('１人')
  await tap(guardian, '增加')
  await guardian.getByPlaceholder('请输入作业器物').fill('防爆灯')
  await tap(guardian, '提交')
  await shows(guardian, '当前人数：2人')

  const applicant = await come(app, address, '1002', '作业验收人')
  await tap(applicant, '完工验收')
  await sign(applicant)
  await submit(applicant)
  await said(applicant, '未勾选完工确认')
  await applicant.getByRole('switch').click()
  await submit(applicant)
  // The guardian has written 2 people in, so the work cannot be accepted although it is signed and
  // ticked.
  await expect(applicant.getByRole('alertdialog')).toContainText('作业人员未离开，无法验收')
  await answer(applicant)

  // the back end would refuse it in the same words
  const changes = watchSent(guardian, '/personnelChange/change')
  await tap(guardian, '人物出入记录')
  await guardian.getByRole('radio', { name: '离场' }).click()
  // 全员离场 fills in the 2 who are inside and 增加 makes it 3. That is more than 2, so the form refuses
  // it and sends nothing.
  await tap(guardian, '全员离场')
  await tap(guardian, '增加')
  await tap(guardian, '提交')
  await said(guardian, '离场人数，不能超过当前人数')
  expect(changes).toEqual([])
  // Sets the number back from 3 to 2, so that 2 - 2 = 0 people remain.
  await tap(guardian, '全员离场')
  await tap(guardian, '提交')
  await shows(guardian, '当前人数：0人')

  // The same page is submitted again. The signature and the tick still stand, and with nobody
  // inside it goes through.
  await submit(applicant)
  await shows(applicant, '离场信息')
  await expect(top(applicant).locator('li.done', { hasText: '作业完结' })).toBeVisible()
  await expect(button(applicant, '完工验收')).toHaveCount(0)
})

test('an exit that arrives twice is no success, and a colleague’s own one no repeat', async ({ app }) => {
  const address = permit('limit', 'working')
  // the sheet opens once the count has been read: a fault that is ordered earlier would hit that read
  const openSheet = async (page: Page) => {
    // The sheet of the step before must be gone first, or the check for an open sheet could be met
    // by the old one.
    const sheet = page.getByRole('dialog', { name: '人物出入记录' })
    await expect(sheet).toHaveCount(0)
    await tap(page, '人物出入记录')
    await expect(sheet).toBeVisible()
  }
  // The number is left as the sheet offers it, which is 1 person.
  const leave = async (page: Page) => {
    await page.getByRole('radio', { name: '离场' }).click()
    await tap(page, '提交')
  }
  const guard = async (username: string) => {
    const page = await come(app, address, username, '监护人')
    await tab(page, '人物情况')
    await openSheet(page)
    return page
  }
  // Both sheets are opened while 2 are inside, before either guard sends. The two exits are alike
  // but belong to different people, so 2 - 1 - 1 = 0 is right and no warning may appear.
  const [one, other] = [await guard('1021'), await guard('1003')]
  await leave(other)
  await said(other, '记录成功')
  await leave(one)
  await said(one, '记录成功')
  await shows(one, '当前人数：0人')
  await expect(one.getByRole('alertdialog')).toHaveCount(0)

  // two go in again, and one comes out; the count does not come at once
  await openSheet(one)
  // From 1 to 2 people, so the count goes from 0 to 2.
  await tap(one, '增加')
  await tap(one, '提交')
  await shows(one, '当前人数：2人')
  await openSheet(one)
  // The exit of 1 is taken twice, and the new count is lost as well, so the page can only say 未知.
  // The warning has to come after the reload, once the records can be read.
  app.sandbox.injectFault('POST /dw/personnelChange/change', 'twice')
  app.sandbox.injectFault('GET /dw/personnelChange/listByMainId', 'lost')
  await leave(one)
  await shows(one, '当前人数：未知')
  await one.reload()
  await tab(one, '人物情况')
  await expect(one.getByRole('alertdialog')).toContainText(/“离场1人”记录了两次.*清点/)
  await answer(one)

  // he who is still inside is written in again, twice
  await openSheet(one)
  // The double exit left the count at 0 with one person still inside. His entry is doubled too, 0
  // + 1 + 1 = 2, which must bring a warning and no message of success.
  app.sandbox.injectFault('POST /dw/personnelChange/change', 'twice')
  await tap(one, '提交')
  await expect(one.getByRole('alertdialog')).toContainText('“进入1人”记录了两次')
  await expect(one.getByRole('status').filter({ hasText: '记录成功' })).toHaveCount(0)
  await answer(one)
  await shows(one, '当前人数：2人')

  // the repeat is refused, but the exit has been taken
  await openSheet(one)
  app.sandbox.injectFault('POST /dw/personnelChange/change', 'twice')
  await one.getByRole('radio', { name: '离场' }).click()
  // Both leave: the first request takes 2 down to 0, and its repeat is refused because 2 is more
  // than 0. The count must show the exit in spite of the refusal.
  await tap(one, '全员离场')
  await tap(one, '提交')
  await said(one, '不能超过当前人数')
  await expect(one.getByRole('dialog').getByText('当前人数：')).toHaveText('当前人数：0人')
})

test('no more leave a confined space than are inside, also after their count did not come', async ({ app }) => {
  const page = await come(app, permit('limit', 'working'), '1021', '监护人')
  await tab(page, '人物情况')
  await tap(page, '人物出入记录')
  const sheet = page.getByRole('dialog')
  const count = sheet.getByText('当前人数：')
  await expect(count).toHaveText('当前人数：2人')
  const changes = watchSent(page, '/personnelChange/change')
  // Coming back to the foreground reads the count again. When that fails, the old 2 must not stay
  // on show as if it were current.
  app.sandbox.injectFault('GET /dw/personnelChange/listByMainId', 'failed')
  await toForeground(page)
  await expect(count).toHaveText('当前人数：未知')
  await page.getByRole('radio', { name: '离场' }).click()
  await page.getByRole('textbox', { name: '作业人数' }).fill('3')
  await tap(page, '提交')
  // With the count unknown, the submit has to read it first: it is 2 again, 3 is more than that,
  // and no exit is sent.
  await expect(sheet.getByRole('group', { name: '作业人数' }).first()).toContainText('离场人数，不能超过当前人数')
  await expect(count).toHaveText('当前人数：2人')
  expect(changes).toEqual([])
})

test('stopped hot work goes on after a new analysis, and ends when its own people confirm', async ({ app }) => {
  const page = await come(app, permit('fire', 'working'), '1003', '作业验收人')
  await tap(page, '停止施工')
  await answer(page)
  // The first attempt to resume leads to the gas analysis instead; the work can go on only after
  // that has been handed in.
  await tap(page, '恢复施工')
  await answer(page)
  await at(page, special('analyze'))

  await writeAnalysis(page, '护栏立柱根部')
  await tap(page, '选择有毒有害气体')
  for (const name of ['一氧化碳', '硫化氢']) await page.getByRole('checkbox', { name }).click()
  await tap(page, '确认(2)')
  // Only the first of the two gases gets a value, so the check has to find the second one.
  await top(page).getByPlaceholder('请输入数值').first().fill('3')
  await pickNow(page, 2)
  await top(page).getByPlaceholder('请输入分析部位').first().fill('下风侧')
  await top(page).getByPlaceholder('请输入分析人').last().fill('吴敏')
  // a second record does not hide what the first lacks
  await tap(page, '新增气体分析')
  await answer(page)
  await submit(page)
  await said(page, '第1条记录：第2个有毒有害气体数值不能为空')
  // The new record has no gas yet, so the last value field still belongs to the second gas of the
  // first record. A `0` is a measured value and must not count as empty.
  await top(page).getByPlaceholder('请输入数值').last().fill('0')
  await submit(page)
  await said(page, '第2条记录：请输入分析地点')
  await tap(page, '删除 气体分析2')
  await answer(page)
  // The analysis has to survive the reload, now without the deleted second record.
  await page.reload()
  await submit(page)

  // Handing in the analysis does not resume the work by itself; it is asked for once more, and
  // 停止施工 shows that it runs again.
  await tap(page, '恢复施工')
  await answer(page)
  await expect(button(page, '停止施工')).toBeVisible()
  await tab(page, 'JSA分析')
  await expect(top(page).getByRole('article').filter({ hasText: '硫化氢' })).toContainText('下风侧')

  await tab(page, '完工验收')
  await tap(page, '完工验收')
  await signWithMine(page)
  await page.getByRole('switch', { name: '所有气瓶' }).click()
  await submit(page)
  // One side's acceptance is not enough: the page then shows a code for the people who did the hot
  // work.
  await shows(page, '请动火单位人员扫码确认完工')

  const welder = await scanFrom(app, page, '1007')
  await isAt(welder, '作业完结')
  await actAs(welder, '作业方完工验收')
  await tap(welder, '履职签到')
  await useDrawing(welder)
  await expect(top(welder).locator('li.done', { hasText: '作业完结' })).toBeVisible()
  await tap(welder, '返回')
  await expect(top(welder)).toHaveAttribute('data-page', /fireLicenseList/)
})

test('who may only look sees no button, and a state that did not come is said', async ({ app }) => {
  // `visit` gives a page on which the route can be set before the permit is opened, so that the
  // first request for its state fails.
  const page = await app.visit('1006')
  await page.route('**/statusRecord/**', (route) => route.abort(), { times: 1 })
  await page.goto(`${app.origin}/#${permit('high', 'working')}`)
  await tap(page, '网络请求失败，请稍后重试')
  await actAs(page, '其他人员')
  await expect(page.getByRole('button', { name: /施工|编辑/ })).toHaveCount(0)
  const titles = ['基本信息', '措施确认', '审批流程', '安全交底', '完工验收', '人员记录']
  // With an array, `toHaveText` wants these tabs in this order and no others.
  await expect(top(page).getByRole('tab')).toHaveText(titles)
  for (const title of titles) {
    await tab(page, title)
    await expect(top(page).locator('footer button')).toHaveCount(0)
  }
})

test('confirming the measures ends their task in the approval, even where the answer is lost', async ({ app }) => {
  const page = await openTask(app, '1005', '屋面彩钢板修补', special('processHandling'))
  // Kept so that the finished task can be opened again by the same address.
  const address = page.url()
  await tap(page, '措施确认')
  await expect(button(page, '一键确认')).toBeVisible()
  await expect(button(page, '保存')).toHaveCount(0)
  // The back end completes the task but its answer is lost. The app must still leave the page, and
  // the task must be found done when it is opened again.
  app.sandbox.injectFault('POST /activiti/act/task/processComplete', 'noResponse')
  await confirmAll(page)
  await at(page, '/pages/activity/myWaitProcess')

  await page.goto(address)
  await shows(page, '当前流程办理已完成，不可重复办理！')
  await page.goto(`${app.origin}/#${permit('high', 'running')}`)
  await isAt(page, '作业审批')
  await tab(page, '措施确认')
  await shows(page, '赵海涛')
})

test('a confined space is approved only after a fresh gas analysis, and with a stored signature', async ({ app }) => {
  const about = '更换破损滤袋'
  const confirmer = await openTask(app, '1005', about, special('processHandling'))
  await tap(confirmer, '措施确认')
  await confirmAll(confirmer)
  await at(confirmer, '/pages/activity/myWaitProcess')

  // the same work waits for him under another firm's permit, too
  const officer = await openTask(app, '1001', `${about}车间安全员审核`)
  // Watched from before the first attempt, so the two refused ones would show up here if they had
  // been sent.
  const sent = watchSent(officer, '/processComplete')
  await tab(officer, '任务处理')
  await write(officer, '处理意见', '同意')
  await tap(officer, '确认提交')
  await said(officer, '气体分析已超过2小时')

  const analyst = await app.open(`${special('analyze')}?id=${idOf('permit limit tx running')}&workType=2`, '1004')
  await writeAnalysis(analyst, '箱体人孔内1米')
  await submit(analyst)
  await said(analyst, '提交成功')
  // The answer now says that no signature is stored. The approver is told so, and after 取消 nothing
  // may have been sent.
  await changeResult(officer, /getCurrentUserSignature/, () => false)
  await tap(officer, '确认提交')
  await expect(officer.getByRole('alertdialog')).toContainText('您尚未录入电子签名')
  await answer(officer, '取消')
  expect(sent).toEqual([])

  // Takes the changed answer away again and waits for handlers that are still running, so that
  // none of them meets the next attempt.
  await officer.unrouteAll({ behavior: 'wait' })
  await tap(officer, '确认提交')
  await answer(officer)
  await at(officer, '/pages/activity/myWaitProcess')
  // One request after three taps on 确认提交: only the last attempt was sent.
  expect(sent).toHaveLength(1)
})

test('a briefer is asked for a missing certificate, and keeps texts of his own', async ({ app }) => {
  const page = await app.visit('1001')
  // Takes the real permit and empties one certificate number, so that the briefer is asked to
  // complete it.
  await page.route('**/electircUse/queryById*', async (route) => {
    const answer = await (await route.fetch()).json()
    await route.fulfill({ json: { ...answer, result: { ...answer.result, workerInCertNo: '' } } })
  })
  await page.goto(`${app.origin}/#${permit('electric', 'approved')}`)
  await actAs(page, '安全交底人')
  await tap(page, '安全交底')
  await tap(page, '去完善')
  await expect(page).toHaveURL(/electricAddEdit.*disabled=true/)
  await page.goBack()
  // After the return he is asked again, as nothing was filled in; 取消 lets him go on with the
  // briefing.
  await tap(page, '安全交底')
  await tap(page, '取消')

  await tap(page, '我的引用')
  // One locator for both dialogs, the one that adds a text and the one that edits it.
  const content = page.getByRole('dialog', { name: /^我的安全交底(新增|编辑)/ }).getByRole('textbox')
  await tap(page, '新增')
  await content.fill('先验电')
  await tap(page, '提交')
  // A tap on the text opens it for editing, while its radio chooses it.
  await page.getByRole('article').filter({ hasText: '先验电' }).click()
  await content.fill('先验电，再接线')
  await tap(page, '提交')
  await expect(page.getByRole('article').filter({ hasText: '再接线' })).toBeVisible()
  await page.getByRole('radio').click()
  await tap(page, '确认')
  await expect(row(page, '安全交底内容').getByRole('textbox')).toHaveValue('先验电，再接线')

  // ticked before a search, and changed after it
  await tap(page, '我的引用')
  await page.getByRole('radio').click()
  await page.getByPlaceholder('输入搜索的关键词').fill('无此内容')
  await tap(page, '搜索')
  // The search finds nothing, so the ticked text stands only in the part for earlier choices, and
  // it must be possible to edit it there.
  await page.locator('.before').getByRole('article').click()
  await content.fill('先断电')
  await tap(page, '提交')
  await expect(page.locator('.before')).toContainText('先断电')
  await tap(page, '确认')
  // The form gets the text as it is after the change, not as it was when it was ticked.
  await expect(row(page, '安全交底内容').getByRole('textbox')).toHaveValue('先断电')

  await tap(page, '我的引用')
  await page.getByRole('radio').click()
  await tap(page, '删除')
  await answer(page)
  await said(page, '删除成功')
  // Deleting the text must also drop its tick: confirming now finds nothing chosen, instead of
  // handing over a text that no longer exists.
  await tap(page, '确认')
  await said(page, '数据不能为空，请选择数据！')
})

test('an applicant edits freely until he hands the permit in, each firm in its own editor', async ({ app }) => {
  const page = await app.open(permit('limit', 'written'), '1002')
  await tap(page, '编辑')
  await at(page, special('limitAddEdit'))
  // A permit that has not been handed in opens without `disabled` in its address; the approved one
  // below opens with it, and in another editor.
  expect(page.url()).not.toContain('disabled')

  const zd = await come(app, `${special('limitZdDetail')}?id=${idOf('permit limit zd approved')}`, '1003', '监护人')
  await expect(top(zd).locator('[role=tab], footer button')).toHaveCount(0)
  await tap(zd, '编辑作业')
  await expect(zd).toHaveURL(/limitZdAddEdit.*disabled=true/)
})

test('whoever is asked for his role can leave, and no step is offered before its turn is known', async ({ app }) => {
  const page = await app.open('/pages/index/index', '1005')
  const asked = page.getByRole('dialog', { name: '用户类型' })
  await at(page, '/pages/index/index')
  let release!: () => void
  const held = new Promise<void>((resolve) => (release = resolve))
  // Each request for the state waits for `release()`. Until then the permit is shown, but a step
  // such as 气体分析 must not be offered, as its turn is not known.
  await page.route('**/statusRecord/**', (route) => held.then(() => route.continue()))
  await page.goto(`${app.origin}/#${permit('fire', 'finished')}`)
  await shows(page, '申请单位')
  await expect(button(page, '气体分析')).toHaveCount(0)
  release()
  await expect(asked).toBeVisible()
  // The question for the role must not trap the user: the browser's way back leads to the start
  // page, and the dialog's own 返回 leads to the list.
  await page.goBack()
  await at(page, '/pages/index/index')

  await page.goto(`${app.origin}/#${permit('fire', 'working')}&dwWorkDetail=1`)
  await asked.getByRole('button', { name: '返回' }).click()
  await expect(top(page)).toHaveAttribute('data-page', /fireLicenseList/)
  await expect(asked).toHaveCount(0)
})

test('a role outlasts a camera that closes the app twice, and ends with its page', async ({ app }) => {
  let page = await app.open(permit('high', 'approved'), '1001', { phone: 'android' })
  await actAs(page, '安全交底人')
  await tap(page, '安全交底')
  await write(page, '安全交底内容', '系好安全带')
  // Twice, because the second time the app has to restore what had itself been restored. Each
  // round returns a new page, which replaces the old one.
  for (let shot = 0; shot < 2; shot++) {
    page = await closeBehindCamera(page)
    await expect(row(page, '安全交底内容').getByRole('textbox')).toHaveValue('系好安全带')
  }
  await tap(page, '返回')
  // The button is there without a new question, so the role has been kept as well as the text.
  await expect(button(page, '安全交底')).toBeVisible()

  await tap(page, '返回')
  await at(page, '/pages/index/index')
  // Leaving the permit ends the role, and the reload must not bring it back: the user is asked
  // again and can take another one.
  await page.reload()
  await page.goto(`${app.origin}/#${permit('high', 'approved')}`)
  await actAs(page, '监护人')
  await expect(button(page, '履职签到')).toBeVisible()
})

test('a sign-in and a confirmation lose nothing to a lost answer or a reload', async ({ app }) => {
  const page = await come(app, permit('high', 'working'), '1021', '监护人')
  await tab(page, '人员记录')
  await tap(page, '履职签到')
  await draw(page)
  // The first attempt fails and is reported as not submitted, and the drawn signature stays for
  // the next tap. The second one is stored without an answer, so the app has to find out that it
  // succeeded.
  app.sandbox.injectFault('POST /dw/executionSignIn/confirm', 'lost')
  await tap(page, '使用签名')
  await said(page, '未提交成功')
  app.sandbox.injectFault('POST /dw/executionSignIn/confirm', 'noResponse')
  await tap(page, '使用签名')
  await said(page, '已提交成功')
  // One record: the sign-in was not stored twice.
  await expect(top(page).getByRole('article').filter({ hasText: '马俊' })).toHaveCount(1)

  await page.goto(`${app.origin}/#${special('measureConfirm')}?id=${idOf('permit high tx working')}&workType=1`)
  // The second measure is marked as not applying before all are confirmed together, and that
  // choice has to survive the reload, too.
  await top(page).getByRole('radio', { name: '不涉及' }).nth(1).click()
  await tap(page, '一键确认')
  await sign(page)
  await page.reload()
  // The dialog opens again with its signature, which 重新签名 shows. Cancelling it must not undo the
  // choices in the page.
  await expect(page.getByRole('dialog', { name: '一键确认' }).getByRole('button', { name: '重新签名' })).toBeVisible()
  await tap(page, '取消')
  await expect(top(page).getByRole('radio', { name: '不涉及' }).nth(1)).toBeChecked()
})

test('an analysis and a chosen person reach the editor although the app was reloaded above it', async ({ app }) => {
  const page = await app.open(special('fireAddEdit'), '1002')
  await write(page, '作业内容', '更换法兰')
  await row(page, '分析地点').getByRole('button').click()
  await at(page, special('analyze'))
  await writeAnalysis(page, '法兰下风侧')
  // The reload hits the analysis page while the editor waits below it. The editor must be built
  // anew from its draft and still receive the answer.
  await page.reload()
  await submit(page)
  await at(page, special('fireAddEdit'))
  await expect(row(page, '分析地点')).toContainText('法兰下风侧')
  await expect(row(page, '作业内容').getByRole('textbox')).toHaveValue('更换法兰')

  // left without an answer, it changes nothing and does not open again
  await row(page, '分析地点').getByRole('button').click()
  await at(page, special('analyze'))
  await write(page, '分析地点', '别处')
  await page.reload()
  await tap(page, '返回')
  await at(page, special('fireAddEdit'))

  await row(page, '措施确认人').getByRole('button').last().click()
  await at(page, '/pages/component/chooseUser')
  await page.reload()
  await top(page).getByRole('radio').filter({ hasText: '赵海涛' }).last().click()
  await tap(page, '确认')
  await expect(row(page, '措施确认人')).toContainText('赵海涛')
  // It still names the first analysis: neither 别处, which was left unsubmitted, nor the choice of a
  // person has touched it.
  await expect(row(page, '分析地点')).toContainText('法兰下风侧')
})
