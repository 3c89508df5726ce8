/*
 * Fills in work permits in their editors, saves them and follows them through the start of their
 * approval to the approvers. Small helpers find a row by its label and write, pick or tick in it;
 * `send` then hands the form in and answers the question that follows. Tests of lost, refused or
 * doubtful answers begin with `writeBlocking`, which leaves a complete form unsent so that faults
 * and watchers can be put in place first. They compare the requests that went out with what the
 * list shows. Approvers get pages of their own from the same `app` and find the permit by its
 * description, so each description has to tell its permit apart.
 */
import { idOf } from '../../sandbox/core/ids'
import { bodyTo, changeResult, expect, test, top, watchSent, type App, type Page } from '../support/app'
import { addPhoto, answer, at, card, press, row, said, submit, tap, write } from '../support/form'
import { approve, confirmAll, openTask, pickNow } from '../support/permit'

const special = (page: string) => `/subPages/specialWork/${page}`
/**
 * Matches by part of the name, so a fragment of a long measure is enough. It finds any switch in
 * the page on top, and also serves for 流程审批, which is no measure.
 */
const measure = (page: Page, words: string) => top(page).getByRole('switch', { name: words })
/**
 * The part of a row that opens a picker; tests also use it to see whether the picker is disabled.
 */
const field = (page: Page, label: string) => row(page, label).locator('.choose')

/**
 * Goes the way a user does, by the tile and the button of the list. It waits for 基本信息, so that
 * callers do not write into a form that is not there yet. `add` is the name of the button, which
 * differs for the gas firm.
 */
async function begin(app: App, tile: string, username: string, add = '新增') {
  const page = await app.open('/pages/dangerWork/middle', username)
  await top(page).getByRole('button', { name: tile }).click()
  await tap(page, add)
  await expect(top(page)).toContainText('基本信息')
  return page
}

/**
 * Writes the fields one after the other in the order of the keys, since each `write` acts on the
 * same page.
 */
async function fill(page: Page, words: Record<string, string>) {
  for (const [label, text] of Object.entries(words)) await write(page, label, text)
}

/**
 * For a choice of one: the tap on the option ends it, without a confirmation. `exact` keeps an
 * option from matching a longer one that contains it.
 */
async function pick(page: Page, label: string, option: string) {
  await field(page, label).click()
  await page.getByRole('option', { name: option, exact: true }).click()
}

/**
 * For a choice of several: the sheet stays open until it is confirmed. The pattern takes 确定 as
 * well as 确认, and leaves open what follows, such as a count.
 */
async function tick(page: Page, label: string, ...options: string[]) {
  await field(page, label).click()
  for (const name of options) await page.getByRole('option', { name, exact: true }).click()
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /^确[定认]/ })
    .click()
}

async function name(page: Page, label: string, person: string) {
  await field(page, label).click()
  // the head of the plant is not one of the applicant's own people
  if (label === '所在单位负责人') for (const button of ['全部用户', '搜索']) await tap(page, button)
  // Somebody who was chosen before is listed twice, first among the frequent ones. `last()` takes
  // the entry in the full list, and avoids the error Playwright raises when a click matches two
  // elements.
  await top(page).getByRole('radio').filter({ hasText: person }).last().click()
  await top(page).getByRole('button', { name: '确认' }).click()
  await expect(row(page, label)).toContainText(person)
}

/**
 * Where a form asks before it sends, the answer has to follow the submit. The analysis page is
 * left with `submit` alone.
 */
async function send(page: Page) {
  await submit(page)
  await answer(page)
}

