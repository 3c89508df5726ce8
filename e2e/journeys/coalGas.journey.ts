/*
 * Plays the life of a coal-gas permit in the browser against the sandbox server: it is written,
 * approved by two people, and then filled with gas readings and photos by operators. Each account
 * works on a page of its own, and the pages meet only through the permit that the sandbox stores.
 * Readings are entered on the ticket, carried to the editor and sent from there, so an assertion
 * back on the ticket, or on another account's page, shows what was really saved. Faults are
 * injected just before the step that has to meet them, which makes the order of those lines part
 * of each test.
 */
import { expect, test, top, type App, type Page } from '../support/app'
import {
  addPhoto,
  answer,
  at,
  card,
  choose,
  draw,
  keptFiles,
  row,
  said,
  signIn,
  submit,
  tap,
  write,
} from '../support/form'
import { approve, openTask } from '../support/permit'

/**
 * The way through the sheet is list, ticket, editor. A record that was stored leads from the
 * editor back to the ticket, which is why the tests wait for TICKET after a successful send.
 */
const LIST = '/pages/dangerWork/gasLicenseList'
const TICKET = '/pages/dangerWork/gasLicenseMiddle'
const EDITOR = '/subPages/specialWork/gasAddEdit'
/**
 * The s flag lets the pattern run across line breaks, since name and status stand in different
 * parts of a card. The status has to follow the name.
 */
const APPROVED = /2号高炉净煤气.*已完成/s

/** A row of one of the sheet's tables. */
const entry = (page: Page, table: string, nth = 0) => top(page).locator(`[data-field=${table}List] .entry`).nth(nth)

/**
 * Ticks the names in the page's own chooser and waits until the row shows them. The names are
 * compared as one text joined by commas, so several have to be passed in the order in which the
 * row will list them.
 */
async function pick(page: Page, label: string, ...names: string[]) {
  await row(page, label).locator('.choose').click()
  // The filter matches part of a text, and a click needs exactly one match: a name that is
  // contained in another option's text would make this step fail.
  for (const name of names) await top(page).locator('[role=checkbox], [role=radio]').filter({ hasText: name }).click()
  await top(page).getByRole('button', { name: '确认' }).click()
  await expect(row(page, label)).toContainText(names.join(','))
}

/** The editor is open and has its permit: before that, it sends nothing. */
async function isInEditor(page: Page) {
  // The address is checked first because the ticket has a purgeBefore table too. Its row alone
  // would not prove that the editor is open.
  await at(page, EDITOR)
  await expect(entry(page, 'purgeBefore')).toBeVisible()
}

/**
 * Submits and agrees to the question that follows. Whatever comes after that, such as a refusal, a
 * second question or a change of page, is left to the caller to check.
 */
async function send(page: Page) {
  await submit(page)
  await answer(page)
}

/**
 * Value and verdict are set independently, so a test can enter any pair. The verdict needs an
 * exact match, because 合格 is also the end of 不合格 and would otherwise find both radio buttons.
 */
async function measure(page: Page, table: string, nth: number, value: string, verdict: string) {
  await entry(page, table, nth).getByRole('textbox', { name: '数值' }).fill(value)
  await entry(page, table, nth).getByRole('radio', { name: verdict, exact: true }).click()
}

/**
 * The keys are table names without the ending that entry() adds: purgeBefore is looked up as
 * data-field=purgeBeforeList. The values go into the first text box of each table's first row.
 */
const targets = {
  purgeBefore: '3号水封',
  nitrogen: 'N-7 氮气阀',
  ventBefore: '末端放散阀',
  gasDetectBefore: '检修人孔',
  nitrogen2: 'N-8 氮气阀',
  gasDetectAfter: '末端取样口',
  isolationAfter: '3号水封',
  explosionTest: '末端取样管',
  ventAfter: '末端放散阀',
}

