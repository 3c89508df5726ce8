import { gzipSync } from 'node:zlib'
import { readFileSync } from 'node:fs'
import { changeSettings, expect, test, top, type Page } from '../support/app'
import { signIn } from '../support/form'
import { closeBehindCamera, type Plugins } from '../support/phone'

const at = (page: Page, path: string) => expect(top(page)).toHaveAttribute('data-page', path)

test('signs in: without consent, wrongly, then rightly', async ({ app }) => {
  const page = await app.open('/pages/home/more')
  await at(page, '/pages/login/login')
  await page.getByPlaceholder('请输入账号').fill('1001')
  await page.getByRole('textbox', { name: '密码' }).fill('wrong')
  await page.getByRole('button', { name: '登 录' }).click()
  await expect(page.getByText('请阅读并同意隐私条款')).toBeVisible()

  await signIn(page, '1001', 'wrong')
  await expect(page.getByText('密码错误')).toBeVisible()
  await signIn(page, '1001')
  await at(page, '/pages/index/index')
  await page.reload()
  await at(page, '/pages/index/index')
})

test('a push service that never answers delays no login', async ({ app }) => {
  const plugins = { PushNotifications: { requestPermissions: () => new Promise(() => {}) } }
  const page = await app.open('/', undefined, { phone: 'android', plugins })
  await signIn(page, '1001')
  await expect(top(page)).toHaveAttribute('data-page', '/pages/index/index')
})

test('a refused DingTalk login says why', async ({ app }) => {
  const page = await app.open('/pages/login/login?ddCode=stranger')
  await expect(page.getByText('该用户不存在，请注册')).toBeVisible()
})

test('a password that the server finds too weak leads to the password page', async ({ app }) => {
  const page = await app.open('/pages/login/login')
  await signIn(page, '1008')
  await expect(page.getByText('请修改密码')).toBeVisible()
  await at(page, '/pages/user/passwordEdit')
})

test('the sign-in page offers nothing that the plant has not set up', async ({ app }) => {
  const page = await app.open('/pages/login/login')
  const offers = [page.getByRole('button', { name: '《隐私条款》' }), page.getByRole('button', { name: '钉钉登录' })]
  for (const offer of offers) await expect(offer).toBeVisible()
  await changeSettings(page, { privacyPolicyUrl: '', dingtalkClientId: '' })
  await page.reload()
  await expect(page.getByText('我已阅读并同意 《隐私条款》')).toBeVisible()
  for (const offer of offers) await expect(offer).toHaveCount(0)
})

test('signs in through DingTalk in a browser: there and back, and the code stays in no address', async ({ app }) => {
  const page = await app.open('/pages/login/login')
  await page.getByRole('button', { name: '钉钉登录' }).click()
  await page.getByRole('link', { name: '周建国' }).click()
  await at(page, '/pages/index/index')
  expect(page.url()).not.toContain('code')
  expect(await page.evaluate(() => JSON.parse(localStorage.login_user_info).username)).toBe('1002')
})

test('signs in inside the DingTalk client without a word', async ({ app }) => {
  const page = await app.visit(undefined, { userAgent: 'Mozilla/5.0 Chrome/120 DingTalk/7.0' })
  await page.addInitScript(() => {
    const requestAuthCode = ({ corpId, onSuccess }: { corpId: string; onSuccess: (answer: object) => void }) =>
      onSuccess({ code: corpId && 'code-1003' })
    Object.assign(window, { dd: { ready: (run: () => void) => run(), runtime: { permission: { requestAuthCode } } } })
  })
  await page.goto(app.origin)
  await at(page, '/pages/index/index')
})

test('WeCom opens the app with a code, of somebody it knows or not', async ({ app }) => {
  const page = await app.visit()
  await page.goto(`${app.origin}/?code=code-1005&state=wecom`)
  await at(page, '/pages/index/index')

  const stranger = await app.visit()
  await stranger.goto(`${app.origin}/?code=nobody`)
  await expect(stranger.getByText('账号不存在')).toBeVisible()
})

test('on a phone DingTalk authorises in a web view of its own', async ({ app }) => {
  const plugins: Plugins = {
    App: { getInfo: () => ({ version: '3.2.1' }) },
    InAppBrowser: {
      // the user agrees at once, and the page leads back to the app's address with a code
      openInWebView: ({ url }) => {
        const back = new URL(url).searchParams.get('redirect_uri')
        const page = { url: `${back}?code=code-1004&state=app` }
        setTimeout(() => window.phone.fire('InAppBrowser', 'browserPageNavigationCompleted', page), 50)
      },
      close: () => undefined,
    },
  }
  const page = await app.open('/pages/login/login', undefined, { phone: 'android', plugins })
  await expect(page.getByText('当前版本: 3.2.1')).toBeVisible()
  await page.getByRole('button', { name: '钉钉登录' }).click()
  await at(page, '/pages/index/index')
})

