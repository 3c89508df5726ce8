/*
 * These journeys follow training courses from their making through booking, sign-in, exam and
 * evaluation to the certificate, and look up people, laws and exam records. Organiser, trainee and
 * checker act on separate pages but share the sandbox's records, so one person's step changes what
 * another sees. Many tests break a request off, either before it arrives or after it was carried
 * out, and then check that a second try neither repeats nor undoes the first. Requests are
 * therefore watched from before the tap that sends them. Helpers for photos, position and the
 * course form come first.
 */
import type { Locator } from '@playwright/test'
import { bodyTo, changeResult, expect, test, top, watchSent, type Page } from '../support/app'
import { codePicture } from '../support/codes'
import { addPhoto, answer, at, card, choose, draw, row, said, submit, tab, tap, write } from '../support/form'
import { coursePage, passExam } from '../support/training'

const TRAINING = '/pages/training'
/**
 * The name must match exactly: otherwise 预约 would also find 取消预约 and 预约课程 >>.
 */
const button = (page: Page, name: string) => top(page).getByRole('button', { name, exact: true })
const goBack = (page: Page) => button(page, '返回').click()
/**
 * An image element can be visible while its picture is missing; its natural width stays 0 until
 * the picture has loaded.
 */
const isDrawn = (image: Locator) =>
  expect.poll(() => image.evaluate((one: HTMLImageElement) => one.naturalWidth)).toBeGreaterThan(0)

async function givePosition(page: Page) {
  await page.context().grantPermissions(['camera', 'geolocation'])
  await page.context().setGeolocation({ latitude: 30.62, longitude: 114.45 })
}

/**
 * Takes the opening step as a function, because the wait for the file chooser has to begin before
 * the tap that opens it. The text decides which picture is handed over.
 */
async function takePhoto(page: Page, start: () => Promise<unknown>, photo: string) {
  const chooser = page.waitForEvent('filechooser')
  await start()
  await (await chooser).setFiles(await codePicture(photo))
}

async function fillCourse(page: Page, title: string) {
  for (const [label, text] of Object.entries({
    培训标题: title,
    培训内容: '通风和检测',
    培训学时: '2',
    培训地点: '教室',
    培训单位: '安全环保部',
  })) {
    await write(page, label, text)
  }
  for (const label of ['开始时间', '结束时间']) {
    // Each picker is confirmed at the time it offers, and has to be gone before the next one is
    // opened, or it would lie over the button.
    await row(page, label).getByRole('button').click()
    await tap(page.getByRole('dialog'), '确定')
    await expect(page.getByRole('dialog')).toBeHidden()
  }
}

