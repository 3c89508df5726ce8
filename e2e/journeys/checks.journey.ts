/*
 * Follows the people who check equipment, hazards, duties and meetings, from a scanned code or a
 * task list to the confirmed result. The helpers scan, sign and finishReport cover the steps that
 * several journeys share. Many tests break a reply, through the sandbox or a route, just before
 * the tap it concerns, then compare the message with what the list shows or what was sent. Tasks
 * depend on the day, so the hour is fixed for all tests, and one of them moves the clock on by a
 * day.
 */
import { readFile } from 'node:fs/promises'
import { idOf } from '../../sandbox/core/ids'
import { bodyTo, expect, test, top, watchSent, type Page } from '../support/app'
import { holdUp } from '../support/codes'
import { addPhoto, at, card, draw, row, said, submit, tab, tap, tile, write } from '../support/form'

// a task belongs to its day
test.use({ hour: 10 })

const HOME = '/pages/index/index'
const TASK = '/pages/checkTask/scanCodeTask'
const HAZARD = '/pages/checkTask/scanCodeMajorHazard'

/**
 * The first-level heading carries the counts of a list, as in 排查任务(12/12).
 */
const title = (page: Page) => top(page).getByRole('heading', { level: 1 })

async function scan(page: Page, code: string, button = '扫码') {
  // The code is held up before the tap, so that it is there when the scanner opens.
  await holdUp(page, code)
  await tap(page, button)
}

async function sign(page: Page) {
  // The place to sign has to be open already, so callers first tap the button that leads to it.
  await draw(page)
  await tap(page, '使用签名')
}

async function finishReport(page: Page) {
  // Fills only what a report does not bring along from the check. The description and the
  // equipment are there already, as the first journey shows.
  await write(page, '整改要求', '立即整改')
  await addPhoto(page)
  await row(page, '操作类型').getByText('自查自改').click()
  await submit(page)
}

test('a code is scanned, one item is in order, the next is reported, and both count as checked', async ({ app }) => {
  const page = await app.open(HOME, '1002')
  // Granted before the first scan: the camera for the code, and the position, which the second
  // user later reads as 排查位置.
  await page.context().grantPermissions(['camera', 'geolocation'])
  await page.context().setGeolocation({ latitude: 30.62, longitude: 114.45 })
  await tile(page, '岗位点检').click()
  await expect(card(page, '2号助燃风机')).toContainText('待排查(3)')
  await scan(page, '200101', '扫一扫')
  await at(page, TASK)
  await expect(card(page, '急停按钮')).toContainText(/热风炉工.*1次\/2周/)

  // 否 means that nothing is abnormal, but even this answer is refused without a photo of the
  // scene.
  await tap(card(page, '轴承温度'), '否')
  await said(page, '请上传现场照片')
  // the answer waits for a photo that is on its way
  app.sandbox.injectFault('POST /sys/upload/upload', 'held')
  await addPhoto(page)
  // Tapped while the upload is still held. The item is confirmed after the release without a
  // second tap, so the answer has to be remembered.
  await tap(card(page, '轴承温度'), '否')
  app.sandbox.release()
  await expect(card(page, '轴承温度')).toContainText('已确认')

  // 取消 has to leave the item unanswered, so that the same button can be tapped again. 继续 then
  // leads to the report.
  await tap(card(page, '联轴器防护罩'), '是')
  await tap(page, '取消')
  await tap(card(page, '联轴器防护罩'), '是')
  await tap(page, '继续')
  await expect(row(page, '隐患描述').getByRole('textbox')).toHaveValue('防护罩缺失或松动')
  await expect(row(page, '设备设施').getByRole('textbox')).toHaveValue('2号助燃风机')
  await finishReport(page)
  await at(page, TASK)
  // Two of the three items are done, one by 否 and one by its report. The third is still open, and
  // the photo is used up.
  await expect(top(page).getByText('已确认')).toHaveCount(2)
  await expect(card(page, '急停按钮').getByRole('button', { name: '否' })).toBeVisible()
  await expect(row(page, '现场照片').locator('img')).toHaveCount(0)
  // A single step back reaches the equipment list, so neither the scanner nor the report may stay
  // in the history.
  await page.goBack()
  await at(page, '/pages/checkTask/myCheckEquipmentList')

  // who has no task there sees what was done, where, and the photo
  const other = await app.open(HOME, '1006')
  await scan(other, '200101')
  await at(other, '/pages/checkTask/scanCodeTaskDetail')
  await expect(card(other, '联轴器防护罩')).toContainText(/已排查.*周建国.*排查位置：武汉市青山区.*现场照片/)
  await tap(other, '排查记录>>')
  await card(other, '白班').first().click()
  await expect(card(other, '轴承温度')).toContainText(/已排查.*周建国/)
})

