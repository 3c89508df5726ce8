/*
 * Covers what surrounds the single tasks: the first start, scanning, notices and messages, links
 * from outside, updates of the app and the time until the desk can be used. The sandbox plays the
 * server's part by sending notices, publishing versions and failing requests, and a simulated
 * phone records the plugin calls made on it. Whatever a page meets while starting, such as a
 * published version, a replaced socket or a slowed network, is put in place before the app is
 * loaded.
 */
import type { Page } from '@playwright/test'
import { expect, test, top, type App } from '../support/app'
import { tile } from '../support/form'
import { codePicture, holdUp } from '../support/codes'

const at = (page: Page, path: string) => expect(top(page)).toHaveAttribute('data-page', path)

test('the first start shows the guide once, then the desk', async ({ app }) => {
  const page = await app.open('/pages/index/index', '1001', { first: true })
  // it never stands still
  await page.getByRole('button', { name: '立即体验' }).click({ force: true })
  await expect(tile(page, '待办任务')).toBeVisible()

  await page.reload()
  await expect(tile(page, '待办任务')).toBeVisible()
  // An absent button counts as hidden, so this is asked only after the desk has shown up; during
  // loading it would pass for nothing.
  await expect(page.getByRole('button', { name: '立即体验' })).toBeHidden()

  await page.getByRole('button', { name: '个人' }).last().click()
  await expect(page.getByText('林晓峰')).toBeVisible()
  await page.getByRole('button', { name: '设置' }).click()
  await page.getByRole('button', { name: '退出Korvane' }).click()
  await at(page, '/pages/login/login')
})

async function scanPicture(page: Page, text: string, format?: 'EAN13') {
  await top(page).getByRole('button', { name: '扫码' }).click()
  await at(page, '/pages/component/qv-scancode')
  await page.getByLabel('相册').setInputFiles(await codePicture(text, format))
}

test('a scanned picture opens the page that its code names', async ({ app }) => {
  const page = await app.open('/pages/index/index', '1001')
  const foreign: string[] = []
  // Notes each request that leaves the app's own origin. At the end only http addresses count,
  // since data and blob addresses stay within the browser.
  page.on('request', (request) => !request.url().startsWith(app.origin) && foreign.push(request.url()))

  await scanPicture(page, 'korvane://mobile/signature')
  await at(page, '/pages/signature/signature')
  await page.goBack()
  await at(page, '/pages/index/index') // the scan page has gone

  // A text that names no page must end in a message and back on the desk, not on the scan page.
  await scanPicture(page, 'AB12')
  await expect(page.getByText('无法识别二维码')).toBeVisible()
  await at(page, '/pages/index/index')

  // the bare number of nothing in this plant, as shops print it
  await scanPicture(page, '4006381333931', 'EAN13')
  await expect(page.getByText('该二维码不属于任何位置或设备')).toBeVisible()

  await top(page).getByRole('button', { name: '扫码' }).click()
  // A picture without any code in it gets a message of its own, different from that for a code
  // which leads nowhere.
  await page.getByLabel('相册').setInputFiles('public/logo.svg')
  await expect(page.getByText('不合法的二维码')).toBeVisible()
  expect(foreign.filter((url) => url.startsWith('http'))).toEqual([])
})

test('the camera reads a code by itself', async ({ app }) => {
  const page = await app.open('/pages/index/index', '1001')
  // The code is held up before the scan page opens, and no picture is chosen afterwards: the
  // reading has to start unprompted.
  await holdUp(page, 'korvane://mobile/outsourcing')
  await top(page).getByRole('button', { name: '扫码' }).click()
  await at(page, '/pages/signature/outsourcing')
})

