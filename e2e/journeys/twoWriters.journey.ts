/*
 * Opens the same permit, hidden trouble or course in two or more pages, changes it in each, and
 * checks what the later save sends and what its author is told. The pages share one sandbox, so a
 * stale form in one meets what another has stored since. A save is expected to carry along what
 * others changed in other fields, and to stop with a notice where both changed the same one. Other
 * tests lose, hold or leave unanswered a request, to see that users are not taken for their own
 * colleagues. The order matters throughout: the forms are opened first, then changed, and request
 * listeners are set before the tap that sends.
 */
import type { Route } from '@playwright/test'
import { idOf } from '../../sandbox/core/ids'
import { bodyTo, changeResult, expect, test, top, watchSent, type App, type Page } from '../support/app'
import { addPhoto, answer, at, card, choosePeople, press, row, said, submit, tab, tap, write } from '../support/form'
import { openTask, special } from '../support/permit'
import { coursePage } from '../support/training'

/** While a form stands open in a pocket, others go on with the same record. */

const entered = (page: Page, label: string) => row(page, label).getByRole('textbox')
/**
 * Part of the wording is enough to find a switch, as a name given as a string matches by
 * substring.
 */
const measure = (page: Page, words: string) => top(page).getByRole('switch', { name: words })

async function send(page: Page) {
  await submit(page)
  await answer(page)
}

/** Opens the "编辑作业" of work at height that is under way. */
async function editWork(app: App, username: string) {
  const page = await app.open(`${special('highAddEdit')}?id=${idOf('permit high tx working')}&disabled=true`, username)
  // Typing may start once the record has arrived, so callers get the page with its content in
  // place.
  await expect(entered(page, '作业内容')).toHaveValue('外墙桥架敷设')
  return page
}

async function endAt(page: Page, hour: string) {
  await row(page, '结束时间').locator('.choose').click()
  // Columns count from 0, so this is the fourth wheel, the hour. The exact match keeps a shorter
  // number from matching inside a longer one.
  await page.locator('.van-picker-column').nth(3).getByText(hour, { exact: true }).click()
  await tap(page, '确定')
  await expect(row(page, '结束时间')).toContainText(`${hour}:00`)
}

test('a permit is changed by two people, and neither undoes what the other has changed', async ({ app }) => {
  // Both forms are loaded before either is saved, so the foreman's copy is out of date by the time
  // he submits.
  const [foreman, guard] = [await editWork(app, '1002'), await editWork(app, '1005')]
  await write(foreman, '作业内容', '外墙桥架敷设和接地')
  await endAt(guard, '16')
  await write(guard, '监 护 人', '马俊')
  await send(guard)
  await said(guard, '提交成功')

  const saving = bodyTo(foreman, 'editRecord')
  await send(foreman)
  const changes = { workContent: '外墙桥架敷设和接地', observerInName: '马俊' }
  // The foreman touched the work content alone. The end at 16:00 and the observer are the guard's,
  // and they have to be in his body too, or his older copy would undo them.
  expect(await saving).toMatchObject({ ...changes, termVaildEnd: expect.stringMatching(/ 16:00$/) })
  await said(foreman, '提交成功')
})

test('who has changed the same as somebody else learns it once at its row, also after a reload', async ({ app }) => {
  const [foreman, guard] = [await editWork(app, '1002'), await editWork(app, '1005')]
  await write(foreman, '监 护 人', '吴敏')
  await write(foreman, '作业地点', '热风炉二层平台')
  await write(guard, '监 护 人', '马俊')
  await write(guard, '作业内容', '外墙桥架敷设和接地')
  await send(guard)
  await said(guard, '提交成功')

  // The reload has to keep two unsaved fields and still take in the guard's work content, which
  // the foreman has not touched.
  await foreman.reload()
  await expect(entered(foreman, '作业内容')).toHaveValue('外墙桥架敷设和接地')
  await expect(entered(foreman, '作业地点')).toHaveValue('热风炉二层平台')
  await send(foreman)
  // The first attempt ends at the row that both have changed. The foreman's own entry stays in the
  // field, and a second submission counts as his decision to overrule.
  await expect(row(foreman, '监 护 人')).toContainText('他人刚改为“马俊”，再次提交则以您填写的为准')
  await expect(entered(foreman, '监 护 人')).toHaveValue('吴敏')
  // The listener is set after the first attempt, so the body it catches is that of the second.
  const saving = bodyTo(foreman, 'editRecord')
  await send(foreman)
  expect(await saving).toMatchObject({ observerInName: '吴敏', workContent: '外墙桥架敷设和接地' })
  await said(foreman, '提交成功')
})