test('an abnormal item whose answer is lost still leads to its report', async ({ app }) => {
  // this tenant takes no photo, and this phone tells no place
  const page = await app.open(`${TASK}?id=100302`, '1011')
  app.sandbox.injectFault('POST /dc/checkTask/checkTask', 'lost')
  await tap(card(page, '阀门与法兰'), '否')
  await said(page, '未提交成功')

  // Unlike 'lost', this fault lets the check reach the sandbox and withholds only the answer. The
  // app therefore cannot call it unsent and goes on to the report.
  app.sandbox.injectFault('POST /dc/checkTask/checkTask', 'noResponse')
  const sent = bodyTo(page, '/checkTask/checkTask')
  await tap(card(page, '阀门与法兰'), '是')
  await tap(page, '继续')
  // The check is sent even without a photo or a position: scenePic is empty and location tells of
  // the failure. That failure text must not land in the report's own place field.
  expect(await sent).toMatchObject({ scenePic: '', location: expect.stringMatching(/^定位失败:.*-/) })
  await expect(row(page, '隐患描述').getByRole('textbox')).toHaveValue('阀门沾染油脂')
  await expect(row(page, '具体位置').getByRole('textbox')).toHaveValue('')
})

test('an abnormal item that turns out to have arrived leads to its report, also after a reload', async ({ app }) => {
  const page = await app.open(`${TASK}?id=100302`, '1011')
  const sent = watchSent(page, '/checkTask/checkTask')
  await tap(card(page, '阀门与法兰'), '是')
  // The second fault takes away the list that would tell whether the check arrived, so the app
  // stays undecided and disables the answer. After the reload the list is there and the report
  // opens by itself, with one request sent in all.
  app.sandbox.injectFault('POST /dc/checkTask/checkTask', 'noResponse')
  app.sandbox.injectFault('GET /dc/placeEquipment/getTaskList', 'lost')
  await tap(page, '继续')
  await said(page, '不能确定是否已提交')
  await expect(card(page, '阀门与法兰').getByRole('button', { name: '否' })).toBeDisabled()
  await page.reload()
  await expect(row(page, '隐患描述').getByRole('textbox')).toHaveValue('阀门沾染油脂')
  expect(sent).toHaveLength(1)
})

test('"一键排查" without answers counts what the list shows afterwards', async ({ app }) => {
  const page = await app.open(`${HAZARD}?hazardNumber=MH-001`, '1004')
  const sent = watchSent(page, '/checkTask/checkTask')
  await tap(page, '确认')
  await addPhoto(page)
  // The fault covers three requests, one for each item. None brings an answer, so 3/3 can come
  // only from reading the list again.
  app.sandbox.injectFault('POST /dc/checkTask/checkTask', 'noResponse', 3)
  await tap(page, '一键排查')
  await tap(page, '继续')
  await said(page, '已确认 3/3')
  expect(sent).toHaveLength(3)
})

test('a mark of the phone’s own ends with the next load', async ({ app }) => {
  // The routes report success while the sandbox stores nothing. A mark set on the phone alone
  // therefore has to give way to the stored state, and the buttons come back.
  const takenInVain = { json: { success: true, result: '排查成功' } }
  const place = await app.open(`${TASK}?id=100302`, '1011')
  await place.route('**/checkTask/checkTask', (route) => route.fulfill(takenInVain))
  await tap(card(place, '阀门与法兰'), '否')
  await said(place, '排查成功')
  await expect(card(place, '阀门与法兰').getByRole('button', { name: '否' })).toBeEnabled()

  const special = await app.open('/pages/customCheckTask/checkTaskList', '1001')
  await card(special, '重大危险源季度专项检查').click()
  await special.route('**/specialSignAll', (route) => route.fulfill(takenInVain))
  await tap(special, '一键排查确认')
  await said(special, '排查成功')
  await expect(top(special).getByRole('button', { name: '排查确认', exact: true })).toHaveCount(3)
})