test('hot work goes from its first field, with a gas analysis, to its approval by three people', async ({ app }) => {
  const page = await begin(app, '动火作业', '1002')
  await expect(row(page, '作业编号')).toContainText('FL-')
  // The number is cut out of the text of its row and kept, to prove later that the saved permit
  // carries the number its writer saw.
  const number = (await row(page, '作业编号').innerText()).match(/FL-[\d-]+/)![0]
  await send(page)
  await said(page, '请输入作业单位')
  await fill(page, { 作业单位: '检修公司', 作业地点: '出铁场', 作业内容: '铁沟盖板补焊', 动火人: '何志强 T4201' })
  await pick(page, '作业级别', '一级动火')
  await tick(page, '动火方式', '电焊', '气割')
  await name(page, '作业负责人', '周建国')

  await field(page, '关联作业').click()
  // Confirming with nothing chosen must be refused, and the picker must stay open for the search
  // that follows.
  await tap(page, '确认')
  await said(page, '请选择关联作业')
  // The blanks at both ends are there on purpose: the search still has to find the permit.
  await page.getByPlaceholder('输入搜索的关键词').last().fill(' 更换照明灯具 ')
  await tap(page, '搜索')
  // The `s` flag lets the dot run over line breaks, since the two texts may stand on different
  // lines of the card.
  await page
    .getByRole('article')
    .filter({ hasText: /更换照明灯具.*高处作业/s })
    .first()
    .click()
  await tap(page, '确认(1)')
  await expect(row(page, '关联作业')).toContainText(/[A-Z]+-\d{8}-\d+/)

  await field(page, '分析地点').click()
  await write(page, '分析地点', '铁沟东侧')
  await pickNow(page)
  await top(page).getByPlaceholder('请输入分析人').fill('吴敏')
  await top(page).getByPlaceholder('请输入含氧量').fill('20.8')
  await tap(page, '选择可燃气体')
  await page.getByRole('checkbox').first().click()
  await tap(page, '确认(1)')
  await top(page).getByPlaceholder('请输入数值').fill('0.08')
  await pickNow(page, 1)
  await top(page).getByPlaceholder('请输入分析部位').fill('沟底')
  // Since a gas was added there are two fields for an analyst, one for the oxygen and one for the
  // gas, and `last()` is the one of the gas.
  await top(page).getByPlaceholder('请输入分析人').last().fill('吴敏')
  await submit(page)
  await at(page, special('fireAddEdit'))
  await measure(page, '罐区内动火点').click()
  await top(page).getByRole('textbox', { name: '其他安全措施' }).fill('铁口停用')

  // Reloaded in the middle of the work: the analysis has to come back with the draft. Only a
  // combustible gas was entered, so no row for toxic gases may appear.
  await page.reload()
  await expect(row(page, '可燃气体参考标准')).toContainText('0.08')
  await expect(row(page, '有毒有害气体')).toHaveCount(0)
  await tick(page, '风险辩识', '火灾', '灼烫')
  await field(page, '监控设备').click()
  await page.getByRole('checkbox', { name: '1号防爆球机' }).click()
  await tap(page, '确认(1)')
  await name(page, '措施确认人', '赵海涛')

  // what is missing is shown, also in a card that was folded
  await top(page).getByText('人员配置').click()
  await send(page)
  await expect(page.getByRole('status').filter({ hasText: '请选择所在单位负责人' })).toBeInViewport()
  await name(page, '所在单位负责人', '陈立新')
  // The wait for the request starts before the form is sent. Started afterwards, it could miss a
  // request that had already left.
  const saving = bodyTo(page, 'addRecord')
  await send(page)
  const body = await saving
  // Options travel as their keys, joined by a comma: 电焊 and 气割 become `1,3`. The device travels by
  // its name.
  expect(body).toMatchObject({ licenseNo: number, company: 'tx', fireWay: '1,3', relEquipmentName: '1号防爆球机' })
  expect(body).toMatchObject({ measureVerifier: '1005', oxygenValue: '20.8', gasList: [{ value: '0.08' }] })
  // The 15 include the measure written by hand, which comes last and gets the words 其他安全措施： put
  // before it.
  expect(body.measures).toHaveLength(15)
  expect(body.measures.at(-1)).toMatchObject({ serial: 18, measure: '其他安全措施：铁口停用' })
  await expect(card(page, '铁沟盖板补焊')).toContainText('审批中')

  // The three act in turn, and each task is opened only after the step before it is finished:
  // first the measures are confirmed, then 1001 approves, then 1003.
  const confirmer = await openTask(app, '1005', '铁沟盖板补焊', special('processHandling'))
  await tap(confirmer, '措施确认')
  await confirmAll(confirmer)
  await at(confirmer, '/pages/activity/myWaitProcess')
  const officer = await openTask(app, '1001', '铁沟盖板补焊')
  await expect(top(officer)).toContainText('铁沟东侧')
  await approve(officer)
  await approve(await openTask(app, '1003', '铁沟盖板补焊'))
  // The approvals were given on other pages, so the writer's list is loaded again before its state
  // is read.
  await page.reload()
  await expect(card(page, '铁沟盖板补焊')).toContainText('已完成')

  // those who were named are offered first the next time
  await tap(page, '新增')
  await field(page, '措施确认人').click()
  // Twice: once offered as used before, and once in the list itself.
  await expect(top(page).getByRole('radio').filter({ hasText: '赵海涛' })).toHaveCount(2)
})

