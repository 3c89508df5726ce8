/*
 * Drives the mobile pages through the life of a hidden trouble: its report, rectification,
 * rejection and acceptance, then its search, its copy as a draft and the note on its cause. Tests
 * open a phone for each user they need, and `work` finds a task by the text of its description, so
 * that text has to single out one article in the to-do list. From there `rectify` or `confirm`
 * answers the task, and `isBack` proves that the app has gone back to the list. Network faults are
 * set on `app.sandbox` just before the request that is to meet them.
 */
import { dayOf } from '../../src/kit/dates'
import { bodyTo, expect, test, top, type App, type Page } from '../support/app'
import { addPhoto, at, choose, chooseDepart, choosePeople, row, said, submit, tab, write } from '../support/form'
import { toForeground } from '../support/phone'

/** Opens a task from the to-do list. */
async function work(page: Page, app: App, about: string) {
  // Going by address makes this work from whatever page the phone shows. The click fails if
  // `about` fits two articles, so a description must be unique among the user's open tasks.
  await page.goto(`${app.origin}/#/pages/activity/myWaitProcess`)
  await top(page).getByRole('article').filter({ hasText: about }).click()
  await at(page, '/pages/activity/myTaskDetail')
}

/**
 * The verdict is read in the question before it is answered, so a wrong one stops the test before
 * anything is sent. Callers pass it with its label, because 合格 alone is also part of 不合格, while
 * 验收结论：合格 is not part of 验收结论：不合格.
 */
async function confirm(page: Page, verdict = '') {
  await top(page).getByRole('button', { name: '确认提交' }).click()
  const question = page.getByRole('alertdialog', { name: '确认提交吗?' })
  await expect(question).toContainText(verdict)
  await question.getByRole('button', { name: '确定' }).click()
}

/**
 * Hands back the promise of `at`, so a caller has to await it or the check is left behind.
 */
const isBack = (page: Page) => at(page, '/pages/activity/myWaitProcess')

/**
 * The photo has to come before `confirm`: without one the form refuses with a message and the
 * question that `confirm` waits for doesn't open.
 */
async function rectify(page: Page, result: string) {
  await addPhoto(page)
  await write(page, '整改结果：', result)
  await confirm(page)
}

test('a hidden trouble goes from its report over a rejection to the acceptance', async ({ app }) => {
  const about = '3# 出铁场盖板翘起'
  const officer = await app.open('/pages/report/hiddentroubleReport', '1001')
  // Searches anew on each call, so it can be asked again after the journey. `allTextContents`
  // doesn't wait for anything, hence the wait for a first cell. The first cell is dropped and the
  // others become numbers: cells of 高炉车间, 4 and 3 give [4, 3].
  const counts = async () => {
    await top(officer).getByRole('button', { name: '搜索' }).click()
    const cells = top(officer).getByRole('row', { name: '高炉车间' }).getByRole('cell')
    await cells.first().waitFor()
    return (await cells.allTextContents()).slice(1).map(Number)
  }
  // The numbers before the journey are kept, so that the end can check the growth and doesn't
  // depend on what the sandbox starts with.
  const [created = 0, rectified = 0] = await counts()

  // The same user as `officer`, on a page of its own: the report stays open over there for the
  // second count.
  const finder = await app.open('/pages/checkTask/checkTaskSubmission', '1001')
  await write(finder, '隐患描述', about)
  await chooseDepart(finder, '高炉车间')
  await addPhoto(finder)
  await choose(finder, '上报/下达', '下达')
  await choosePeople(finder, '整改人', '周建国')
  await write(finder, '整改要求', '更换盖板并固定')
  await submit(finder)
  await said(finder, '隐患提报成功')

  const leader = await app.visit('1002')
  await work(leader, app, about)
  // Clicked directly and not through `confirm`, since the refusal comes instead of the question.
  await top(leader).getByRole('button', { name: '确认提交' }).click()
  await said(leader, '请上传整改照片')
  await rectify(leader, '已压平盖板')
  await isBack(leader)

  // nobody accepts it unseen: both photos come first, and which one it is stays in sight on every tab
  await work(finder, app, about)
  for (const label of ['隐患照片：', '整改照片：']) {
    await expect(top(finder).locator('dl > div', { hasText: label }).getByRole('button')).toBeInViewport()
  }
  // Chosen before the walk through the tabs. The demand for a reason afterwards shows that the
  // choice has survived it.
  await top(finder).getByRole('radio', { name: '不合格' }).click()
  for (const name of ['隐患信息', '流程跟踪', '任务处理']) {
    await tab(finder, name)
    await expect(top(finder).locator('.head').getByText(about)).toBeInViewport()
  }
  await top(finder).getByRole('button', { name: '确认提交' }).click()
  await said(finder, '请输入不合格原因')
  await write(finder, '不合格原因：', '盖板没有更换')
  await confirm(finder, '验收结论：不合格')
  await isBack(finder)

  // The rejection has brought the task back to the one who rectifies. The second result differs
  // from the first, so that the two rounds can be told apart in the history.
  await work(leader, app, about)
  await rectify(leader, '已更换盖板')
  await isBack(leader)
  await work(finder, app, about)
  // No radio is touched here, yet the question has to say 合格: that is what the form starts with.
  await confirm(finder, '验收结论：合格')
  await isBack(finder)

  await finder.goto(`${app.origin}/#/pages/activity/processHisList`)
  await top(finder).getByRole('searchbox').fill('盖板翘起')
  await top(finder).getByRole('button', { name: '搜索' }).click()
  await top(finder).getByText(about).click()
  await expect(top(finder).getByText('已更换盖板')).toBeVisible()
  await tab(finder, '流程跟踪')
  // An array has to match the whole list, item by item and in order. A step that is missing,
  // doubled or misplaced in either round fails here.
  await expect(top(finder).getByRole('listitem')).toHaveText([
    /开始/,
    /提报.*林晓峰.*隐患描述：3# 出铁场盖板翘起/,
    /整改.*周建国.*整改结果：已压平盖板/,
    /验收.*林晓峰.*验收不合格：盖板没有更换/,
    /整改.*周建国.*整改结果：已更换盖板/,
    /验收.*林晓峰.*验收合格/,
    /结束/,
  ])
  // Polled, because each call searches again until the numbers fit. The trouble was rectified
  // twice but may count once: [4, 3] becomes [5, 4], not [5, 5].
  await expect.poll(counts).toEqual([created + 1, rectified + 1])
})