test('a scene photo outlasts a reload, but not its page', async ({ app }) => {
  const page = await app.open(HOME, '1002')
  const photos = row(page, '现场照片').locator('img')
  await scan(page, '200101')
  await at(page, TASK)
  await addPhoto(page)
  await tap(card(page, '轴承温度'), '否')
  await said(page, '排查成功')
  await page.reload()
  await expect(photos).toHaveCount(1)

  // this time it closes without having been drawn again
  await tap(page, '排查记录>>')
  await at(page, '/pages/checkTask/checkRecordList')
  await page.reload()
  await at(page, '/pages/checkTask/checkRecordList')
  // Jumps over the page of the place straight to the home page. Since the reload, that page was
  // just an entry in the history, so its photo has to be dropped without it being shown.
  await page.evaluate(() => history.go(-2))
  await at(page, HOME)
  await scan(page, '200101')
  // Waiting for the row first keeps the zero below from passing on a page that is still empty.
  await expect(row(page, '现场照片')).toBeVisible()
  await expect(photos).toHaveCount(0)
})

test('the film of a place plays, and its attachment is saved', async ({ app }) => {
  const page = await app.open('/pages/checkTask/scanCodeTaskDetail?id=200101', '1006')
  const film = top(page).locator('video')
  await film.evaluate((video: HTMLVideoElement) => video.play())
  // A time above zero proves that the film really runs, which a video element with a source alone
  // would not.
  await expect.poll(() => film.evaluate((video: HTMLVideoElement) => video.currentTime)).toBeGreaterThan(0)
  const saved = page.waitForEvent('download')
  await top(page).getByRole('button', { name: '点击文件可下载' }).click()
  expect(await readFile(await (await saved).path(), 'utf8')).toContain('防护罩齐全')
})

test('tasks are confirmed several at a time or one by one, and the counts follow', async ({ app }) => {
  const page = await app.open(HOME, '1002')
  await tile(page, '排查任务').click()
  // The title gives the open tasks out of all, so confirming the single task of the 旬 tab turns
  // 12/12 into 11/12.
  await expect(title(page)).toHaveText('排查任务(12/12)')
  await top(page).getByRole('tab', { name: '旬' }).click()
  await expect(top(page).getByRole('article')).toHaveText([/热风管道外壳/])
  await tap(page, '全选')
  await tap(page, '排查确认')
  await expect(title(page)).toHaveText('排查任务(11/12)')
  await expect(card(page, '热风管道外壳')).toContainText('已排查')
  // The tab now holds just a confirmed task, so selecting all picks nothing that could be sent.
  await tap(page, '全选')
  await tap(page, '排查确认')
  await said(page, '没有待排查记录')

  // The home page stays open beside the task list and is not reloaded here, so its badge has to
  // fall from 2 to 1 by itself.
  const home = await app.open(HOME, '1001')
  await expect(tile(home, '包保任务').locator('.badge')).toHaveText('2')
  const officer = await app.open('/pages/customCheckTask/dutyTaskList', '1001')
  await card(officer, '联锁的投用情况').click()
  await expect(top(officer)).toContainText(/1次\/月.*重大危险源/)
  await tap(officer, '排查确认')
  await expect(title(officer)).toHaveText('包保任务(1/2)')
  await expect(tile(home, '包保任务').locator('.badge')).toHaveText('1')
})