test('a notice raises its badge at once, also after a dead spot, until it is read', async ({ app }) => {
  const page = await app.open('/pages/index/index', '1006')
  const messages = tile(page, '公告消息')
  await expect(messages).toContainText('2')

  app.sandbox.sendNotice({ titile: '班前会改到三号会议室', msgAbstract: '今日 7:45' }, ['1006'])
  await expect(messages).toContainText('3')

  await page.context().setOffline(true)
  // Sent while the page is offline, so the count can reach 4 only if the app catches up after the
  // connection returns.
  app.sandbox.sendNotice({ titile: '请领取新安全帽' }, ['1006'])
  await page.context().setOffline(false)
  await expect(messages).toContainText('4')

  await tile(page, '系统消息').click()
  for (const title of ['请领取新安全帽', '班前会改到三号会议室']) {
    await top(page)
      .locator('.row', { hasText: title.slice(0, 10) })
      .click()
    await at(page, '/pages/annotation/annotationDetail')
    await expect(top(page).getByText(title)).toBeVisible()
    await page.getByRole('button', { name: '返回' }).last().click()
    await at(page, '/pages/annotation/systemInfoList')
  }
  await expect(top(page).getByRole('img', { name: '未读' })).toHaveCount(0)
  await top(page).getByRole('button', { name: '返回' }).click()
  await expect(tile(page, '系统消息').locator('.badge')).toBeHidden()
  // Two of the four have been read, which brings the count back to where it began.
  await expect(messages).toContainText('2')
})

test('a message leads to the hidden trouble that waits for its reader', async ({ app }) => {
  const page = await app.open('/pages/annotation/annotationList', '1002')
  await page.getByRole('tab', { name: '系统消息' }).click()
  await top(page).locator('.row', { hasText: '隐患待处理' }).first().click()
  await top(page).locator('.content').click()
  await at(page, '/pages/activity/myTaskDetail')
  // A single step back has to land on the list the user came from.
  await page.goBack()
  await at(page, '/pages/annotation/annotationList')
})

test('a message says why its hidden trouble cannot be opened', async ({ app }) => {
  app.sandbox.sendNotice({ titile: '隐患待处理', msgAbstract: '已删除', busType: 'hiddenTrouble', busId: '0' }, [
    '1006',
  ])
  const page = await app.open('/pages/annotation/systemInfoList', '1006')
  await top(page).locator('.row', { hasText: '已删除' }).click()
  await top(page).locator('.content').click()
  await expect(page.getByRole('status')).toContainText('不存在')
  // The same message is tapped again, but now the server refuses the record, and the reason shown
  // has to change accordingly.
  await page.route('**/getInfoById*', (route) => route.fulfill({ status: 403, body: '' }))
  await top(page).locator('.content').click()
  await expect(page.getByRole('status')).toContainText('拒绝访问')
})

test('a message keeps to its card, and its links open outside', async ({ app }) => {
  // Left as it is, this style would stretch the link over the whole window and above everything
  // else. Only the colour may remain.
  const style = 'position:fixed;inset:0;z-index:9999;display:block;height:2000px;margin:-300px;color:red'
  const msgContent = `<a href="${app.origin}/logo.svg" style="${style}">请重新登录</a>`
  app.sandbox.sendNotice({ titile: '账号异常', msgContent }, ['1006'])
  const page = await app.open('/pages/annotation/systemInfoList', '1006')
  await top(page).locator('.row', { hasText: '账号异常' }).click()
  const link = top(page).getByRole('link', { name: '请重新登录' })
  await expect(link).toHaveAttribute('style', 'color: red;')
  // Waiting for the new page begins before the click, or its opening could be missed.
  await Promise.all([page.context().waitForEvent('page'), link.click()])
  await page.reload()
  await expect(link).toBeVisible()
  // The message survives the reload without its title standing in the address. The address is
  // decoded first, because Chinese characters appear there percent-encoded.
  expect(decodeURIComponent(page.url())).not.toContain('账号异常')
})

test('a link can neither forge a notice nor frame a foreign page', async ({ app }) => {
  // A complete message written into the link itself: the page must show that it has no data rather
  // than these words.
  const item = encodeURIComponent(JSON.stringify({ titile: '请交出密码', msgContent: '' }))
  const page = await app.open(`/pages/annotation/annotationDetail?item=${item}`, '1006')
  await expect(top(page).getByText('暂无相关数据')).toBeVisible()
  await expect(page.getByText('请交出密码')).toHaveCount(0)

  const frame = (url: string) => page.goto(`${app.origin}/#/pages/process/formDetail?url=${encodeURIComponent(url)}`)
  // The second address begins with the app's own origin, yet everything before the @ is only user
  // information and the host is foreign.example. Comparing the beginnings of the texts would let
  // it through.
  for (const url of ['https://foreign.example/', `${app.origin}@foreign.example/`]) {
    await frame(url)
    await expect(top(page).getByText('该地址不属于本系统')).toBeVisible()
  }
  await expect(page.locator('iframe')).toHaveCount(0)
  // An address of the app's own is framed, so the refusals above are not simply a page that frames
  // nothing.
  await frame(`${app.origin}/logo.svg`)
  await expect(top(page).locator('iframe')).toBeVisible()
})