test('a course is made, scanned, booked, signed in to, examined and evaluated, and earns a certificate', async ({
  app,
}) => {
  // Triples the time allowed, as this one test goes through the whole life of a course.
  test.slow()
  // the form's pickers stand at the phone's time, which is then half an hour ahead
  app.sandbox.clock.set(new Date(Date.now() - 30 * 60_000))
  const organiser = await app.open(`${TRAINING}/middle`, '1001')
  await tap(organiser, '我创建的课程')
  await tap(organiser, '新建')
  await fillCourse(organiser, '有限空间作业')
  await choose(organiser, '培训类型', '危险作业人员培训')
  // The first submission is meant to fail: this type of training needs an exam paper, and the form
  // says so at that row.
  await submit(organiser)
  await expect(row(organiser, '考试试卷')).toContainText('请选择试卷')
  await choose(organiser, '考试试卷', '危险作业安全考试')
  const made = bodyTo(organiser, '/addRecord')
  await submit(organiser)
  const course = await made
  // None of these values was typed in: the form supplies them, with the person who makes the
  // course as lecturer.
  expect(course).toMatchObject({
    trainingType: '10',
    trainingLevel: '3',
    lecturerId: '1001',
    signInType: '2',
    remindSet: 0,
  })
  // Sign-in ends, unless set otherwise, at the moment when the training starts.
  expect(course).toMatchObject({ testPaperName: '危险作业安全考试', signInEndTime: course.trainingStartTime })
  expect(course.signInStartTime).toEqual(expect.any(Number))
  await card(organiser, '有限空间作业').click()
  await tab(organiser, '二维码')
  // Fetches the code's picture itself, so that the trainee scans exactly what the organiser's page
  // shows.
  const code = await organiser.request.get((await top(organiser).getByAltText('培训课程二维码').getAttribute('src'))!)

  const trainee = await app.open(`${TRAINING}/middle`, '1002', { oldWebView: true })
  await givePosition(trainee)
  await tap(trainee, '扫一扫')
  await trainee.getByLabel('相册').setInputFiles({ name: 'code.png', mimeType: 'image/png', buffer: await code.body() })
  await tap(trainee, '预约课程 >>')
  await expect(top(trainee).getByText('预约成功')).toBeVisible()
  await expect(card(trainee, '当前位置')).toContainText('武汉市青山区')

  await tap(trainee, '签到 >>')
  // Confirming the dialog is what opens the file chooser, so the answer is given as the starting
  // step.
  await takePhoto(trainee, () => answer(trainee), 'a face')
  await at(trainee, `${TRAINING}/written`)
  // the position lies beside the address: it outlasts a reload, but is not passed on with a link
  const absent = await app.open(trainee.url().split('#')[1]!, '1004')
  await expect(top(absent)).toContainText('链接不完整')
  await trainee.reload()
  await draw(trainee)
  await tap(trainee, '使用签名')
  await expect(trainee.getByRole('alertdialog')).toContainText('未签署零违章承诺书')
  await answer(trainee, '确认')
  await tap(trainee, '开始签署')
  await answer(trainee, '取消')
  await at(trainee, '/pages/user/safePromiseWritten')
  await draw(trainee)
  await tap(trainee, '使用签名')
  // the first drawing has waited
  await at(trainee, `${TRAINING}/written`)
  // Nothing is drawn again before this tap, so the signature must come from the drawing made
  // before the promise.
  await tap(trainee, '使用签名')
  await expect(card(trainee, '我的签名')).toContainText('签到位置：武汉市青山区')

  await tap(trainee, '立即考试 >>')
  await passExam(trainee)
  const token = await trainee.evaluate(() => JSON.parse(localStorage['Access-Token']))
  // The token is handed to the embedded exam through the frame's address, while the page's own
  // address must stay without it.
  expect(trainee.url()).not.toContain(token)
  expect(await top(trainee).locator('iframe').getAttribute('src')).toContain(
    `${app.siteOrigin}/learning/#/pages/index/index?token=${token}&src=korvane&page=`,
  )
  await goBack(trainee)
  await at(trainee, `${TRAINING}/trainingStudent`)
  await expect(button(trainee, '立即考试 >>')).toBeHidden()

  await tab(organiser, '学员列表')
  await expect(card(organiser, '周建国')).toContainText('考试成绩：100')
  await expect(top(organiser).getByLabel('学员人数')).toContainText('考试合格1人')
  await tab(organiser, '操作')
  await tap(organiser, '设置课程状态')
  await organiser.getByRole('option', { name: '已完成' }).click()
  await expect(card(organiser, '课程编号')).toContainText('已完成')

  await trainee.reload()
  await tap(trainee, '培训评估 >>')
  await top(trainee).getByRole('radiogroup', { name: '组织安排' }).getByRole('radio', { name: '一般' }).click()
  const evaluated = bodyTo(trainee, '/tariningEffectRecord/save')
  await submit(trainee)
  // Only the third question was changed, to 一般, which counts 2; the others keep the 4 that they
  // start with, hence 4, 4, 2, 4.
  expect((await evaluated).effectRecord.map(({ rating }: any) => rating)).toEqual([4, 4, 2, 4])
  await at(trainee, `${TRAINING}/middle`)

  const checker = await app.open('/pages/index/index', '1003')
  await tap(checker, '扫码')
  // A person's code holds JSON with their id, and scanning it leads the checker to that person's
  // records.
  await checker
    .getByLabel('相册')
    .setInputFiles(await codePicture(JSON.stringify({ userId: app.sandbox.who('1002').id })))
  await tab(checker, '培训记录')
  await tap(card(checker, '有限空间作业'), '合格证')
  await isDrawn(top(checker).getByAltText('培训合格证'))
  const download = checker.waitForEvent('download')
  await tap(checker, '下载')
  expect((await download).suggestedFilename()).toBe('培训合格证.svg')
})