// Account 1002 writes the permit, 1001 and then 1003 approve it, and 1005 records the readings.
// The order is fixed, as each of them needs what the one before has left in the sandbox.
test('coal-gas work is planned and approved, and its operator records the purge', async ({ app }) => {
  const about = '3号煤气支管补偿器更换'
  const writer = await app.open('/pages/dangerWork/middle', '1002')
  await top(writer).getByRole('button', { name: '煤气作业' }).click()
  await tap(writer, '新增')
  // Sent while still empty, so that the refusal over the first required field is seen before
  // anything is filled in.
  await send(writer)
  await said(writer, '请输入申请单位')
  await write(writer, '申请单位', '高炉车间')
  await pick(writer, '作业人员', '赵海涛')
  await row(writer, '作业单位').getByRole('button').click()
  await writer.getByRole('searchbox').fill('检修公司')
  await writer.getByRole('button', { name: '搜索' }).click()
  await writer.getByRole('radio', { name: '检修公司' }).click()
  await writer.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await choose(writer, '作业级别', '三类')
  await write(writer, '作业内容', about)
  await pick(writer, '作业负责人', '周建国')
  // Once the purge is switched on, the next send is refused over row 1 of purgeBefore. That is why
  // the tables are filled only after that refusal has been checked.
  await top(writer).getByRole('switch', { name: '是否吹扫置换' }).click()
  await send(writer)
  await expect(entry(writer, 'purgeBefore')).toContainText('请填写隔断设施操作（封水封）第1行的必填项')
  for (const [table, target] of Object.entries(targets))
    await entry(writer, table).getByRole('textbox').first().fill(target)

  // saved, but the approval does not start: the ticket is where it is started later
  app.sandbox.injectFault('POST /act/process/extActProcess/startMutilProcess', 'lost')
  await send(writer)
  // This answers a second question, which comes once the permit is saved. The lost request has
  // used up the injected fault, so 发起流程 on the ticket gets through afterwards.
  await answer(writer, '稍后')
  await at(writer, LIST)
  await card(writer, about).click()
  await tap(writer, '发起流程')
  await at(writer, LIST)
  await expect(card(writer, about)).toContainText('审批中')

  // the task alone shows the permit where that does not come
  app.sandbox.injectFault('GET /dw/gasLicense/queryById', 'lost')
  const officer = await openTask(app, '1001', about)
  // The button with the error text shows that the permit's own request did fail. The texts checked
  // below must therefore have come with the task.
  await expect(top(officer).getByRole('button', { name: '网络请求失败' })).toBeVisible()
  await expect(top(officer)).toContainText('作业单位：检修公司')
  await expect(top(officer)).toContainText('停气吹扫、送气置换方案已编制并经过审批。')
  await expect(entry(officer, 'nitrogen2')).toContainText('N-8 氮气阀')
  // A count of zero would also hold on a page that is still empty, so it is checked after the
  // contents have appeared. An approver reads the sheet and has nothing to type in.
  await expect(top(officer).getByRole('textbox')).toHaveCount(0)
  await approve(officer)
  await approve(await openTask(app, '1003', about))

  const operator = await app.open(LIST, '1005')
  await card(operator, about).click()
  await measure(operator, 'gasDetectBefore', 0, 'CO 8 ppm', '合格')
  await top(operator).getByRole('button', { name: '添加检测行' }).first().click()
  await entry(operator, 'gasDetectBefore', 1).getByRole('textbox', { name: '检测取样点' }).fill('排水器')
  // The ticket accepts a failing verdict, and the editor accepts it until it is sent. Index 1 here
  // is the 第2行 of the refusal further down.
  await measure(operator, 'gasDetectBefore', 1, 'CO 90 ppm', '不合格')
  await measure(operator, 'gasDetectAfter', 0, 'O2 0.5%', '合格')

  // a photo that is not stored holds the sheet back, and outlasts a reload
  app.sandbox.injectFault('POST /sys/common/upload', 'lost')
  await addPhoto(operator, entry(operator, 'purgeBefore'))
  // A locator is looked up anew at each use, so the same constant finds the button again after the
  // reload.
  const failed = entry(operator, 'purgeBefore').getByRole('button', { name: '重新上传' })
  await expect(failed).toBeVisible()
  // The file is put away in the background. Without waiting for it, the reload could come first
  // and the photo would be gone for a reason that the test does not mean.
  await expect.poll(() => keptFiles(operator)).toBe(1)
  await operator.reload()
  await expect(failed).toBeVisible()
  // The first fault is used up by now. 确定 tries the upload again, and this second fault makes it
  // fail, which has to keep the operator on the ticket.
  app.sandbox.injectFault('POST /sys/common/upload', 'lost')
  await tap(operator, '确定')
  await said(operator, '网络错误')
  await at(operator, TICKET)

  // No fault is waiting this time, so the kept photo is uploaded and the way to the editor is
  // open.
  await tap(operator, '确定')
  await isInEditor(operator)
  await send(operator)
  await expect(entry(operator, 'gasDetectBefore', 1)).toContainText('第2行：气体分析不合格，请重新吹扫')
  // Reloading after the refusal and going back must not lose the sheet: only the failing row is
  // entered again below, and the send then succeeds.
  await operator.reload()
  await tap(operator, '取消')
  await measure(operator, 'gasDetectBefore', 1, 'CO 11 ppm', '合格')
  await tap(operator, '确定')
  await isInEditor(operator)
  await send(operator)
  await at(operator, TICKET)
  await expect(entry(operator, 'gasDetectBefore', 1)).toContainText('赵海涛')

  // The writer's page has been open since before the readings existed, so it has to be loaded
  // again to show them.
  await writer.reload()
  await card(writer, about).click()
  await expect(entry(writer, 'gasDetectBefore', 1).getByRole('textbox', { name: '数值' })).toHaveValue('CO 11 ppm')
  await expect(entry(writer, 'nitrogen')).toContainText('系统识别')
  const photo = entry(writer, 'purgeBefore').locator('img')
  // An address that starts with http shows that the picture comes from the server and is not a
  // local copy. The width of 10 shows that it really loaded, as a broken image has a natural width
  // of 0.
  await expect(photo).toHaveAttribute('src', /^http/)
  await expect(photo).toHaveJSProperty('naturalWidth', 10)
  // Checked last, when the rows are known to be there. The writer can see the readings but has no
  // button to confirm the sheet.
  await expect(top(writer).getByRole('button', { name: '确定' })).toHaveCount(0)
})