test('a major hazard is read by anybody, and checked by its post', async ({ app }) => {
  const page = await app.open(HOME, '1004')
  // A hazard's code is a JSON text with a type and a key, unlike the bare number on a place.
  await scan(page, JSON.stringify({ type: 'nrccMajorHazard', key: 'MH-001' }))
  await expect(page.getByText('请确认当前位于危险源区域内')).toBeVisible()
  await tap(page, '确认')
  await tap(page, '一键排查')
  await said(page, '请先上传现场照片')
  await addPhoto(page)
  // One of the three requests fails, so the message says 2/3 and exactly one item keeps its answer
  // buttons.
  app.sandbox.injectFault('POST /dc/checkTask/checkTask', 'failed')
  await tap(page, '一键排查')
  await expect(page.getByText('将确认3个任务，是否继续？')).toBeVisible()
  await tap(page, '继续')
  await said(page, '已确认 2/3')
  await expect(top(page).getByRole('group', { name: '是否异常' })).toHaveCount(1)

  // Opened without a user, in the same sandbox: 消防通道 was confirmed above, and 球罐压力 is the item
  // whose request failed. The states and records are shown, but no answer buttons.
  const visitor = await app.open(`${HAZARD}?hazardNumber=MH-001`)
  await expect(card(visitor, '消防通道')).toContainText(/已确认.*1次\/日/)
  await expect(card(visitor, '球罐压力')).toContainText('待排查')
  await expect(top(visitor).getByRole('button', { name: /^(是|否|一键排查)$/ })).toHaveCount(0)
  await tap(visitor, '排查记录>>')
  await expect(card(visitor, '畅通无占用').first()).toContainText('吴敏')
})

test('after a report from a major hazard the back key leads out', async ({ app }) => {
  const page = await app.open(HOME, '1004')
  await scan(page, JSON.stringify({ type: 'nrccMajorHazard', key: 'MH-001' }))
  await tap(page, '确认')
  await addPhoto(page)
  await tap(card(page, '消防通道'), '是')
  await tap(page, '继续')
  await finishReport(page)
  await at(page, HAZARD)
  await tap(page, '确认')
  await expect(card(page, '消防通道')).toContainText('已确认')
  // One step back has to reach the home page, so the report may leave no entry between it and the
  // hazard.
  await page.goBack()
  await at(page, HOME)
})

test('a custom check is signed, with its photos', async ({ app }) => {
  const page = await app.open(HOME, '1002')
  await expect(tile(page, '自定义排查').locator('.badge')).toHaveText('2')
  await tile(page, '自定义排查').click()
  await card(page, '包保责任人履职检查').click()
  await expect(top(page)).toContainText('主要负责人')
  await expect(top(page).getByText('扫码加入检查人')).toBeHidden()
  await tap(page, '提 交')
  await said(page, '请上传现场照片')
  await addPhoto(page)
  await addPhoto(page)
  await tap(page, '提 交')

  // The signature fails once, and 使用签名 is then tapped without drawing again, so the drawing has to
  // survive the failure.
  app.sandbox.injectFault('POST /dc/customCheckTaskSign/userSignIn', 'failed')
  await sign(page)
  await said(page, '服务器繁忙')
  await tap(page, '使用签名')
  // Three images: the two photos and the signature.
  await expect(card(page, '我的签名：').locator('img')).toHaveCount(3)
  await expect(top(page).getByRole('button', { name: '提 交' })).toBeHidden()

  await page.goBack()
  await at(page, '/pages/customCheckTask/checkTaskList')
  await tap(page, '返回')
  await expect(tile(page, '自定义排查').locator('.badge')).toHaveText('1')
})

test('a signature whose answer was lost is not asked for again', async ({ app }) => {
  const page = await app.open('/pages/customCheckTask/checkTaskList', '1002')
  await card(page, '包保责任人履职检查').click()
  await addPhoto(page)
  await tap(page, '提 交')
  // The signature is stored but its answer does not come, so the app has to find out for itself
  // that it arrived. One photo and one signature make the two images.
  app.sandbox.injectFault('POST /dc/customCheckTaskSign/userSignIn', 'noResponse')
  await sign(page)
  await said(page, '已提交成功')
  await expect(card(page, '我的签名：').locator('img')).toHaveCount(2)
  await expect(top(page).getByRole('button', { name: '提 交' })).toBeHidden()
})

