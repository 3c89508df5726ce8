/*
 * Takes a hidden trouble through rectifying and judging, a lost race for its task, a search and a
 * copy into the drafts. Task pages are opened by address, and taskAddress looks up the ids in the
 * user's to-do list again before each step. rectify does the whole rectification as user 1002,
 * both as a step of the main flow and as the faster rival. Page content is sought through
 * top(page), while dialogs, options and status messages are sought on the whole page.
 */
import { expect, test, top, type App, type Page } from './app'

/** The page of somebody's task with a hidden trouble. */
async function taskAddress({ sandbox, origin }: App, username: string, about: string) {
  // Signs in straight at the sandbox, so the lookup needs no browser page. The trouble has to be
  // among the first hundred records.
  const { token } = sandbox.signIn(sandbox.who(username))
  const answer = await fetch(`${origin}/korvane/activity/myToDoList?pageSize=100`, {
    headers: { 'X-Access-Token': token },
  })
  const { result } = (await answer.json()) as { result: { records: Record<string, string>[] } }
  // Without a match the ids become empty strings, and the expectation below names the user and the
  // trouble instead of letting a page open without a task.
  const {
    taskId = '',
    businessKey = '',
    processInstanceId = '',
  } = result.records.find(({ htDescribe }) => htDescribe?.includes(about)) ?? {}
  expect(taskId, `${username} has a task about "${about}"`).not.toBe('')
  return `/pages/activity/myTaskDetail?taskId=${taskId}&businessKey=${businessKey}&instanceId=${processInstanceId}`
}

const said = (page: Page, text: string) => expect(page.getByRole('status').filter({ hasText: text })).toBeVisible()

const png = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

async function takePhoto(page: Page) {
  // The wait starts before the tap, since the chooser event could otherwise pass unheard.
  const choosing = page.waitForEvent('filechooser')
  await top(page).locator('[data-field=rectifyPic]').getByRole('button', { name: /^添加/ }).click()
  await (await choosing).setFiles({ name: '整改后.png', mimeType: 'image/png', buffer: png })
}

async function confirm(page: Page) {
  await top(page).getByRole('button', { name: '确认提交' }).click()
  await page.getByRole('alertdialog', { name: '确认提交吗?' }).getByRole('button', { name: '确定' }).click()
}

/**
 * Submits once without a photo to see the refusal, then fills the form and confirms. It returns
 * only after the app has left the form, so a caller can go on with the next step.
 */
async function rectify(app: App, about: string, result: string) {
  const page = await app.open(await taskAddress(app, '1002', about), '1002')
  await expect(top(page).getByRole('radio', { name: '整改' })).toBeChecked()
  await top(page).getByRole('button', { name: '确认提交' }).click()
  await said(page, '请上传整改照片')
  await takePhoto(page)
  await top(page).getByRole('textbox', { name: '整改结果：' }).fill(result)
  await confirm(page)
  await expect(top(page)).toHaveAttribute('data-page', '/pages/activity/myWaitProcess')
}

test('is rectified, refused, rectified again and accepted', async ({ app }) => {
  const about = '3# 皮带机尾轮护栏缺失'
  const officer = await app.open('/pages/report/hiddentroubleReport', '1001')
  // Runs the report's search anew and reads the last cell of the workshop's row, so the same call
  // gives the count before and after.
  const rectified = async () => {
    await top(officer).getByRole('button', { name: '搜索' }).click()
    return Number(await top(officer).getByRole('row', { name: '高炉车间' }).getByRole('cell').last().textContent())
  }
  const before = await rectified()

  await rectify(app, about, '已加装护栏')
  const judge = await app.open(await taskAddress(app, '1001', about), '1001')
  await top(judge).getByRole('radio', { name: '不合格' }).click()
  await top(judge).getByRole('button', { name: '确认提交' }).click()
  await said(judge, '请输入不合格原因')
  await top(judge).getByRole('textbox', { name: '不合格原因：' }).fill('高度不足1.1米')
  await confirm(judge)
  await expect(top(judge)).toHaveAttribute('data-page', '/pages/activity/myWaitProcess')

  await rectify(app, about, '已加高至1.2米')
  await judge.goto(`${app.origin}/#${await taskAddress(app, '1001', about)}`)
  // Without exact the name would also match 不合格, which contains 合格.
  await top(judge).getByRole('radio', { name: '合格', exact: true }).click()
  await confirm(judge)
  await expect(top(judge)).toHaveAttribute('data-page', '/pages/activity/myWaitProcess')

  await judge.goto(`${app.origin}/#/pages/activity/processHisList`)
  await top(judge).getByRole('searchbox').fill('尾轮护栏')
  await top(judge).getByRole('button', { name: '搜索' }).click()
  await top(judge).getByText(about).click()
  await expect(top(judge).getByText('已加高至1.2米')).toBeVisible()
  await top(judge).getByRole('tab', { name: '流程跟踪' }).click()
  // An array demands exactly these items in this order, so the refused round has to stay in the
  // history beside the accepted one.
  await expect(top(judge).getByRole('listitem')).toHaveText([
    /开始/,
    /提报.*林晓峰.*隐患描述：3# 皮带机尾轮护栏缺失/,
    /整改.*周建国.*整改结果：已加装护栏/,
    /验收.*林晓峰.*验收不合格：高度不足1.1米/,
    /整改.*周建国.*整改结果：已加高至1.2米/,
    /验收.*林晓峰.*验收合格/,
    /结束/,
  ])
  // Two rectifications of the same trouble raise the count by one, not by two.
  expect(await rectified()).toBe(before + 1)
})

