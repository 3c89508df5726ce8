/*
 * Measures laid-out boxes on a phone 360 pixels wide with enlarged text: the room in a form's
 * fields, then the values of a card. Both tests go through `openLarge` and judge differences or
 * ratios of sizes, not fixed pixel values.
 */
import { expect, test, type App } from '../support/app'
import { card, row, write } from '../support/form'

/** The narrowest phone, with its text size at 130 %. */
async function openLarge(app: App, address: string) {
  const page = await app.open(address, '1002')
  await page.setViewportSize({ width: 360, height: 640 })
  await page.addStyleTag({ content: 'body { -webkit-text-size-adjust: 130% !important }' })
  return page
}

test('large text cuts neither the hint of a field nor what is written in it', async ({ app }) => {
  const page = await openLarge(app, '/pages/energyLocking/overhaulTasksAdd')
  const field = row(page, '所在车间').getByRole('textbox')
  // Width is counted in font sizes, so 9 means nine full-width characters, exactly the length of
  // the hint 请输入项目所在车间.
  const room = () => field.evaluate((input) => input.clientWidth / parseFloat(getComputedStyle(input).fontSize))
  await expect(field).toHaveAttribute('placeholder', '请输入项目所在车间')
  expect(await room()).toBeGreaterThanOrEqual(9)

  await write(page, '负 责 人', '江城防腐安装工程队何志强')
  const written = row(page, '负 责 人').getByRole('textbox')
  // `scrollWidth` exceeds `clientWidth` as soon as the text overflows, so 0 means nothing is cut.
  expect(await written.evaluate((input) => input.scrollWidth - input.clientWidth)).toBe(0)
})

test('large text keeps the values of a card in one column, and a time span on two lines', async ({ app }) => {
  const page = await openLarge(app, '/pages/dailyPlan/listBegin')
  const plan = card(page, '除尘器煤气管道法兰检修')
  const boxOf = async (label: string) =>
    (await plan.locator('dl > div').filter({ hasText: label }).locator('dd').boundingBox())!

  const [short, long, span] = [await boxOf('所属车间'), await boxOf('所属二级单位'), await boxOf('计划时间')]
  expect(short.x).toBeCloseTo(long.x, 0)
  // `short` stands on one line; a span of two lines gives a ratio of 2.
  expect(span.height / short.height).toBeCloseTo(2, 1)
})
