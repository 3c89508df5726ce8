/*
 * Connects the padlock pages to simulated Bluetooth padlocks and compares what the page says with
 * what the padlock itself has recorded. A test takes a padlock by name, gives it a defect if
 * needed, opens a page with Bluetooth, then scans, connects and sends commands. `watchOutput` and
 * `secretsOf` belong together: one collects what the page shows, logs and stores, the other lists
 * what must not appear there. The last test reads the built app from `dist` and looks for the same
 * secrets and for traces of the simulation.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test, top, type App, type Page } from '../support/app'
import { answer, said, tap } from '../support/form'
import { addBluetooth, connectTo, openWithBluetooth, padlockOf, padlockRow, setRadio } from '../support/padlocks'

const TEST_PAGE = '/pages/el/bluetoothLock'
const CONSOLE = '/pages/el/bluetoothLockConsole'

const shows = (page: Page, text: string) => expect(top(page)).toContainText(text)

/** Returns everything that the page has shown or logged, and what it has stored. */
function watchOutput(page: Page) {
  // Console lines are collected from this call on, so it belongs before the first scan; content
  // and storage are read anew whenever the returned function is called.
  const lines: string[] = []
  page.on('console', (message) => lines.push(message.text()))
  return async () =>
    [...lines, await page.content(), await page.evaluate(() => JSON.stringify([localStorage, sessionStorage]))]
      .join('\n')
      .toLowerCase()
}

function secretsOf({ sandbox }: App) {
  const { lplkTestLocks = [], ...keys } = sandbox.phoneSettings
  // The password is looked for as plain text and as hex, since it could show up in a dump of
  // bytes. `toString('hex')` writes lower case, as does the output that is searched.
  const password = Buffer.from(keys.sgOpenPassword).toString('hex')
  return [...Object.values(keys), password, ...lplkTestLocks.map(({ openCode }) => openCode!)]
}

test('the test page opens its padlock and no other, and lets go of it when it is left', async ({ app }) => {
  const [lockA, lockB] = app.sandbox.testPadlockNames.map((name) => padlockOf(app, name))
  const page = await openWithBluetooth(app, TEST_PAGE, '1004', { phone: 'android' })
  const output = watchOutput(page)
  await shows(page, '蓝牙初始化成功')
  await tap(page, '开始扫描')
  lockB!.switchOn()
  await expect(padlockRow(page, lockB!)).toContainText('策略: 锁B')
  await expect(top(page)).not.toContainText('SG-')

  await connectTo(page, lockB!)
  await connectTo(page, lockA!)
  // Connecting to one padlock must let go of the other, or the open command could reach the wrong
  // one.
  expect(lockB!.isConnected).toBe(false)
  await shows(page, '锁的状态：关')
  await tap(page, '4. 开锁')
  await shows(page, '锁的状态：开')
  // Counts the frames as well as the state: exactly one open command for the connected padlock and
  // none for the other.
  expect([lockA!.isOpen, lockA!.openFrames, lockB!.isOpen, lockB!.openFrames]).toEqual([true, 1, false, 0])
  lockA!.shut()
  await shows(page, '锁的状态：关')
  for (const secret of secretsOf(app)) expect(await output()).not.toContain(secret)

  await tap(page, '返回')
  // The link ends some time after the page is left, hence the poll.
  await expect.poll(() => lockA!.isConnected).toBe(false)
})

test('the test page tells a wrong key, a wrong open code, a flat battery and a connection that hangs', async ({
  app,
}) => {
  const [foreign, hanging] = app.sandbox.testPadlockNames.map((name) => padlockOf(app, name))
  // This padlock comes from the plant's list and not from the test padlocks. The link works, but
  // its open command is refused.
  const ofThePlant = padlockOf(app, app.sandbox.padlockNames[39]!)
  foreign!.defect('wrongKey')
  hanging!.defect('hangs')
  hanging!.switchOn()
  // It must start shut; otherwise `isOpen` being false after the refused command would prove
  // nothing.
  ofThePlant.shut()
  const page = await openWithBluetooth(app, TEST_PAGE, '1004', { phone: 'ios' })
  await tap(page, '开始扫描')

  await tap(padlockRow(page, hanging!), '3. 连接')
  await shows(page, '连接中...')
  // The hanging connection is given up by hand, and the next padlock must still be reachable
  // afterwards.
  await tap(page, '断开当前')
  await connectTo(page, foreign!)
  await shows(page, '当前状态：状态解析失败')
  await shows(page, '锁的状态：未知')

  await connectTo(page, ofThePlant)
  await tap(page, '4. 开锁')
  // The array has to match in length too: one frame was sent, it was refused, and it was not
  // repeated.
  await expect.poll(() => ofThePlant.frames).toMatchObject([{ accepted: false }])
  await shows(page, '当前状态：开锁未成功')
  expect(ofThePlant.isOpen).toBe(false)

  ofThePlant.flat()
  await shows(page, '当前状态：连接已断开')
  await expect(page.getByRole('button', { name: '4. 开锁' })).toBeHidden()
  await tap(padlockRow(page, ofThePlant), '3. 连接')
  await shows(page, '当前状态：连接失败')
})

