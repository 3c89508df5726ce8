/*
 * Plays whole errands of the emergency pages in a browser: signing in to a drill, counting
 * supplies, approving plans and requests, and reading reports. A test opens a page per person
 * through the app fixture, taps its way as that person would, and reads the outcome off the cards.
 * Faults are armed by method and path just before the step that is to meet them: "lost" leaves
 * nothing filed, while "noResponse" files the request and withholds the answer. What watchSent
 * gathers tells what left a page, so it has to start before the first request that a test wants to
 * compare.
 */
import type { Route } from '@playwright/test'
import { changeResult, changeSettings, expect, test, top, watchSent, type App, type Page } from '../support/app'
import { scanAtHome } from '../support/codes'
import { at, card, choose, draw, row, said, submit, tap, write } from '../support/form'
import { approve, openTask } from '../support/permit'

async function fromHub(app: App, username: string, tile: string) {
  const page = await app.open('/', username)
  await tap(top(page), '应急管理')
  await tap(top(page), tile)
  return page
}

/** What the picture of a drill's code says, as a camera reads it. */
async function drillCode(app: App) {
  // The code is taken from a page of account 1002, so the person who scans it later starts on a
  // page of their own that has not seen the drill.
  const page = await fromHub(app, '1002', '应急演练')
  await card(page, '2号高炉煤气泄漏应急演练').click()
  const picture = await top(page).getByRole('img', { name: '签到二维码' }).getAttribute('src')
  // The bytes of the picture go on undecoded. page.request shares its cookies with the page, so
  // the picture is fetched within the same browser session.
  return Buffer.from(await (await page.request.get(picture!)).body())
}

/**
 * Needs a page whose drill still offers 立即签名. It returns as soon as the drawing is handed in and
 * does not wait for the outcome, so the caller has to await the message that tells it.
 */
async function sign(page: Page) {
  await tap(top(page), '立即签名')
  await draw(page)
  await tap(page, '使用签名')
}

test('a drill is signed in to once, though the answer is lost and its code is scanned again', async ({ app }) => {
  const code = await drillCode(app)
  const page = await app.open('/', '1005')
  const signIns = watchSent(page, '/em/drillPlan/signIn')
  await scanAtHome(page, code)
  await expect(card(page, '2号高炉煤气泄漏应急演练')).toContainText('煤气除尘间')
  // Armed after the scan and right before the signing. The server files this sign-in, but the page
  // gets no answer and has to find out by itself, hence 已提交成功 where an answered one says 签到成功.
  app.sandbox.injectFault('POST /em/drillPlan/signIn', 'noResponse')
  await sign(page)
  await said(page, '已提交成功')
  const signature = card(page, '我的签名').locator('img')
  // The pattern is tied to the end of the address only, so the picture may be served under any
  // prefix as long as it is the one that was sent.
  await expect(signature).toHaveAttribute('src', new RegExp(`${signIns[0].signInPic}$`))

  await tap(top(page), '返回')
  await scanAtHome(page, code)
  // The locator is resolved anew after the second scan. Seeing the signature comes first, because
  // a count of 0 would also hold on a page that has not loaded yet.
  await expect(signature).toBeVisible()
  await expect(top(page).getByRole('button', { name: '立即签名' })).toHaveCount(0)
  expect(signIns).toHaveLength(1)

  // One request sent does not prove one sign-in filed, so the officer's report, which the server
  // fills, has to count 1 as well.
  const officer = await fromHub(app, '1001', '应急演练报表')
  const counted = top(officer).frameLocator('iframe').getByRole('row', { name: '2号高炉煤气泄漏应急演练' })
  await expect(counted.getByRole('cell').last()).toHaveText('1')
})

