import type { Request } from '@playwright/test'
import { expect, top, type App, type Page } from './app'

/** What leads from one request to the next, or decides which screen is shown: without it a page stops early. */
const leading = /^(id|\w+Id|\w+Key|BPM_\w+|formUrl\w*|username|company|\w*[sS]tatus|schema)$/

const mapFields = (value: unknown, change: (key: string, field: unknown) => unknown): unknown => {
  if (Array.isArray(value)) return value.map((entry) => mapFields(entry, change))
  if (!value || typeof value !== 'object') return value
  return Object.fromEntries(Object.entries(value).map(([key, field]) => [key, change(key, field)]))
}

const without =
  (isGone: (key: string, field: unknown) => boolean) =>
  (result: unknown): unknown =>
    mapFields(result, (key, field) => (isGone(key, field) ? null : without(isGone)(field)))

/** What a real server may leave null in a result. */
export const nullings = {
  values: without((key, field) => typeof field !== 'object' && !leading.test(key)),
  'values and ids': without((_, field) => typeof field !== 'object'),
  lists: (result: unknown) => (Array.isArray(result) ? null : without((_, field) => Array.isArray(field))(result)),
  result: () => null,
}

/** Changes the result of every answer whose address holds `address`. Returns the function that ends this. */
export async function changeResults(page: Page, address: string, change: (result: any) => unknown) {
  const fits = (url: URL) => url.pathname.startsWith('/korvane/') && url.pathname.includes(address)
  await page.route(fits, async (route) => {
    try {
      const response = await route.fetch()
      if (!response.headers()['content-type']?.includes('json')) return await route.fulfill({ response })
      const json = await response.json()
      await route.fulfill({ response, json: json.success ? { ...json, result: change(json.result) } : json })
    } catch {
      // the page was left while the answer was on its way
    }
  })
  return () => page.unroute(fits)
}

/** Returns the function that waits until a page has no request out and has drawn what came. */
function watchRequests(page: Page) {
  const out = new Set<Request>()
  let begun = 0
  page.on('request', (request) => {
    if (request.isNavigationRequest() && request.frame() === page.mainFrame()) out.clear()
    out.add(request)
    begun++
  })
  page.on('requestfinished', (request) => out.delete(request))
  page.on('requestfailed', (request) => out.delete(request))
  return () =>
    expect(async () => {
      const before = out.size ? -1 : begun
      await page.evaluate(() => new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn))))
      expect(begun, 'requests are still out').toBe(before)
      await expect(top(page).locator('.wait .spinner:visible, .state .spinner:visible')).toHaveCount(0, { timeout: 1 })
    }).toPass({ intervals: [20], timeout: 20_000 })
}

// a load whose handler throws is told as a network failure
const WRONG = /.{0,12}(null|undefined|NaN|页面显示出错|无法显示|网络请求失败).{0,12}/g

const wrongWords = async (page: Page) => {
  const shown = await page.evaluate(() => {
    const fields = Array.from(document.querySelectorAll<HTMLInputElement>('input, textarea'))
    const named = Array.from(document.querySelectorAll('[aria-label]'), (one) => one.getAttribute('aria-label'))
    return [document.body.innerText, ...fields.flatMap(({ value, placeholder }) => [value, placeholder]), ...named]
  })
  return shown.join('\n').match(WRONG) ?? []
}

/** A page by its address, and the words or positions of the rows and buttons that lead on from there, one after the other. */
export type Stop = [address: string, ...taps: (string | number)[]]

/**
 * Goes to each stop as somebody, once for each of the `nullings`, and looks at all its tabs. Fails where a page breaks
 * or draws null as a word. The way to a stop keeps its ids, so that the stop is reached.
 */
export async function expectNullsBorne(app: App, username: string, stops: Stop[]) {
  const page = await app.visit(username)
  const settled = watchRequests(page)
  let nulling: (result: unknown) => unknown
  await changeResults(page, '', (result) => nulling(result))
  const found = new Set<string>()
  let visits = 0

  async function look(where: string) {
    await settled()
    for (const wrong of [...(await wrongWords(page)), ...app.errors.splice(0)])
      found.add(`${where}: ${wrong.split('\n', 2).join()}`)
  }

  for (const [address, ...taps] of stops) {
    for (const [name, change] of Object.entries(nullings)) {
      const where = `${[address, ...taps].join(' > ')} without ${name}`
      // a row can be found by its words only while it has them; a row by position hands its nulls on
      const onTheWay = name === 'values' && typeof taps[0] === 'number' ? change : (result: unknown) => result
      nulling = taps.length ? onTheWay : change
      await page.goto(`${app.origin}/?${++visits}#${address}`)
      await expect(top(page), where).toBeVisible()
      for (const [nth, tap] of taps.entries()) {
        await settled()
        if (nth === taps.length - 1) nulling = change
        const target = typeof tap === 'number' ? top(page).locator('.row').nth(tap) : top(page).getByText(tap)
        await expect(target.first(), `${where}: what leads on`).toBeVisible()
        await target.first().click()
      }
      await look(where)
      const tabs = top(page).getByRole('tab')
      for (let nth = 1; nth < (await tabs.count()); nth++) {
        await tabs.nth(nth).dispatchEvent('click')
        await look(`${where}, tab ${nth + 1}`)
      }
    }
  }
  expect([...found]).toEqual([])
}
