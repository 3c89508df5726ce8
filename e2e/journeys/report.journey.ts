/*
 * Walks the hidden-trouble form in a real browser, from refused submits and drafts to broken
 * connections, and checks both what the user is told and what the server then holds. Rows are
 * filled through the form helpers, while ask and known read the stored drafts and reports back.
 * Where a request should go wrong, the fault or route is set up before the step that sends it, and
 * a fault named 'held' lasts until the sandbox releases it. Drafts are reopened from their list,
 * so those tests also cover the way back into the form.
 */
import type { Route } from '@playwright/test'
import { bodyTo, changeResult, expect, test, top, watchSent, type Page } from '../support/app'
import {
  addPhoto,
  answer,
  at,
  card,
  choose,
  chooseDepart,
  choosePeople,
  row,
  said,
  submit,
  tap,
  write,
} from '../support/form'
import { ask, BACK_END, fillIn, FORM, known } from '../support/report'

test('reports a hidden trouble with photos and people', async ({ app }) => {
  const page = await app.open(FORM, '1001')
  await submit(page)
  await expect(page.getByText('请输入隐患描述')).toBeVisible()

  // The percent sign is also part of the text looked up below, so it has to survive both the
  // sending and the search.
  await write(page, '隐患描述', '皮带机尾轮护栏缺失 100%')
  await choose(page, '隐患级别', '重点隐患')
  await chooseDepart(page, '高炉车间')
  await addPhoto(page)
  await write(page, '整改要求', '加装护栏')
  await choose(page, '上报/下达', '下达')
  await submit(page)
  await expect(page.getByText('请选择整改人')).toBeVisible()
  // The message alone does not show where to act: the form must also have scrolled to the row that
  // it complains about.
  await expect(row(page, '整改人')).toBeInViewport()
  await choosePeople(page, '整改人', '周建国', '赵海涛')
  await submit(page)
  await expect(page.getByText('隐患提报成功')).toBeVisible()
  await at(page, '/pages/checkTask/checkTaskList')

  // Three submits were made and two of them were refused, so exactly one record may exist;
  // anything beyond the first lands in more.
  const [report, ...more] = await known(page, '尾轮护栏缺失 100%')
  expect(more).toEqual([])
  expect(report).toMatchObject({
    hiddenTroubleLevel: '6',
    hiddenTroubleOrgName: '高炉车间',
    rectifyPersonName: '周建国,赵海涛',
    hiddenTroubleFile: expect.stringContaining('/group1/korvane/'),
  })
})

/** What every row of the form shows now. */
const shown = (page: Page) =>
  top(page)
    .locator('[data-field]')
    .evaluateAll((rows) =>
      rows.map((one) => [
        one.getAttribute('data-field'),
        one.textContent,
        Array.from(one.querySelectorAll('input, textarea'), (field) => (field as HTMLInputElement).value).join(),
        Array.from(one.querySelectorAll('[aria-checked=true]'), (pill) => pill.textContent).join(),
        one.querySelectorAll('img').length,
      ]),
    )

