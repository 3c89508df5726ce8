/*
 * These journeys take supervision records and a visitor's violation report through their forms,
 * drafts, reviews and lists. Each person has a page of their own, while the records pass between
 * them through the app's shared sandbox. The order of steps matters, since a review can be opened
 * only once the step before it has put the task into the next person's list. Faults are injected
 * just before the call they are meant for, and changed answers are set up before the page asks.
 * Some tests also watch what is sent, because the screen alone would not show it.
 */
import { changeResult, expect, test, top, watchSent, type App, type Page } from '../support/app'
import { addPhoto, answer, at, card, choose, choosePeople, row, said, submit, tab, tap, write } from '../support/form'

const list = '/pages/supervise/superviseList'
const toDo = '/pages/activity/myWaitProcess'

/** Taps a task in the to-do list. */
async function work(page: Page, app: App, about: string) {
  await page.goto(`${app.origin}/#${toDo}`)
  await card(page, about).click()
}

/**
 * Fills in the review that is already open and confirms it twice, on the page and in the dialog.
 * Arriving at the to-do list is what shows that the verdict went through.
 */
async function review(page: Page, verdict: string, opinion: string) {
  await row(page, '审核结果').getByRole('radio', { name: verdict }).click()
  await write(page, '审核意见', opinion)
  await tap(page, '确认提交')
  await answer(page)
  await at(page, toDo)
}

/** A long press offers just these entries; the last one is taken. */
async function pressLast(page: Page, about: string, offered: string[]) {
  // The button is held for 700 ms, which the page takes as a long press. The array demands exactly
  // these entries in this order, so the last one is known before it is tapped.
  await card(page, about).click({ delay: 700 })
  await expect(page.getByRole('menuitem')).toHaveText(offered)
  await page.getByRole('menuitem').last().click()
}