test('says that somebody else was faster, and keeps what was typed', async ({ app }) => {
  // a task of two: whoever comes first has it
  const about = '除尘间人孔盲板未挂牌'
  const slow = await app.visit('1005')
  // The slower phone has to open the task first. Once the other one has answered it, the task can
  // no longer be expected in the list.
  await work(slow, app, about)
  await addPhoto(slow)
  await write(slow, '整改结果：', '已补挂')
  const fast = await app.visit('1002')
  await work(fast, app, about)
  await rectify(fast, '已挂牌并核对盲板图')
  await isBack(fast)

  await confirm(slow)
  await said(slow, '该任务已被处理，请刷新待办列表')
  await expect(row(slow, '整改结果：').getByRole('textbox')).toHaveValue('已补挂')
  await expect(row(slow, '整改照片：').locator('img')).toHaveCount(1)

  // A reload drops what the page had in memory, so this time the state of the task has to come
  // from the server when the page opens.
  await slow.reload()
  await expect(top(slow).getByText('该任务已被处理，请刷新待办列表')).toBeVisible()
  await expect(top(slow).getByRole('button', { name: '确认提交' })).toBeHidden()
})

test('a rectification survives a look at the record and a dead spot', async ({ app }) => {
  const about = '3# 皮带机尾轮护栏缺失'
  const demand = '加装1.1米防护栏并刷安全色'
  const page = await app.visit('1002')
  const button = top(page).getByRole('button', { name: '确认提交' })

  // whoever doesn't wait for the task to come finds its button on its own tab alone
  app.sandbox.injectFault('GET /act/task/getProcessTaskTransInfo', 'held')
  // The answer about the task is held back, so `work` ends on a detail page that doesn't have its
  // task yet, and the tab can be changed before it comes.
  await work(page, app, about)
  await tab(page, '隐患信息')
  await expect(top(page).getByText(demand)).toBeVisible()
  // Listening starts before the release; an answer that came in between would be missed and the
  // wait would run out.
  const task = page.waitForResponse(/getProcessTaskTransInfo/)
  app.sandbox.release()
  // A response is reported when its headers are there, so the body is awaited too. Otherwise the
  // button could count as hidden merely because the task was still on its way.
  await (await task).finished()
  await expect(button).toBeHidden()
  await tab(page, '任务处理')
  await expect(button).toBeVisible()

  await addPhoto(page)
  await write(page, '整改结果：', '已加装护栏')
  await tab(page, '隐患信息')
  await expect(top(page).getByText(demand)).toBeVisible()
  await tab(page, '任务处理')
  await expect(row(page, '整改照片：').locator('img')).toHaveCount(1)

  // Two ways to fail on the same request. After 'lost' the server has nothing, so the user is told
  // to submit again and the text stays. After 'noResponse' the server has the rectification, and
  // the page has to find that out and leave the form.
  const line = 'POST /dc/hiddenTroubleManageInf/handlerRectification'
  app.sandbox.injectFault(line, 'lost')
  await confirm(page)
  await said(page, '网络中断，未提交成功，请重新提交')
  await expect(row(page, '整改结果：').getByRole('textbox')).toHaveValue('已加装护栏')
  app.sandbox.injectFault(line, 'noResponse')
  await confirm(page)
  await said(page, '网络曾中断，已提交成功')
  await isBack(page)
  await expect(top(page).getByRole('article').filter({ hasText: about })).toHaveCount(0)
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
  // Each round brings the row that is last by then into view, which makes the list load more,
  // until the end mark shows. The short timeout lets a round that finds no mark give way quickly
  // to the next scroll.
  await expect(async () => {
    await rows.last().scrollIntoViewIfNeeded()
    await expect(top(page).getByText('没有更多了')).toBeVisible({ timeout: 500 })
  }).toPass()
  // The check below would also pass on an empty list, so the number of rows is made sure of first.
  expect(await rows.count()).toBeGreaterThan(10)
  await expect(rows.filter({ hasNotText: '已验收' })).toHaveCount(0)

  // The filter button carries the chosen option as its name, so 隐患状态 is now found as 已验收.
  await top(page).getByRole('button', { name: '已验收' }).click()
  await page.getByRole('option', { name: '不限' }).click()
  await top(page).getByRole('button', { name: '整改状态' }).click()
  await page.getByRole('option', { name: '整改超时' }).click()
  // Waits for the new result. Without it the next check could look at rows of the previous filter.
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
  // A locator looks again at each use, so this one still works after the way back from the form,
  // and finds nothing once the draft is deleted.
  const draft = top(page).getByRole('article').filter({ hasText: about })
  await draft.click()
  await expect(top(page)).toHaveAttribute('data-page', '/pages/checkTask/checkTaskSubmission')
  await page.goBack()

  // Holds the press for 600 ms between down and up, which the page takes for a long press; the
  // plain click above opened the draft.
  await draft.click({ delay: 600 })
  await page.getByRole('alertdialog', { name: '确定要删除本条记录吗？' }).getByRole('button', { name: '确定' }).click()
  await expect(top(page).getByRole('heading', { name: '草稿箱(1)' })).toBeVisible()
  await expect(draft).toHaveCount(0)
})