test('keeps a draft whole, and sends it', async ({ app }) => {
  const page = await app.open(FORM, '1001')
  await write(page, '隐患描述', '除尘风机联轴器无防护罩')
  await choose(page, '隐患类别', '机械伤害')
  await choose(page, '检查类型', '专项检查')
  await choose(page, '专项类型', '特种设备专项检查')
  await row(page, '需集团公司协调解决').getByText('是').click()
  await chooseDepart(page, '高炉车间')
  await write(page, '具体位置', '风机东侧')
  await addPhoto(page)
  await addPhoto(page)
  await choose(page, '上报/下达', '所有人')
  await choosePeople(page, '整改人', '周建国')
  await write(page, '整改要求', '加装防护罩')
  await write(page, '整改措施', '先停机')
  await row(page, '违反禁令').getByText('是').click()
  // No amount is written yet, so this choice is refused with a message that it takes at least 100.
  // After 120 is entered the same click is made again, and the patrol level can then be chosen.
  await row(page, '巡查督导').getByText('是').click()
  await expect(page.getByText('考核金额大于等于100元才可选择')).toBeVisible()
  await write(page, '考核金额', '120')
  await write(page, '考核分数', '2')
  await write(page, '考核依据', '第三条')
  await row(page, '巡查督导').getByText('是').click()
  await choose(page, '巡查层级', '厂级')
  await choosePeople(page, '被考核人', '赵海涛')
  await choose(page, '隐患标签', '管理缺陷')
  await row(page, '改善卡申请').getByText('是').click()
  await write(page, '备注', '夜班发现')

  await row(page, '关联考核单位').getByRole('button').click()
  await at(page, '/pages/supervise/releateCheck')
  // The page of related departments does its own checking: confirming it empty must ask for the
  // amount and stay there.
  await top(page).getByRole('button', { name: '确 定' }).click()
  await expect(page.getByText('请输入考核金额')).toBeVisible()
  await row(page, '所属部门').getByRole('button').click()
  await page.getByRole('option', { name: '炼铁厂' }).click()
  await write(page, '考核金额', '300')
  await choosePeople(page, '被考核人', '陈立新')
  // A second round of choosing adds to the first instead of replacing it, which is why the row
  // later shows both names.
  await choosePeople(page, '被考核人', '吴敏')
  await top(page).getByRole('button', { name: '确 定' }).click()
  await expect(row(page, '关联考核单位')).toContainText('陈立新,吴敏')

  // Taken before saving, so that the reopened draft can be compared row by row: text, field
  // values, ticked choices and the number of pictures.
  const before = await shown(page)
  await top(page).getByRole('button', { name: '暂存' }).click()
  await page.getByRole('button', { name: '保存', exact: true }).click()
  await expect(page.getByText('保存成功')).toBeVisible()

  const [draft] = await ask(page, '/pm/majorHiddenTrouble/getDraftList?keyWord=联轴器')
  // Changing only the hash moves to the list inside the running app, without loading the page
  // anew.
  await page.evaluate(() => (location.hash = '/pages/draftBox/draftList'))
  await top(page).getByText('除尘风机联轴器无防护罩').click()
  await expect(row(page, '备注').getByRole('textbox')).toHaveValue('夜班发现')
  // shown reads the rows once and does not wait, so it is repeated until the reopened form has
  // filled in completely.
  await expect.poll(() => shown(page)).toEqual(before)

  // a refusal leaves whom the user has chosen since
  await choosePeople(page, '整改人', '赵海涛')
  const refusal = { success: false, message: '系统繁忙' }
  // The first send is answered here and does not reach the server; times: 1 lets the second submit
  // through.
  await page.route('**/manageInfoAdd', (route) => route.fulfill({ json: refusal }), { times: 1 })
  await submit(page)
  await said(page, '系统繁忙')
  await submit(page)
  await at(page, '/pages/checkTask/checkTaskList')
  expect(await ask(page, '/pm/majorHiddenTrouble/getDraftList?keyWord=联轴器')).toEqual([])
  // The report carries the id of the draft, so the draft itself was sent and not a copy. Both
  // names show that the choice made before the refusal was kept.
  expect(await known(page, '联轴器无防护罩')).toMatchObject([
    { id: draft.id, rectifyPersonName: '周建国,赵海涛', coordinate: 1 },
  ])
})

test('a submit that breaks off is told as what it is, and nothing is sent twice unasked', async ({ app }) => {
  const page = await app.open(FORM, '1001')
  await fillIn(page, '通道堆放杂物')
  await addPhoto(page)
  // nothing tells it from another one about the same
  await changeResult(page, /getInfoById/, (record) => ({ ...record, hiddenTroubleFile: null }))
  // With 'noResponse' the report is stored but its answer does not arrive, as the count of one
  // further down confirms.
  app.sandbox.injectFault(`POST ${BACK_END}/manageInfoAdd`, 'noResponse')
  await submit(page)
  await page.getByRole('button', { name: '查看我的隐患' }).click()
  await at(page, '/pages/activity/processHisList')
  await page.goBack()
  // What was typed must outlast a full reload, as the user has left the form without knowing how
  // the submit ended.
  await page.reload()
  await expect(row(page, '隐患描述').getByRole('textbox')).toHaveValue('通道堆放杂物')
  await submit(page)
  await expect(page.getByText('再次提交？')).toBeVisible()
  // Counted while the question is still open: the second submit may not have sent anything before
  // the user agrees.
  expect(await known(page, '通道堆放杂物')).toHaveLength(1)
  await page.getByRole('button', { name: '再次提交' }).click()
  await at(page, '/pages/checkTask/checkTaskList')
})