test('a save that got lost is not told as done because a colleague has changed a part of it alike', async ({ app }) => {
  const [foreman, guard] = [await editWork(app, '1002'), await editWork(app, '1005')]
  for (const page of [foreman, guard]) await write(page, '监 护 人', '马俊')
  await write(foreman, '作业地点', '热风炉二层平台')
  // Runs at the moment the foreman's save leaves: the guard stores the same observer first, then
  // the foreman's request is dropped before it reaches the back end. Anyone who looks the record
  // up now finds one of his two changes there, though nothing of his was saved.
  const losing = async (route: Route) => {
    await send(guard)
    await said(guard, '提交成功')
    await route.abort()
  }
  // One use is enough; without the limit a later save would make the guard submit again.
  await foreman.route('**/editRecord', losing, { times: 1 })
  await send(foreman)
  await said(foreman, '网络')
  // The work place is the change that is still missing, so it must remain in the form for another
  // attempt.
  await expect(entered(foreman, '作业地点')).toHaveValue('热风炉二层平台')
})

test('whoever leaves a permit while its drawing is on its way undoes nothing either', async ({ app }) => {
  const address = `${special('digAddEdit')}?id=${idOf('permit dig tx written')}`
  const [writer, other] = [await app.open(address, '1002'), await app.open(address, '1002')]
  // Holding the upload keeps the save from going out, because the permit needs the path of the
  // stored drawing. That leaves time to go back to the index page and for the other page to save.
  app.sandbox.injectFault('POST /sys/upload/upload', 'held')
  await addPhoto(writer)
  await send(writer)
  await tap(writer, '返回')
  await at(writer, '/pages/index/index')
  await write(other, '作业内容', '接地网改造和回填')
  await send(other)
  await said(other, '提交成功')
  // The listener stands before the release, as the held upload then finishes and the save may
  // follow at once.
  const saving = bodyTo(writer, 'editRecord')
  app.sandbox.release()
  // The body is put together after the upload, with the other page's work content and the new path
  // side by side.
  expect(await saving).toMatchObject({ workContent: '接地网改造和回填', file: expect.stringContaining('/group1/') })
})

test('a permit that was voided meanwhile does not go out as a valid one', async ({ app }) => {
  const foreman = await editWork(app, '1002')
  await write(foreman, '作业地点', '热风炉二层平台')
  const list = await app.open('/pages/dangerWork/highWorkList', '1002')
  // The dot also matches line breaks here because of the s flag, so the three parts may stand in
  // different rows of the card.
  await press(list, /外墙桥架敷设.*已完成.*高炉车间/s, '作废')
  await said(list, '作废成功')
  const saving = bodyTo(foreman, 'editRecord')
  await send(foreman)
  // The form was loaded before the permit was voided. The save has to carry the state '4' that the
  // record has now; sending the older one would revive the permit.
  expect(await saving).toMatchObject({ bpmStatus: '4', workPlace: '热风炉二层平台' })
  await said(foreman, '该作业票已结束，不能修改')
})

test('what an approval has locked meanwhile is told, and stays as it was handed in', async ({ app }) => {
  const writer = await app.open(`${special('highAddEdit')}?id=${idOf('permit high tx written')}`, '1002')
  await row(writer, '作业级别').locator('.choose').click()
  await writer.getByRole('option', { name: '二级（5-15米）' }).click()
  await write(writer, '监 护 人', '马俊')
  const list = await app.open('/pages/dangerWork/highWorkList', '1002')
  await press(list, /罐顶安全阀拆装.*待提交/s, '发起流程')
  // Waits until the card has left the state 待提交, so that the approval is under way for certain
  // before the writer submits.
  await expect(card(list, /罐顶安全阀拆装.*待提交/s)).toHaveCount(0)
  await send(writer)
  // The level is locked by the approval, so the row falls back to the first grade and says that
  // the change was not kept. The observer may still be changed and goes out with the second
  // attempt.
  await expect(row(writer, '作业级别')).toContainText(/一级（2-5米）.*此处已锁定，您的修改没有保留/s)
  const saving = bodyTo(writer, 'editRecord')
  await send(writer)
  expect(await saving).toMatchObject({ dangerHighLevel: '0', observerInName: '马俊', bpmStatus: '2' })
  await said(writer, '提交成功')
})

