import type { Locator } from '@playwright/test'
import { expect, top, type Page } from './app'

export const photo = {
  name: 'found.png',
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAoAAAAKCAIAAAACUFjqAAAAEklEQVR4nGM4YWiJBzGMSmNDAOGvX/HBOsH1AAAAAElFTkSuQmCC',
    'base64',
  ),
}

export const at = (page: Page, address: string) => expect(top(page)).toHaveAttribute('data-page', address)
/** A row of the form on top, by its label. */
export const row = (page: Page, label: string) => top(page).getByRole('group', { name: label })
export const write = (page: Page, label: string, text: string) => row(page, label).getByRole('textbox').fill(text)
export const submit = (page: Page) => top(page).getByRole('button', { name: '提交' }).click()

export async function choose(page: Page, label: string, option: string) {
  await row(page, label).getByRole('button').first().click()
  await page.getByRole('option', { name: option, exact: true }).click()
}

/** `where` says which row, by its label or as a part of the page, if a form has several for photos. */
export async function addPhoto(page: Page, where: string | Locator = top(page)) {
  const chooser = page.waitForEvent('filechooser')
  await (typeof where === 'string' ? row(page, where) : where).getByRole('button', { name: /^添加/ }).first().click()
  await (await chooser).setFiles(photo)
}

export async function chooseDepart(page: Page, name: string) {
  await row(page, '所属部门').getByRole('button').click()
  await top(page).getByPlaceholder('输入搜索的关键词').fill(name)
  await top(page).getByRole('button', { name: '搜索' }).click()
  await top(page).getByRole('radio', { name }).click()
  await top(page).getByRole('button', { name: '确认' }).click()
  await expect(row(page, '所属部门')).toContainText(name)
}

export async function choosePeople(page: Page, label: string, ...names: string[]) {
  await row(page, label).getByRole('button', { name: '选择' }).click()
  for (const name of names)
    await top(page).locator('[role=checkbox], [role=radio]').filter({ hasText: name }).last().click()
  await top(page).getByRole('button', { name: '确认' }).click()
  for (const name of names) await expect(row(page, label)).toContainText(name)
}

/** Writes something on the board that is shown. */
export async function draw(page: Page) {
  const { x, y } = (await page.locator('canvas:visible').boundingBox())!
  await page.mouse.move(x + 60, y + 150)
  await page.mouse.down()
  for (let at = 0; at < 20; at++) await page.mouse.move(x + 90 + 50 * Math.sin(at), y + 150 + at * 15)
  await page.mouse.up()
}

export async function signIn(page: Page, username: string, password = 'Korvane@2026') {
  await page.getByPlaceholder('请输入账号').fill(username)
  await page.getByRole('textbox', { name: '密码' }).fill(password)
  await page.getByLabel('我已阅读并同意').check({ force: true })
  await page.getByRole('button', { name: '登 录' }).click()
}

export const said = (page: Page, text: string) =>
  expect(page.getByRole('status').filter({ hasText: text })).toBeVisible()
export const answer = (page: Page, name = '确定') => page.getByRole('alertdialog').getByRole('button', { name }).click()
/** A card of the page on top, by words that it shows. */
export const card = (page: Page, text: string | RegExp) => top(page).getByRole('article').filter({ hasText: text })

/** A long press on a card, and what it offers. */
export async function press(page: Page, text: string | RegExp, entry: string) {
  await card(page, text).click({ delay: 700 })
  await page.getByRole('menuitem', { name: entry }).click()
}

/** How many files the phone keeps for forms. */
export const keptFiles = (page: Page) =>
  page.evaluate(
    () =>
      new Promise((counted) => {
        const opening = indexedDB.open('unsent')
        opening.addEventListener('success', () => {
          const count = opening.result.transaction('files').objectStore('files').count()
          count.addEventListener('success', () => counted(count.result))
        })
      }),
  )

/** Taps the button that says exactly this: on the page on top, in a sheet over it, or within a part of the page. */
export function tap(on: Page | Locator, name: string | RegExp) {
  return on.getByRole('button', { name, exact: true }).last().click()
}

export const tab = (page: Page, name: string) => top(page).getByRole('tab', { name }).click()

/** Scrolls the list on top until all its rows have come. */
export async function toTheEnd(page: Page) {
  const body = top(page).locator('main')
  await expect(async () => {
    await body.evaluate((element) => element.scrollTo(0, element.scrollHeight))
    expect(await body.locator('.states').textContent()).toBe('-- 没有更多了 --')
  }).toPass({ intervals: [20], timeout: 40_000 })
}

/** Draws a finger over the screen from one height to another, and lifts it while it still moves. */
export async function swipe(page: Page, x: number, from: number, to: number) {
  const phone = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
    phone.send('Input.dispatchTouchEvent', { type, touchPoints: y === undefined ? [] : [{ x, y }] })
  await touch('touchStart', from)
  const steps = Math.ceil(Math.abs(to - from) / 20)
  for (let step = 1; step <= steps; step++) await touch('touchMove', from + ((to - from) * step) / steps)
  await touch('touchEnd')
}

/** A tile of the page on top. */
export const tile = (page: Page, name: string) => top(page).locator('.tiles').getByRole('button', { name })
