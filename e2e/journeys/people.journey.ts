/*
 * Drives the pickers for people, departments and places, both from the fields of the report form
 * and as pages opened by their own address. Each test opens the app as one numbered user, acts on
 * what `top(page)` finds, confirms or leaves the picker, and then judges by the field, the list or
 * the session storage. Faults and routed answers are set before the step whose request they are to
 * meet, because a request that has already gone out would miss them.
 */
import type { Page } from '@playwright/test'
import { expect, test, top } from '../support/app'

const REPORT = '/pages/checkTask/checkTaskSubmission'

/**
 * Filling the box is not taken to search by itself: the button is tapped each time, so a caller
 * may look at the new list as soon as this returns and let the locators wait for it.
 */
async function search(page: Page, text: string) {
  await top(page).getByRole('searchbox').fill(text)
  await top(page).getByRole('button', { name: '搜索' }).click()
}

/** Gloves tap twice: that must not leave the form as well. */
const confirm = (page: Page) =>
  top(page)
    .getByRole('button', { name: /确认|确定/ })
    .first()
    .dblclick()

test('three people chosen over several searches are offered first next time', async ({ app }) => {
  const page = await app.open(REPORT, '1001')
  await top(page).getByRole('button', { name: '上报/下达' }).click()
  await page.getByRole('option', { name: '所有人' }).click()
  const chips = top(page).getByRole('group', { name: '整改人' })
  await chips.getByRole('button', { name: '选择' }).click()
  // Each name gets a search of its own, so the count of 3 below is reached only if a tick outlasts
  // the searches that come after it.
  for (const name of ['周建国', '吴敏', '赵海涛']) {
    await search(page, name)
    await top(page).getByRole('checkbox', { name }).click()
  }
  await expect(top(page).getByText('已选择（3）')).toBeVisible()
  await confirm(page)
  for (const name of ['周建国', '吴敏', '赵海涛']) await expect(chips).toContainText(name)

  // left by the way back, a picker changes nothing
  await chips.getByRole('button', { name: '选择' }).click()
  await top(page).getByRole('checkbox', { name: '孙丽' }).click()
  await top(page).getByRole('button', { name: '返回' }).click()
  await expect(chips).toContainText('赵海涛')
  await expect(chips).not.toContainText('孙丽')

  // One of the three is taken out before saving, so the saved report names 周建国 and 赵海涛 only.
  await chips.getByRole('button', { name: '移除吴敏' }).click()
  await expect(chips).not.toContainText('吴敏')
  await top(page).getByRole('button', { name: '暂存' }).click()
  // A name given as a string matches any button that contains it; `exact` keeps longer names with
  // 保存 in them out.
  await page.getByRole('button', { name: '保存', exact: true }).click()
  await expect(page.getByText('保存成功')).toBeVisible()

  // He has to leave the field first: the picker would otherwise open with him ticked, and the
  // click below would take the tick away instead of setting it.
  await chips.getByRole('button', { name: '移除赵海涛' }).click()
  await chips.getByRole('button', { name: '选择' }).click()
  await expect(top(page).getByText('常用用户')).toBeVisible()
  // He can stand both among the frequent ones and in the list. The click goes to the first entry
  // and the check to the last, so one choice has to show in both places.
  await top(page).getByRole('checkbox', { name: '赵海涛' }).first().click()
  await expect(top(page).getByRole('checkbox', { name: '赵海涛' }).last()).toBeChecked()
  await confirm(page)
  await expect(chips).toContainText('赵海涛')
})

test('a department is found level by level and by its name', async ({ app }) => {
  const page = await app.open(REPORT, '1002')
  const field = top(page).getByRole('button', { name: '所属部门' })
  await field.click()
  // The two upper levels are buttons that lead further down; only the workshop on the third level
  // is taken as a radio.
  await top(page).getByRole('button', { name: '钢铁公司' }).click()
  await top(page).getByRole('button', { name: '炼铁厂' }).click()
  await top(page).getByRole('radio', { name: '原料车间' }).click()
  await confirm(page)
  await expect(field).toContainText('原料车间')

  await field.click()
  await top(page).getByRole('switch', { name: '选择所有部门' }).click()
  // Part of a name is enough here: 公司 has to bring up 气体公司.
  await search(page, '公司')
  await top(page).getByRole('radio', { name: '气体公司' }).click()
  await confirm(page)
  await expect(field).toContainText('气体公司')
})

test('a place is chosen in its tree, and stays when the sheet is closed', async ({ app }) => {
  const page = await app.open(REPORT, '1002')
  // The label may have blanks between its two characters, which `\s*` lets through.
  const field = top(page).getByRole('button', { name: /场\s*所/ })
  await field.click()
  const sheet = page.getByRole('dialog', { name: '选择场所' })
  await sheet.getByRole('searchbox').fill('除尘')
  await sheet.getByRole('button', { name: '搜索' }).click()
  await sheet.getByRole('radio', { name: '煤气除尘间' }).click()
  await sheet.getByRole('button', { name: '确认' }).click()
  await expect(field).toContainText('煤气除尘间')

  await field.click()
  // Opened again, the sheet has to start from the confirmed place. The other place ticked next is
  // left by 返回, so the field must still show the first one.
  await expect(sheet.getByRole('radio', { name: '煤气除尘间' })).toBeChecked()
  await sheet.getByRole('radio', { name: '热风炉平台' }).click()
  await sheet.getByRole('button', { name: '返回' }).click()
  await expect(field).toContainText('煤气除尘间')
})

