/*
 * Checks what the app believes from an address, a session or a reply before it shows or sends
 * something. One test runs a table of pages with a made-up record in the query and watches both
 * the screen and the outgoing requests. The others deal with password rules, an ended session,
 * permits opened without an id and replies that lack the expected data. Single replies are altered
 * with changeResult or page.route, while the sandbox answers the rest.
 */
import { idOf } from '../../sandbox/core/ids'
import { changeResult, expect, test, top } from '../support/app'
import { at, choose, row, said, signIn, tap } from '../support/form'

/**
 * One marker text fills all the descriptive fields, so a single search finds it on the screen or,
 * encoded, in a request address.
 */
const FORGED = '伪造的话'
const INCOMPLETE = '链接不完整'
const words = 'msg realname process taskTitle taskHour desformName workItem problemDescription hiddenTroubleDescribe'
const record = JSON.stringify({
  ...Object.fromEntries(words.split(' ').map((field) => [field, FORGED])),
  id: '404',
  status: 2,
  reviewStatus: '4',
  desformCode: 'any',
})
/**
 * The same record goes under three parameter names, so one query string serves the whole table,
 * whichever of them a page reads.
 */
const forgery = new URLSearchParams({ id: '404', entity: record, record, item: record, address: FORGED })

/** Each page, and what it says in place of the record: those that fetch it by its id find none. */
const forged: [address: string, says: string | RegExp][] = [
  ['quality/qualityDetail', /未找到|不存在/],
  ['quality/taskDetail', INCOMPLETE],
  ['quality/submission', INCOMPLETE],
  ['user/certDetail', '暂无相关数据'],
  ['user/editCert', '暂无相关数据'],
  ['systemManager/userInfo', INCOMPLETE],
  ['supervise/superviseSummary', /未找到|不存在/],
  ['hiddentrouble/hiddentroubleDetail', /未找到|不存在/],
  ['customCheckTask/checkTaskDetail', INCOMPLETE],
  ['customCheckTask/specialCheckDetail', INCOMPLETE],
  ['customCheckTask/written', INCOMPLETE],
  ['checkTask/written', INCOMPLETE],
  ['checkTask/checkRecordDetail', INCOMPLETE],
  ['check/designForm/designForm', INCOMPLETE],
  ['check/onlineForm/add', INCOMPLETE],
  ['common/success', INCOMPLETE],
]

test('a record that is written into an address is neither shown nor sent', async ({ app }) => {
  const page = await app.visit('admin')
  // Filled from before the first forged page to the end of the test, with requests other than GET
  // and those whose address carries the marker. The last line wants it empty.
  const sent: string[] = []
  page.on('request', (request) => {
    if (request.method() !== 'GET' || request.url().includes(encodeURIComponent(FORGED))) sent.push(request.url())
  })
  for (const [address, says] of forged) {
    await page.goto(`${app.origin}/#/pages/${address}?${forgery}`)
    await at(page, `/pages/${address}`)
    await expect(top(page), address).toContainText(says)
    await expect(top(page), address).not.toContainText(FORGED)
    // Only enabled buttons count, so a page may still show a disabled one.
    const offered = top(page).getByRole('button', { name: /提\s*[交报]|删除|更新|复制|重置|填写/, disabled: false })
    await expect(offered, address).toHaveCount(0)
  }

  // This page is given plain parameters instead of a record: the remark has to stay empty and the
  // equipment row has to be absent.
  await page.goto(`${app.origin}/#/pages/checkTask/scanCodeSubmission?equipment=${FORGED}&remark=${FORGED}`)
  await expect(row(page, '备注').getByRole('textbox')).toHaveValue('')
  await expect(row(page, '设备设施')).toHaveCount(0)
  expect(sent).toEqual([])
})

test('a weak password does not get in by a restart', async ({ app }) => {
  const page = await app.open('/pages/login/login')
  await signIn(page, '1008')
  await at(page, '/pages/user/passwordEdit')
  await page.reload()
  await at(page, '/pages/user/passwordEdit')
  // A second page of the same context shares cookies and local storage with the first but not its
  // session storage, which is how a restart is imitated.
  const restarted = await page.context().newPage()
  await page.close()
  await restarted.goto(app.origin)
  await at(restarted, '/pages/login/login')
  await signIn(restarted, '1001')
  await at(restarted, '/pages/index/index')
})