test('a drill that did not load cannot be signed, and a sign-in that was lost keeps its drawing', async ({ app }) => {
  const code = await drillCode(app)
  const page = await app.open('/', '1005')
  const signIns = watchSent(page, '/em/drillPlan/signIn')
  // The fault is spent on one read, so the drill loads when the message, which is itself the
  // button for another try, is clicked.
  app.sandbox.injectFault('GET /em/drillPlan/getOneById', 'lost')
  await scanAtHome(page, code)
  const retry = top(page).getByRole('button', { name: '网络请求失败' })
  await expect(retry).toBeVisible()
  await expect(top(page).getByRole('button', { name: '立即签名' })).toHaveCount(0)
  await retry.click()

  app.sandbox.injectFault('POST /em/drillPlan/signIn', 'lost')
  await sign(page)
  await said(page, '未提交成功')
  // There is no second draw here: the pad must still hold the first drawing. As the lost sign-in
  // was never filed, this one is a first and is answered with 签到成功.
  await tap(page, '使用签名')
  await said(page, '签到成功')
  // The lost attempt was recorded too, at index 0, so the picture on show has to be that of index
  // 1.
  await expect(card(page, '我的签名').locator('img')).toHaveAttribute('src', new RegExp(`${signIns[1].signInPic}$`))
})

test('whoever has signed in on another phone meanwhile is shown that signature in place of the pad', async ({
  app,
}) => {
  const code = await drillCode(app)
  const [first, second] = [await app.open('/', '1005'), await app.open('/', '1005')]
  // The second phone opens its pad before the first one signs, so it still offers a signing that
  // the server will refuse by the time it is sent.
  await scanAtHome(second, code)
  await tap(top(second), '立即签名')
  await draw(second)

  const signIns = watchSent(first, '/em/drillPlan/signIn')
  await scanAtHome(first, code)
  await sign(first)
  await said(first, '签到成功')

  await tap(second, '使用签名')
  await said(second, '请勿重复签到')
  // Only the first phone is watched, so index 0 is its picture. Finding it on the second phone
  // shows that the drawing made there was dropped for the one on file.
  await expect(card(second, '我的签名').locator('img')).toHaveAttribute('src', new RegExp(`${signIns[0].signInPic}$`))
  await expect(second.getByRole('button', { name: /使用签名|立即签名/ })).toHaveCount(0)
})

test('a visitor reads the supplies of a place, a keeper counts one, and no other field is lost', async ({ app }) => {
  const visitor = await app.open('/pages/hiddentrouble/scanPlaceQr?id=100202')
  const item = '正压式空气呼吸器'
  await expect(card(visitor, '煤气除尘间').first()).toContainText('100202')
  await expect(card(visitor, item)).toContainText('数量:4')
  await expect(card(visitor, '一氧化碳报警仪')).toContainText('待排查')
  await expect(card(visitor, '一氧化碳报警仪').getByRole('button')).toHaveCount(0)

  const keeper = await app.open('/', '1003')
  const saved = watchSent(keeper, '/em/supplies/edit')
  await scanAtHome(keeper, 'https://plant.example/?placeEmId=100202')
  let stored: object | undefined
  // The answer passes through unchanged; the hook merely keeps a copy to compare with. ??= holds
  // on to the first read, so reads after a save cannot replace it, and the hook must be in place
  // before the item is opened.
  await changeResult(keeper, /getOneById/, (result) => ((stored ??= result), result))
  await tap(card(keeper, item), '清点')
  await tap(top(keeper), '清点编辑')
  // The form sends even this text, and the refusal comes after the request has left, which is why
  // two bodies are expected below.
  await write(keeper, '数量', '三')
  await submit(keeper)
  await said(keeper, '数量须为数字')
  await write(keeper, '数量', '3')
  app.sandbox.injectFault('PUT /em/supplies/edit', 'noResponse')
  await submit(keeper)
  await said(keeper, '物资编辑成功')
  // Each body must be the whole record as first read with just the count replaced: 4 becomes 三 in
  // the first and 3 in the second. Two entries also show that the save without an answer was not
  // sent again.
  expect(saved).toEqual(['三', '3'].map((suppliseCount) => Object.assign({}, stored, { suppliseCount })))
  // Shows that a record was really caught. Had stored stayed undefined, Object.assign would have
  // passed over it, and the bodies would have been compared with a lone count.
  expect(stored).toMatchObject({ directorName: '陈立新', placeId: '100202', suppliseCount: '4' })

  await tap(top(keeper), '返回')
  await expect(card(keeper, '规格型号')).toContainText('数量:3')
  await tap(top(keeper), '返回')
  await expect(card(keeper, item)).toContainText('数量:3')
  // The visitor's page was loaded before the count, so it needs a reload to show 3.
  await visitor.reload()
  await expect(card(visitor, item)).toContainText('数量:3')
  await tap(card(visitor, item), '清点')
  await at(visitor, '/pages/login/login')
})