test('the pages that such a web view comes back to leave the code to the app', async ({ app }) => {
  let userAgent = ''
  const phone = await app.open('/pages/login/login', undefined, {
    phone: 'android',
    plugins: { InAppBrowser: { openInWebView: () => undefined, close: () => undefined } },
  })
  await phone.getByRole('button', { name: '钉钉登录' }).click()
  await expect(async () => {
    const calls = await phone.evaluate(() => window.phone.calls)
    const [, asked] = calls.find(([call]) => call === 'InAppBrowser.openInWebView')!
    userAgent = (asked as { options: { customWebViewUserAgent: string } }).options.customWebViewUserAgent
  }).toPass()

  const inside = await app.visit(undefined, { userAgent })
  await inside.goto(`${app.origin}/?code=code-1004&state=app`)
  expect(inside.url()).toContain('code-1004')
  await expect(inside.locator('#app')).toBeEmpty()
})

test("the phone's back key goes back, and leaves the app from the start page", async ({ app }) => {
  const page = await app.open('/pages/index/index', '1001', { phone: 'android' })
  // by then the app listens to the phone
  await expect(page.getByText('待办任务')).toBeVisible()
  await page.evaluate(() => (location.hash = '/pages/checkTask/SafeProvementList'))
  await at(page, '/pages/checkTask/SafeProvementList')
  const calls = () => page.evaluate(() => window.phone.calls.map(([call]) => call))
  expect(await calls()).toContain('SplashScreen.hide')
  const press = () => page.evaluate(() => window.phone.fire('App', 'backButton'))
  await press()
  await at(page, '/pages/index/index')
  await press()
  await expect.poll(calls).toContain('App.exitApp')
})

test('an ended session is told once, however many requests were out', async ({ app }) => {
  const page = await app.open('/pages/checkTask/SafeProvementList', '1001')
  await expect(page.getByText('归属单位：').first()).toBeVisible()
  app.sandbox.endAllSessions()
  const logouts: string[] = []
  page.on('request', (request) => request.url().includes('/sys/logout') && logouts.push(request.url()))
  await page.evaluate(() => {
    for (const id of ['1', '2', '3']) location.hash = `/pages/checkTask/SafeProvementDetail?id=${id}`
  })
  await expect(page.getByRole('status').getByText('登录已过期')).toBeVisible()
  await at(page, '/pages/login/login')
  await expect(page.locator('[data-page]')).toHaveCount(1)
  expect(logouts).toHaveLength(1)
})

test('pages below keep what was typed and where they were scrolled to', async ({ app }) => {
  const page = await app.open('/pages/checkTask/SafeProvementList', '1001')
  const scrolled = () =>
    top(page)
      .locator('.body')
      .evaluate((body) => body.scrollTop)
  await page.getByText('区域/位置').nth(6).scrollIntoViewIfNeeded()
  const place = await scrolled()
  expect(place).toBeGreaterThan(100)
  await page.getByText('区域/位置').nth(6).click()
  await at(page, '/pages/checkTask/SafeProvementDetail')
  await page.evaluate(() => (location.hash = '/pages/checkTask/SafeProvement'))
  await top(page).getByRole('textbox', { name: '措施:' }).fill('加装护栏')
  await page.evaluate(() => (location.hash = '/pages/home/more'))
  await at(page, '/pages/home/more')

  await page.goBack()
  await expect(top(page).getByRole('textbox', { name: '措施:' })).toHaveValue('加装护栏')
  // this page takes the back key for itself; its bar leads to the list
  await page.goBack()
  await at(page, '/pages/checkTask/SafeProvement')
  await top(page).getByRole('button', { name: '返回' }).click()
  await at(page, '/pages/checkTask/SafeProvementList')
  await page.goBack()
  await at(page, '/pages/checkTask/SafeProvementDetail')
  await page.goBack()
  await at(page, '/pages/checkTask/SafeProvementList')
  expect(await scrolled()).toBe(place)
  await page.goForward()
  await at(page, '/pages/checkTask/SafeProvementDetail')
})

/** Opens pages on top of each other as if their addresses were typed. */
const stackUp = (page: Page, addresses: string[]) =>
  page.evaluate((all) => {
    for (const address of all) location.hash = address
  }, addresses)

test('two taps on the way back leave one page', async ({ app }) => {
  const page = await app.open('/pages/annotation/annotationList', '1001')
  await at(page, '/pages/annotation/annotationList')
  await stackUp(page, ['/pages/user/mySignature', '/pages/component/chooseUser'])
  await at(page, '/pages/component/chooseUser')
  const button = top(page).getByRole('button', { name: '返回' })
  await button.evaluate((one: HTMLElement) => {
    one.click()
    one.click()
  })
  await at(page, '/pages/user/mySignature')
})