test('an operator confirms the measures on the way, and finds his sheet as he left it', async ({ app }) => {
  const operator = await app.open(LIST, '1007')
  await card(operator, APPROVED).click()
  // One reading is enough here. It serves as the mark by which the sheet is recognised after the
  // detour through the measures.
  await measure(operator, 'gasDetectBefore', 1, 'CO 9 ppm', '合格')
  await tap(operator, '确定')
  await row(operator, '措施确认').getByRole('button').click()
  await tap(operator, '一键确认')
  const sheet = operator.getByRole('dialog', { name: '一键确认' })
  await sheet.getByRole('button', { name: '点击签名' }).click()
  await draw(operator)
  await operator.getByRole('button', { name: '使用签名' }).click()
  // The drawing pad lies over the sheet, so it has to be gone before the switch below it is used.
  await expect(operator.locator('canvas')).toHaveCount(0)
  await sheet.getByRole('switch').click()
  await sheet.getByRole('button', { name: /^(确定|提交)$/ }).click()
  // Confirming the measures goes straight on to the editor, where 确定 was leading before they came
  // in between. 取消 then returns to the ticket, and the reading must still be there.
  await isInEditor(operator)
  await tap(operator, '取消')
  await expect(card(operator, '应急预案和应急物资')).toContainText('是否涉及是确认人何志强')
  await expect(entry(operator, 'gasDetectBefore', 1).getByRole('textbox', { name: '数值' })).toHaveValue('CO 9 ppm')
})

const reading = (page: Page, table: string, nth = 0) => entry(page, table, nth).getByRole('textbox', { name: '数值' })
const unsaved = (page: Page) => top(page).getByText('记录表尚未保存')
/**
 * Looks for pictures inside .stored, which tells an uploaded photo from one whose row still offers
 * 重新上传.
 */