test('a booking without an answer is not sent again, which would cancel it; a full course is no success', async ({
  app,
}) => {
  const page = await app.open(`${TRAINING}/trainingList`, '1007')
  // Watching starts before the full course, so its refused booking is the first entry and the next
  // one the second.
  const sent = watchSent(page, '/addAppoRecord')
  await card(page, '空气呼吸器实操').click()
  await tap(page, '预约课程 >>')
  await said(page, '预约失败，预约人数已满')
  await expect(button(page, '预约课程 >>')).toBeEnabled()
  await goBack(page)

  await card(page, '厂长安全课').click()
  app.sandbox.injectFault('POST /st/trainingStuRecord/addAppoRecord', 'noResponse')
  // the signal goes once the booking has left
  await page.route(/validAppoRecord/, (route) => (sent.length > 1 ? route.abort() : route.fallback()))
  // The booking is stored without an answer, and the check that could tell is cut off as soon as
  // two bookings have been sent. The page can then only say that it does not know.
  await tap(page, '预约课程 >>')
  await said(page, '不能确定是否已提交')
  await page.unroute(/validAppoRecord/)
  // Now the check works again and finds the booking, so the page goes on to the list without
  // sending a third request.
  await tap(page, '预约课程 >>')
  await at(page, `${TRAINING}/myAppointmentRecord`)
  expect(sent).toHaveLength(2)

  // while it is unknown whether the course is booked, there is no button
  app.sandbox.injectFault('GET /st/trainingStuRecord/validAppoRecord', 'failed')
  await card(page, '厂长安全课').click()
  await expect(button(page, '服务器繁忙，请稍后再试')).toBeVisible()
  await expect(button(page, '预约')).toBeHidden()
  await tap(page, '服务器繁忙，请稍后再试')
  await tap(page, '取消预约')
  await at(page, `${TRAINING}/myAppointmentRecord`)
  // Waiting for another booking first shows that the list has loaded; otherwise the missing course
  // would prove nothing.
  await expect(card(page, '煤气区域安全')).toBeVisible()
  await expect(card(page, '厂长安全课')).toBeHidden()
})

test('an old page neither cancels by booking nor books by cancelling', async ({ app }) => {
  // Both pages belong to the same person. The first is opened before the booking and goes stale
  // when the second one books.
  const course = (name: string) => app.open(coursePage(name, '厂长安全课'), '1007')
  const [old, other] = [await course('joinTraining'), await course('trainingAppoDetail')]
  const sent = watchSent(old, '/addAppoRecord')
  await expect(button(old, '添加课程')).toBeVisible()
  await tap(other, '预约')
  await card(other, '预约状态').filter({ hasText: '厂长安全课' }).click()
  await tap(old, '添加课程')
  await said(old, '您已预约该课程')

  // The same again the other way round: this page is loaded while the booking stands, and the
  // other page then cancels it.
  await old.goto(`${app.origin}/#${coursePage('trainingAppoDetail', '厂长安全课')}`)
  await expect(button(old, '取消预约')).toBeVisible()
  await tap(other, '取消预约')
  await said(other, '取消预约成功')
  await tap(old, '取消预约')
  await said(old, '该预约已取消')
  // Booking and cancelling use the same request, which turns the state over. The stale page must
  // notice the change beforehand and send nothing at all.
  expect(sent).toEqual([])
})