test('the measures of a firm’s permit in approval are its approver’s, and stay when its writer corrects the rest', async ({
  app,
}) => {
  const writer = await app.open(`/subPages/dangerWorkPermit/firePermit?id=${idOf('permit fire pj running')}`, '1011')
  await write(writer, '监 护 人', '马俊')
  await top(writer).getByText('安全措施', { exact: true }).click()
  // The writer sees the measures but cannot switch them while the approval runs.
  await expect(measure(writer, '现场配备足量')).toBeDisabled()

  const officer = await openTask(app, '1001', '转炉炉前平台 · 护栏立柱更换')
  // The officer's switch is still unsaved when the writer submits. His own save afterwards has to
  // contain the writer's new guardian and must not be taken for a conflict.
  await measure(officer, '现场配备足量').click()
  await send(writer)
  await said(writer, '提交成功')
  const set = bodyTo(officer, 'editRecord')
  await tap(officer, '保存安全措施')
  expect(await set).toMatchObject({ guardian_name: '马俊' })
  await said(officer, '保存成功')
})

test('an approver who switches on measures in any order, and saves twice, is no colleague of his own', async ({
  app,
}) => {
  const officer = await openTask(app, '1001', '转炉炉前平台 · 护栏立柱更换')
  const saved = watchSent(officer, '/editRecord')
  const save = () => tap(officer, '保存安全措施')
  for (const words of ['现场配备足量', '配备相关知识']) await measure(officer, words).click()
  // The answer is awaited before the next change, so that the second save builds on the first.
  await save()
  await said(officer, '保存成功')
  await measure(officer, '乙炔瓶').click()
  await save()
  // Reads the growing list anew at every poll. The serials come in ascending order whatever the
  // order of the taps: the measure switched on last has number 4 and stands between 3 and 8.
  const serials = () => saved.map(({ measures }) => measures.map(({ serial }: { serial: number }) => serial))
  await expect.poll(serials).toEqual([
    [1, 2, 3, 8, 13],
    [1, 2, 3, 4, 8, 13],
  ])
})

test('a measure that is switched on again after a save without an answer is on', async ({ app }) => {
  const officer = await openTask(app, '1001', '转炉炉前平台 · 护栏立柱更换')
  const mistaken = measure(officer, '割焊作业采取间歇作业')
  // This click switches the measure off and the next one switches it on again, as the end of the
  // test shows.
  await mistaken.click()
  // The back end stores such a save but its answer does not arrive. The measure is then off in the
  // record and on in the form, so the form differs from the record although it looks as it did
  // when it was opened.
  app.sandbox.injectFault('POST /dw/fireLicense/editRecord', 'noResponse')
  await tap(officer, '保存安全措施')
  await said(officer, '保存失败')
  await mistaken.click()
  await tab(officer, '任务处理')
  // Going back to the first state must still count as a change, or the measure would stay off in
  // the record unnoticed.
  await said(officer, '安全措施已修改，尚未保存')
  await officer.reload()
  await expect(mistaken).toBeChecked()
  await tap(officer, '保存安全措施')
  await said(officer, '保存成功')
  await officer.reload()
  await expect(mistaken).toBeChecked()
})

test('a permit’s save without an answer is found, in whatever order its measures were switched on', async ({ app }) => {
  const writer = await app.open(`/subPages/dangerWorkPermit/highPermit?id=${idOf('permit high kb written')}`, '1002')
  for (const words of ['采光、夜间作业', '梯子、绳子']) await measure(writer, words).click()
  app.sandbox.injectFault('POST /dw/highWork/editRecord', 'noResponse')
  await send(writer)
  // Success is told without an answer, so the record must have been read again and recognised as
  // the one sent. That comparison may not depend on the order in which the two switches were
  // tapped.
  await said(writer, '提交成功')
})

