/*
 * Covers data that comes in an unusual shape, late or not at all, while the app still has to show
 * and send what is stored. The tests alter or cut a single reply, then read the screen or the body
 * of the next request. An alteration has to be in place before the page or tap that asks for the
 * data. For the permit editors, save joins the submission, its dialog and the body that went out.
 */
import { idOf } from '../../sandbox/core/ids'
import { bodyTo, changeResult, expect, test, top, type Page } from '../support/app'
import { addPhoto, answer, at, card, photo, row, said, submit, tab, tap, tile, write } from '../support/form'

const special = (page: string) => `/subPages/specialWork/${page}`

async function save(page: Page) {
  // Listening has to begin before the submission, or the request could pass unseen. The promise is
  // returned without await, yet the async function unwraps it, so callers receive the body itself.
  const saving = bodyTo(page, 'Record')
  await submit(page)
  await answer(page)
  return saving
}

test('an editor shows and sends the permit as it is now, with codes that its lists lack', async ({ app }) => {
  const page = await app.visit('1002')
  // the list's row is older than the permit
  await changeResult(page, /highWork\/getList/, (list) => ({
    ...list,
    records: [
      { id: idOf('permit high kb written'), company: 'kb', bpmStatus: '1', createBy: '1002', workContent: '旧内容' },
    ],
  }))
  // These values are in the permit but not in the list's row, so an editor filled from the row
  // would show and send none of them.
  const now = { otherMeasure: '审批人所写', dangerHighLevel: '9', riskIdent: '触电, 大风' }
  await changeResult(page, /highWork\/queryById/, (permit) => ({ ...permit, ...now }))
  await page.goto(`${app.origin}/#/pages/dangerWork/highWorkList`)
  await card(page, '旧内容').click()
  await expect(top(page).getByRole('textbox', { name: '其他安全措施' })).toHaveValue('审批人所写')
  await expect(top(page).locator('[data-field=dangerHighLevel]')).toContainText('未知（代码 9）')
  await top(page).locator('[data-field=riskIdent] .choose').click()
  for (const name of ['坍塌', '火灾']) await page.getByRole('option', { name }).click()
  await tap(page, '确定')
  // The level without a label goes back unchanged as '9'. The risks arrive as '触电, 大风' and gain
  // two picks: the space is dropped, the order is kept, and '触电,大风,坍塌,火灾' is sent.
  expect(await save(page)).toMatchObject({ ...now, riskIdent: '触电,大风,坍塌,火灾' })
})

test('a new permit is not sent before its number has come', async ({ app }) => {
  const page = await app.visit('1011')
  // Matches addresses that contain getInit or end in Init, and makes them fail as a broken
  // connection would.
  await page.route(/getInit|Init$/, (route) => route.abort())
  await page.goto(`${app.origin}/#/subPages/dangerWorkPermit/blockPermit`)
  await expect(top(page)).toContainText('未能获取')
  // Fills the text boxes on the lines whose label holds an i element, so that the number is what
  // the submission lacks.
  for (const box of await top(page).locator('.line:has(.label i)').getByRole('textbox').all()) await box.fill('道口')
  await top(page).locator('[data-field=result] .choose').click()
  await page.getByRole('option', { name: '车辆伤害' }).click()
  await tap(page, '确定')
  await submit(page)
  await answer(page)
  await said(page, '未能获取作业编号')
  await page.unroute(/getInit|Init$/)
  // The same form is submitted again without a reload, so the number has to be fetched at this
  // point. It must end like -20260310-001: eight digits, then three.
  expect((await save(page)).licenseNo).toMatch(/-\d{8}-\d{3}$/)
})

// Runs once with no type and once with '99', written over the type of each listed task. Both have
// to end at 日常检查.
for (const checkType of [null, '99']) {
  test(`a report from a check of the type ${checkType} starts at the first type`, async ({ app }) => {
    const page = await app.visit('1002')
    await changeResult(page, /customCheckTask\/listForApp/, (list) => ({
      ...list,
      records: list.records.map((task: object) => Object.assign(task, { checkType })),
    }))
    await page.goto(`${app.origin}/#/pages/customCheckTask/checkTaskList`)
    await card(page, '包保责任人履职检查').click()
    await tap(page, '隐患提报 >>')
    await expect(row(page, '检查类型')).toContainText('日常检查')
  })
}

test('a briefing can be signed without the signatures of the others', async ({ app }) => {
  // Loses the list of the others' signatures as the page opens. The user's own row has to appear
  // all the same, and the retry succeeds because the fault is spent by then.
  app.sandbox.injectFault('GET /dw/acceptBriefingRecord/list', 'lost')
  const query = `id=${idOf('permit high tx working')}&workType=1&accept=true`
  const page = await app.open(`${special('acceptSafetyBriefing')}?${query}`, '1006')
  await expect(row(page, '接受安全交底签名')).toBeVisible()
  await tap(page, '获取接受安全交底数据失败，点击重试')
  await expect(top(page)).not.toContainText('数据失败')
})

test('a quality task is handled without the name of its node', async ({ app }) => {
  const page = await app.open('/pages/quality/middle', '1003')
  // This route is not lifted again, so the task has to be judged and submitted while the name of
  // its node stays unknown.
  await page.route(/getProcessTaskTransInfo/, (route) => route.abort())
  await tile(page, '待办').click()
  await card(page, '耐材堆放').click()
  await expect(top(page)).toContainText('未能获取')
  await top(page).getByRole('radio', { name: '废除' }).click()
  await write(page, '废除原因', '已自行清理')
  await tap(page, '确认提交')
  await answer(page)
  await at(page, '/pages/quality/myWaitTask')
})