test('a return to the start closes everything, from whatever depth and on whatever way', async ({ app }) => {
  const page = await app.open('/pages/home/more', '1001')
  await at(page, '/pages/home/more')
  const home = () => top(page).getByRole('button', { name: '返回' })

  // deeper than browsers remember
  await stackUp(
    page,
    Array.from({ length: 60 }, (_, nth) => `/pages/home/more?nth=${nth}`),
  )
  await expect(page.locator('[data-page]')).toHaveCount(61)
  await home().click()
  await at(page, '/pages/index/index')
  await expect(page.locator('[data-page]')).toHaveCount(1)
  expect(await page.evaluate(() => navigation.currentEntry!.index)).toBe(0)

  // while the browser is going back by itself
  await stackUp(page, ['/pages/annotation/noticeList', '/pages/user/mySignature', '/pages/home/more'])
  await at(page, '/pages/home/more')
  await home().evaluate((one: HTMLElement) => {
    history.back()
    one.click()
  })
  await at(page, '/pages/index/index')
  await expect(page.locator('[data-page]')).toHaveCount(1)
  expect(await page.evaluate(() => navigation.currentEntry!.index)).toBe(0)
})

test('a return to the start waits for a phone that takes seconds to go back', async ({ app }) => {
  const page = await app.visit('1001')
  await page.clock.install()
  await page.goto(`${app.origin}/#/pages/annotation/noticeList`)
  await at(page, '/pages/annotation/noticeList')
  await stackUp(page, ['/pages/user/mySignature', '/pages/home/more'])
  await page.evaluate(() => {
    const go = navigation.traverseTo.bind(navigation)
    navigation.traverseTo = (key) => (setTimeout(() => go(key), 5000), {})
  })
  await top(page).getByRole('button', { name: '返回' }).click()
  await expect
    .poll(async () => {
      await page.clock.runFor(5000) // once the step back has begun
      return page.evaluate(() => navigation.currentEntry!.index)
    })
    .toBe(0)
  await at(page, '/pages/index/index')
  await expect(page.locator('[data-page]')).toHaveCount(1)
})

test('a code from the camera fills in the password, before anybody has signed in', async ({ app }) => {
  const page = await app.open('/pages/login/login')
  await top(page).getByRole('button', { name: '扫码' }).click()
  await at(page, '/pages/component/qv-scancode')
  await top(page).getByRole('button', { name: '返回' }).click()
  await at(page, '/pages/login/login')
  await expect(page.locator('[data-page]')).toHaveCount(1)
})

test('a phone that closes the app behind its camera takes nothing from the form', async ({ app }) => {
  const page = await app.open('/pages/checkTask/SafeProvementList', '1001', { phone: 'android' })
  await at(page, '/pages/checkTask/SafeProvementList')
  await page.evaluate(() => (location.hash = '/pages/checkTask/SafeProvement'))
  await top(page).getByRole('textbox', { name: '措施:' }).fill('加装护栏')
  const again = await closeBehindCamera(page)
  await expect(top(again).getByRole('textbox', { name: '措施:' })).toHaveValue('加装护栏')
  await top(again).getByRole('button', { name: '返回' }).click()
  await at(again, '/pages/checkTask/SafeProvementList')
})

test('a page that cannot come in a dead spot comes with a tap afterwards, and the others are as they were', async ({
  app,
}) => {
  const page = await app.open('/pages/annotation/annotationList', '1001')
  await page.getByRole('tab', { name: '系统消息' }).click()
  await page.route('**/assets/*', (route) => route.abort())
  await stackUp(page, ['/pages/user/mySignature'])
  const again = page.getByRole('button', { name: '网络请求失败，请稍后重试' })
  await again.waitFor()
  await page.unroute('**/assets/*')
  await again.click()
  await expect(top(page).locator('h1')).toHaveText('我的签名')
  await page.goBack()
  await expect(page.getByRole('tab', { name: '系统消息' })).toHaveAttribute('aria-selected', 'true')
})

test('a missing or broken settings file is told, not shown as a white page', async ({ app }) => {
  const page = await app.visit()
  await page.route('**/settings.json', (route) => route.fulfill({ body: '{"apiUrl":"http://x"}' }))
  await page.goto(app.origin)
  await expect(page.getByText('settings.json 缺少: encryptKey, encryptIv')).toBeVisible()
  await page.route('**/settings.json', (route) => route.fulfill({ status: 404 }))
  await page.reload()
  await expect(page.getByText('settings.json 缺失或格式错误')).toBeVisible()
})

test('the first load stays under 100 kB', async ({ app }) => {
  const page = await app.visit()
  const loaded = new Map<string, number>()
  page.on('response', (answer) => {
    const path = new URL(answer.url()).pathname
    if (/\.(js|css|woff2?)$/.test(path)) loaded.set(path, gzipSync(readFileSync(`dist${path}`)).length)
  })
  await page.goto(app.origin)
  await page.getByRole('button', { name: '登 录' }).waitFor()
  await page.waitForLoadState('networkidle')
  const sum = [...loaded.values()].reduce((all, one) => all + one, 0)
  expect(sum, JSON.stringify([...loaded])).toBeLessThan(100_000)
})