test('a place that comes without a record still shows its items', async ({ app }) => {
  const page = await app.visit('1006')
  // A success without a result: the place shows 暂无相关数据, while the items still have to appear below
  // it.
  await page.route(/placeEquipment\/getInfoById/, (route) => route.fulfill({ json: { success: true } }))
  await page.goto(`${app.origin}/#/pages/checkTask/scanCodeTaskDetail?id=200101`)
  await expect(top(page)).toContainText(/暂无相关数据.*联轴器防护罩/)
})

test('a special check that fails can be tried again, and is signed for the hazard in view', async ({ app }) => {
  const page = await app.open('/pages/customCheckTask/checkTaskList', '1001')
  await card(page, '重大危险源季度专项检查').click()
  const confirmed = top(page).getByText('已排查')

  const one = '/dc/customCheckTaskSign/specialSign'
  const refusal = { success: false, code: 500, message: '该任务正在修改，请稍后再试' }
  // Limited to one request, so the next tap passes the route and meets the sandbox's fault
  // instead. Neither failure may mark the item as checked.
  await page.route(`**${one}`, (route) => route.fulfill({ json: refusal }), { times: 1 })
  await tap(card(page, '安全阀'), '排查确认')
  await said(page, refusal.message)
  await expect(confirmed).toHaveCount(0)
  app.sandbox.injectFault(`POST ${one}`, 'lost')
  await tap(card(page, '安全阀'), '排查确认')
  await said(page, '未提交成功')

  // a hazard that was tapped but not confirmed is not chosen
  const other = page.getByRole('radio', { name: '高炉煤气干法除尘系统' })
  await tap(page, '切换危险源>>')
  await other.click()
  await tap(page, '关闭')
  const sent = bodyTo(page, one)
  await tap(card(page, '安全阀'), '排查确认')
  expect(await sent).toMatchObject({ majorHazardId: idOf('MH-001') })
  await said(page, '排查成功')
  await expect(confirmed).toHaveCount(1)

  await tap(page, '切换危险源>>')
  await other.click()
  await tap(page, '确认')
  // Confirmations belong to one hazard: after the switch all three items are open again, although
  // 安全阀 was confirmed for the first.
  await expect(top(page).getByRole('button', { name: '排查确认', exact: true })).toHaveCount(3)
  await tap(page, '一键排查确认')
  await expect(confirmed).toHaveCount(3)

  await tap(card(page, '警示牌'), '查看评分细则>>')
  await said(page, '暂无评分细则')
  await tap(card(page, '安全阀'), '查看评分细则>>')
  await expect(page.getByRole('dialog')).toContainText('扣 5 分')
  await tap(page, '关闭')
  // A success that brings no result gives the report nothing to start from, so the first tap ends
  // in 操作失败 and the second, answered by the sandbox, opens it.
  await page.route('**/nrccCheckDanger/add', (route) => route.fulfill({ json: { success: true } }), { times: 1 })
  await tap(card(page, '安全阀'), '隐患提报')
  await said(page, '操作失败')
  await tap(card(page, '安全阀'), '隐患提报')
  await expect(row(page, '检查类型')).toContainText('重大危险源检查')
  await expect(row(page, '备注').getByRole('textbox')).toHaveValue('重大危险源季度专项检查')
})

test('a meeting is signed for after a scan', async ({ app }) => {
  const page = await app.open(HOME, '1005')
  await scan(page, `korvane://mobile/safeMeeting?meetingId=${idOf('炼铁厂安全生产月度例会')}`)
  await expect(top(page)).toContainText('安全生产月度例会')
  await tap(page, '签名')
  await sign(page)
  await expect(card(page, '我的签名：').locator('img')).toBeVisible()
  await page.goBack()
  await at(page, HOME)
})

test('the risks of a place are signed for after a minute of reading', async ({ app }) => {
  const page = await app.visit('1006')
  // Has to come before goto, so that the page's countdown runs on the controlled clock. After 30
  // seconds the button is still disabled, after 60 it can be tapped.
  await page.clock.install()
  await page.goto(`${app.origin}/#/pages/checkTask/scanCodeTaskDetail?id=200101`)
  await tap(page, '学习签到')
  await expect(top(page)).toContainText('防护罩缺失或松动')
  await page.clock.runFor(30_000)
  await expect(top(page).getByRole('button', { name: '秒后可签到' })).toBeDisabled()
  await page.clock.runFor(30_000)
  await tap(page, '签到')
  await expect(page.getByText('签到成功')).toBeVisible()
})

