import { expect, test, top, type App, type Page } from '../support/app'

/** An outside site of four pages in a frame, two pages above the start page; the user has gone to its last one. */
async function goIntoFrame(app: App, oldWebView: boolean) {
  const page = await app.open('/pages/index/index', '1006', { phone: 'android', oldWebView })
  expect(await page.evaluate(() => 'navigation' in window)).toBe(!oldWebView)
  const loaded: string[] = []
  await page.route(`${app.siteOrigin}/steps/*`, (route) => {
    const step = Number(route.request().url().split('/').pop())
    loaded.push(String(step))
    // sites move both ways: by a new document, and by the part after "#"
    const body = `<a href="${step + 1}">next</a> <a href="#more">more</a> <p id="more">step ${step}</p>`
    return route.fulfill({ contentType: 'text/html', body })
  })
  await expect(top(page)).toBeVisible()
  await go(page, '/pages/activity/myWaitProcess')
  await go(page, `/pages/process/formDetail?url=${encodeURIComponent(`${app.siteOrigin}/steps/1`)}`)
  const frame = top(page).frameLocator('iframe')
  for (const step of [2, 3]) {
    await frame.getByText('next').click()
    await expect(frame.getByText(`step ${step}`)).toBeVisible()
  }
  await frame.getByText('more').click()
  return { page, loaded }
}

async function go(page: Page, address: string) {
  await page.evaluate((hash) => (location.hash = hash), address)
  await expect(top(page)).toHaveAttribute('data-page', address.split('?')[0]!)
}

const waysBack = {
  arrow: (page: Page) => top(page).getByRole('button', { name: '返回' }).click(),
  key: (page: Page) => page.evaluate(() => window.phone.fire('App', 'backButton')),
}

for (const oldWebView of [true, false]) {
  for (const [way, goBack] of Object.entries(waysBack)) {
    test(`the back ${way} leaves a frame after three steps in it, in ${oldWebView ? 'an old' : 'a new'} web view`, async ({
      app,
    }) => {
      const { page, loaded } = await goIntoFrame(app, oldWebView)
      await goBack(page)
      await expect(top(page)).toHaveAttribute('data-page', '/pages/activity/myWaitProcess')
      // a page of the site that is loaded again could begin an exam again
      expect(loaded).toEqual(['1', '2', '3'])
      await waysBack.key(page)
      await expect(top(page)).toHaveAttribute('data-page', '/pages/index/index')
    })
  }
}