test('two keepers count the same item, and neither undoes what the other has changed', async ({ app }) => {
  const saved: any[] = []
  async function keeper() {
    const page = await app.open('/pages/hiddentrouble/scanPlaceQr?id=100202', '1003')
    page.on('request', (request) => request.url().endsWith('/em/supplies/edit') && saved.push(request.postDataJSON()))
    await tap(card(page, '正压式空气呼吸器'), '清点')
    await tap(top(page), '清点编辑')
    // Both forms must have loaded the count of 4 before either keeper changes anything, or the
    // second would simply start from the first one's work.
    await expect(row(page, '数量').getByRole('textbox')).toHaveValue('4')
    return page
  }
  async function count(page: Page, label: string, text: string) {
    await write(page, label, text)
    await submit(page)
    await said(page, '物资编辑成功')
  }
  const [first, second] = [await keeper(), await keeper()]
  await count(first, '规格型号', '6.8 L')
  await count(second, '数量', '3')
  // The second keeper touched only the count, yet the form now shows the specification that the
  // first one saved.
  await expect(row(second, '规格型号').getByRole('textbox')).toHaveValue('6.8 L')

  // input that a reload has restored is no newer than it was
  await write(first, '规格型号', '9 L')
  await first.reload()
  await expect(row(first, '规格型号').getByRole('textbox')).toHaveValue('9 L')
  // Only the specification was changed here. The count must go out as 3, as the second keeper
  // saved it, and not as the 4 this form opened with.
  await submit(first)
  await said(first, '物资编辑成功')
  // back to what it was when the form opened
  await count(second, '数量', '4')
  // Bodies of both pages in the order sent: the first sets 6.8 L, the second sets 3 and takes over
  // 6.8 L, the first sets 9 L and takes over 3, the second sets 4 again and takes over 9 L.
  // Request events arrive on their own time, hence the poll.
  await expect
    .poll(() => saved.map(({ suppliseCount, specificationModel }) => `${suppliseCount} ${specificationModel}`))
    .toEqual(['4 6.8 L', '3 6.8 L', '3 9 L', '4 9 L'])
})

test('a keeper who could not read his count again learns all the same that another has counted since', async ({
  app,
}) => {
  async function open() {
    const page = await app.open('/pages/hiddentrouble/scanPlaceQr?id=100202', '1003')
    await tap(card(page, '正压式空气呼吸器'), '清点')
    await tap(top(page), '清点编辑')
    // Any digit will do, since the second form opens when the count is already 3. The wait keeps a
    // test from writing into a form that is still loading.
    await expect(row(page, '数量').getByRole('textbox')).toHaveValue(/\d/)
    return page
  }
  async function count(page: Page, amount: string) {
    await write(page, '数量', amount)
    await submit(page)
  }
  const first = await open()
  const lost = first.waitForEvent('requestfailed')
  // The fault is armed only when the save is leaving, so it strikes the read that follows. Armed
  // earlier, it could be used up by a read made before the save.
  const loseNextRead = (route: Route) => (
    app.sandbox.injectFault('GET /em/supplies/getOneById', 'lost'),
    route.continue()
  )
  await first.route('**/em/supplies/edit', loseNextRead, { times: 1 })
  await count(first, '3')
  // The lost read has to be over before the second form opens, or that form's own read of the item
  // could run into the fault. The wait for it was started before the count, so it cannot be
  // missed.
  await lost
  const second = await open()
  await count(second, '5')
  await said(second, '物资编辑成功')
  await count(first, '2')
  // The first form last sent 3 and could not read it back, while the server now holds 5. Its 2
  // must not replace that unnoticed, so the row tells of the other keeper.
  await expect(row(first, '数量')).toContainText('他人刚')
})

