/*
 * Hands the app malformed data, a broken page script and split characters, and checks how far the
 * damage spreads: to a field, a row or a page, with the way back kept. `bend` alters real answers
 * on their way to the page and must be set up before the page asks for them. Errors are expected
 * here, so `expectLogged` takes them out of the shared list once they have been checked.
 */
import { expect, test, top, type App, type Page } from '../support/app'

/** Lets the answers of an address say something else, until the function that it answers is called. */
async function bend(page: Page, address: string, change: (result: any) => void) {
  await page.route(`**${address}*`, async (route) => {
    // The real answer is fetched and `change` edits its `result` in place. What `change` returns
    // is ignored, which is why a bare assignment will do.
    const json = await (await route.fetch()).json()
    change(json.result)
    await route.fulfill({ json })
  })
  return () => page.unroute(`**${address}*`)
}

/** What went wrong is written down for whoever looks into it, and is what the journey came for. */
const expectLogged = (app: App) => expect(app.errors.splice(0).join()).toContain('TypeError')

test('one odd record costs a list at most its row', async ({ app }) => {
  const page = await app.visit('1001')
  let count = 0
  await bend(page, '/myHiddenTroubleList', ({ records }) => {
    // The list may be asked for more than once; the length of the first filled answer is kept, and
    // empty answers pass unchanged.
    count ||= records.length
    if (!records.length) return
    records[0].checkDate = 20261226
    records.push(null)
  })
  await page.goto(`${app.origin}/#/pages/activity/processHisList`)
  const rows = top(page).locator('.row')
  await expect(rows.first()).toContainText(/排查时间: 无法显示/)
  await expect(rows.nth(1)).toContainText(/排查时间: 20/)
  // With ten records, index 9 is the last genuine row: it must survive both the odd date before it
  // and the null after it.
  await expect(rows.nth(count - 1)).toBeVisible()
  expectLogged(app)

  // a row that its page draws by itself
  await bend(page, '/getMyAnnouncementSend', ({ records }) => (records[0].sendTime = 20261226))
  await page.goto(`${app.origin}/#/pages/annotation/noticeList`)
  await expect(rows.first()).toHaveText('这条记录无法显示')
  await expect(rows.nth(1)).toContainText(/20\d\d-/)
  expectLogged(app)
})

test('a page that cannot be drawn says so, and can be loaded again', async ({ app }) => {
  const page = await app.open('/pages/activity/processHisList', '1001')
  // A number stands where the page expects a list, so drawing the track throws.
  const mend = await bend(page, '/getTrackList', (track) => (track.list = 7))
  await top(page).locator('.row').first().click()
  await top(page).getByRole('tab', { name: '流程跟踪' }).click()
  await expect(top(page).getByRole('alert')).toContainText('页面显示出错')
  expectLogged(app)

  // The answer has to be mended before the reload, which would fetch the same broken list again.
  await mend()
  await top(page).getByRole('button', { name: '重新加载' }).click()
  await top(page).getByRole('tab', { name: '流程跟踪' }).click()
  await expect(top(page).getByText('流程历史跟踪')).toBeVisible()
  await expect(top(page).getByRole('alert')).toBeHidden()
})

test('a page of which nothing can be drawn keeps its way back', async ({ app }) => {
  const page = await app.open('/pages/activity/processHisList', '1001')
  // The script is replaced before the row is tapped, because it is fetched when the page is first
  // opened. `props.no` is undefined, so reading `such` throws a TypeError during setup.
  await page.route('**/processHistory-*.js', (route) =>
    route.fulfill({ contentType: 'text/javascript', body: 'export default { setup: (props) => props.no.such }' }),
  )
  await top(page).locator('.row').first().click()
  await expect(top(page).getByRole('alert')).toHaveText('页面显示出错')
  await top(page).getByRole('button', { name: '返回' }).click()
  await expect(top(page).getByRole('heading')).toHaveText('隐患列表')
  expectLogged(app)
})

test('half a character in a name or a search stops nothing', async ({ app }) => {
  const page = await app.visit('1001')
  // Runs before the app's own scripts, so the app starts with the changed name. 𠮷 takes two UTF-16
  // units: cutting after two units leaves 王 and half of 𠮷, on which `encodeURIComponent` throws.
  await page.addInitScript(() => {
    const user = JSON.parse(localStorage.login_user_info)
    localStorage.login_user_info = JSON.stringify({ ...user, realname: '王𠮷'.slice(0, 2) })
  })
  await page.goto(`${app.origin}/#/pages/activity/processHisList`)
  await expect(top(page).locator('.row').first()).toBeVisible()
  await top(page)
    .getByRole('searchbox')
    .evaluate((input: HTMLInputElement) => {
      // Sets the half character directly and fires `input` so that the app takes notice. The empty
      // result then shows that the search was really carried out.
      input.value = '𠮷'.slice(0, 1)
      input.dispatchEvent(new Event('input'))
    })
  await top(page).getByRole('button', { name: '搜索' }).click()
  await expect(top(page).getByText('~ 暂无相关数据 ~')).toBeVisible()
})