const stored = (page: Page, table: string) => entry(page, table).locator('.stored img')

/** An operator at the approved permit, with all its readings entered. */
async function measured(app: App, username: string, before: string) {
  // Both gasDetectBefore rows get the same value, so that a test which later changes one of them
  // can tell from the other what was left alone. The page is returned on the ticket, with nothing
  // sent yet.
  const page = await app.open(LIST, username)
  await card(page, APPROVED).click()
  await measure(page, 'gasDetectBefore', 0, before, '合格')
  await measure(page, 'gasDetectBefore', 1, before, '合格')
  await measure(page, 'gasDetectAfter', 0, 'O2 0.5%', '合格')
  return page
}

async function toEditor(page: Page) {
  await tap(page, '确定')
  await isInEditor(page)
}

test('an unsaved sheet waits on the phone for its operator, and for nobody else', async ({ app }) => {
  const first = await measured(app, '1005', 'CO 8 ppm')
  await addPhoto(first, entry(first, 'nitrogen'))
  await expect(stored(first, 'nitrogen')).toHaveCount(1)
  app.sandbox.injectFault('POST /sys/common/upload', 'lost')
  await addPhoto(first, entry(first, 'ventBefore'))
  await said(first, '网络错误')
  await expect.poll(() => keptFiles(first)).toBe(1)
  await first.goBack()
  await at(first, LIST)
  await first.goto(`${app.origin}/#/pages/user/setting`)
  await tap(first, '退出Korvane')
  // Signing out asks first while a sheet is unsaved. 取消 keeps it, and the steps below find it
  // again.
  await answer(first, '取消')

  // the app is closed, and the session ends meanwhile
  const page = await first.context().newPage()
  // The new page belongs to the same browser context, so it shares the lasting storage of the
  // closed one but not its sessionStorage. What it finds again must have been kept beyond the tab.
  await first.close()
  app.sandbox.endAllSessions()
  // The first visit to the list ends at the login page, and signing in leads to the index. The
  // list therefore has to be opened a second time before the permit can be tapped.
  async function comeBack(username: string) {
    await page.goto(`${app.origin}/#${LIST}`)
    await at(page, '/pages/login/login')
    await signIn(page, username)
    await at(page, '/pages/index/index')
    await page.goto(`${app.origin}/#${LIST}`)
    await card(page, APPROVED).click()
  }
  await comeBack('1005')
  await expect(unsaved(page)).toBeVisible()
  await expect(reading(page, 'gasDetectBefore')).toHaveValue('CO 8 ppm')
  await expect(stored(page, 'nitrogen')).toHaveJSProperty('naturalWidth', 10)
  await expect(entry(page, 'ventBefore').getByRole('button', { name: '重新上传' })).toBeVisible()

  // Going to the editor uploads the ventBefore photo that had failed. After 取消 both that photo and
  // the one added in the editor count as stored.
  await toEditor(page)
  await addPhoto(page, entry(page, 'ventAfter'))
  await expect(stored(page, 'ventAfter')).toHaveCount(1)
  await tap(page, '取消')
  await at(page, TICKET)
  for (const table of ['ventBefore', 'ventAfter']) await expect(stored(page, table)).toHaveCount(1)

  // the ticket below a reloaded editor shows what was saved there
  await toEditor(page)
  await page.reload()
  await addPhoto(page, entry(page, 'purgeBefore'))
  await send(page)
  await at(page, TICKET)
  await expect(stored(page, 'purgeBefore')).toHaveCount(1)
  await expect(entry(page, 'gasDetectBefore')).toContainText('赵海涛')
  await expect(unsaved(page)).toHaveCount(0)

  await reading(page, 'gasDetectBefore').fill('CO 80 ppm')
  await tap(page, '放弃修改')
  // The button asks before it discards. The field then returns to CO 8 ppm, the value last saved,
  // and does not become empty.
  await answer(page, '放弃修改')
  await expect(reading(page, 'gasDetectBefore')).toHaveValue('CO 8 ppm')

  await reading(page, 'gasDetectBefore').fill('CO 7 ppm')
  await expect(unsaved(page)).toBeVisible()
  // CO 7 ppm is typed but not sent when the session ends. The next account on the same phone has
  // to see the saved CO 8 ppm, and the unsent value must not be left in either web storage.
  app.sandbox.endAllSessions()
  await comeBack('1007')
  await expect(reading(page, 'gasDetectBefore')).toHaveValue('CO 8 ppm')
  expect(await page.evaluate(() => JSON.stringify([localStorage, sessionStorage]))).not.toContain('CO 7 ppm')
})