test('says that somebody else was faster, and keeps what was typed', async ({ app }) => {
  // a task of two: whoever comes first has it
  const about = '除尘间人孔盲板未挂牌'
  // Opened and filled before the rival submits, so this form belongs to a task that is gone by the
  // time it is confirmed.
  const slow = await app.open(await taskAddress(app, '1005', about), '1005')
  await takePhoto(slow)
  await top(slow).getByRole('textbox', { name: '整改结果：' }).fill('已补挂')
  await rectify(app, about, '已挂牌并核对盲板图')

  await confirm(slow)
  await said(slow, '该任务已被处理，请刷新待办列表')
  await expect(top(slow).getByRole('textbox', { name: '整改结果：' })).toHaveValue('已补挂')
  await expect(top(slow).locator('[data-field=rectifyPic] img')).toHaveCount(1)

  await slow.reload()
  await expect(top(slow).getByText('该任务已被处理，请刷新待办列表')).toBeVisible()
  await expect(top(slow).getByRole('button', { name: '确认提交' })).toBeHidden()
})

test('is found by what it says and where it stands, page after page', async ({ app }) => {
  const page = await app.open('/pages/hiddentrouble/hiddentroubleSearch', '1003')
  await top(page)
    .getByRole('button', { name: /隐患状态/ })
    .click()
  await page.getByRole('option', { name: '已验收' }).click()
  await top(page).getByRole('button', { name: '搜索' }).click()

  const rows = top(page).getByRole('article')
  await expect(rows.first()).toContainText('已验收')
  // Further rows load as the last one comes into view, so the scroll is repeated until the end
  // mark shows. The 500 ms limit keeps each try short.
  await expect(async () => {
    await rows.last().scrollIntoViewIfNeeded()
    await expect(top(page).getByText('没有更多了')).toBeVisible({ timeout: 500 })
  }).toPass()
  expect(await rows.count()).toBeGreaterThan(10)
  // Counts the rows that lack the text, so zero means that the filter holds for every loaded row.
  await expect(rows.filter({ hasNotText: '已验收' })).toHaveCount(0)

  await top(page).getByRole('button', { name: '已验收' }).click()
  await page.getByRole('option', { name: '不限' }).click()
  await top(page).getByRole('button', { name: '整改状态' }).click()
  await page.getByRole('option', { name: '整改超时' }).click()
  await expect(rows.first()).toContainText('整改超时')
  await expect(rows.filter({ hasNotText: '警告' })).toHaveCount(0)

  await rows.first().click()
  await top(page).getByRole('tab', { name: '整改详情' }).click()
  await expect(top(page).getByText('整改超期：')).toBeVisible()
})

test('is copied into the draft box, where a tap opens it and a long press deletes it', async ({ app }) => {
  const page = await app.open('/pages/activity/processHisList', '1001')
  const about = '行车限位开关动作不灵敏'
  await top(page).getByText(about).click()
  await top(page).getByRole('button', { name: '复制' }).click()
  await page.getByRole('alertdialog').getByRole('button', { name: '确认' }).click()

  await expect(top(page).getByRole('heading', { name: '草稿箱(2)' })).toBeVisible()
  // A locator is evaluated at each use, so it finds the card again after going back and can show
  // its absence at the end.
  const draft = top(page).getByRole('article').filter({ hasText: about })
  await draft.click()
  await expect(top(page)).toHaveAttribute('data-page', '/pages/checkTask/checkTaskSubmission')
  await page.goBack()

  // Holding for 600 ms makes this a long press, where the plain click above opened the draft.
  await draft.click({ delay: 600 })
  await page.getByRole('alertdialog', { name: '确定要删除本条记录吗？' }).getByRole('button', { name: '确定' }).click()
  await expect(top(page).getByRole('heading', { name: '草稿箱(1)' })).toBeVisible()
  await expect(draft).toHaveCount(0)
})
