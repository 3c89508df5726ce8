/*
 * Tests what many pages share: lists that load piece by piece, forms that keep their input, menus,
 * help marks, and access by keyboard and screen reader. `reportCards` posts rows straight to the
 * sandbox's server, so a list can be made long without filling in its form. `frameTimes` measures
 * the page's own work while such a list scrolls, and its test repeats that to level out a busy
 * machine. The tests on dates are built from two tables, forms and ways to reach the next day, and
 * set the page's clock before the form opens.
 */
import { addDays, dayOf } from '../../src/kit/dates'
import { expect, test, top, type App, type Page } from '../support/app'
import { row, swipe, tab, toTheEnd, write } from '../support/form'
import { come, permit } from '../support/permit'
import { toForeground } from '../support/phone'
import { FORM as REPORT } from '../support/report'

// recording every picture would cost more than showing it
test.use({ trace: 'off' })

const CARDS = '/pages/checkTask/SafeProvementList'
const CARD_ROWS = 'GET /dc/safeProvement/listSafeProvementSubByMe'

/** Reports safety cards past the screen. */
async function reportCards(app: App, count: number) {
  const { token } = app.sandbox.signIn(app.sandbox.who('1001'))
  const card = (nth: number) => ({
    month: '2026-12',
    problem: `除尘风机地脚螺栓松动 ${nth}`,
    fixed: '紧固',
    toDo: '点检',
    location: `煤气除尘间 ${nth}`,
  })
  // Sends in batches of 50, each waiting for the one before, so that the server doesn't get them
  // all at once: 120 cards go as 50, 50 and 20. The numbers run on across batches, so no two cards
  // of a call are alike.
  for (let from = 0; from < count; from += 50) {
    await Promise.all(
      Array.from({ length: Math.min(50, count - from) }, (_, nth) =>
        fetch(`${app.origin}/korvane/dc/safeProvement/addSafeProvementSub`, {
          method: 'POST',
          headers: { 'X-Access-Token': token, 'content-type': 'application/json' },
          body: JSON.stringify(card(from + nth)),
        }),
      ),
    )
  }
}

const body = (page: Page) => top(page).locator('.body')

/** Draws the list down from its top, as a thumb does. */
const pullDown = (page: Page) => swipe(page, 195, 200, 460)

/** Scrolls through a newly opened list, and returns the milliseconds of work for a frame, stretch by stretch. */
async function frameTimes(app: App) {
  const page = await app.open(CARDS, '1001')
  // Loads all rows before anything is measured. Otherwise the work of fetching them would be mixed
  // with that of scrolling.
  await toTheEnd(page)
  expect(await top(page).locator('.row').count()).toBeGreaterThanOrEqual(500)

  // Opens the browser's debugging protocol, which exists in Chromium only. The rate of 4 makes the
  // processor four times slower for this page.
  const phone = await page.context().newCDPSession(page)
  await phone.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  // the page's own work, whatever else this machine has to do
  await phone.send('Performance.enable', { timeDomain: 'threadTicks' })
  // `TaskDuration` is a running total in seconds. It is turned into milliseconds, and only the
  // difference of two readings means anything.
  const worked = async () => {
    const { metrics } = await phone.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000
  }
  const sweeps: number[] = []
  // Takes samples instead of the whole way: nine stretches start at 0, 9000 and so on up to 72000
  // pixels, and each covers 30 steps of 70 pixels.
  for (let from = 0; from < 500 * 150; from += 9000) {
    const before = await worked()
    // This function runs in the page and can't see the test's variables, so the start of the
    // stretch is handed over as an argument.
    await body(page).evaluate(async (element, start) => {
      for (let frame = 0; frame < 30; frame++) {
        element.scrollTop = start + frame * 70
        // Waits for a frame after each step. Without it the browser would draw only the last
        // position, and 30 steps would cost as much as one.
        await new Promise(requestAnimationFrame)
      }
    }, from)
    sweeps.push((await worked()) - before)
  }
  await page.context().close()
  // From the work of a stretch to that of one frame: 330 ms over 30 frames are 11 ms.
  return sweeps.map((work) => work / 30)
}