test('the records of a place are reached without the place, and a file name may hold a comma', async ({ app }) => {
  app.sandbox.injectFault('GET /dc/placeEquipment/getInfoById', 'lost')
  const page = await app.visit('1006')
  // One entry with a comma in its name. Splitting at commas would give two list items, while the
  // expectation below allows exactly one.
  await changeResult(page, /getRiskInfFileById/, () => ({ fileList: ['/group1/korvane/1,2号炉.pdf'] }))
  await page.goto(`${app.origin}/#/pages/checkTask/scanCodeTaskDetail?id=200101`)
  await expect(top(page).locator('.files li')).toHaveText([/1,2号炉\.pdf/])
  await tap(page, '排查记录>>')
  await at(page, '/pages/checkTask/checkRecordList')
})

test('while one item waits for a photo, the others take no tap that would be dropped', async ({ app }) => {
  const page = await app.open('/pages/customCheckTask/checkTaskList', '1001')
  await card(page, '重大危险源季度专项检查').click()
  // The Promise constructor runs its callback at once and so replaces the empty function. The
  // upload then hangs until release() is called, which leaves time to look at the buttons.
  let release = () => {}
  const released = new Promise<void>((resolve) => (release = resolve))
  await page.route(/upload$/, (route) => released.then(() => route.continue()))
  await addPhoto(page)
  // Awaited only after release(), since the confirmation has to carry the photo's path and so
  // cannot leave before the upload is done.
  const sent = bodyTo(page, 'specialSign')
  await tap(card(page, '安全阀'), '排查确认')
  await expect(top(page).getByRole('button', { name: '排查确认', exact: true, disabled: false })).toHaveCount(0)
  release()
  expect((await sent).scenePic).toContain('/group1/korvane')
})

test('gas analyses that come as a plain list are shown', async ({ app }) => {
  const page = await app.visit('1003')
  // A bare array stands where other lists have an object with records. The id is made up, so the
  // request for its details is answered here too.
  await changeResult(page, /gasAnalysisRecord\/list\?/, () => [{ id: 'A', analysisPlace: '人孔内' }])
  await page.route(/listGasAnalysisRecordDtl/, (route) => route.fulfill({ json: { success: true, result: [] } }))
  await page.goto(`${app.origin}/#${special('limitDetail')}?id=${idOf('permit limit tx written')}`)
  await tab(page, 'JSA分析')
  await expect(top(page)).toContainText('人孔内')
})

test('the films of a permit are played from where its other files lie', async ({ app }) => {
  const page = await app.visit('1002')
  // Two films in one comma-separated field. The first is a path on the server and has to gain
  // /sys/common/static, the second is a full address and has to stay as it is.
  const measureFile = '/group1/a.mp4,https://films.test/b.mp4'
  await changeResult(page, /highWork\/queryById/, (permit) => ({ ...permit, measureFile }))
  // The handler neither answers nor continues, so the request stays open and no film is fetched.
  // Only the src counts.
  await page.route(/\.mp4$/, () => {})
  for (const [name, src] of Object.entries({
    a: /\/sys\/common\/static\/group1\/a\.mp4$/,
    b: /^https:\/\/films\.test\/b/,
  })) {
    // The name stands before the hash, so each round loads a new document instead of changing the
    // hash, and no video is left from the round before.
    await page.goto(`${app.origin}/?${name}#/pages/applyform/highWork?id=${idOf('permit high kb written')}`)
    await tap(page, new RegExp(`${name}.mp4`))
    await expect(page.locator('video')).toHaveAttribute('src', src)
  }
})

test('a card that was read is registered also where the answer does not say where its photo lies', async ({ app }) => {
  const page = await app.open('/pages/user/register')
  // The answer holds the name and the number but no path of the photo, so frontPic has to go out
  // as an empty string rather than stop the registration.
  await changeResult(page, /user\/ocr/, () => ({ name: '杨帆', idCard: '420106199003150011' }))
  const chooser = page.waitForEvent('filechooser')
  await top(page).getByRole('button', { name: '正面/正页' }).click()
  await (await chooser).setFiles(photo)
  await expect(row(page, '证件姓名').getByRole('textbox')).toHaveValue('杨帆')
  const sent = bodyTo(page, 'user/register')
  await submit(page)
  expect(await sent).toMatchObject({ name: '杨帆', frontPic: '' })
})

test('a report type shows its text, else its label, else its value', async ({ app }) => {
  const page = await app.visit()
  // Each entry stands for one step of the fallback. The first has a text and a title and shows the
  // text, the second has only a label, and the third shows its value, 3.
  const types = [{ value: '1', text: '违章作业', title: '其他' }, { value: '2', label: '违章指挥' }, { value: '3' }]
  await changeResult(page, /report_type/, () => types)
  await page.goto(`${app.origin}/#/pages/supervise/violateReportQrCode`)
  await top(page).getByRole('button', { name: '请选择举报类型' }).click()
  await expect(page.getByRole('option')).toHaveText(['违章作业', '违章指挥', '3'])
})