test('nobody is let into a confined space whose oxygen was not measured', async ({ app }) => {
  const page = await begin(app, '有限空间', '1002')
  await fill(page, { 受限名称: '重力除尘器', 介质名称: '高炉煤气', 作业内容: '清灰', 作业单位: '检修公司' })
  await name(page, '作业负责人', '周建国')
  await pick(page, '作业级别', '车间级')
  await tick(page, '风险识别', '中毒和窒息')
  // After this click the form has no row for somebody who confirms the measures, so only the
  // responsible head is left to be named.
  await measure(page, '流程审批').click()
  await expect(row(page, '措施确认人')).toHaveCount(0)
  await name(page, '所在单位负责人', '陈立新')
  // The editor and the analysis page both hold the permit back: without any analysis the editor
  // refuses to send it, and an analysis without oxygen cannot be handed in.
  await send(page)
  await said(page, '请选择分析地点')

  await field(page, '分析地点').click()
  await write(page, '分析地点', '人孔内1米')
  await pickNow(page)
  await top(page).getByPlaceholder('请输入分析人').fill('吴敏')
  await submit(page)
  await said(page, '请输入含氧量')
  await top(page).getByPlaceholder('请输入含氧量').fill('20.6')
  await submit(page)
  await at(page, special('limitAddEdit'))
  await send(page)
  await expect(card(page, '重力除尘器')).toContainText('审批中')
})

test('a running permit is changed only where nobody signed, and never without its measures', async ({ app }) => {
  const id = idOf('permit high tx working')
  // Ordered before the page opens, so the form comes up without its measures.
  app.sandbox.injectFault('GET /dw/measureList/getMeasureList', 'lost')
  const page = await app.open(`${special('highAddEdit')}?id=${id}&disabled=true`, '1002')
  const again = top(page).getByRole('button', { name: '网络请求失败' })
  await expect(again).toBeVisible()
  // Sending now would store the permit without measures that it already has, so the form must
  // refuse until the list has been loaded by the button.
  await submit(page)
  await said(page, '数据尚未加载完成')
  await again.click()

  // The height of a running permit is plain text without a box, while the pickers stay visible but
  // disabled.
  await expect(row(page, '作业高度')).toContainText('4.5米')
  await expect(row(page, '作业高度').getByRole('textbox')).toHaveCount(0)
  for (const label of ['作业级别', '作业负责人', '所在单位负责人']) await expect(field(page, label)).toBeDisabled()
  await top(page).getByText('安全措施', { exact: true }).click()
  await expect(measure(page, '作业人员已按规定佩戴')).toBeChecked()
  await expect(measure(page, '作业人员已按规定佩戴')).toBeDisabled()
  // Counted before the change, and compared with the measures in the request below: the edit has
  // to send back as many as were on.
  const on = await top(page).getByRole('switch', { checked: true }).count()

  await write(page, '作业地点', '热风炉三层平台')
  await page.reload()
  await expect(row(page, '作业地点').getByRole('textbox')).toHaveValue('热风炉三层平台')
  const saving = bodyTo(page, 'editRecord')
  await send(page)
  expect((await saving).measures).toHaveLength(on)
  await said(page, '提交成功')
  // The change must not lead the permit back into its approval: the list has the new place and
  // still says 已完成.
  const list = await app.open('/pages/dangerWork/highWorkList', '1002')
  await expect(card(list, '热风炉三层平台')).toContainText('已完成')
})