test('of two operators, the later one undoes nothing unasked', async ({ app }) => {
  const later = await measured(app, '1007', 'CO 9 ppm')
  await addPhoto(later, entry(later, 'ventAfter'))
  // The later operator is already in the editor when the other one saves, so his sheet rests on a
  // state of the permit that is about to be outdated.
  await toEditor(later)

  const earlier = await measured(app, '1005', 'CO 8 ppm')
  await addPhoto(earlier, entry(earlier, 'nitrogen'))
  await toEditor(earlier)
  // The save arrives but its answer does not. Back on the ticket, the operator's name in the row
  // and the missing unsaved notice show that the app has found the save.
  app.sandbox.injectFault('POST /dw/gasLicense/editRecord', 'noResponse')
  await send(earlier)
  await said(earlier, '网络错误')
  await tap(earlier, '取消')
  await expect(entry(earlier, 'nitrogen')).toContainText('赵海涛')
  await expect(unsaved(earlier)).toHaveCount(0)

  // Sending first looks at the permit as it stands now. With that request lost the first attempt
  // ends in an error, and the second finds the other record and stops with 本次没有提交.
  app.sandbox.injectFault('GET /dw/gasLicense/queryById', 'lost')
  await send(later)
  await said(later, '网络请求失败')
  await send(later)
  await expect(later.getByRole('alertdialog')).toContainText('本次没有提交')
  await answer(later)
  await at(later, TICKET)
  // What does not clash is joined without a question: the other's photo appears, while his own CO
  // 9 ppm stays in the field.
  await expect(stored(later, 'nitrogen')).toHaveCount(1)
  await expect(reading(later, 'gasDetectBefore')).toHaveValue('CO 9 ppm')

  await tap(later, '确定')
  // The pattern fixes the order in the question: who saved, the saved value, then his own. Taking
  // the saved one turns his CO 9 ppm into CO 8 ppm.
  await expect(later.getByRole('alertdialog')).toContainText(/赵海涛.*CO 8 ppm.*您填写的.*CO 9 ppm/s)
  await answer(later, '用已保存的')
  await isInEditor(later)
  await send(later)
  await at(later, TICKET)

  // the other's save comes while the ticket stands open
  await reading(earlier, 'gasDetectBefore').fill('CO 6 ppm')
  // Both change row 0 from the same saved CO 8 ppm, one to 6 and the other to 5. Both must have
  // typed before either saves, or there would be no clash.
  await reading(later, 'gasDetectBefore').fill('CO 5 ppm')
  await toEditor(earlier)
  await send(earlier)
  await at(earlier, TICKET)
  await tap(later, '确定')
  await answer(later, '用我填写的')
  await isInEditor(later)
  await send(later)
  await at(later, TICKET)

  await earlier.reload()
  // Row 0 has the 5 that was chosen over the 6. Row 1 keeps the 8 from the first clash, as nobody
  // touched it since, and the photos of both operators are still there.
  await expect(reading(earlier, 'gasDetectBefore', 0)).toHaveValue('CO 5 ppm')
  await expect(reading(earlier, 'gasDetectBefore', 1)).toHaveValue('CO 8 ppm')
  for (const table of ['nitrogen', 'ventAfter']) await expect(stored(earlier, table)).toHaveCount(1)
})