test('a count names a department of the keeper’s own and a workshop', async ({ app }) => {
  const page = await app.open('/', '1003')
  const saved = watchSent(page, '/em/supplies/edit')
  await scanAtHome(page, 'https://plant.example/?locationId=1003')
  await tap(card(page, '氧含量检测仪'), '清点')
  await tap(top(page), '清点编辑')
  await expect(row(page, '所属部门')).toContainText('能源动力厂')
  // A department is already shown, but it is not accepted as it stands. The form asks for one
  // thing at a time: the workshop is only missed once the department is chosen.
  await submit(page)
  await said(page, '请选择所属部门')
  await choose(page, '所属部门', '炼铁厂')
  await submit(page)
  await said(page, '请选择所属车间')
  await row(page, '所属车间').getByRole('button').click()
  await top(page).getByPlaceholder('输入搜索的关键词').fill('原料车间')
  await tap(top(page), '搜索')
  await top(page).getByRole('radio', { name: '原料车间' }).click()
  await tap(top(page), /确认/)
  await choose(page, '物资分类', '抢险工具')
  await submit(page)
  await said(page, '物资编辑成功')
  // The match also compares the length of the list, so the two refused submits must not have sent
  // anything.
  expect(saved).toMatchObject([
    { belongOrgName: '炼铁厂', belongOrgDetailName: '原料车间', suppliseTypeId: '抢险工具' },
  ])
})

test('an emergency plan is approved through its form, and then names who published it', async ({ app }) => {
  const name = '高炉煤气泄漏专项应急预案'
  const director = await openTask(app, '1003', name)
  await expect(card(director, name)).toContainText(
    /预案类型：专项应急预案.*级别：厂级归属单位：炼铁厂.*修订时间：[\d-]{10}备注/,
  )
  await approve(director)
  // The second approver's task is opened only after the first approval has gone through.
  await approve(await openTask(app, '1001', name))

  const page = await fromHub(app, '1005', '应急预案')
  await tap(top(page), '预案级别')
  await page.getByRole('option', { name: '厂级' }).click()
  await tap(top(page), '时间')
  await page.getByRole('option', { name: '7天内' }).click()
  // A list with one pattern demands exactly one article, so both filters must have left the new
  // plan alone.
  await expect(top(page).getByRole('article')).toHaveText([new RegExp(name)])
  await card(page, name).click()
  await expect(card(page, '发布批准人')).toContainText('林晓峰')
})

test('the drill plans of seven days are those of today and the six days before', async ({ app }) => {
  const page = await app.open('/', '1002')
  await tap(top(page), '演练计划')
  await tap(top(page), '时间')
  await page.getByRole('option', { name: '7天内' }).click()
  await expect(top(page).getByRole('article')).toHaveText([/煤气泄漏.*进行中/, /转炉喷溅.*已完成/])
  await tap(top(page), '状态')
  await page.getByRole('option', { name: '已完成' }).click()
  await expect(top(page).getByRole('article')).toHaveCount(1)
  await card(page, '转炉喷溅').click()
  await expect(card(page, '实际演练地点')).toContainText('钢水喷溅灼烫现场处置方案')
})

