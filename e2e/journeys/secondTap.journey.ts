/*
 * Touches the screen faster than a page can settle, and checks which touches may count. A second
 * touch on one spot must not press what has just appeared there, while steppers, ticks, tabs, date
 * wheels and the way back must take each one. Touches go to bare coordinates, as touchscreen.tap
 * does not wait for an element to be ready. The positions are therefore measured beforehand,
 * through middle or from an element's box.
 */
import type { Locator } from '@playwright/test'
import { expect, test, top, type App, type Page } from '../support/app'
import { at, row, tab, tile, write } from '../support/form'
import { come, permit } from '../support/permit'

interface Spot {
  x: number
  y: number
}

const small = { width: 360, height: 640 }
/**
 * Gives back a function, so that the table below can name a button before there is a page to look
 * on.
 */
const button = (name: string) => (page: Page) => page.getByRole('button', { name, exact: true }).last()

async function headCount(app: App) {
  const page = await come(app, permit('limit', 'working'), '1021', '监护人')
  await tab(page, '人物情况')
  return page
}

const middle = async (element: Locator): Promise<Spot> => {
  await element.click({ trial: true }) // once it has stopped moving
  // The trial click has already found the element visible, so it has a box here.
  const { x, y, width, height } = (await element.boundingBox())!
  return { x: x + width / 2, y: y + height / 2 }
}

/** Scrolls the page until this element lies at that height, if it does not stand at the foot. */
const bringTo = (element: Locator, height: number) =>
  element.evaluate((it, to) => {
    const body = it.closest('main')
    // An element outside the scrolling part, such as a button at the foot, stays where it is.
    if (!body) return
    // A screen's height of extra room lets even the last element be scrolled up far enough.
    body.style.paddingBottom = '640px'
    const { top, bottom } = it.getBoundingClientRect()
    // With the middle at 500 and a wanted height of 300, scrolling by 200 brings it to 300.
    body.scrollBy(0, (top + bottom) / 2 - to)
  }, height)

/** Counts the taps that reach something. */
async function watchTaps(page: Page) {
  await page.evaluate(() => {
    const counted = Object.assign(window, { taps: 0 })
    // Listening in the capture phase on the document counts a click even if a handler further in
    // stops it.
    document.addEventListener('click', () => counted.taps++, true)
  })
  return () =>
    page.evaluate(async () => {
      // a touch becomes a tap before the next frame but one
      for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame)
      return (window as any).taps
    })
}

// Each row gives the way to the page, the control touched first, the one that then comes to lie
// under the finger and, for the search, the request to hold back.
for (const [name, open, first, next, slow] of [
  [
    'the step of the record that a card opens',
    (app: App) => app.open('/pages/el/startUnlockList', '1005'),
    (page: Page) => top(page).getByRole('article').last(),
    button('开始解锁'),
  ],
  ['the submit of a sheet that has come up', headCount, button('人物出入记录'), button('提交')],
  [
    'the answer to a question',
    (app: App) => come(app, permit('high', 'working'), '1003', '作业验收人'),
    button('停止施工'),
    button('确定'),
  ],
  [
    'what a slow search has found',
    async (app: App) => {
      const page = await app.open('/pages/systemManager/search', 'admin')
      await write(page, '姓名', '赵海涛')
      return page
    },
    button('搜索'),
    button('重置密码'),
    'GET /customSys/user/getUserInfo',
  ],
] as const) {
  test(`a second touch on one spot does not take ${name}`, async ({ app }) => {
    const page = await open(app)
    await page.setViewportSize(small)
    await first(page).click()
    // This first run only measures where the next control will stand. It is then closed, and the
    // real run starts from a fresh page.
    const spot = await middle(next(page))
    await page.close()

    const phone = await open(app)
    await phone.setViewportSize(small)
    // Moves the first control to the height where the next one will appear, so that both touches
    // can share one spot.
    await bringTo(first(phone), spot.y)
    const taps = await watchTaps(phone)
    const began = Date.now()
    if (slow) app.sandbox.injectFault(slow, 'held')
    await phone.touchscreen.tap(spot.x, spot.y)
    if (slow) {
      // The answer is held back for over a second, so a pause counted from the first touch would
      // have run out. The protection has to count from when the result appears.
      await expect.poll(() => Date.now() - began).toBeGreaterThan(1000)
      app.sandbox.release()
    }
    await expect(next(phone)).toBeVisible()
    await phone.touchscreen.tap(spot.x, spot.y)
    // Still one: the second touch reached nothing.
    expect(await taps()).toBe(1)
    // once it has been there to be seen, it acts
    await expect(async () => {
      await phone.touchscreen.tap(spot.x, spot.y)
      expect(await taps()).toBe(2)
    }).toPass({ intervals: [100] })
  })
}