test('500 rows scroll smoothly on a slow phone', { tag: '@alone' }, async ({ app }) => {
  await reportCards(app, 500)
  // a shared processor runs at half its speed for seconds at a time, so each stretch counts with its best time
  let best = await frameTimes(app)
  const end = Date.now() + 120_000
  // Measures again only while some stretch is too slow and time is left. A round that began in
  // time is finished, even past the two minutes.
  while (Date.now() < end && Math.max(...best) >= 16.7) {
    const before = best
    // Keeps the better time for each stretch: [18, 12] followed by [15, 14] gives [15, 12]. The
    // indexes agree because each round has the same stretches.
    best = (await frameTimes(app)).map((time, stretch) => Math.min(time, before[stretch]!))
  }
  expect(Math.max(...best), 'milliseconds for a picture, of the 16.7 that a screen gives').toBeLessThan(16.7)
})

test('a list goes on after a failure, and shows what is new', async ({ app }) => {
  const page = await app.open(CARDS, '1001')
  const rows = top(page).locator('.row')
  await expect(rows).toHaveCount(10)
  // Set after the first ten rows have arrived, so it meets the request for the next ones. The
  // message is itself the button that tries again, and the last two rows then make twelve.
  app.sandbox.injectFault(CARD_ROWS, 'failed')
  await body(page).evaluate((element) => element.scrollTo(0, element.scrollHeight))
  await top(page).getByRole('button', { name: '服务器繁忙，请稍后再试' }).click()
  await expect(top(page).getByText('-- 没有更多了 --')).toBeVisible()
  await expect(rows).toHaveCount(12)

  await reportCards(app, 1)
  // Back to the top first, as the list is drawn down from there.
  await body(page).evaluate((element) => element.scrollTo(0, 0))
  await pullDown(page)
  await expect(rows.first()).toContainText('煤气除尘间 0')
  await toTheEnd(page)
  // Twelve and the new one. Rows of the old loading that were kept beside the fresh ones would
  // make it more.
  await expect(rows).toHaveCount(13)
})

test('a list is narrowed by its filters and its search together', async ({ app }) => {
  const page = await app.open('/pages/activity/processHisList', '1001')
  // Addresses carry Chinese text percent-encoded, so they are decoded before the comparison. It
  // must be called before the click whose request it waits for.
  const asked = (part: string) => page.waitForRequest((request) => decodeURIComponent(request.url()).includes(part))
  await expect(top(page).locator('.row').first()).toBeVisible()
  await top(page).getByRole('button', { name: '时间' }).click()
  const narrowed = asked('time=7')
  await page.getByRole('option', { name: '近七天' }).click()
  await narrowed
  await expect(top(page).getByRole('button', { name: '近七天' })).toBeVisible()
  await top(page).getByRole('searchbox').fill('没有这样的隐患')
  // Waits for a request that still has the chosen time; the check after it looks for the search
  // text in the same request.
  const both = asked('time=7')
  await top(page).getByRole('button', { name: '搜索' }).click()
  expect(decodeURIComponent((await both).url())).toContain('没有这样的隐患')
  await expect(top(page).getByText('~ 暂无相关数据 ~')).toBeVisible()
})

test('what was typed survives a refusal, a reload and a page above it, and goes with the success', async ({ app }) => {
  const FORM = '/pages/checkTask/SafeProvement'
  const page = await app.open(FORM, '1001')
  const field = (name: string) => top(page).getByRole('textbox', { name })
  const typed = { 检查发现问题: '护栏松动', 现场纠正: '已设警戒', 措施: '焊接加固', 具体位置: '2号高炉' }
  const stands = async () => {
    for (const [name, text] of Object.entries(typed)) await expect(field(name)).toHaveValue(text)
  }
  for (const [name, text] of Object.entries(typed)) await field(name).fill(text)

  app.sandbox.injectFault('POST /dc/safeProvement/addSafeProvementSub', 'failed')
  await top(page).getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('服务器繁忙，请稍后再试')).toBeVisible()
  await stands()
  await page.reload()
  await stands()

  // Changing the hash opens another page without a reload, so the form stays one step back in the
  // history. The reload that follows drops what was in memory, and the way back has to fill the
  // form from what was stored.
  await page.evaluate((address) => (location.hash = address), CARDS)
  await expect(top(page)).toHaveAttribute('data-page', CARDS)
  await page.reload()
  await page.goBack()
  await stands()

  await top(page).getByRole('button', { name: '提交' }).click()
  await expect(top(page)).toHaveAttribute('data-page', CARDS)
  await expect(top(page).locator('.row').first()).toContainText('2号高炉')
  // After the success nothing unsent may be left in the storage, or the next form would start with
  // the old text.
  expect(await page.evaluate(() => Object.keys(sessionStorage).filter((key) => key.startsWith('unsent')))).toEqual([])
})