test('a supervision goes from a draft, once sent back, through two reviews to its hidden trouble', async ({ app }) => {
  const about = '变电所电缆夹层堆放易燃物'
  const finder = await app.open('/', '1004')
  await top(finder).getByText('巡查督导').click()
  await tap(finder, '隐患提报')
  await choose(finder, '所属部门', '电气车间')
  await choose(finder, '检查类型', '专项检查')
  await choose(finder, '专项类型', '有限空间专项检查')
  await choose(finder, '隐患级别', '重点隐患')
  // The gravest levels settle these fields themselves: the box is ticked and locked, and the
  // amount cannot be typed.
  await expect(top(finder).getByRole('checkbox', { name: '通报', checked: true })).toBeDisabled()
  await expect(row(finder, '考核金额').getByRole('textbox')).not.toBeEditable()
  await write(finder, '隐患描述', about)
  await addPhoto(finder, '隐患照片')
  await choosePeople(finder, '整改人', '周建国')
  await choosePeople(finder, '检查人', '吴敏')

  await tap(finder, '选择关联单位')
  // Confirming the empty form first shows that a unit needs its own amount, although the record's
  // is prescribed.
  await tap(finder, '确定')
  await expect(top(finder).getByText('请输入考核金额')).toBeVisible()
  await write(finder, '考核金额', '300')
  await write(finder, '被考核人数', '2')
  await choosePeople(finder, '整改人', '何志强')
  await tap(finder, '确定')
  await said(finder, '添加成功')
  await tap(finder, '确定')
  await said(finder, '已添加')
  await tap(finder, '返回')
  await expect(row(finder, '关联单位').getByRole('article')).toHaveText([/300.*何志强/])
  // The unit's form has a field of the same name, and the person chosen there must not slip into
  // the record's own.
  await expect(row(finder, '整改人')).not.toContainText('何志强')

  await tap(finder, '暂存')
  await finder.getByRole('button', { name: '保存', exact: true }).click()
  await said(finder, '暂存成功')
  await tap(finder, '返回')
  await expect(card(finder, about)).toContainText('草稿')

  // without its units a draft would be sent back emptied
  await finder.goto(`${app.origin}/#/pages/draftBox/draftList`)
  // The fault must be in place before the card is tapped, as opening the draft asks for its units.
  // The message is itself the button that loads again.
  app.sandbox.injectFault('GET /pm/majorHiddenTrouble/queryRelevanceUnitsByMainId', 'lost')
  await card(finder, about).click()
  await tap(finder, '网络请求失败，请稍后重试')
  await expect(row(finder, '专项类型')).toContainText('有限空间专项检查')
  // Sent on purpose without the demand for rectification, which this level makes compulsory.
  await submit(finder)
  await expect(top(finder).getByText('重点或者重大隐患时【整改要求】必填')).toBeVisible()
  await write(finder, '整改要求', '清理')
  await submit(finder)
  await said(finder, '隐患提报成功')
  await at(finder, '/pages/draftBox/draftList')

  const leader = await app.visit('1001')
  await work(leader, app, about)
  await tap(leader, '确认提交')
  await expect(top(leader).getByText('请输入审核意见')).toBeVisible()
  await expect(row(leader, '被考核人明细')).toBeHidden()
  await review(leader, '驳回', '整改要求太笼统')

  // From the to-do list the sender is only told to use a computer, so the change has to go through
  // the supervision list and a withdrawal.
  await work(finder, app, about)
  await said(finder, '组员修改请到电脑端完成！')
  await finder.goto(`${app.origin}/#${list}`)
  await expect(card(finder, about)).toContainText('审核未通过')
  await pressLast(finder, about, ['复制', '删除', '撤回流程'])
  await answer(finder)
  await card(finder, about).click()
  await write(finder, '整改要求', '清空夹层并上锁')
  await submit(finder)
  await said(finder, '隐患提报成功')

  await work(leader, app, about)
  // The opinion is written before the tabs are changed. It has to outlast the change, since a
  // review without one was refused above.
  await write(leader, '审核意见', '同意')
  await tab(leader, '隐患信息')
  await expect(top(leader).getByText('清空夹层并上锁')).toBeVisible()
  await expect(card(leader, '关联单位整改人')).toContainText('1007')
  await tab(leader, '任务处理')
  // The review is stored but its answer is missing. The page must find that out and report
  // success, instead of sending the review a second time.
  app.sandbox.injectFault('POST /pm/majorHiddenTrouble/audit', 'noResponse')
  await tap(leader, '确认提交')
  await answer(leader)
  await said(leader, '网络曾中断，已提交成功')

  const chief = await app.visit('1003')
  await work(chief, app, about)
  await review(chief, '通过', '同意考核')

  const unit = await app.visit('1007')
  await work(unit, app, about)
  await tap(unit, '请选择关联考核单位')
  // The unit was given 300, and the one person named here takes the whole of it; the same 300
  // stands in that person's row at the end.
  await write(unit, '考核金额', '300')
  await choosePeople(unit, '被考核人', '何志强')
  await tap(unit, '确 定')
  await review(unit, '通过', '已落实到人')

  await chief.goto(`${app.origin}/#${list}`)
  await expect(card(chief, about)).toContainText(/审核完成.*整改中/)
  await card(chief, about).click()
  await expect(top(chief).getByRole('row', { name: '何志强' })).toContainText('300')
  await tab(chief, '流程历史')
  // The array demands exactly nine entries in this order. Two submissions stand there because of
  // the refusal and withdrawal, and a review sent twice after the missing answer would show as a
  // tenth.
  await expect(top(chief).getByRole('listitem')).toHaveText([
    /开始/,
    /提报.*吴敏/,
    /组长审核.*林晓峰.*处理结论：驳回.*整改要求太笼统/,
    /撤回/,
    /提报/,
    /组长审核.*通过.*处理意见：同意/,
    /科长审核.*陈立新.*通过/,
    /整改人确认.*何志强/,
    /结束/,
  ])
  await tab(chief, '隐患详情')
  await expect(card(chief, '隐患编码')).toContainText('清空夹层并上锁')

  const rectifier = await app.visit('1002')
  await work(rectifier, app, about)
  await at(rectifier, '/pages/activity/myTaskDetail')
})