test('ticks, steppers and going back take touches as fast as they come', async ({ app }) => {
  const page = await headCount(app)
  await button('人物出入记录')(page).tap()
  const sheet = page.getByRole('dialog')
  const [leaves, more] = [sheet.getByRole('radio', { name: '离场' }), sheet.getByRole('button', { name: '增加' })]
  const plus = await middle(more)
  const border = await leaves.boundingBox()
  // Lands 8 pixels left and right of the edge in turn and ends on the right, so 离场 must be the one
  // ticked.
  for (const side of [-8, 8, -8, 8]) await page.touchscreen.tap(border!.x + side, border!.y + 20)
  await expect(leaves).toBeChecked()
  for (let time = 0; time < 4; time++) await page.touchscreen.tap(plus.x, plus.y)
  // Four touches from a count of 1 give 5; a single swallowed touch would leave less.
  await expect(sheet.getByRole('textbox', { name: '作业人数' })).toHaveValue('5')

  const hub = await app.open('/pages/index/index', '1005')
  await tile(hub, '能量锁定').click()
  await top(hub)
    .getByRole('button', { name: /^开始解锁/ })
    .click()
  await expect(top(hub).getByRole('article').first()).toBeVisible()
  for (const left of ['/pages/energyLocking/energyLocking', '/pages/index/index']) {
    await hub.touchscreen.tap(20, 24)
    await at(hub, left)
  }
})

test('tabs are chosen as fast as they are touched, though each moves the others', async ({ app }) => {
  const page = await come(app, permit('limit', 'working'), '1021', '监护人')
  await page.setViewportSize(small)
  const tabs = top(page).getByRole('tablist').first().getByRole('tab')
  await expect(tabs).toHaveCount(9)
  for (const name of (await tabs.allTextContents()).slice(1)) {
    // Measured anew for each tab, as the choice before it has shifted the row.
    const { x, y, width } = (await tabs.filter({ hasText: name }).boundingBox())!
    // Keeps the touch on the screen when a tab is cut off at the right: for x 340 and width 80 the
    // middle would be 380, so 352 is used.
    await page.touchscreen.tap(Math.min(x + width / 2, small.width - 8), y + 20)
    await expect(tabs.and(page.locator('[aria-selected=true]'))).toHaveText(name, { timeout: 500 })
  }
})

test('a date’s wheel turns with each touch', async ({ app }) => {
  const page = await app.open('/pages/checkTask/SafeProvement', '1001')
  await row(page, '上报日期').getByRole('button').click()
  const years = page.locator('.van-picker-column').first()
  const chosen = years.locator('[class*=selected]')
  const { x, y } = await middle(years)
  const start = Number(await chosen.textContent())
  for (const turned of [1, 2, 3]) {
    await page.waitForFunction(() => !document.getAnimations().length) // it takes no tap while it turns
    // 48 pixels above the middle lies the year before, so each touch must lower the chosen year by
    // one.
    await page.touchscreen.tap(x, y - 48)
    await expect(chosen).toHaveText(String(start - turned))
  }
})

test('a touch on a list costs few looks at what lies there', async ({ app }) => {
  const page = await app.open('/pages/el/startUnlockList', '1005')
  const spot = await middle(top(page).getByRole('article').last())
  await page.evaluate(() => {
    const counted = Object.assign(window, { looks: 0 })
    // Unbound, the browser's method would throw when called without its document.
    const look = document.elementFromPoint.bind(document)
    let looks = 0
    document.elementFromPoint = (x, y) => (looks++, look(x, y))
    document.addEventListener('pointerdown', () => (counted.looks = looks), true)
  })
  await page.touchscreen.tap(spot.x, spot.y)
  // each takes longer the more rows there are
  const looks = await page.evaluate(() => (window as any).looks)
  // Zero would mean that the counting did not take hold, and the upper limit would then prove
  // nothing.
  expect(looks).toBeGreaterThan(0)
  expect(looks).toBeLessThan(20)
})