test('hot work of the gas firm is written, started, given its measures, approved, and then only read', async ({
  app,
}) => {
  const about = '液氧泵底座切割'
  // The answer with the department is held back until `release()`. The writer fills in other
  // fields meanwhile, and these must survive its late arrival.
  app.sandbox.injectFault('GET /dw/fireLicense/getFireLicenseInit', 'held')
  const writer = await begin(app, '动火作业', '1011', '新增 (气体)')
  await expect(top(writer).getByPlaceholder('正在获取部门')).toBeVisible()
  await fill(writer, { 作业内容: about, 动火地点: '空分车间', '作业单位：': '检修公司', 动火人: '马俊 T4202' })
  app.sandbox.release()
  await expect(row(writer, '申请单位').getByRole('textbox')).toHaveValue(/气体公司/)
  await send(writer)
  await said(writer, '表单验证失败，请检查')
  await said(writer, '请选择动火作业级别')
  await pick(writer, '作业级别', '二级动火')
  await tick(writer, '动火方式', '气割')
  await tick(writer, '风险辨识', '火灾')
  await name(writer, '作业单位负责人', '沈雪')
  // This form starts with no measure on; they are added later, one by the writer and one by an
  // approver.
  await expect(top(writer).getByRole('switch', { checked: true })).toHaveCount(0)
  const byHand = top(writer).getByRole('textbox', { name: '其他安全措施' })
  await byHand.fill('先排空液氧')
  // Text written by hand would not be listed on this permit, and the form says so. It is cleared
  // again before sending.
  await expect(top(writer)).toContainText('这条措施不会列入作业票')
  await byHand.clear()
  await send(writer)
  // Saving does not start the approval here: the permit waits as 待提交 until 发起流程 is pressed in the
  // list.
  await expect(card(writer, about)).toContainText('待提交')

  await card(writer, about).click()
  await measure(writer, '割焊作业采取间歇作业').click()
  await send(writer)
  await at(writer, '/pages/dangerWork/fireLicenseList')
  await press(writer, about, '发起流程')
  await expect(card(writer, about)).toContainText('审批中')

  const officer = await openTask(app, '1001', about)
  await expect(top(officer)).toContainText(/动火方式：\s*气割/)
  // The officer's measure is saved by a button of its own, and before he approves, since his task
  // is over after that.
  await measure(officer, '现场配备足量').click()
  await tap(officer, '保存安全措施')
  await said(officer, '保存成功')
  await approve(officer)
  await approve(await openTask(app, '1003', about))

  await writer.reload()
  await expect(card(writer, about)).toContainText('已完成')
  await card(writer, about).click()
  // One measure switched on by the writer and one by the officer make 2.
  await expect(top(writer).getByRole('switch', { checked: true })).toHaveCount(2)
  await expect(row(writer, '动火地点')).toContainText('空分车间')
  // Nothing to type in, no button in the footer and no enabled button in a group: a finished
  // permit can only be read.
  await expect(top(writer).locator('input, textarea, footer button, [role=group] button:enabled')).toHaveCount(0)
})

test('a stored measure that the list lacks is shown and sent back, by the editor and by the approver', async ({
  app,
}) => {
  const unlisted = { id: 'M', serial: 31, measure: '液氧管道已排空复温', other: 0 }
  // Takes the real answer and adds one stored measure to it. The page has already loaded its list
  // by then, so it is reloaded to get the changed one. The measure has to be shown as on, and
  // cannot be switched off.
  async function storeIt(page: Page) {
    await page.route('**/getMeasureList*', async (route) => {
      const stored = await (await route.fetch()).json()
      await route.fulfill({ json: { ...stored, result: [...stored.result, unlisted] } })
    })
    await page.reload()
    await expect(measure(page, unlisted.measure)).toBeChecked()
    await expect(measure(page, unlisted.measure)).toBeDisabled()
  }

  const writer = await app.open(`/subPages/dangerWorkPermit/highPermit?id=${idOf('permit high kb written')}`, '1002')
  await storeIt(writer)
  const edited = bodyTo(writer, 'editRecord')
  await send(writer)
  // After the first three measures exactly this one must follow, with its id, serial and other
  // fields unchanged.
  expect((await edited).measures.slice(3)).toEqual([unlisted])
  // The body must not carry a field named `unlisted`. The promise can be awaited twice, as it
  // keeps its value.
  expect(await edited).not.toHaveProperty('unlisted')

  const officer = await openTask(app, '1001', '转炉炉前平台 · 护栏立柱更换')
  await storeIt(officer)
  await measure(officer, '割焊作业采取间歇作业').click()
  const set = bodyTo(officer, 'editRecord')
  await tap(officer, '保存安全措施')
  // Here two measures come before it, among them what the officer has just switched on, and the
  // stored one is again sent back as it was.
  expect((await set).measures.slice(2)).toEqual([unlisted])
})

/**
 * Leaves a complete form that has not been sent, so that a test can order its faults first. The
 * username decides who counts as the writer when the owner of a number is compared.
 */