test('a course that never arrived is not taken for one that was made meanwhile', async ({ app }) => {
  const page = await app.open(`${TRAINING}/trainingAdd`, '1006')
  await fillCourse(page, '有限空间作业')
  app.sandbox.injectFault('POST /st/trainingRecord/addRecord', 'lost')
  await submit(page)
  await said(page, '未提交成功')

  // A copy made by the same person meanwhile adds a course that is not the lost one. The next try
  // must not mistake it for its own and skip the sending.
  const desk = await app.open(coursePage('myCourseDetail', '厂长安全课'), '1006')
  await tab(desk, '操作')
  await tap(desk, '复制')
  await said(desk, '复制成功')
  await submit(page)
  await expect(card(page, '授课人').filter({ hasText: '有限空间作业' })).toHaveCount(1)
})

test('a sign-in by a tap waits for the position that its course demands, and a missed one is made up for', async ({
  app,
}) => {
  const page = await app.open(coursePage('trainingStudent', '班前安全学习'), '1002')
  const sent = watchSent(page, '/signIn')
  // No position has been granted yet, so this tap is refused and sends nothing.
  await tap(page, '签到 >>')
  await said(page, '获取定位失败或定位中')
  await givePosition(page)
  // The fault waits for the first sign-in that is really sent, which comes after the reload with a
  // known position.
  app.sandbox.injectFault('POST /st/trainingStuRecord/signIn', 'noResponse')
  await page.reload()
  await expect(card(page, '当前位置')).toContainText('青山区')
  await tap(page, '签到 >>')
  await expect(card(page, '签到位置')).toBeVisible()

  await page.goto(`${app.origin}/#${coursePage('attendance', '高温熔融金属安全')}&type=1`)
  await expect(top(page).getByText('已过签到时间')).toBeVisible()
  await expect(card(page, '当前位置')).toContainText('青山区')
  await tap(page, '补签')
  await expect(top(page).getByText('已签到')).toBeVisible()
  const address = '武汉市青山区厂前街道工人大道'
  // Two entries in all: the tap without a position is missing, and the sign-in without an answer
  // was not repeated. The flag is 1 for the one made up afterwards.
  expect(sent).toMatchObject([
    { address, reSignFlag: 0 },
    { address, reSignFlag: 1 },
  ])
})

test('without a known face there is no training, and a refused face opens no pad', async ({ app }) => {
  const course = coursePage('trainingStudent', '动火作业监护人培训')
  const unknown = await app.open(course, '1008')
  await expect(unknown.getByRole('alertdialog')).toContainText('请先完成人脸认证后进行培训')
  await answer(unknown)
  await at(unknown, '/pages/user/faceIdentify')

  const page = await app.open(course, '1004')
  // The refusal is answered here in place of the sandbox, so any photo would be turned down.
  await page.route(/validUserface/, (route) =>
    route.fulfill({ json: { success: false, code: 500, message: '人脸不匹配' } }),
  )
  await tap(page, '签到 >>')
  await takePhoto(page, () => answer(page), 'somebody else')
  await expect(page.getByRole('alertdialog')).toContainText('人脸不匹配')
  await answer(page)
  // Still on the course's page: the way to the signature pad opens only after an accepted face.
  await at(page, `${TRAINING}/trainingStudent`)
})

test('an evaluation whose questions did not come cannot be sent, and a saved one cannot be changed', async ({
  app,
}) => {
  app.sandbox.injectFault('GET /st/tariningEffectConfig/getEffectConfigList', 'failed')
  const page = await app.open(coursePage('evaluation', '煤气区域安全'), '1002')
  await expect(button(page, '服务器繁忙，请稍后再试')).toBeVisible()
  await expect(button(page, '提交')).toBeHidden()

  // questions without an id are rated one by one too
  await changeResult(page, /getEffectConfigList/, (all) => all.map((one: object) => ({ ...one, id: null })))
  await tap(page, '服务器繁忙，请稍后再试')
  // All four questions now have the id null. If ratings were kept by id, this one tap would change
  // every answer to 差.
  await top(page).getByRole('radio', { name: '差' }).first().click()
  await expect(top(page).getByRole('radio', { checked: true })).toHaveText(['差', '很好', '很好', '很好'])

  // This person has evaluated the course already, so the page shows the stored answers locked and
  // without a button to send them.
  const done = await app.open(coursePage('evaluation', '煤气区域安全'), '1004')
  const chosen = top(done).getByRole('radio', { checked: true })
  await expect(chosen).toHaveText(['很好', '较好', '很好', '较好'])
  await expect(chosen.first()).toBeDisabled()
  await expect(button(done, '提交')).toBeHidden()
})

