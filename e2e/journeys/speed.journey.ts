/*
 * These journeys hold the built app to budgets: bytes before the start and sign-in pages can be
 * used, files before a list or form stands, and what is drawn first. Listeners collect the paths
 * that the page asks for, and the files among them are counted, or weighed from the build in dist.
 * Most tests begin with atRest, which waits until the fetching ahead is over, so that what follows
 * belongs to the tap under test. Its list of paths keeps growing afterwards, and is emptied before
 * each measured step.
 */
import { readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import { expect, test, top, type App, type Page } from '../support/app'

const tile = (page: Page, name: string) => top(page).getByRole('button', { name }).first()
const isFile = (path: string) => /\.(js|css|woff2?)$/.test(path)
/**
 * The bytes are those of each built file compressed here by gzip, not what went over the wire. A
 * path begins with a slash, so /a.js is read from dist/a.js, and a file missing there makes the
 * test throw.
 */
const weight = (files: string[]) => files.reduce((all, path) => all + gzipSync(readFileSync(`dist${path}`)).length, 0)

/**
 * The start page once it has come to rest, and the paths that the phone asks for, in their order. A phone that saves data
 * fetches only the to-do list ahead; otherwise the pages of the tiles follow.
 */
async function atRest(app: App, { savesData = true } = {}) {
  const page = await app.visit('1001')
  const asked: string[] = []
  // The answer to this file is taken as the end of the fetching ahead, so the pattern has to name
  // whichever page comes last.
  const last = savesData ? /\/myWaitProcess-.*\.js$/ : /\/superviseList-.*\.js$/
  // An init script runs before the page's own scripts, so it has to be set before the visit to the
  // address below.
  await page.addInitScript(`Object.defineProperty(navigator, 'connection', { value: { saveData: ${savesData} } })`)
  page.on('request', (request) => asked.push(new URL(request.url()).pathname))
  const ahead = page.waitForResponse(last)
  await page.goto(app.origin)
  await ahead
  await expect(top(page).locator('.notice')).toBeVisible()
  await expect(page.getByText('无许可，不作业')).toBeVisible()
  await expect(tile(page, '待办')).toBeVisible()
  return { page, asked }
}

test('the start page needs less than 100 kB, and does not wait for what other pages share', async ({ app }) => {
  const page = await app.visit('1001')
  const files: string[] = []
  page.on('requestfinished', (request) => files.push(new URL(request.url()).pathname))
  // A handler that neither answers nor continues leaves the request hanging. The start page must
  // therefore appear without the kit, which also never counts as finished and adds no weight.
  await page.route('**/kit-*', () => undefined) // it never comes
  const kit = page.waitForRequest(/\/kit-.*\.js$/)
  await page.goto(app.origin)
  await expect(tile(page, '待办')).toBeVisible()
  await expect(page.getByText('无许可，不作业')).toBeVisible()
  // This proves that the kit was really asked for; otherwise the blocked route would show nothing.
  await kit
  expect(weight(files.filter(isFile)), files.join()).toBeLessThan(100_000)
})

test('the sign-in page reacts after less than 100 kB', async ({ app }) => {
  const page = await app.visit()
  const files: string[] = []
  page.on('request', (request) => files.push(new URL(request.url()).pathname))
  await page.goto(app.origin)
  await top(page).getByRole('button', { name: '登 录' }).click()
  await expect(page.getByText('请阅读并同意隐私条款')).toBeVisible()
  expect(weight(files.filter(isFile)), files.join()).toBeLessThan(100_000)
})

test('a list behind a tile fetches no file of its own before its data', async ({ app }) => {
  const { page, asked } = await atRest(app, { savesData: false })
  // The listener in atRest pushes into this very array, so it is emptied in place.
  asked.length = 0
  const data = page.waitForRequest(/majorHiddenTrouble\/queryList/)
  await tile(page, '巡查督导').click()
  await data
  expect(asked.filter((path) => /supervise/i.test(path) && isFile(path))).toEqual([])
})

test('the to-do list fetches no file before its data, and the way back finds the start page as it was', async ({
  app,
}) => {
  const { page, asked } = await atRest(app)
  // The handle stands for this one element, not for whatever matches later. Had the start page
  // been built anew, the old element would be detached and count as not visible.
  const start = await top(page).elementHandle()
  asked.length = 0
  await tile(page, '待办').click()
  await expect(top(page).locator('.row').first()).toBeVisible()
  expect(asked.filter(isFile)).toEqual([])

  asked.length = 0
  const counted = page.waitForResponse(/myWaitProcessCount/)
  await top(page).getByRole('button', { name: '返回' }).click()
  await counted
  expect(await start!.isVisible()).toBe(true)
  expect(asked.filter((path) => /getContent|queryAppMenuList/.test(path))).toEqual([])
})

// a browser fetches six files at a time: a seventh costs another trip to the server
for (const [list, address] of [
  ['a list of safety cards', '/pages/checkTask/SafeProvementList'],
  ['a lock-out list', '/pages/el/myTasks'],
] as const) {
  test(`${list} fetches few files before its data`, async ({ app }) => {
    const { page, asked } = await atRest(app)
    asked.length = 0
    const data = page.waitForRequest(/pageNo=1/)
    // Changing the hash alone loads no new document, so what was fetched ahead stays in use.
    await page.evaluate((hash) => (location.hash = hash), address)
    await data
    const files = asked.filter(isFile)
    expect(files.length, files.join()).toBeLessThanOrEqual(6)
  })
}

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
    // Without wheels the index is -1, and an undefined end keeps the whole list; with wheels at 5,
    // the paths 0 to 4 count.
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
    // The observer is set up in the browser before the click, so it catches the first node put
    // into the app. Looking from the test would come too late to see a blank page.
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

test("a date's sheet is shown before its wheels, which then come without moving it", async ({ app }) => {
  const page = await app.open('/pages/checkTask/SafeProvement', '1001')
  const field = top(page).getByRole('button', { name: '上报日期' })
  const first = await field.evaluate((button: HTMLElement) => {
    const shown = new Promise<{ height: number; rows: number }>((resolve) =>
      new MutationObserver(() => {
        // The promise settles once, so later changes do not overwrite the height and rows of the
        // sheet's first appearance.
        const sheet = document.querySelector<HTMLElement>('[role=dialog]')
        if (sheet) resolve({ height: sheet.offsetHeight, rows: sheet.querySelectorAll('li').length })
      }).observe(document.getElementById('app')!, { childList: true }),
    )
    button.click()
    return shown
  })
  expect(first.rows).toBe(0)

  const sheet = page.getByRole('dialog')
  const lastYear = String(new Date().getFullYear() - 1)
  // The year can be clicked only when the wheels have come, so the height is compared after their
  // arrival.
  await sheet.getByRole('button', { name: lastYear }).click()
  expect(await sheet.evaluate((one: HTMLElement) => one.offsetHeight)).toBe(first.height)
  await sheet.getByRole('button', { name: '确定' }).click()
  await expect(field).toContainText(lastYear)
})