async function writeBlocking(app: App, username = '1002') {
  const page = await begin(app, '断路作业', username)
  await fill(page, { 作业单位: '检修公司', 相关单位: '运输部', 断路原因: '铁水线道口翻修', 相关说明: '封闭北侧车道' })
  await name(page, '作业负责人', '周建国')
  await tick(page, '风险识别', '车辆伤害')
  await measure(page, '流程审批').click()
  await name(page, '所在单位负责人', '陈立新')
  return page
}

test('a permit whose approval does not start is saved once, and its writer is told how to go on', async ({ app }) => {
  const page = await writeBlocking(app)
  await addPhoto(page)
  // Two faults that strike one after the other: the first attempt fails at the start of the
  // approval, the retry gets past it and fails at the first task, and 发起流程 in the list then
  // finishes the rest.
  app.sandbox.injectFault('POST /act/process/extActProcess/startMutilProcess', 'lost')
  app.sandbox.injectFault('POST /dw/roadBlocking/autoCompleteTask/tx', 'lost')
  const saving = bodyTo(page, 'addRecord')
  await send(page)
  expect((await saving).file).toContain('/group1/korvane')
  await expect(page.getByRole('alertdialog')).toContainText(/作业票已保存，但尚未进入审批.*网络错误.*发起流程/s)
  await at(page, '/pages/dangerWork/roadBlockList')
  await answer(page, '重试')
  await expect(page.getByRole('alertdialog')).toContainText('流程已发起')
  await answer(page, '稍后')
  await press(page, '铁水线道口翻修', '发起流程')
  await said(page, '提交成功')
  // One card after three attempts: none of them saved the permit again.
  await expect(card(page, '铁水线道口翻修')).toHaveCount(1)
  await expect(top(await openTask(app, '1001', '铁水线道口翻修'))).toContainText('封闭北侧车道')
})

test('a permit that is saved without its id being told is not left to seem on its way', async ({ app }) => {
  const page = await writeBlocking(app)
  // The save does reach the back end; only the id is taken out of its answer. Without an id the
  // editor cannot start the approval, so the writer is sent to the list, where it can be started.
  await page.route('**/addRecord', async (route) => {
    await route.fulfill({ json: { ...(await (await route.fetch()).json()), result: null } })
  })
  await send(page)
  await expect(page.getByRole('alertdialog')).toContainText(/尚未进入审批.*发起流程/s)
  await answer(page)
  await press(page, '铁水线道口翻修', '发起流程')
  await expect(card(page, '铁水线道口翻修')).toContainText('审批中')
})

test('a save whose answer is lost is found by its number, also after a reload', async ({ app }) => {
  const page = await writeBlocking(app)
  const saves = watchSent(page, '/dw/roadBlocking/addRecord')
  // The save arrives but its answer does not, and the search for its number is lost as well. The
  // form therefore cannot tell, and must say so.
  app.sandbox.injectFault('POST /dw/roadBlocking/addRecord', 'noResponse')
  app.sandbox.injectFault('GET /dw/roadBlocking/list', 'lost')
  await send(page)
  await said(page, '不能确定是否已提交')
  await page.reload()
  await send(page)
  await expect(card(page, '铁水线道口翻修')).toContainText('审批中')
  await expect(card(page, '铁水线道口翻修')).toHaveCount(1)
  // The watcher stays with the page through the reload. The second send finds the permit by its
  // number and sends no second save.
  expect(saves).toHaveLength(1)
})

test('a save without an answer is not told as failed where the list does not say whose permit has its number', async ({
  app,
}) => {
  const page = await writeBlocking(app)
  // The number is found, but without its writer. The form cannot know whether the permit is its
  // own, so it may only say that it has possibly been saved.
  await changeResult(page, /roadBlocking\/list\?/, ({ records }) => ({
    records: records.map((permit: object) => ({ ...permit, createBy: null })),
  }))
  app.sandbox.injectFault('POST /dw/roadBlocking/addRecord', 'noResponse')
  await send(page)
  await expect(page.getByRole('alertdialog')).toContainText('作业票可能已经保存')
})

