import { readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import { expect, test, top, type App, type Page } from '../support/app'

const tile = (page: Page, name: string) => top(page).getByRole('button', { name }).first()
const isFile = (path: string) => /\.(js|css|woff2?)$/.test(path)
const weight = (files: string[]) => files.reduce((all, path) => all + gzipSync(readFileSync(`dist${path}`)).length, 0)

/** The start page once it has come to rest, and the paths that the phone asks for, in their order. */
async function atRest(app: App) {
  const page = await app.visit('1001')
  const asked: string[] = []
  page.on('request', (request) => asked.push(new URL(request.url()).pathname))
  const kit = page.waitForResponse(/\/kit-.*\.js$/)
  await page.goto(app.origin)
  await kit
  await expect(top(page).locator('.notice')).toBeVisible()
  await expect(page.getByText('无许可，不作业')).toBeVisible()
  await expect(tile(page, '待办')).toBeVisible()
  return { page, asked }
}

test('the start page needs less than 100 kB, and does not wait for what other pages share', async ({ app }) => {
  const page = await app.visit('1001')
  const files: string[] = []
  page.on('requestfinished', (request) => files.push(new URL(request.url()).pathname))
  await page.route('**/kit-*', () => undefined) // it never comes
  const kit = page.waitForRequest(/\/kit-.*\.js$/)
  await page.goto(app.origin)
  await expect(tile(page, '待办')).toBeVisible()
  await expect(page.getByText('无许可，不作业')).toBeVisible()
  await kit
  expect(weight(files.filter(isFile)), files.join()).toBeLessThan(100_000)
})

test('a list fetches few files before its data, and the way back finds the start page as it was', async ({ app }) => {
  const { page, asked } = await atRest(app)
  const start = await top(page).elementHandle()
  asked.length = 0
  await tile(page, '待办').click()
  await expect(top(page).locator('.row').first()).toBeVisible()
  const files = asked.slice(0, asked.indexOf('/korvane/activity/myToDoList')).filter(isFile)
  expect(files.length, files.join()).toBeLessThanOrEqual(6)

  asked.length = 0
  const counted = page.waitForResponse(/myWaitProcessCount/)
  await top(page).getByRole('button', { name: '返回' }).click()
  await counted
  expect(await start!.isVisible()).toBe(true)
  expect(asked.filter((path) => /getContent|queryAppMenuList/.test(path))).toEqual([])
})

for (const [form, address, most] of [
  ['a short form', '/pages/checkTask/SafeProvement', 6],
  ['a report with its photos', '/pages/checkTask/checkTaskSubmission', 6],
  ["a permit's editor", '/subPages/specialWork/fireAddEdit', 8],
] as const) {
  test(`${form} fetches few files before it stands`, async ({ app }) => {
    const { page, asked } = await atRest(app)
    asked.length = 0
    await page.evaluate((hash) => (location.hash = hash), address)
    await expect(top(page).getByRole('textbox').first()).toBeVisible()
    // the wheels of a date come in the quiet afterwards
    const wheels = asked.findIndex((path) => path.includes('/DateSheet-'))
    const files = asked.slice(0, wheels < 0 ? undefined : wheels).filter(isFile)
    expect(files.length, files.join()).toBeLessThanOrEqual(most)
  })
}

test('a page that has come before is never shown blank', async ({ app }) => {
  const { page } = await atRest(app)
  await tile(page, '待办').click()
  await expect(top(page).locator('.row').first()).toBeVisible()
  await top(page).getByRole('button', { name: '返回' }).click()
  const drawn = await tile(page, '待办').evaluate((button: HTMLElement) => {
    const first = new Promise((resolve) =>
      new MutationObserver(([{ addedNodes }]) => resolve(addedNodes[0]?.textContent)).observe(
        document.getElementById('app')!,
        { childList: true },
      ),
    )
    button.click()
    return first
  })
  expect(drawn).toContain('待办任务')
})
