/*
 * Plays people who work on permits: opens a page as a user, then fills in, signs or approves what
 * is on top. `come` answers the role dialog as soon as the page is open, while `openTask` reaches
 * a task through the waiting list. The signing steps build on each other, from the drawn signature
 * up to one given for all measures.
 */
import { idOf } from '../../sandbox/core/ids'
import { expect, top, type App, type Page } from './app'
import { answer, at, card, draw, row, tap, write } from './form'

export const special = (page: string) => `/subPages/specialWork/${page}`
/**
 * The name serves both the path and the id: `permit('fire', 'done')` opens `fireDetail` with the
 * id made from `permit fire tx done`.
 */
export const permit = (name: string, state: string) =>
  `${special(`${name}Detail`)}?id=${idOf(`permit ${name} tx ${state}`)}`

export async function actAs(page: Page, role: string) {
  await page.getByRole('dialog', { name: '用户类型' }).getByRole('group').getByRole('button').click()
  await page.getByRole('option', { name: role, exact: true }).click()
  await tap(page, '提交')
}

/** Opens a permit on the site, in a role. */
export async function come(app: App, address: string, username: string, role: string) {
  const page = await app.open(address, username)
  await actAs(page, role)
  return page
}

/** Opens the task that waits for somebody, by words of its card. */
export async function openTask(
  app: App,
  username: string,
  words: string,
  on = '/pages/process/common-task-detail',
): Promise<Page> {
  const page = await app.open('/pages/activity/myWaitProcess', username)
  // old tasks come with the later pages
  await expect(async () => {
    await top(page).getByRole('article').last().scrollIntoViewIfNeeded()
    // A miss must fail quickly, so that the 15 seconds go into more scrolling.
    await expect(card(page, words)).toBeVisible({ timeout: 500 })
  }).toPass({ timeout: 15_000 })
  await card(page, words).click()
  await at(page, on)
  return page
}

/** Agrees to the task that is open. */
export async function approve(page: Page) {
  await top(page).getByRole('tab', { name: '任务处理' }).click()
  await top(page).getByRole('textbox', { name: '处理意见' }).fill('同意')
  await top(page).getByRole('button', { name: '确认提交' }).click()
  await answer(page)
  await expect(top(page)).toHaveAttribute('data-page', '/pages/activity/myWaitProcess')
}

export async function pickNow(page: Page, nth = 0) {
  await row(page, '分析时间').nth(nth).getByRole('button').click()
  await tap(page, '确定')
}

/**
 * Only the analyst's field takes the first match; a second oxygen field would make Playwright's
 * strict mode throw.
 */
export async function writeAnalysis(page: Page, place: string) {
  await write(page, '分析地点', place)
  await pickNow(page)
  await top(page).getByPlaceholder('请输入分析人').first().fill('吴敏')
  await top(page).getByPlaceholder('请输入含氧量').fill('20.8')
}

export async function useDrawing(page: Page) {
  await draw(page)
  await tap(page, '使用签名')
  // Hidden canvases count too, so this waits until the board has left the document.
  await expect(page.locator('canvas')).toHaveCount(0)
}

export async function sign(page: Page) {
  await tap(page, '点击签名')
  await useDrawing(page)
}

/** Signs for all measures at once. */
export async function confirmAll(page: Page) {
  await tap(page, '一键确认')
  // the measures below the sheet can be signed too
  await expect(page.getByRole('dialog', { name: '一键确认' })).toBeVisible()
  // `tap` presses the last match, which is the sheet's button only once the sheet is there.
  await sign(page)
  await page.getByRole('switch').click()
  await tap(page, '提交')
}