test('an organiser filters students, adds photos, edits, copies and deletes, and nothing done stays to go back to', async ({
  app,
}) => {
  const page = await app.open(`${TRAINING}/middle`, '1006')
  await tap(page, '我创建的课程')
  await card(page, '煤气区域安全').click()
  await tab(page, '学员列表')
  await tap(page, '合格状态')
  await page.getByRole('option', { name: '否' }).click()
  await expect(card(page, '学员账号')).toHaveCount(2)
  await card(page, '马俊').click()
  await expect(card(page, '马俊')).toContainText('考试分数：67')
  await goBack(page)

  await tab(page, '操作')
  await tap(page, '上传现场照片')
  await expect(row(page, '现场照片')).toBeVisible()
  // Sent without a photo first, which the form must refuse.
  await tap(page, '提 交')
  await expect(row(page, '现场照片')).toContainText('请上传现场照片')
  await addPhoto(page)
  await expect(top(page).getByRole('button', { name: /^删除照片/ })).toHaveCount(1)
  const photos = watchSent(page, '/uploadPic')
  app.sandbox.injectFault('POST /st/trainingRecord/uploadPic', 'noResponse')
  await tap(page, '提 交')
  await at(page, `${TRAINING}/myCourseDetail`)
  // One request in all, although its answer never came: the page moved on without uploading the
  // photo again.
  expect(photos).toMatchObject([{ scenePic: expect.stringMatching(/^\/group1\/korvane\/\d+\.png$/) }])

  // codes that the lists no longer have go back as they are, and loading moves no sign-in window
  let stored: any
  // Keeps the record just as the page receives it, with a level changed to a code meant to be
  // unknown to the form. The comparison after the edit needs this whole record.
  await changeResult(page, /trainingRecord\/queryById/, (course) => (stored = { ...course, trainingLevel: '9' }))
  await tab(page, '操作')
  await tap(page, '编辑')
  await write(page, '培训地点', '二号教室')
  const edited = bodyTo(page, '/updateRecord')
  await submit(page)
  // Equality covers every field, so a lost code, a shifted sign-in time or an added field would
  // fail here; only the place may differ.
  expect(await edited).toEqual({ ...stored, trainingLocation: '二号教室' })
  await at(page, `${TRAINING}/myCourseRecord`)

  await card(page, '厂长安全课').click()
  await tab(page, '操作')
  // a copy without an answer is looked for before the next try, also after its page was left
  app.sandbox.injectFault('POST /st/trainingRecord/copy', 'noResponse')
  const copying = '**/st/trainingRecord/copy'
  // The fault on the list is set only when the copy leaves. Set earlier, it would be used up by an
  // ordinary loading of that list, not by the search for the copy.
  await page.route(copying, (route) => {
    app.sandbox.injectFault('GET /st/trainingRecord/myCouseRecordForApp', 'lost')
    return route.continue()
  })
  await tap(page, '复制')
  await said(page, '不能确定是否已提交')
  await goBack(page)
  // The copy was made although its answer is missing, so two cards may bear this title and one has
  // to be picked.
  await card(page, '厂长安全课').last().click()
  await tab(page, '操作')
  await tap(page, '复制')
  // Two cards, not three: the second tap found the earlier copy and made no other.
  await expect(card(page, '厂长安全课')).toHaveCount(2)
  await card(page, '厂长安全课').first().click()
  await tab(page, '操作')
  app.sandbox.injectFault('DELETE /st/trainingRecord/delete', 'noResponse')
  await tap(page, '删除')
  await at(page, `${TRAINING}/myCourseRecord`)
  await expect(card(page, '厂长安全课')).toHaveCount(1)
  // One step back from the list reaches the menu, so the pages of the edited and deleted courses
  // are not on the way.
  await goBack(page)
  await at(page, `${TRAINING}/middle`)
})