test('whoever writes down a cause of a hidden trouble leaves those that a colleague has written', async ({ app }) => {
  const about = '空压机房噪声超标未设警示'
  // Opens the dialog and fills in one cause without submitting it. Both pages reach this point
  // before either sends, so the second holds a record without the first one's cause.
  async function write(label: string, text: string) {
    const page = await app.open('/pages/activity/myWaitProcess', '1011')
    await card(page, about).click()
    await tab(page, '隐患信息')
    await tap(page, '填写隐患原因')
    await page.getByRole('dialog').getByRole('textbox', { name: label }).fill(text)
    return page
  }
  const [first, second] = [await write('直接原因', '消声器脱落'), await write('根本原因', '改造时未评估噪声')]
  for (const page of [first, second]) {
    await tap(page.getByRole('dialog'), '提交')
    await said(page, '隐患原因更新成功')
  }
  await at(second, '/pages/activity/myTaskDetail')
  await expect(top(second)).toContainText(/消声器脱落.*改造时未评估噪声/s)
})

test('a cause stands there when it is opened again before the record was read anew', async ({ app }) => {
  const page = await app.open('/pages/activity/myWaitProcess', '1011')
  await card(page, '空压机房噪声超标未设警示').click()
  await tab(page, '隐患信息')
  await tap(page, '填写隐患原因')
  const cause = page.getByRole('dialog').getByRole('textbox', { name: '直接原因' })
  await cause.fill('消声器脱落')
  // The hold is set as the edit leaves, so it falls on the read that follows the save and not on
  // an earlier one. The comma expression returns the promise of continue, which the route handler
  // has to hand back.
  const holdNextRead = (route: Route) => (
    app.sandbox.injectFault('GET /dc/hiddenTroubleManageInf/getInfoById', 'held'),
    route.continue()
  )
  await page.route('**/hiddenTroubleManageInf/edit', holdNextRead, { times: 1 })
  await tap(page.getByRole('dialog'), '提交')
  await said(page, '隐患原因更新成功')
  await tap(page, '填写隐患原因')
  // The new record is still held back at this point, so the text has to come from what was just
  // saved.
  await expect(cause).toHaveValue('消声器脱落')
  app.sandbox.release()
})

test('a cause whose answer was lost goes again, though it was stored without its last line break', async ({ app }) => {
  const page = await app.open('/pages/activity/myWaitProcess', '1011')
  await card(page, '空压机房噪声超标未设警示').click()
  await tab(page, '隐患信息')
  await tap(page, '填写隐患原因')
  await page.getByRole('dialog').getByRole('textbox', { name: '直接原因' }).fill('消声器脱落\n')
  app.sandbox.injectFault('PUT /dc/hiddenTroubleManageInf/edit', 'noResponse')
  // The first answer is lost, and the stored text differs from the typed one by its line break, so
  // it is not recognised as saved. The second round sends the same text and must not be stopped by
  // the user's own earlier save.
  for (const outcome of ['提交失败', '隐患原因更新成功']) {
    await tap(page.getByRole('dialog'), '提交')
    await said(page, outcome)
  }
})

test('the ids that a list gets when a draft is kept are nobody else’s change', async ({ app }) => {
  const page = await app.open('/pages/supervise/superviseSubmission', '1001')
  const kept = watchSent(page, '/saveDraft')
  // The index serves as an id for a unit that has none; spreading the unit last lets an id of its
  // own win. The form thus reads back units that differ from those it sent.
  await changeResult(page, /queryRelevanceUnitsByMainId/, (units: object[]) =>
    units.map((unit, nth) => ({ id: `${nth}`, ...unit })),
  )
  async function keep() {
    await tap(page, '暂存')
    await tap(page, '保存')
  }
  await write(page, '隐患描述', '夹层堆放杂物')
  await keep()
  await said(page, '暂存成功')
  await page.goto(`${app.origin}/#/pages/draftBox/draftList`)
  await card(page, '夹层堆放杂物').click()
  for (const amount of ['300', '400']) {
    await tap(page, '选择关联单位')
    await write(page, '考核金额', amount)
    await write(page, '被考核人数', '2')
    await choosePeople(page, '整改人', '何志强')
    await tap(page, '确定')
    await tap(page, '返回')
    await keep()
  }
  // The first draft has no unit and each round of the loop adds one. A round stopped by a supposed
  // conflict would leave the list a body short.
  await expect.poll(() => kept.map(({ relevanceUnits }) => relevanceUnits.length)).toEqual([0, 1, 2])
})