test('a number that somebody else has taken meanwhile is replaced', async ({ app }) => {
  const page = await writeBlocking(app)
  const saves = watchSent(page, '/dw/roadBlocking/addRecord')
  const refusal = { success: false, message: '该作业编号已存在' }
  await page.route('**/roadBlocking/addRecord', (route) => route.fulfill({ json: refusal }), { times: 1 })
  // The function runs when the list is asked, after the refused save, so `saves[0]` exists by
  // then. The list gives that number to 1003, while the writer is 1002.
  await changeResult(page, /roadBlocking\/list\?/, () => ({ records: [{ ...saves[0], createBy: '1003' }] }))
  await send(page)
  await said(page, '作业编号已被他人使用')
  await send(page)
  await expect(card(page, '铁水线道口翻修')).toContainText('审批中')
  expect(saves[1].licenseNo).not.toBe(saves[0].licenseNo)
})

test('a refused permit keeps its number where nobody else is known to have it', async ({ app }) => {
  const page = await writeBlocking(app)
  const saves = watchSent(page, '/dw/roadBlocking/addRecord')
  // Three refusals: nobody has the number, the writer has it himself, or its owner is unknown. The
  // rest element turns a missing owner into an empty list of records, and `null` into one record
  // without an owner.
  const owners: [message: string, owner?: string | null][] = [['系统繁忙'], ['编号已存在', '1002'], ['编号重复', null]]
  for (const [message, ...owner] of owners) {
    // Each route answers once only, so the fourth send gets through to the back end.
    await page.route('**/addRecord', (route) => route.fulfill({ json: { success: false, message } }), { times: 1 })
    await changeResult(page, /roadBlocking\/list\?/, () => ({
      records: owner.map((createBy) => Object.assign({}, saves[0], { createBy })),
    }))
    await send(page)
    await said(page, message)
  }
  await send(page)
  await expect(card(page, '铁水线道口翻修')).toContainText('审批中')
  // Three refused saves and the one that succeeds make 4, all with the first number.
  expect(saves.map(({ licenseNo }) => licenseNo)).toEqual(Array(4).fill(saves[0].licenseNo))
})

const START = '/act/process/extActProcess/startMutilProcess'
const FIRST_TASK = '/dw/roadBlocking/autoCompleteTask/tx'

test('a start and a first task whose answers are lost are looked up, and neither goes twice', async ({ app }) => {
  const page = await writeBlocking(app, '1003')
  const [starts, firstTasks] = [watchSent(page, START), watchSent(page, FIRST_TASK)]
  // Both requests take effect without an answer. The app has to look up what became of them: a
  // second start would give the permit a second approval.
  for (const address of [START, FIRST_TASK]) app.sandbox.injectFault(`POST ${address}`, 'noResponse')
  await send(page)
  await expect(card(page, '铁水线道口翻修')).toContainText('审批中')
  await openTask(app, '1001', '铁水线道口翻修')
  expect([starts.length, firstTasks.length]).toEqual([1, 1])
  await expect(page.getByRole('alertdialog')).toHaveCount(0)
})

test('a permit gets one approval, through a reload during its start and any number of refusals', async ({ app }) => {
  const page = await writeBlocking(app)
  const [starts, firstTasks] = [watchSent(page, START), watchSent(page, FIRST_TASK)]
  // The executor of a promise runs at once, so `arrive` is set before it is used; the `!` tells
  // the compiler so.
  let arrive!: () => void
  const arrived = new Promise<void>((resolve) => (arrive = resolve))
  // The request is passed on to the back end, but the route is never fulfilled: the approval has
  // started while the page still waits. The reload comes only after `arrived`, so that it cannot
  // overtake the start.
  await page.route(`**${START}`, (route) => route.fetch().then(arrive), { times: 1 })
  await page.route(`**${FIRST_TASK}`, (route) => route.fulfill({ json: { success: false, message: '系统繁忙' } }), {
    times: 2,
  })
  await send(page)
  await arrived
  await page.reload()

  const dialog = page.getByRole('alertdialog')
  await expect(dialog).toContainText('上次提交被中断')
  // Each retry must send the first task once more and leave the start alone. The first two are
  // refused by the route, the third gets through.
  for (const tries of [1, 2]) {
    await answer(page, '重试')
    await expect.poll(() => firstTasks.length).toBe(tries)
    await expect(dialog).toContainText(/已进入审批，但尚未提交给审批人.*系统繁忙/s)
  }
  await answer(page, '重试')
  await said(page, '提交成功')
  await openTask(app, '1001', '铁水线道口翻修')
  expect(starts).toHaveLength(1)
  // All three requests for the first task are alike: the retries go on with the same approval
  // instead of another one.
  expect(firstTasks).toEqual([firstTasks[0], firstTasks[0], firstTasks[0]])
})
