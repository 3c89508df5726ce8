/*
 * Browser tests that take work permits through the phone app as different signed-in users:
 * listing, editing measures, approving, withdrawing and voiding. A step is done on one user's page
 * and then checked on another's, or on the same page after a reload, so what is seen has been
 * through the sandbox back end. Faults are injected just before the request they are meant to hit.
 * Two tests begin with 罐顶安全阀拆装 waiting for the same approver, so neither may inherit what the
 * other did to it.
 */
import { idOf } from '../../sandbox/core/ids'
import { kinds } from '../../src/areas/permits/catalogue'
import { expect, test, top, type Page } from '../support/app'
import { answer, at, card, choose, press, said, submit, tab, tap } from '../support/form'
import { approve, openTask } from '../support/permit'

/**
 * The name matches as a substring, so a few words of a measure are enough. The locator is looked
 * up anew at each use and can be asked again after a reload of the list.
 */
const measure = (page: Page, words: string) => top(page).getByRole('switch', { name: words })
const save = (page: Page) => top(page).getByRole('button', { name: '保存安全措施' })

test('the grid leads to nine lists, which offer what one may write and filter what they show', async ({ app }) => {
  const page = await app.open('/', '1001')
  await top(page).getByRole('button', { name: '危险作业' }).click()
  for (const { title, list, name, prefix } of kinds) {
    await top(page).getByRole('button', { name: title }).click()
    await at(page, `/pages/dangerWork/${list}`)
    await expect(top(page).getByRole('article').first()).toContainText(`${prefix}-`)
    // Exact labels in exact order, since an array in toHaveText also fixes the count. For gas this
    // leaves just 新增, for limit it gives 气体, Mesquel, 工贸 and then the plain one, and for the other
    // kinds the list without 工贸.
    const firms = name === 'gas' ? [] : ['新增 (气体)', '新增 (Mesquel)', ...(name === 'limit' ? ['新增 (工贸)'] : [])]
    await expect(top(page).getByRole('button', { name: /^新增/ })).toHaveText([...firms, '新增'])
    await top(page).getByRole('button', { name: '返回' }).click()
    await at(page, '/pages/dangerWork/middle')
    // the grid that was left is not there a second time
    await expect(page.locator('[data-page]')).toHaveCount(2)
  }
  // The level filter is put on top of the time filter: 7 days drops the voided card and keeps one
  // 待提交, then 特级 leaves nothing.
  await top(page).getByRole('button', { name: '高空作业' }).click()
  await top(page).getByRole('button', { name: '时间' }).click()
  await page.getByRole('option', { name: '7天内' }).click()
  await expect(card(page, '已作废')).toHaveCount(0)
  await expect(card(page, '待提交')).toHaveCount(1)
  await top(page).getByRole('button', { name: '作业级别' }).click()
  await page.getByRole('option', { name: /^特级/ }).click()
  await expect(top(page).getByRole('article')).toHaveCount(0)
})