test('check rates are asked for by the local week, a department and the choices made', async ({ app }) => {
  const page = await app.visit('1001')
  const asked: Record<string, string>[] = []
  page.on('request', (request) => {
    const { pathname, searchParams } = new URL(request.url())
    if (pathname.includes('hiddenCheckStatistics')) asked.push(Object.fromEntries(searchParams))
  })
  // 06:30 at +08:00 is still 22:30 of the day before in UTC, so the expected end date proves that
  // the local day is used. The start lies six days earlier, which makes seven days with both ends.
  await page.clock.setFixedTime('2026-03-10T06:30:00+08:00')
  await page.goto(`${app.origin}/#/pages/checkTask/HiddenCheckStatisticsList`)
  const start = { keyWord: '', unit: '', orgId: '', period: '', notInValidValue: 'false', pageNo: '1', pageSize: '6' }
  await expect.poll(() => asked[0]).toEqual({ ...start, startDate: '2026-03-04', endDate: '2026-03-10' })

  await tap(page, '除有效期内')
  await page.getByRole('option', { name: '否' }).click()
  await tap(page, '部门')
  await page.getByRole('group', { name: '所属部门' }).getByRole('button').first().click()
  await top(page).getByRole('radio', { name: '钢铁公司' }).click()
  await tap(page, '确认')
  await at(page, '/pages/checkTask/HiddenCheckStatisticsList')
  await tap(page, '确认')
  // Polls the latest request, as earlier ones without these choices are in the list too.
  await expect
    .poll(() => asked.at(-1))
    .toMatchObject({ unit: '钢铁公司', orgId: idOf('A01A01'), notInValidDate: 'false' })
})

test('the floating button comes out at one tap and scans at the next, and a drag is no tap', async ({ app }) => {
  const page = await app.open('/pages/checkTask/myCheckEquipmentList', '1002')
  await holdUp(page, '200101')
  const button = top(page).getByRole('button', { name: '快捷扫描' })
  // A drag from 430 to -200, beyond the upper edge of the screen. The button has to stop at 50px.
  for (const [type, clientY] of [
    ['touchstart', 430],
    ['touchmove', -200],
    ['touchend', -200],
  ] as const) {
    await button.dispatchEvent(type, { touches: [{ identifier: 0, clientY }] })
  }
  // A click that follows the drag must not count as the first tap, so the button has to stay
  // folded.
  await button.dispatchEvent('click')
  await expect(button).toHaveAttribute('aria-expanded', 'false')
  await expect(button).toHaveCSS('top', '50px')

  await button.tap({ position: { x: 12, y: 24 } })
  await expect(button).toHaveAttribute('aria-expanded', 'true')
  await button.tap()
  await at(page, TASK)
})

test('a list that was left open overnight neither offers nor sends yesterday’s tasks', async ({ app }) => {
  const page = await app.open('/pages/checkTask/checkTaskList', '1002')
  const sent = watchSent(page, '/checkTask/check')
  await tab(page, '日')
  await expect(card(page, '平台护栏与爬梯')).toBeVisible()
  await tap(page, '全选')

  // One day is 86,400,000 ms. The clocks of the sandbox and the page are moved together, so both
  // take the tasks on the screen for yesterday's.
  const tomorrow = new Date(Date.now() + 86_400_000)
  app.sandbox.clock.set(tomorrow)
  await page.clock.setFixedTime(tomorrow)
  // Imitates the return to a page that was left open. There is no reload, so the list has to
  // notice the new day from this event.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await expect(card(page, '平台护栏与爬梯')).toHaveCount(0)
  // The task ticked before the change of day must not be sent along, which the empty list of
  // requests confirms.
  await tap(page, '全选')
  await tap(page, '排查确认')
  await said(page, '没有待排查记录')
  expect(sent).toEqual([])
})