test('the gas firm alone writes down why a hidden trouble came about', async ({ app }) => {
  const page = await app.visit('1011')
  await work(page, app, '空压机房噪声超标未设警示')
  await tab(page, '隐患信息')
  await top(page).getByRole('button', { name: '填写隐患原因' }).click()
  const sheet = page.getByRole('dialog', { name: '填写隐患原因' })
  const cause = sheet.getByRole('textbox', { name: '隐患根本原因分析：' })
  await cause.fill(' 改造时未评估噪声 ')
  // A fault strikes once: the second click on 提交 goes through without anything being lifted. The
  // blanks around the text show that the failure leaves the field exactly as typed.
  app.sandbox.injectFault('PUT /dc/hiddenTroubleManageInf/edit', 'lost')
  await sheet.getByRole('button', { name: '提交' }).click()
  await said(page, '提交失败，请稍后重试')
  await expect(cause).toHaveValue(' 改造时未评估噪声 ')
  await sheet.getByRole('button', { name: '提交' }).click()
  await said(page, '隐患原因更新成功')
  await expect(sheet).toBeHidden()
  await expect(top(page).getByText('改造时未评估噪声', { exact: true })).toBeVisible()

  const other = await app.visit('1002')
  await work(other, app, '炉顶点检照明两盏不亮')
  // Proves that the task has been drawn before the other button is looked for. On a page that is
  // still empty, that one would be hidden as well.
  await expect(top(other).getByRole('button', { name: '确认提交' })).toBeVisible()
  await expect(top(other).getByRole('button', { name: '填写隐患原因' })).toBeHidden()
})

test('a rectification that is reported after midnight keeps its day, unless its user chooses the new one', async ({
  app,
}) => {
  const page = await app.visit('1011')
  const today = new Date()
  // Nine o'clock keeps both times clear of midnight, so 24 hours less is the calendar day before,
  // even where the clocks were changed by an hour in between.
  today.setHours(9, 0)
  const yesterday = new Date(today.getTime() - 86_400_000)
  await page.clock.setFixedTime(yesterday)
  await work(page, app, '空压机房噪声超标未设警示')
  const day = row(page, '实际整改日期：')
  await expect(day).toContainText(dayOf(yesterday))

  await page.clock.setFixedTime(today)
  await toForeground(page)
  await expect(day).toContainText(dayOf(yesterday))
  await day.getByRole('button').click()
  // A day such as 2027-03-05 falls into 2027, 03 and 05, for the picker's columns 0, 1 and 2.
  // Inside this loop `at` is the column's number, not the helper.
  for (const [at, part] of dayOf(today).split('-').entries())
    await page.locator('.van-picker-column').nth(at).getByText(part, { exact: true }).click()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await expect(day).toContainText(dayOf(today))

  // The clock goes on by one more day, so that the chosen day differs from the one of sending.
  // Otherwise the last check couldn't tell which of them was sent.
  await page.clock.setFixedTime(today.getTime() + 86_400_000)
  await choosePeople(page, '验收人', '周建国')
  // Not awaited yet: it has to listen before `rectify` sends the request, and awaiting it here
  // would block the very step that sends it.
  const sent = bodyTo(page, '/handlerRectification')
  await rectify(page, '已加装消声器')
  expect(await sent).toMatchObject({ rectifyRealDate: dayOf(today) })
})