test('only the approver sets the measures of the gas firm, and never over those that did not load', async ({ app }) => {
  const about = '转炉炉前平台 · 护栏立柱更换'
  const writer = await app.open('/pages/dangerWork/fireLicenseList', '1011')
  // The s flag lets the pattern run across the line breaks in a card's text, from the job down to
  // the firm.
  await press(writer, /护栏立柱更换.*气体公司/s, '查看流程')
  await expect(measure(writer, '割焊作业采取间歇作业')).toBeChecked()
  await expect(measure(writer, '现场配备足量')).toBeDisabled()
  await expect(save(writer)).toHaveCount(0)
  await expect(top(writer).getByRole('tab', { name: '任务处理' })).toHaveCount(0)

  // Set before the task is opened, so that the first load of the measures fails. The fault is used
  // up by one call, which is why the retry button gets the list.
  app.sandbox.injectFault('GET /dw/measureList/getMeasureList', 'lost')
  const officer = await openTask(app, '1001', about)
  const again = top(officer).getByRole('button', { name: '网络请求失败' })
  await expect(again).toBeVisible()
  // Without the loaded list there must be nothing to save, or an empty set could replace the
  // stored one.
  await expect(save(officer)).toHaveCount(0)
  await again.click()
  // This one was on, as the writer's page showed above, so the click turns it off. The manager's
  // page checks that further down.
  await measure(officer, '割焊作业采取间歇作业').click()
  await measure(officer, '其他安全措施').click()
  await top(officer).getByRole('textbox', { name: '其他安全措施' }).fill('下方铺设防火毯')
  // Unsaved changes are announced on the way to the approval, which would otherwise go ahead on
  // the old measures.
  await top(officer).getByRole('tab', { name: '任务处理' }).click()
  await said(officer, '安全措施已修改，尚未保存')
  await top(officer).getByRole('tab', { name: '单据' }).click()
  // The first save gets no answer and counts as failed. The edits have to stay on the form, as the
  // second save sends them without anything being filled in again.
  app.sandbox.injectFault('POST /dw/fireLicense/editRecord', 'noResponse')
  await save(officer).click()
  await said(officer, '保存失败')
  await save(officer).click()
  await said(officer, '保存成功')
  await approve(officer)

  const manager = await openTask(app, '1003', about)
  // The officer did not touch this switch, so it shows that saving two changes left the rest
  // alone.
  await expect(measure(manager, '有限空间内动火')).toBeChecked()
  await expect(measure(manager, '割焊作业采取间歇作业')).not.toBeChecked()
  await expect(top(manager).getByRole('textbox', { name: '其他安全措施' })).toHaveValue('下方铺设防火毯')
  await approve(manager)

  await writer.goto(`${app.origin}/#/pages/activity/myApplyProcessList`)
  // The list opens filtered on 整改中, where a finished flow is not shown.
  await top(writer).getByRole('button', { name: '整改中' }).click()
  await writer.getByRole('option', { name: '已完成' }).click()
  await card(writer, about).click()
  await at(writer, '/pages/dangerWork/fireLicenseMiddle')
  await expect(top(writer)).toContainText('一级动火')
  // The finished ticket has table cells in place of switches, with the free text joined to its
  // label.
  await expect(top(writer).getByRole('cell', { name: '其他安全措施：下方铺设防火毯' })).toBeVisible()
  await top(writer).getByRole('tab', { name: '流程图' }).click()
  await expect(top(writer)).toContainText('基地经理审批')
})

test('a permit of the fuel firm is withdrawn, started again past a lost answer, and runs in its own flow', async ({
  app,
}) => {
  const mine = /罐顶安全阀拆装.*燃料公司/s
  const writer = await app.open('/pages/dangerWork/highWorkList', '1012')
  await press(writer, mine, '取回流程')
  await expect(card(writer, mine)).toContainText('待提交')
  // The start is cut off part way: the message is 流程已发起, not 提交成功. The menu has to offer 发起流程 once
  // more, and the second try must get through.
  app.sandbox.injectFault('POST /dw/highWork/autoCompleteTask/rw', 'lost')
  await press(writer, mine, '发起流程')
  await said(writer, '流程已发起')
  await press(writer, mine, '发起流程')
  await said(writer, '提交成功')

  const production = await openTask(app, '1004', '罐顶安全阀拆装')
  await expect(top(production)).toContainText('高处安全作业票')
  await expect(top(production).getByRole('cell', { name: '作业人员着装符合作业要求' })).toBeVisible()
  // In this firm's flow the approver reads the measures as a table and has no save button, unlike
  // the officer of the gas firm above.
  await expect(save(production)).toHaveCount(0)
  await approve(production)
  await approve(await openTask(app, '1003', '罐顶安全阀拆装'))
  // The writer's list was loaded before the two approvals, so it needs a reload to show their
  // result.
  await writer.reload()
  await expect(card(writer, mine)).toContainText('已完成')
})