test('two organisers of a course undo neither its state nor its photos', async ({ app }) => {
  const open = (page: string) => app.open(coursePage(page, '厂长安全课'), '1006')
  const [editor, first, second] = [
    await open('trainingUpdate'),
    await open('myCourseDetail'),
    await open('myCourseDetail'),
  ]
  await write(editor, '培训地点', '二号教室')
  for (const page of [first, second]) {
    await tab(page, '操作')
    await tap(page, '设置课程状态')
  }
  const choose = (page: Page) => page.getByRole('option', { name: '进行中' }).click()
  // The second organiser is quicker, so the first one's choice meets a state that he has not seen
  // and is answered with a notice instead of being stored.
  await second.getByRole('option', { name: '已完成' }).click()
  await said(second, '设置成功')
  await choose(first)
  await said(first, '他人刚改为“已完成”')
  const third = await open('trainingUploadPic')
  await addPhoto(third)
  await tap(third, '提 交')
  await said(third, '上传成功')
  const edited = bodyTo(editor, '/updateRecord')
  await submit(editor)
  const scenePic = expect.stringContaining('/group1/korvane/')
  // The editor's form is older than both the state and the photo. It changed the place alone, so
  // status 3 and the new path have to come from the current record.
  expect(await edited).toMatchObject({ status: 3, scenePic, trainingLocation: '二号教室' })
  // Having been told once, the first organiser may choose the same again, and now it counts.
  await choose(first)
  await said(first, '设置成功')

  // the last of eight places is taken while two photos wait to be sent
  const page = await open('trainingUploadPic')
  for (const _ of [1, 2]) await addPhoto(page)
  // The answer is changed after both photos were picked. One path and six more make seven of
  // eight, so there is room for one and not for two.
  await changeResult(page, /trainingRecord\/queryById/, (course) => ({
    ...course,
    scenePic: '/1.png'.concat(',/1.png'.repeat(6)),
  }))
  await tap(page, '提 交')
  await expect(row(page, '现场照片')).toContainText('还可以上传1张')
})

test('what an approver has saved is nobody else’s change after a reload, though the phone never read it again', async ({
  app,
}) => {
  const officer = await openTask(app, '1001', '转炉炉前平台 · 护栏立柱更换')
  const saved = watchSent(officer, '/editRecord')
  await measure(officer, '现场配备足量').click()
  const loseNextRead = (route: Route) => (
    app.sandbox.injectFault('GET /dw/measureList/getMeasureList', 'lost'),
    route.continue()
  )
  // The loss is planted as the save leaves, so the read after it fails and the page keeps measures
  // older than its own save.
  await officer.route('**/editRecord', loseNextRead, { times: 1 })
  await tap(officer, '保存安全措施')
  await said(officer, '保存成功')
  await measure(officer, '乙炔瓶').click()
  await officer.reload()
  await expect(measure(officer, '乙炔瓶')).toBeChecked()
  await tap(officer, '保存安全措施')
  // The second save must go out at once. If the officer's first save were taken for somebody
  // else's change, the tap would end in a notice and the count would stay at 1.
  await expect.poll(() => saved.length).toBe(2)
})

test('what an organiser types after a save that got no answer is saved as well', async ({ app }) => {
  const page = await app.open(coursePage('trainingUpdate', '厂长安全课'), '1006')
  const saved = watchSent(page, '/updateRecord')
  await write(page, '培训地点', '二号教室')
  const loseLookUp = (route: Route) => (
    app.sandbox.injectFault('GET /st/trainingRecord/queryById', 'lost'),
    route.continue()
  )
  // The look-up that would settle whether the save arrived is lost as well, so the page can say
  // neither yes nor no. Planting the loss here spares the reads made before the save.
  await page.route('**/updateRecord', loseLookUp, { times: 1 })
  app.sandbox.injectFault('POST /st/trainingRecord/updateRecord', 'noResponse')
  await submit(page)
  await said(page, '不能确定是否已提交')
  await write(page, '培训学时', '3')
  await submit(page)
  // The first body may hold whatever hours the course had; the second must hold the 3 typed later.
  // String makes a number and a text compare alike.
  await expect.poll(() => saved.map(({ trainingHours }) => String(trainingHours))).toEqual([expect.any(String), '3'])
})