test('the batch picker keeps its one choice over scopes and searches, and remembers it', async ({ app }) => {
  // With a maximum of 1 the people are offered as radios, and the count reads 1 / 1.
  const address = '/pages/component/chooseUserBatch?from=Test&maxSelectCount=1'
  const page = await app.open(address, '1002')
  await top(page).getByRole('radio', { name: '孙丽' }).click()
  await search(page, '赵海涛')
  await top(page).getByRole('radio', { name: '赵海涛' }).click()
  await expect(top(page).getByText('已选择（1 / 1）')).toBeVisible()
  // The count would read 1 / 1 as well if the second choice had been ignored; that 孙丽 can no
  // longer be removed shows that the second replaced the first.
  await expect(top(page).getByRole('button', { name: '移除孙丽' })).toBeHidden()
  await confirm(page)

  await page.evaluate((to) => (location.hash = to), address)
  await expect(top(page).getByText('常用用户')).toBeVisible()
  // Two entries: one under 常用用户 and one in the list. Hiding the frequent ones leaves one.
  await expect(top(page).getByRole('radio', { name: '赵海涛' })).toHaveCount(2)
  await top(page).getByRole('button', { name: '隐藏常用' }).click()
  await expect(top(page).getByRole('radio', { name: '赵海涛' })).toHaveCount(1)
})

test('people who were ticked before stay chosen, though the list never showed them', async ({ app }) => {
  // The address has three parts between its commas, of which the middle one is empty: it must not
  // count as a person, so 2 are chosen.
  const page = await app.open('/pages/component/chooseUser?from=Test&selectedUsers=1012,,1029', '1005')
  await expect(top(page).getByText('已选择（2）')).toBeVisible()
  await expect(top(page).getByRole('button', { name: '移除许文博' })).toBeVisible()
  // A search that finds nobody empties the list, yet the choice must stay at 2.
  await search(page, '没有这个人')
  await expect(top(page).getByText('已选择（2）')).toBeVisible()
})

test('a list of people that fails can be asked for again', async ({ app }) => {
  // Ordered before the page opens, so that it meets the first request for the list. The error text
  // is itself the button that asks again.
  app.sandbox.injectFault('GET /customSys/user/listById', 'failed')
  const page = await app.open('/pages/component/chooseUser?from=Test&userType=0', '1001')
  await top(page).getByRole('button', { name: '服务器繁忙，请稍后再试' }).click()
  await top(page).getByRole('radio', { name: '周建国' }).click()
  await top(page).getByRole('radio', { name: '吴敏' }).click()
  await expect(top(page).getByRole('radio', { checked: true })).toHaveCount(1)
})

test('an answer without departments is told, not taken for a fault', async ({ app }) => {
  const page = await app.open('/pages/index/index', '1001')
  // A successful answer whose result is null, where a list would be expected: it has to read as no
  // data, not as an error.
  const json = { success: true, code: 200, message: '', result: null }
  await page.route('**/queryMeDeptTreeList**', (route) => route.fulfill({ json }))
  await page.evaluate(() => (location.hash = '/pages/component/chooseDepart?from=Test&type=2&arr=[]'))
  await expect(top(page).getByText('~ 暂无相关数据 ~')).toBeVisible()
})

test('the page of places answers its opener with the one that was ticked last', async ({ app }) => {
  const page = await app.open('/pages/index/index', '1001')
  // The app has to be up before the hash is changed, so that the picker opens above a start page
  // it can return to.
  await expect(top(page)).toBeVisible()
  await page.evaluate(() => (location.hash = '/pages/component/choosePlace?from=Test'))
  await top(page).getByRole('radio', { name: '炼铁厂' }).click()
  await top(page).getByRole('searchbox').fill('除尘')
  await top(page).getByRole('button', { name: '搜索' }).click()
  await top(page).getByRole('radio', { name: '煤气除尘间' }).click()
  await top(page).getByRole('button', { name: '确认' }).click()
  await expect(top(page)).toHaveAttribute('data-page', '/pages/index/index')
  // the answer waits for an opener that is not listening yet
  const kept = await page.evaluate(() => JSON.parse(sessionStorage['unsent answer Test']))
  // `toMatchObject` also compares the length of an array, so 炼铁厂, ticked before the search, must
  // not be in the answer beside the later place.
  expect(kept).toMatchObject([{ placeName: '煤气除尘间' }])
})

test('a chosen place whose name cannot be found is not shown as its bare key', async ({ app }) => {
  const page = await app.open(REPORT, '1002')
  const field = top(page).getByRole('button', { name: /场\s*所/ })
  await field.click()
  const sheet = page.getByRole('dialog', { name: '选择场所' })
  await sheet.getByRole('searchbox').fill('热风炉平台')
  await sheet.getByRole('button', { name: '搜索' }).click()
  await sheet.getByRole('radio', { name: '热风炉平台' }).click()
  await sheet.getByRole('button', { name: '确认' }).click()
  // The draft is stored some time after the confirmation. A reload before the key is in the
  // session storage would find nothing to restore.
  await expect.poll(() => page.evaluate(() => JSON.stringify(sessionStorage))).toContain('100201')

  // Three reloads show three cases for the same stored key: the list fails and the name counts as
  // not loaded, the list comes and the name is shown, the list comes without the place and it is
  // called unknown.
  app.sandbox.injectFault('GET /bd/place/queryPlaceTreeList', 'failed')
  await page.reload()
  await expect(field).toHaveText('名称未加载（代码 100201）')
  await page.reload()
  await expect(field).toHaveText('热风炉平台')
  await page.route('**/queryPlaceTreeList**', (route) => route.fulfill({ json: { success: true, result: [] } }))
  await page.reload()
  await expect(field).toHaveText('未知（代码 100201）')
})