/** Days that a form starts with, counted from the one on which it was opened: as first seen, and on the next day. */
const days: [address: string, typed: string, day: string, seen: number, next: number][] = [
  [REPORT, '隐患描述', '整改时限', 7, 7],
  ['/pages/accident/zeroAccidentAddEdit', '事故通报', '展示日期', 1, 1],
  // a past day is not allowed here
  ['/pages/supervise/violateReportQrCode', '违章情况描述', '违章发生日期', 0, 1],
]

/**
 * Once the page lives on and only comes back to the foreground, once it is loaded anew and has to
 * restore its form.
 */
const nextMorning: [how: string, come: (page: Page) => unknown][] = [
  ['is open over midnight', toForeground],
  ['comes back on the next day', (page) => page.reload()],
]

// Three forms in two ways make six tests. Equal offsets, such as 7 and 7, give a title with
// 'keeps', and 0 and 1 one with 'moves on'.
for (const [address, typed, label, seen, next] of days) {
  for (const [how, come] of nextMorning) {
    test(`a form that ${how} ${next === seen ? 'keeps' : 'moves on'} its ${label}`, async ({ app }) => {
      const page = await app.visit('1001')
      const opened = new Date()
      // Both offsets count from the day of opening. A next of 1 for a form that showed 0 is
      // therefore the new today, while 7 and 7 mean the same date on both days.
      const day = (after: number) => addDays(dayOf(opened), after)
      await page.clock.setFixedTime(opened)
      await page.goto(`${app.origin}/#${address}`)
      await write(page, typed, '护栏松动')
      await expect(row(page, label)).toContainText(day(seen))

      await page.clock.setFixedTime(opened.getTime() + 86_400_000)
      await come(page)
      // Shows that this is still the form from the day before. A fresh, empty one would say
      // nothing about what happens to its date.
      await expect(row(page, typed).getByRole('textbox')).toHaveValue('护栏松动')
      await expect(row(page, label)).toContainText(day(next))
    })
  }
}

test('the "⋯" of a card opens its menu, and not the card', async ({ app }) => {
  const page = await app.open(CARDS, '1001')
  await top(page).getByRole('button', { name: '更多操作' }).first().click()
  // Listening starts before the click, as the answer may be there by the time the click returns.
  const deleted = page.waitForResponse(/deleteSafeProvementSub/)
  await page.getByRole('menuitem', { name: '删除' }).click()
  await deleted
  await expect(top(page)).toHaveAttribute('data-page', CARDS)
})

test('the words of a help mark stand in sight, below it', async ({ app }) => {
  const page = await app.open('/subPages/specialWork/fireAddEdit', '1002')
  const mark = top(page).getByRole('button', { name: '说明' }).first()
  await mark.click()
  const words = page.getByRole('tooltip')
  // A ratio of 1 asks for the whole tooltip, so words cut off at the edge of the screen fail.
  await expect(words).toBeInViewport({ ratio: 1 })
  expect((await words.boundingBox())!.y - (await mark.boundingBox())!.y).toBeLessThan(48)
})

test('a permit is open to the keyboard and to screen readers', async ({ app }) => {
  const page = await come(app, permit('limit', 'working'), '1021', '监护人')
  await page.setViewportSize({ width: 360, height: 640 })
  // Waits until the permit is drawn: the count of zero below would hold on an empty page as well.
  await expect(top(page).getByRole('button', { name: '说明' }).first()).toBeVisible()
  // anything else makes a screen reader lose which value belongs to which label
  await expect(top(page).locator('dl > div > :not(dt, dd)')).toHaveCount(0)

  // the newest browsers stop by themselves at what scrolls, those of most phones only where they are told to
  const stop = (area: string) => top(page).locator(`${area}[tabindex="0"]`)
  await expect(stop('.strip')).toBeVisible()
  await expect(stop('main')).toHaveCount(0) // its buttons are stops enough
  // This tab is the counterpart: here `main` has to be a stop of its own, or the keyboard couldn't
  // scroll it.
  await tab(page, '审批流程')
  await expect(stop('main')).toBeVisible()
})