for (const phone of ['android', 'ios'] as const) {
  test(`${phone}: impatient taps do not end a search, and a padlock that fell asleep is opened again`, async ({
    app,
  }) => {
    const [padlock, late] = app.sandbox.testPadlockNames.map((name) => padlockOf(app, name))
    const page = await openWithBluetooth(app, TEST_PAGE, '1004', { phone })
    // Android withholds results from an app that starts more than five scans within 30 seconds.
    // Seven quick taps would go past that if each of them started a scan.
    for (let taps = 0; taps < 7; taps++) {
      await tap(page, '开始扫描')
      await shows(page, '扫描中...')
      await padlockRow(page, padlock!).waitFor()
    }
    await connectTo(page, padlock!)
    padlock!.fallAsleep()
    await shows(page, '当前状态：连接已断开')
    // This padlock is switched on only now, and its row must appear without another tap on scan:
    // neither the connection nor its loss may end the search.
    late!.switchOn()
    await padlockRow(page, late!).waitFor()

    await tap(padlockRow(page, padlock!), '3. 连接')
    // The connection is asked for while the padlock still sleeps and must be completed once it
    // wakes.
    padlock!.switchOn()
    await shows(page, '锁的状态：关')
    await tap(padlockRow(page, padlock!), '4. 开锁')
    await shows(page, '锁的状态：开')
    expect(padlock!.isOpen).toBe(true)
  })
}

for (const [address, scan, found] of [
  [TEST_PAGE, '开始扫描', 'LPLK_'],
  [CONSOLE, '扫描设备', '扫描到的设备'],
] as const) {
  test(`${address} says what the phone lacks, and goes on once it is there`, async ({ app }) => {
    const page = await app.visit('1004', { phone: 'android' })
    await addBluetooth(app, page, { hasLocation: false, isAllowed: false, isOn: false })
    // The incomplete settings are served once. The next request gets the real ones, so tapping
    // scan again gets past the first obstacle.
    await page.route('**/settings.phone.json', (route) => route.fulfill({ json: { lplkKey: 'abc' } }), { times: 1 })
    await page.goto(`${app.origin}/#${address}`)
    const obstacle = top(page).getByRole('alert')
    await expect(obstacle).toContainText('蓝牙锁参数未配置')

    await tap(page, scan)
    await expect(page.getByRole('alertdialog')).toContainText('Android 扫描蓝牙需要开启系统定位服务')
    await answer(page)
    // The obstacles come one at a time: location, then permission, then the radio itself. Each is
    // removed just before the next tap, so a changed order of checks fails here.
    await setRadio(page, { hasLocation: true })
    await tap(page, scan)
    await expect(page.getByRole('alertdialog')).toContainText('请授予蓝牙权限后重试')
    await answer(page)
    await setRadio(page, { isAllowed: true })
    await tap(page, scan)
    await expect(obstacle).toHaveText('请开启蓝牙')
    await setRadio(page, { isOn: true })
    await tap(page, scan)
    await shows(page, found)
    await expect(obstacle).toBeHidden()
  })
}

async function connectConsole(app: App, name: string) {
  const page = await openWithBluetooth(app, CONSOLE, '1004', { phone: 'android' })
  await tap(page, '扫描设备')
  // The first scan is unfiltered and must find `sg-meter`, which is no padlock. After the filter
  // and a second scan a single device remains, so the filter has really removed something.
  await page.getByRole('radio', { name: 'sg-meter' }).waitFor()
  await page.getByRole('radio', { name: '过滤锁设备' }).click()
  await tap(page, '扫描设备')
  await page.getByRole('radio', { name }).click()
  await shows(page, '扫描到的设备 (1):')
  await tap(page, '连接设备')
  return page
}