test('an expired password of the group leads to the page where it is changed', async ({ app }) => {
  const page = await app.visit()
  // Has to be registered before goto, as it runs when a document is created. With no new window to
  // be had, the heading must appear in this same page.
  await page.addInitScript(() => (window.open = () => null)) // as an iPhone does after a wait
  await page.route('**/customSys/user/mLogin', (route) =>
    route.fulfill({
      json: { success: false, code: 500, message: '密码已过期，请前往iam重置密码后登录', result: null },
    }),
  )
  await page.goto(`${app.origin}/#/pages/login/login`)
  await signIn(page, '1001')
  await expect(page.getByRole('heading', { name: '重置密码' })).toBeVisible()
})

test('going back from the password page keeps what an expired session has set aside', async ({ app }) => {
  const page = await app.open('/pages/checkTask/checkTaskSubmission', '1001')
  const description = () => top(page).getByRole('textbox', { name: '隐患描述' })
  await description().fill('护栏松动')
  // Sessions end in the sandbox only, so the page learns of it with its next request, the one for
  // the departments.
  app.sandbox.endAllSessions()
  await top(page).getByRole('button', { name: '所属部门' }).click()
  await at(page, '/pages/login/login')
  // Alters just the password check, so the sign-in succeeds and leads to the password page. The
  // unroute below lets the second sign-in through to the draft.
  await changeResult(page, /passwordValid/, () => ({ success: false }))
  await signIn(page, '1001')
  await at(page, '/pages/user/passwordEdit')
  await tap(page, '返回')
  await at(page, '/pages/login/login')
  await page.unroute(/passwordValid/)
  await signIn(page, '1001')
  await expect(description()).toHaveValue('护栏松动')
})

test('pages of a permit ask for nothing without its id', async ({ app }) => {
  const page = await app.visit('1002')
  const asked: string[] = []
  // Each address carries workType and accept but no id, and not one request under /dw/ may result.
  page.on('request', (request) => request.url().includes('/dw/') && asked.push(request.url()))
  const steps = ['acceptSafetyBriefing', 'safetyBriefing', 'measureConfirm', 'completionAcceptance', 'fireDetail']
  const others = ['/pages/applyform/fire', '/pages/dangerWork/gasLicenseMiddle']
  for (const address of [...steps.map((step) => `/subPages/specialWork/${step}`), ...others]) {
    await page.goto(`${app.origin}/#${address}?workType=3&accept=true`)
    await at(page, address)
    await expect(top(page)).toContainText('链接不完整')
  }
  expect(asked).toEqual([])
})

test('a coal-gas permit shows its stored status, and only special work is offered its approval', async ({ app }) => {
  // The address claims status 3, yet the heading has to say 待提交, so the status must come from the
  // permit found by the id.
  const entity = encodeURIComponent(JSON.stringify({ id: idOf('permit gas tx written'), bpmStatus: '3' }))
  const page = await app.open(`/pages/dangerWork/gasLicenseMiddle?entity=${entity}`, '1002')
  const start = page.getByRole('button', { name: '发起流程' })
  await expect(start).toBeVisible()
  await expect(top(page).locator('.heading')).toContainText('待提交')
  await changeResult(page, /gasLicense\/queryById/, (permit) => ({ ...permit, company: 'pj' }))
  await page.reload()
  // Waiting for the content first matters, because the button would also be absent from a page
  // that is still loading.
  await expect(top(page)).toContainText('基本信息')
  await expect(start).toHaveCount(0)
})

test('a switch of department that brings no user record is not told as done', async ({ app }) => {
  const page = await app.open('/pages/user/departModal', '1011')
  // The result becomes an empty object, so there is no user record to take over and the page has
  // to say so.
  await changeResult(page, /selectDepart/, () => ({}))
  await choose(page, '当前部门', '燃料公司')
  await tap(page, '切换至所选部门')
  await said(page, '未能获取切换后的用户信息')
})