test('a draft that was sent without an answer is known by its process', async ({ app }) => {
  const page = await app.open(FORM, '1001')
  await fillIn(page, '护栏松动')
  await addPhoto(page)
  await tap(page, '暂存')
  await tap(page, '保存')
  await said(page, '保存成功')
  await page.evaluate(() => (location.hash = '/pages/draftBox/draftList'))
  await card(page, '护栏松动').click()
  await expect(row(page, '隐患描述').getByRole('textbox')).toHaveValue('护栏松动')

  // Without "as const" a template with a placeholder is typed as a plain string.
  const line = `POST ${BACK_END}/manageInfoAdd` as const
  // 'lost' leaves nothing stored, and the user is told so. The 'noResponse' after it does store
  // the report, so there the form has to find out by itself that it succeeded.
  app.sandbox.injectFault(line, 'lost')
  await submit(page)
  await said(page, '未提交成功')
  app.sandbox.injectFault(line, 'noResponse')
  await submit(page)
  await said(page, '隐患提报成功')
  // One record in all: the lost attempt left none, and the unanswered one was not sent again.
  expect(await known(page, '护栏松动')).toHaveLength(1)
})

/**
 * Waits until the description has arrived, so that what a test writes next is not overtaken by the
 * loading draft. The text is used as a pattern that may match anywhere, so characters with a
 * meaning in regular expressions would need escaping.
 */
async function openDraft(page: Page, about: string) {
  await card(page, about).click()
  await expect(row(page, '隐患描述').getByRole('textbox')).toHaveValue(new RegExp(about))
}

/**
 * Returns without waiting for the outcome; callers check for the success message themselves.
 */
async function keep(page: Page) {
  await tap(page, '暂存')
  await tap(page, '保存')
}

test('a draft whose related departments do not come with it keeps them', async ({ app }) => {
  const page = await app.open('/pages/activity/processHisList', '1001')
  await card(page, '3# 皮带机尾轮护栏缺失').click()
  await tap(page, '复制')
  await answer(page, '确认')
  await at(page, '/pages/draftBox/draftList')
  // JSON has no undefined, so the record reaches the form without this field, as if the server had
  // not sent it.
  await changeResult(page, /getInfoById/, (record) => ({ ...record, relevanceCheckListList: undefined }))
  await openDraft(page, '3# 皮带机尾轮护栏缺失')
  await write(page, '备注', '夜班发现')
  await keep(page)
  await said(page, '保存成功')
  // The reload has to read the record as it is really stored, so the altered answers end here;
  // 'wait' lets handlers that are still running finish first.
  await page.unrouteAll({ behavior: 'wait' })
  await page.reload()
  await expect(row(page, '备注').getByRole('textbox')).toHaveValue('夜班发现')
  await expect(row(page, '关联考核单位')).toContainText('相关方')
})

const SEEDED = '除尘风机电机接线盒盖缺失'