test('the console gets a token, sends every command, and forgets the token with the link', async ({ app }) => {
  const padlock = padlockOf(app, app.sandbox.sgPadlockNames[0]!)
  const page = await connectConsole(app, padlock.name)
  const output = watchOutput(page)
  const state = page.getByRole('region', { name: '蓝牙锁状态' })
  await expect(state).toContainText('锁状态: 关闭')

  await tap(page, '开锁')
  await said(page, '开锁成功')
  expect(padlock.isOpen).toBe(true)
  await tap(page, '关锁')
  await said(page, '关锁成功')
  await tap(page, '开锁')
  await expect(state).toContainText('锁状态: 开启')
  // Shut by hand, without a command: the page must learn of it from the padlock.
  padlock.shut()
  await expect(state).toContainText('锁状态: 关闭')
  for (const button of ['查询状态', '获取电量', '同步时间']) await tap(page, button)
  await shows(page, '时间同步: 成功')
  // A refused frame would appear as `false` in the joined text. The list shows that the token
  // comes first, that each tap sends one frame, and that shutting by hand sends none.
  expect(padlock.frames.map(({ command, accepted }) => accepted && command).join()).toBe(
    'token,open,close,open,state,battery,time',
  )
  await shows(page, '解密数据: 06020D********')
  for (const secret of secretsOf(app)) expect(await output()).not.toContain(secret)

  // After the link is lost, the token may not be used again: it is cleared and the button to open
  // is disabled until a new one is fetched.
  padlock.drop()
  await said(page, '连接已断开')
  await expect(state).toContainText('Token: 未获取')
  await expect(page.getByRole('button', { name: '开锁' })).toBeDisabled()
})

test('the console tells a padlock with another key', async ({ app }) => {
  const padlock = padlockOf(app, app.sandbox.sgPadlockNames[0]!)
  padlock.defect('wrongKey')
  const page = await connectConsole(app, padlock.name)
  // The request for the token is the only frame sent, and it is refused; without a token no
  // further command may follow.
  await expect.poll(() => padlock.frames).toMatchObject([{ accepted: false }])
  await shows(page, '蓝牙锁无响应，请检查密钥')
  await expect(page.getByRole('button', { name: '开锁' })).toBeDisabled()
})

test('at a desk, the padlocks are handled on a page beside the app', async ({ app }) => {
  const padlock = padlockOf(app, app.sandbox.padlockNames[0]!)
  const page = await app.visit('1004')
  await page.setViewportSize({ width: 1366, height: 768 })
  // The simulated radio is injected before the page loads, so that the app finds Bluetooth when it
  // starts.
  await page.addInitScript(await (await fetch(`${app.origin}/outside/padlocks/radio.js`)).text())
  await page.goto(`${app.origin}/#${TEST_PAGE}`)
  await tap(page, '开始扫描')
  const inHand = page.frameLocator('[title=模拟蓝牙锁]').getByRole('listitem', { name: padlock.name })
  await tap(inHand, '开机')
  await tap(padlockRow(page, padlock), '3. 连接')
  await shows(page, '锁的状态：开')
  // The padlock is shut in the frame beside the app, and the app must show the change without a
  // tap of its own.
  await tap(inHand, '用手关锁')
  await shows(page, '锁的状态：关')
})

test('the built app holds no padlock settings and no way to a simulated padlock', async ({ app }) => {
  const files = readdirSync('dist', { recursive: true, encoding: 'utf8' })
  expect(files.filter((file) => file.includes('settings.phone'))).toEqual([])
  const traces = [...secretsOf(app), '/outside/padlocks', 'radiostart', 'sandbox.heldUp', 'LPLK_C4D5E6F708']
  // Only text formats are searched. The name passed to `expect` makes a failure say which of them
  // holds the trace.
  for (const file of files.filter((name) => /\.(js|html|json)$/.test(name))) {
    const content = readFileSync(`dist/${file}`, 'utf8')
    expect(
      traces.filter((trace) => content.includes(trace)),
      file,
    ).toEqual([])
  }

  // even beside the local back end, with its settings at hand
  const page = await app.open(TEST_PAGE, '1004')
  await expect(top(page).getByRole('alert')).toHaveText('当前设备不支持蓝牙')
  // With the settings answered by 404, the tap must lead to the hint about the phone app instead
  // of a scan.
  await page.route('**/settings.phone.json', (route) => route.fulfill({ status: 404 }))
  await tap(page, '开始扫描')
  await expect(top(page).getByRole('alert')).toHaveText('蓝牙锁只能在手机 App 中使用')
})