test('a rejection that was lost does not stain the consent after it', async ({ app }) => {
  const page = await fromHub(app, '1003', '应急审批')
  const [rejected, agreed] = [watchSent(page, '/applyCancel'), watchSent(page, '/acceptEdit')]
  await tap(card(page, '转炉喷溅'), '驳回')
  await expect(card(page, '转炉喷溅')).toContainText('已驳回')

  const request = card(page, '变电所电缆沟')
  app.sandbox.injectFault('PUT /bd/operationAccept/applyCancel', 'failed')
  await tap(request, '驳回')
  await said(page, '服务器繁忙')
  await tap(request, '同意')
  await expect(request).toContainText('已同意')
  expect(rejected).toMatchObject([{ reason: '不同意' }, { reason: '不同意' }])
  // The failed rejection had put 不同意 into its request. The consent must carry the same fields as
  // that second body, but with the reason back at null.
  expect(agreed).toEqual([{ ...rejected[1], reason: null }])
})

test('a decision without an answer is told by its card, and old cards offer none', async ({ app }) => {
  const page = await fromHub(app, '1003', '应急审批')
  const [first, second] = [card(page, '转炉喷溅'), card(page, '变电所电缆沟')]
  app.sandbox.injectFault('PUT /bd/operationAccept/acceptEdit', 'lost')
  await tap(first, '同意')
  await said(page, '未提交成功')
  app.sandbox.injectFault('PUT /bd/operationAccept/acceptEdit', 'noResponse')
  // The lost consent changed nothing, so the same card can be decided again. This time the server
  // files it and only the answer is missing, so the page sends the reader to the card, which shows
  // 已同意.
  await tap(first, '同意')
  await said(page, '请核对该申请的审核情况')
  await expect(first).toContainText('已同意')

  app.sandbox.injectFault('GET /bd/operationAccept/list', 'failed')
  await tap(second, '同意')
  await expect(top(page).getByText('服务器繁忙')).toBeVisible()
  await expect(second).toContainText('待审核')
  // The consent went through but the list could not be read again, so the card still says 待审核. As
  // that may be out of date, its buttons have to be disabled.
  await expect(second.getByRole('button', { name: '驳回' })).toBeDisabled()
})

test('an organisation shows its documents, and plays its film', async ({ app }) => {
  const page = await fromHub(app, '1005', '应急组织')
  await card(page, '煤气防护救援队').click()
  // After a reload the organisation can no longer come from the list that led to it, so the page
  // has to find its documents again by itself.
  await page.reload()
  await expect(top(page).getByRole('button', { name: '关于成立炼铁厂应急.txt' })).toBeVisible()
  const film = page.waitForResponse(/\.mp4$/)
  await top(page).getByRole('button', { name: '救援队训练.mp4' }).click()
  expect((await film).ok()).toBe(true)
})

test('a report opens by the report server’s token alone, and a wrong or missing setting shows', async ({ app }) => {
  const page = await fromHub(app, '1001', '应急预案报表')
  const report = top(page).frameLocator('iframe')
  await expect(report.getByRole('row', { name: '专项应急预案' }).getByRole('cell')).toHaveText([/./, '1', '2', '0'])
  const address = (await top(page).locator('iframe').getAttribute('src'))!
  expect(new URL(address).origin).toBe(app.siteOrigin)
  // The token is stored as JSON, in quotes. Without the parse the quoted text would be sought, and
  // the check would pass even if the address held the token.
  expect(address).not.toContain(await page.evaluate(() => JSON.parse(localStorage['Access-Token'])))

  const reloadWith = async (change: object) => {
    await changeSettings(page, change)
    await page.reload()
  }
  // The value holds an & and a = on purpose: put into the address unescaped, it would break off at
  // the & and add a parameter of its own.
  await reloadWith({ fineReportToken: 'old&tokenLogin=true' })
  await expect(report.getByText('单点登录令牌无效')).toBeVisible()
  await reloadWith({ reportFolder: '别处' })
  await expect(report.getByRole('heading')).toHaveText('找不到模板文件')
  await reloadWith({ reportUrl: '' })
  await expect(top(page).getByText('缺少 reportUrl')).toBeVisible()
})