/** What the writer of a draft changes in it, where the stored record has nothing or something else. */
const changed: [what: string, stored: object, change: (page: Page) => Promise<unknown>, kept: object][] = [
  [
    'a related department',
    {},
    async (page) => {
      // 120 clears the limit of 100 below which the patrol choice is refused. The 300 further down
      // belongs to the related department.
      await write(page, '考核金额', '120')
      await row(page, '巡查督导').getByText('是').click()
      await tap(page, '请选择关联考核单位')
      await row(page, '所属部门').getByRole('button').click()
      await page.getByRole('option', { name: '炼铁厂' }).click()
      await write(page, '考核金额', '300')
      await choosePeople(page, '被考核人', '陈立新')
      await tap(page, '确 定')
      await expect(row(page, '关联考核单位')).toContainText('陈立新')
    },
    { relevanceCheckListList: [{ checkMoney: '300' }] },
  ],
  ['a check type', {}, (page) => choose(page, '检查类型', '综合检查'), { checkType: '2' }],
  [
    'a special type',
    { checkType: '1' },
    async (page) => {
      await choose(page, '检查类型', '专项检查')
      await choose(page, '专项类型', '特种设备专项检查')
    },
    { checkType: '3', specialCheckType: expect.stringMatching(/\d/) },
  ],
]

for (const [what, stored, change, kept] of changed) {
  test(`${what} that is chosen in a draft is nobody else’s change`, async ({ app }) => {
    const page = await app.visit('1001')
    // The row's stored values are laid over the server's answer. For the special type the draft
    // arrives with checkType '1', and the save must carry '3'.
    await changeResult(page, /getInfoById/, (record) => ({ ...record, ...stored }))
    await page.goto(`${app.origin}/#/pages/draftBox/draftList`)
    await openDraft(page, SEEDED)
    await change(page)
    // Watching starts before the save, or its request could be missed.
    const sent = watchSent(page, '/saveDraft')
    await keep(page)
    await said(page, '保存成功')
    // Comparing with a list of one also demands that exactly one save went out.
    expect(sent).toMatchObject([kept])
  })
}

test('a draft that has gone out, though neither answer nor look-up came, is not told as changed after a reload', async ({
  app,
}) => {
  const page = await app.open('/pages/draftBox/draftList', '1001')
  await openDraft(page, SEEDED)
  await write(page, '整改要求', '补装盒盖')
  // The look-up is broken only once the report is being sent. Set any earlier, the fault would hit
  // the reading of the draft when it is opened.
  const loseLookUp = (route: Route) => (
    app.sandbox.injectFault(`GET ${BACK_END}/getInfoById`, 'lost'),
    route.continue()
  )
  await page.route('**/manageInfoAdd', loseLookUp, { times: 1 })
  app.sandbox.injectFault(`POST ${BACK_END}/manageInfoAdd`, 'noResponse')
  await submit(page)
  await said(page, '不能确定是否已提交')
  await page.reload()
  await expect(row(page, '整改要求').getByRole('textbox')).toHaveValue('补装盒盖')
  await submit(page)
  await said(page, '隐患提报成功')
})

test('a first option goes along with a draft that is left while its photo is on its way', async ({ app }) => {
  const page = await app.open('/pages/draftBox/draftList', '1001')
  await openDraft(page, SEEDED)
  await write(page, '整改要求', '加装护栏')
  await expect(row(page, '检查类型')).toContainText('日常检查')
  // The upload hangs until release, so the submit is still waiting for the photo when the user
  // leaves the form.
  app.sandbox.injectFault('POST /sys/upload/upload', 'held')
  await addPhoto(page)
  await submit(page)
  const saving = bodyTo(page, '/manageInfoAdd')
  await tap(page, '返回')
  await at(page, '/pages/draftBox/draftList')
  app.sandbox.release()
  // Nobody picked the check type: the form showed 日常检查 by itself, and its value '1' must go along
  // although the form was left before the sending.
  expect(await saving).toMatchObject({ checkType: '1' })
})