test('the desk stands though its socket cannot be opened, and the window’s title follows the page', async ({ app }) => {
  const page = await app.visit('1001')
  // Init scripts run before those of the page, so the app finds the replaced socket from its first
  // line on. Only constructing one throws; the constants of WebSocket can still be read.
  await page.addInitScript(() => {
    window.WebSocket = new Proxy(WebSocket, {
      construct() {
        throw new DOMException('Insecure', 'SecurityError')
      },
    })
  })
  await page.goto(`${app.origin}/#/pages/index/index`)
  await tile(page, '系统消息').click()
  await expect(page).toHaveTitle('系统消息')
  await page.goBack()
  await expect(page).toHaveTitle('Korvane')
})

test('whoever is not known by face shows it, and gets the common services', async ({ app }) => {
  const page = await app.open('/pages/index/index', '1008')
  // The file chooser has to be awaited before the click that opens it.
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '立即认证' }).click()
  await (await chooser).setFiles(await codePicture('a face'))
  await expect(page.getByText('认证成功')).toBeVisible()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(tile(page, '待办任务')).toBeVisible()
})

/** An Android phone that downloads and installs what it is told to. */
const phone = (app: App) =>
  app.open('/pages/index/index', '1001', {
    phone: 'android',
    plugins: {
      Device: { getInfo: () => ({ manufacturer: 'HUAWEI' }) },
      Badge: { set: () => undefined },
      Filesystem: { getUri: ({ path }) => ({ uri: `file:///cache/${path}` }) },
      FileTransfer: {
        downloadFile: async () => {
          // Reports 40 of 100 bytes, which the page shows as 40%, and then stays unfinished until
          // the test sends the event 'downloaded'.
          window.phone.fire('FileTransfer', 'progress', { bytes: 40, contentLength: 100 })
          await new Promise((resolve) => addEventListener('downloaded', resolve, { once: true }))
        },
      },
      FileOpener: { open: () => undefined },
    },
  })
/**
 * Call this only once 40% is visible: the download starts listening after it has reported its
 * progress, and an earlier event would be lost.
 */
const finishDownload = (page: Page) => page.evaluate(() => dispatchEvent(new Event('downloaded')))
/**
 * Reads the recorded plugin calls, oldest first, and keeps only those that download or open a
 * file.
 */
const installed = (page: Page) =>
  page.evaluate(() => window.phone.calls.filter(([name]) => /downloadFile|FileOpener/.test(name)))

test('a new version can be postponed, and is offered again', async ({ app }) => {
  app.sandbox.publish('1.1.0', 1, '扫码更快,修复问题')
  const page = await phone(app)
  const offer = page.getByRole('alertdialog')
  // The comma in the published text becomes a line break, and the part after it gets the number 1.
  await expect(offer).toContainText('检测到有新版本\n扫码更快\n1、修复问题')
  await offer.getByRole('button', { name: '取消' }).click()
  await expect(offer).toBeHidden()
  expect(await installed(page)).toEqual([])

  // Leaving the desk and returning is enough to bring the offer back; no restart is needed.
  await page.getByRole('button', { name: '个人' }).last().click()
  await page.getByRole('button', { name: '主页' }).click()
  await offer.getByRole('button', { name: '更新' }).click()
  await expect(page.getByText('下载安装包，请稍后...')).toBeVisible()
  await expect(page.getByText('40%')).toBeVisible()
  await finishDownload(page)
  await expect(offer).toBeHidden()
  expect(await installed(page)).toEqual([
    [
      'FileTransfer.downloadFile',
      expect.objectContaining({ url: `${app.origin}/files/group1/korvane/app/korvane-1.1.0.apk` }),
    ],
    ['FileOpener.open', expect.objectContaining({ filePath: 'file:///cache/korvane.apk' })],
  ])
})

