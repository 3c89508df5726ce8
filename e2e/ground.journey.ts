/*
 * Takes one sign-in form through two refusals and a success, each attempt building on the fields
 * the last one left.
 */
import { expect, test, top } from './app'

test('signs in: wrongly first, then rightly', async ({ app }) => {
  const page = await app.open('/pages/index/index')
  await expect(page.getByRole('heading', { name: '智慧Korvane' })).toBeVisible()

  await page.getByPlaceholder('请输入账号').fill('1001')
  await page.getByRole('textbox', { name: '密码' }).fill('wrong')
  await page.getByRole('button', { name: '登 录' }).click()
  await expect(page.getByText('请阅读并同意隐私条款')).toBeVisible()

  // The first attempt stops at the terms, before the wrong password is judged. The tick then stays
  // for both later attempts.
  await page.getByLabel('我已阅读并同意').check({ force: true })
  await page.getByRole('button', { name: '登 录' }).click()
  await expect(page.getByText('密码错误')).toBeVisible()

  await page.getByRole('textbox', { name: '密码' }).fill('Korvane@2026')
  await page.getByRole('button', { name: '登 录' }).click()
  await expect(top(page)).toHaveAttribute('data-page', '/pages/index/index')
})