/** By the second time, what the first one has stored was read. */
async function keepTwice(page: Page) {
  const kept = watchSent(page, '/saveDraft')
  for (const times of [1, 2]) {
    await tap(page, '暂存')
    await tap(page, '保存')
    // The message reads the same both times, so the number of requests is what proves that the
    // second save was sent.
    await expect.poll(() => kept.length).toBe(times)
    await said(page, '暂存成功')
  }
}

test('a prescribed amount stays prescribed when its draft is kept', async ({ app }) => {
  const page = await app.open('/pages/draftBox/draftList', '1004')
  await card(page, '皮带通廊照明').click()
  await choose(page, '隐患级别', '重点隐患')
  await keepTwice(page)
  await expect(row(page, '考核金额').getByRole('textbox')).toHaveValue('1000')
  await expect(row(page, '考核金额').getByRole('textbox')).not.toBeEditable()
})

test('a draft that is no longer a leaders’ check does not ask for leaders again when it is kept', async ({ app }) => {
  const page = await app.open('/pages/draftBox/draftList', '1004')
  // The stored draft gets a leaders' photo only in this answer, which makes the form open with the
  // row for leaders.
  await changeResult(page, /majorHiddenTrouble\/queryById/, (record) => ({ ...record, picsLeader: '/round.jpg' }))
  await card(page, '皮带通廊照明').click()
  await expect(row(page, '带队领导')).toBeVisible()
  await choose(page, '检查类型', '综合检查')
  await expect(row(page, '带队领导')).toHaveCount(0)
  await keepTwice(page)
  await expect(row(page, '带队领导')).toHaveCount(0)
})

test('a unit is not told as added where a reload has taken away the form below', async ({ app }) => {
  const page = await app.open('/pages/supervise/superviseSubmission', '1004')
  await write(page, '隐患描述', '电缆沟盖板缺失')
  await tap(page, '选择关联单位')
  // Written before the reload and not again after it, so the unit's form has to keep its own
  // entries.
  await write(page, '被考核人数', '2')
  await page.reload()
  await write(page, '考核金额', '300')
  await choosePeople(page, '整改人', '何志强')
  await tap(page, '确定')
  await said(page, '请返回上一页重新添加')
  await tap(page, '返回')
  // The form below is rebuilt from what was kept, so its text is back although the unit could not
  // be handed over.
  await expect(row(page, '隐患描述').getByRole('textbox')).toHaveValue('电缆沟盖板缺失')
})

test('records are found by their two states, copied by anybody and deleted by their owner', async ({ app }) => {
  const page = await app.visit('1003')
  const asked = page.waitForRequest(/queryList.*factoryLimit=2/)
  await page.goto(`${app.origin}/#/pages/supervise/dSuperviseList`)
  // Both states go out empty when no filter is set.
  expect((await asked).url()).toContain('reviewStatus=&hiddenTroubleStatus=&')

  await tap(page, '状态')
  await page.getByRole('radio', { name: '已验收' }).click()
  await page.getByRole('button', { name: '确认' }).click()
  // the gas firm's record is of other works
  await expect(top(page).getByRole('article')).toHaveText([/铁水吊运路线/, /风口平台/])
  await pressLast(page, '风口平台', ['复制', '删除'])
  await said(page, '删除成功')
  await expect(card(page, '风口平台')).toHaveCount(0)
  await pressLast(page, '铁水吊运路线', ['复制'])
  await answer(page, '取消')

  await tap(page, '状态')
  await page.getByRole('radio', { name: '草稿' }).click()
  // Each state has its own choice of all, and the last one belongs to the second group. It lifts
  // the earlier filter, so that only the draft state remains.
  await page.getByRole('radio', { name: '全部' }).last().click()
  await page.getByRole('button', { name: '确认' }).click()
  await expect(top(page).getByRole('article')).toHaveText([/草稿.*铁水吊运路线/])

  await card(page, '铁水吊运路线').click()
  await expect(top(page).getByRole('tab')).toHaveText(['督导详情', '流程历史'])
  // A long press on the text copies the words to the clipboard, unlike the button below, which
  // copies the record into the draft box.
  await top(page).getByRole('main').getByText('铁水吊运路线').click({ delay: 700 })
  await said(page, '复制成功')
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('铁水吊运路线下方设有休息室')
  await tap(page, '复制')
  await answer(page, '确认')
  await expect(top(page).getByRole('heading', { name: '草稿箱(2)' })).toBeVisible()
})