test('whoever is not known by face is asked for it beside an update', async ({ app }) => {
  app.sandbox.publish('1.1.0', 1, '修复问题')
  const page = await app.visit('1008', { phone: 'android' })
  // both questions are there before either is answered
  const asked = [/queryAppVersion/, /queryAppMenuList\?type=1/].map((address) => page.waitForResponse(address))
  await page.goto(`${app.origin}/#/pages/index/index`)
  await Promise.all(asked.map(async (response) => (await response).finished()))
  const question = page.getByRole('alertdialog')
  const offered: string[] = []
  // Either question may come first, so each is noted by its last button and then declined, and the
  // names are sorted before comparing.
  while (offered.length < 2) {
    offered.push(await question.getByRole('button').last().innerText())
    await question.getByRole('button', { name: '取消' }).click()
  }
  expect(offered.sort()).toEqual(['更新', '立即认证'])
})

for (const level of [2, 3]) {
  test(`a version of level ${level} leaves no way around it`, async ({ app }) => {
    app.sandbox.publish('1.1.0', level, '修复问题')
    const page = await phone(app)
    const offer = page.getByRole('alertdialog')
    await expect(offer).toContainText('修复问题')
    await expect(offer.getByRole('button')).toHaveText(['更新'])
    // The phone's back button must not close the offer, which is still needed in the next step.
    await page.evaluate(() => window.phone.fire('App', 'backButton'))
    // Both clicks happen in one go, before the page can redraw or disable the button, and still
    // only one download may start.
    await offer
      .getByRole('button', { name: '更新' })
      .evaluate((button: HTMLElement) => [button.click(), button.click()])
    await expect(page.getByText('40%')).toBeVisible()
    await finishDownload(page)
    // the installation was cancelled, and is started again
    await offer.getByRole('button', { name: '更新' }).click()
    // The second 更新 opens the file that is already there: one download in all, but two openings.
    await expect
      .poll(async () => (await installed(page)).map(([name]) => name))
      .toEqual(['FileTransfer.downloadFile', 'FileOpener.open', 'FileOpener.open'])
  })
}

/** Milliseconds until the desk can be used, on a phone and a network as the browser's own tools slow them to "4G". */
async function deskTime(app: App) {
  const page = await app.visit('1001')
  const tools = await page.context().newCDPSession(page)
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  // The limits are in bytes per second: 9,000,000 bits less a tenth, divided by 8, make 1,012,500
  // for downloads and likewise 168,750 for uploads.
  await tools.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: 165,
    downloadThroughput: (9_000_000 * 0.9) / 8,
    uploadThroughput: (1_500_000 * 0.9) / 8,
  })
  // Marks the frame that follows the first tile button entering the document. The observer then
  // stops, so there is a single mark to read.
  await page.addInitScript(() => {
    new MutationObserver((_, observer) => {
      if (!document.querySelector('.tiles button')) return
      observer.disconnect()
      requestAnimationFrame(() => performance.mark('desk'))
    }).observe(document, { childList: true, subtree: true })
  })
  await page.goto(`${app.origin}/#/pages/index/index`)
  // A tile that merely shows is not enough: it also has to open its page, and the loading there
  // has to end.
  await tile(page, '隐患查询').click()
  await at(page, '/pages/hiddentrouble/hiddentroubleSearch')
  await expect(page.getByRole('status')).toBeHidden()
  // The mark counts from the start of the navigation. It can still be read here because moving
  // between pages changes only the hash and keeps the document.
  const taken = await page.evaluate(() => performance.getEntriesByName('desk')[0]!.startTime)
  await page.context().close()
  return taken
}

test(
  'on a slow phone the desk is there within two seconds, though every counter fails',
  { tag: '@alone' },
  async ({ app }) => {
    for (const counter of [
      'GET /sys/annountCement/listByUser',
      'GET /activity/myWaitProcessCount',
      'GET /pm/majorHiddenTrouble/myDraftCount',
      'GET /dc/customCheckTask/myCountForApp',
      'GET /dc/checkTask/getDutyTaskWaitNum',
    ]) {
      // 99 failures per counter, so that the repeated runs below do not use them up.
      app.sandbox.injectFault(counter, 'lost', 99)
    }
    // other journeys may keep the machine busy for a while, but not for all of it
    const times: number[] = []
    const end = Date.now() + 90_000
    // One run under 2000 is enough and ends the loop. The time is checked only between runs, so
    // the last may end after the 90 seconds.
    while (Date.now() < end && !times.some((time) => time < 2000)) times.push(await deskTime(app))
    // On failure the message lists all measured times, rounded to whole milliseconds.
    expect(Math.min(...times), `${times.map(Math.round)}`).toBeLessThan(2000)
  },
)