test('a checker finds a person by name or face, and sees nothing of a namesake or of the person before', async ({
  app,
}) => {
  // Gives a second person the name that account 1002 already bears. The phone number checked below
  // tells which of the two was found.
  app.sandbox.who('1005').realname = '周建国'
  const page = await app.open(`${TRAINING}/checkUserRecord`)
  await top(page).getByRole('radio', { name: '信息查询' }).click()
  await write(page, '用户姓名', '周建国')
  await tap(page, '信息查询')
  await expect(card(page, '用户姓名')).toContainText(app.sandbox.who('1005').phone!)
  await tab(page, '培训记录')
  await expect(button(page, '翻机合格证')).toBeVisible()
  await expect(card(page, '煤气区域安全')).toHaveCount(1)

  await write(page, '用户姓名', '没有此人')
  await tap(page, '信息查询')
  await expect(page.getByRole('alertdialog')).toContainText('未找到该用户')
  await answer(page)
  // The failed search must also clear the cards of the person found before.
  await expect(top(page).getByRole('article')).toHaveCount(0)

  const own = await app.open('/pages/user/faceIdentify', '1004')
  // The same text is used here and in the search below, so both photos are the same picture and
  // the face can be recognised.
  await takePhoto(own, () => tap(own, '点击上传认证照片'), 'her face')
  await answer(own)
  await top(page).getByRole('radio', { name: '照片查询' }).click()
  await takePhoto(page, () => tap(page, '点击识别照片'), 'her face')
  await answer(page)
  await expect(card(page, '用户姓名')).toContainText('吴敏')
  const asked = bodyTo(page, '/name2Info')
  await tab(page, '培训记录')
  // After a search by face the records are asked for by id with an empty name; the name typed
  // earlier must not go along.
  expect(await asked).toMatchObject({ id: app.sandbox.who('1004').id, realname: '' })
  await tab(page, '承诺书')
  await expect(card(page, '吴敏签署的')).toHaveCount(2)
})

test('a law opens with its files, and an exam record with its explanation', async ({ app }) => {
  const page = await app.open(`${TRAINING}/LawStandardList`, '1002')
  await expect(top(page).getByRole('heading', { level: 1 })).toHaveText('法律法规(8)')
  await card(page, '煤气安全管理规定').click()
  const download = page.waitForEvent('download')
  await tap(page, /条文与适用说明\.txt/)
  expect((await download).suggestedFilename()).toBe('煤气安全管理规定条文与适用说明.txt')

  await page.goto(`${app.origin}/#${TRAINING}/myExamRecord`)
  await card(page, '危险作业安全考试').click()
  await expect(top(page).frameLocator('iframe').getByRole('heading')).toHaveText('答案解析')
})

test('a course is added by its link unless it is over; a personal code shows what was attended', async ({ app }) => {
  const page = await app.open(coursePage('joinTraining', '厂长安全课'), '1007')
  await tap(page, '添加课程')
  await expect(top(page).getByText('已添加课程')).toBeVisible()
  await expect(button(page, '添加课程')).toBeHidden()
  await page.goto(`${app.origin}/#${coursePage('joinTraining', '翻车机操作')}`)
  // Over a finished course the notice comes first; once it is there, the missing button is no mere
  // delay.
  await expect(top(page).getByText('培训已结束')).toBeVisible()
  await expect(button(page, '添加课程')).toBeHidden()

  // Opened without an account: whoever scans a personal code need not be signed in.
  const visitor = await app.open(`${TRAINING}/userQrScan?userId=${app.sandbox.who('1007').id}`)
  await expect(top(visitor).getByRole('tab')).toHaveCount(4)
  await tab(visitor, '培训记录')
  // Unlike an exact list, this allows further articles, but these two must appear in this order.
  await expect(top(visitor).getByRole('article')).toContainText(['煤气区域安全', '能量锁定操作'])
  await tab(visitor, '参与项目')
  await expect(card(visitor, '2号高炉热风炉检修')).toBeVisible()
})