test('what did not come or go in a dead spot goes along with the report', async ({ app }) => {
  const page = await app.visit('1001')
  const types = '**/getDictItems/hidden_trouble_type'
  // The form opens without its list of trouble types, so it has no first option to preselect.
  await page.route(types, (route) => route.abort())
  await page.goto(`${app.origin}/#${FORM}`)
  await fillIn(page, '照明损坏')
  await page.context().setOffline(true)
  await addPhoto(page)
  await addPhoto(page)
  await expect(top(page).getByText('重新上传')).toHaveCount(2)
  await submit(page)
  await expect(page.getByText('网络错误,请重新操作')).toBeVisible()
  await expect(top(page).getByText('重新上传')).toHaveCount(2)

  // an upload that breaks off halfway ends the submit too
  await page.context().setOffline(false)
  await page.unroute(types)
  // One fault for two waiting photos: one upload gets through and the other fails, which leaves a
  // single retry mark and no report.
  app.sandbox.injectFault('POST /sys/upload/upload', 'lost')
  await submit(page)
  await expect(top(page).getByText('重新上传')).toHaveCount(1)
  expect(await known(page, '照明损坏')).toEqual([])

  await submit(page)
  await at(page, '/pages/checkTask/checkTaskList')
  const [{ hiddenTroubleFile, hiddenTroubleType }] = await known(page, '照明损坏')
  // The photo that had already arrived is kept, and the last submit adds the other, so two
  // addresses are joined by a comma. The type is filled in as well, though its list came late.
  expect(hiddenTroubleFile.split(',')).toHaveLength(2)
  expect(hiddenTroubleType).toBe('1')
})

test('after a scan, going back offers to keep a draft and returns to the checks', async ({ app }) => {
  const page = await app.open('/pages/checkTask/scanCodeTaskDetail?id=200101', '1001', { phone: 'android' })
  await expect(top(page)).toContainText('2号助燃风机')
  await top(page).getByRole('button', { name: '隐患提报' }).click()
  await expect(row(page, '设备设施').getByRole('textbox')).toHaveValue('2号助燃风机')
  await write(page, '隐患描述', '爬梯护笼松动')
  // Raises the back button of the phone itself, which has to ask the same question as the button
  // on the page.
  const press = () => page.evaluate(() => window.phone.fire('App', 'backButton'))
  await press()
  await expect(page.getByText('是否要保存为草稿？')).toBeVisible()
  // who presses back again wants neither: the form is still there
  await press()
  await expect(row(page, '隐患描述').getByRole('textbox')).toHaveValue('爬梯护笼松动')

  await top(page).getByRole('button', { name: '返回' }).click()
  await page.getByRole('button', { name: '保存', exact: true }).click()
  await expect(page.getByText('保存成功')).toBeVisible()
  await at(page, '/pages/checkTask/scanCodeTask')
  expect(await ask(page, '/pm/majorHiddenTrouble/getDraftList?keyWord=爬梯')).toHaveLength(1)
})

test('anybody reports in a few words, and a failing server takes nothing away', async ({ app }) => {
  const page = await app.open('/pages/checkTask/hiddenTroubleReport')
  await submit(page)
  await expect(page.getByText('请输入具体位置')).toBeVisible()
  await write(page, '具体位置', '3号门')
  await write(page, '隐患描述', '路灯不亮')
  await write(page, '提报人', '访客')
  await addPhoto(page)
  app.sandbox.injectFault(`POST ${BACK_END}/simpleAdd`, 'failed')
  await submit(page)
  await expect(page.getByText('服务器繁忙，请稍后再试')).toBeVisible()
  await expect(row(page, '隐患描述').getByRole('textbox')).toHaveValue('路灯不亮')
  await submit(page)
  await expect(page.getByText('已提交，感谢支持！')).toBeVisible()
  await at(page, '/pages/checkTask/hiddenTroubleReport')
  // it stays filled: the same is not sent again unasked, the next one is
  await submit(page)
  // Declining here leaves the first report as the only one; the changed description below then
  // goes out without a question.
  await page.getByRole('alertdialog', { name: '已经提交成功' }).getByRole('button', { name: '取消' }).click()
  await write(page, '隐患描述', '井盖破损')
  // The wait is set up along with the submit, so that a quick answer is not missed.
  await Promise.all([page.waitForResponse(/simpleAdd/), submit(page)])

  // The reporting page was opened without a user, so the result is looked up by one who is signed
  // in.
  const officer = await app.open('/pages/index/index', '1001')
  expect(await known(officer, '路灯不亮')).toMatchObject([{ location: '3号门', checkPersonName: '访客' }])
})