test('a visitor reports a violation, and the safety officer reads it in the to-do list', async ({ app }) => {
  const visitor = await app.open('/pages/supervise/violateReportQrCode')
  await tap(visitor, '发送验证码')
  await said(visitor, '请先输入举报人联系方式')
  await top(visitor).getByPlaceholder('请输入举报人', { exact: true }).fill('路人甲')
  await write(visitor, '举报人联系方式', '13912345678')
  await choose(visitor, '举报类型', '违章作业')
  await submit(visitor)
  await expect(top(visitor).getByText('请上传违章照片')).toBeVisible()
  await addPhoto(visitor)
  await write(visitor, '违章发生地点', '北门卸料口')
  await write(visitor, '违章情况描述', '吊物下方站人')

  await tap(visitor, '发送验证码')
  // The code is read from the dialog that shows it. If no six digits are found it becomes empty,
  // and the last submission then fails.
  const [code = ''] = (await visitor.getByRole('alertdialog').innerText()).match(/\d{6}/) ?? []
  await answer(visitor, '确认')
  await expect(top(visitor).getByRole('button', { name: /秒后发送/ })).toBeDisabled()
  // A wrong code must leave the form filled in, as only the code is written again afterwards.
  await write(visitor, '验证码', '000000')
  await submit(visitor)
  await said(visitor, '验证码错误')
  await write(visitor, '验证码', code)
  await submit(visitor)
  await said(visitor, '违章举报已提交')

  const officer = await app.visit('1001')
  await work(officer, app, '北门卸料口')
  const report = card(officer, '举报人联系方式')
  await expect(report).toContainText(/路人甲.*13912345678.*\d{4}-\d\d-\d\d\s*\*违章发生地点：北门卸料口.*吊物下方站人/)
  await expect(report.locator('img')).toHaveCount(1)
  // whoever is faster than the phrases gets them all the same
  app.sandbox.injectFault('GET /dw/approval/ana/getList', 'held')
  await tab(officer, '任务处理')
  await top(officer).getByRole('button', { name: '选择常用审批语' }).click()
  // Released only after the picker was tapped, so the phrases have to appear in a list that is
  // already open.
  app.sandbox.release()
  await officer.getByRole('option', { name: '同意，转交集团' }).click()
  await tap(officer, '确认提交')
  await answer(officer)
  await at(officer, toDo)
  await expect(card(officer, '北门卸料口')).toHaveCount(0)
})

test('a draft that was stored without a day keeps the one that it shows, also after midnight', async ({ app }) => {
  const page = await app.visit('1004')
  await changeResult(page, /majorHiddenTrouble\/queryById/, (record) => ({ ...record, checkDate: null }))
  await page.goto(`${app.origin}/#/pages/draftBox/draftList`)
  await card(page, '皮带通廊照明').click()
  const day = (await row(page, '检查日期').locator('.choose').innerText()).trim()
  expect(day).toMatch(/^\d{4}-\d\d-\d\d$/)
  // The clock moves on by 24 × 60 × 60 × 1000 ms, one whole day. A date worked out only when
  // saving would now differ from the one read off the screen.
  await page.clock.setFixedTime(Date.now() + 86_400_000)
  const kept = watchSent(page, '/saveDraft')
  await tap(page, '暂存')
  await tap(page, '保存')
  await expect.poll(() => kept.map(({ checkDate }) => checkDate)).toEqual([day])
})