test('a permit that was sent back for a missing measure says how its writer gets at its measures', async ({ app }) => {
  const [mine, light] = [/罐顶安全阀拆装.*燃料公司/s, '采光、夜间作业照明符合作业要求']
  const production = await openTask(app, '1004', '罐顶安全阀拆装')
  await tab(production, '任务处理')
  await top(production).getByRole('textbox', { name: '处理意见' }).fill('缺少夜间照明措施')
  await top(production).getByRole('radio', { name: '驳回' }).click()
  // Choosing 发起流程 as the target sends the permit back to its start, to the writer.
  await choose(production, '驳回节点', '发起流程')
  await tap(production, '确认提交')
  await answer(production)
  await at(production, '/pages/activity/myWaitProcess')

  const writer = await app.open('/pages/dangerWork/highWorkList', '1012')
  await card(writer, mine).click()
  await top(writer).getByText('安全措施', { exact: true }).click()
  // Being sent back does not unlock the permit. Its measures stay disabled and a hint names the
  // way out, which is to withdraw the flow from the list.
  await expect(measure(writer, light)).toBeDisabled()
  await expect(top(writer).getByText('长按该作业票，选择“取回流程”')).toBeVisible()
  await tap(writer, '返回')
  await press(writer, mine, '取回流程')
  await expect(card(writer, mine)).toContainText('待提交')
  await card(writer, mine).click()
  await measure(writer, light).click()
  // Once withdrawn, the permit can be edited and the hint has to be gone.
  await expect(top(writer)).not.toContainText('取回流程')
  await submit(writer)
  await answer(writer)
  await press(writer, mine, '发起流程')
  await said(writer, '提交成功')
  const again = await openTask(app, '1004', '罐顶安全阀拆装')
  // The added measure reaches the approver only if the new flow carries the edited permit.
  await expect(top(again).getByRole('cell', { name: light })).toBeVisible()
})

test('special work that is voided takes its task with it', async ({ app }) => {
  const about = '接地网改造'
  const writer = await app.open('/pages/dangerWork/digWorkList', '1002')
  // Matches the card both before and after the flow is started, but no longer once it is voided,
  // hence the separate pattern for 已作废 below.
  const mine = /接地网改造.*(待提交|审批中).*高炉车间/s
  await press(writer, mine, '发起流程')
  await said(writer, '提交成功')
  const confirmer = await app.open('/pages/activity/myWaitProcess', '1005')
  await expect(card(confirmer, about)).toContainText('措施确认')
  await press(writer, mine, '作废')
  await said(writer, '作废成功')
  await expect(card(writer, /接地网改造.*已作废/s)).toBeVisible()
  await confirmer.reload()
  // Waits for some card first. On a list still loading, a count of zero would hold at once and
  // prove nothing.
  await expect(top(confirmer).getByRole('article').first()).toBeVisible()
  await expect(card(confirmer, about)).toHaveCount(0)
})

test('a ticket says the method of hot work in words, and a list says which work is stopped', async ({ app }) => {
  const page = await app.open('/pages/dangerWork/liftLicenseList', '1002')
  await expect(card(page, '停工')).toContainText('氧枪备件吊运')
  const id = idOf('permit fire tx running')
  await page.goto(`${app.origin}/#/pages/applyform/fire?id=${id}`)
  await expect(top(page)).toContainText('动火方式：电焊, 气割')
})

test('a related permit is found by its number alone', async ({ app }) => {
  const related = await app.open('/pages/dangerWork/fireLicenseList', '1002')
  // The number is read off the card, so the test does not depend on how the sandbox counts.
  // Without a match the test stops here.
  const number = (await card(related, '2号助燃风机轴承座').first().innerText()).match(/FL-[\d-]+/)![0]
  await related.goto(`${app.origin}/#/subPages/specialWork/specialWorkDetail?workCode=${number}`)
  await top(related)
    .getByRole('button', { name: /^LS-.*查看作业/ })
    .click()
  await expect(top(related)).toContainText('受限名称:2号助燃风机风箱')
  await expect(top(related)).toContainText('作业单位审批人:周建国')
  // A number of the usual shape that finds no permit must end in a message.
  await related.goto(`${app.origin}/#/subPages/specialWork/specialWorkDetail?workCode=GA-20260101-001`)
  await said(related, '关联作业票查询失败！')
})
