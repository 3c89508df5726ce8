/*
 * Takes guests and a signed-in user through a video course in a real browser and checks which
 * materials count as finished. A test opens the course address, plays a video almost from start to
 * end with watchToEnd, and reads the outcome from the marks in the list. In between it loses or
 * refuses saves, ends sessions, reloads or breaks the video file, to see that progress stays with
 * the right person. Watchers, routes and faults have to be in place before the step that sends the
 * request they are meant for.
 */
import { bodyTo, changeResult, expect, test, top, watchSent, type Page } from '../support/app'
import { at, said, tab, tap } from '../support/form'
import { coursePage, passExam } from '../support/training'

const COURSE = coursePage('courseVideo', '外来人员入厂安全教育')
const SAVE = 'POST /st/tstCourseVideoRecording/saveOrUpdate'

const material = (page: Page, name: string) => top(page).getByRole('listitem').filter({ hasText: name })
/**
 * The pattern is anchored, so a material whose name merely contains one of the two characters does
 * not count. Comparing the result with an array also fixes the number of marks and their order.
 */
const marks = (page: Page) =>
  top(page)
    .getByRole('listitem')
    .getByText(/^[完待]$/)
const video = (page: Page) => top(page).locator('video')
const position = (page: Page) => video(page).evaluate((one: HTMLVideoElement) => one.currentTime)

/**
 * The wait for a moving position comes first because a video has no usable duration until its
 * metadata is loaded, and a seek to NaN throws. The jump then stops 0.3 seconds short, at 7.7 for
 * a video of 8 seconds, so that the player reaches the end by itself and fires its own event.
 */
async function watchToEnd(page: Page) {
  await expect.poll(() => position(page)).toBeGreaterThan(0)
  await video(page).evaluate((one: HTMLVideoElement) => (one.currentTime = one.duration - 0.3))
  await expect(top(page).getByText('视频已播放完成')).toBeVisible()
}

async function register(page: Page, name: string, phone: string, identifyCode: string) {
  await page.getByPlaceholder('请输入姓名').fill(name)
  await page.getByPlaceholder('请输入手机号').fill(phone)
  await page.getByPlaceholder('请输入身份证号').fill(identifyCode)
  await tap(page, '确认提交')
}

test('a guest registers, studies with one lost save and takes the exam; the next guest inherits nothing', async ({
  app,
}) => {
  test.slow()
  const page = await app.visit()
  // Local storage belongs to an origin, so the page has to stand on the app's own before the
  // former user's record can be planted.
  await page.goto(app.origin)
  // a phone keeps the record of whoever signed out, and that their password was weak
  const former = { login_user_info: JSON.stringify(app.sandbox.who('1002')), weakPassword: 'true' }
  await page.evaluate((kept) => void Object.assign(localStorage, kept), former)
  await page.goto(`${app.origin}/#${COURSE}`)
  const registered = watchSent(page, '/addNewGameUser')
  const saved = watchSent(page, '/saveOrUpdate')
  // A change of the hash alone does not load the document again. The reload makes the app start
  // with the planted record, and both watchers are already listening by then.
  await page.reload()
  await tap(page, '点击播放视频')
  await register(page, '田野', '13912345678', '420106199001011234')
  await watchToEnd(page)
  await expect(marks(page)).toHaveText(['完', '待', '待', '待'])
  expect(registered).toMatchObject([
    { username: '13912345678', phone: '13912345678', tenantId: '', userTypeDetail: '其他' },
  ])

  // The fault hits a single request: the first save of the second video gets lost and its mark
  // stays 待, while the retry goes through with nothing reset.
  app.sandbox.injectFault(SAVE, 'lost')
  await material(page, '煤气区域安全').click()
  await watchToEnd(page)
  await said(page, '学习进度未保存')
  await expect(marks(page)).toHaveText(['完', '待', '待', '待'])
  await tap(page, '1项学习进度未保存，点击重试')
  await expect(marks(page)).toHaveText(['完', '完', '待', '待'])

  await tap(page, '去考试')
  await said(page, '请您观看完所有文件，再进行考试')
  // A document and a picture have no playing time. Opening and closing them is enough to finish
  // them, and the exam opens after that.
  await material(page, '安全告知书').click()
  await expect(page.getByRole('dialog').frameLocator('iframe').getByText('安全告知书.txt')).toBeVisible()
  await tap(page, '已略读')
  await material(page, '厂区疏散路线').click()
  await page.locator('.van-image-preview__close-icon').click()
  await tap(page, '去考试')
  await passExam(page)
  await tap(page, '返回')
  await tab(page, '考试成绩')
  await expect(top(page).getByRole('cell').first()).toHaveText('100')
  const own = { username: '13912345678', realname: '田野', status: 1 }
  // Five saves, in order: the 12-second video, the 8-second one that got lost, its retry, then the
  // document and the picture with 0 seconds. The array also fails on a sixth save or on one that
  // bears another name.
  expect(saved).toMatchObject([12, 8, 8, 0, 0].map((totalTime) => Object.assign({ totalTime }, own)))

  await page.goto(`${app.origin}/#/pages/user/setting`)
  await tap(page, '退出Korvane')
  await at(page, '/pages/login/login')
  await page.goto(`${app.origin}/#${COURSE}`)
  await tap(page, '去考试')
  await expect(page.getByPlaceholder('请输入姓名')).toHaveValue('')
  await register(page, '江河', '13912345679', '420106199202022345')
  await expect(video(page)).toBeVisible()
  await expect(marks(page)).toHaveText(['待', '待', '待', '待'])
  await tap(page, '去考试')
  await said(page, '请您观看完所有视频，再进行考试')
})

test('a video resumes where it was left; its end outlasts a reload, and a replay updates the same record', async ({
  app,
}) => {
  const page = await app.visit('1002')
  // a server may answer null for whoever has no progress yet
  await changeResult(page, /allList/, (records) => (records.length ? records : null))
  await page.goto(`${app.origin}/#${COURSE}`)
  await tap(page, '点击播放视频')
  await expect.poll(() => position(page)).toBeGreaterThan(0)
  await tap(material(page, '入厂安全须知'), '暂停')
  // Second 6 of 12 is the 50% expected below.
  await video(page).evaluate((one: HTMLVideoElement) => (one.currentTime = 6))
  await expect(top(page).getByText('进度：50 / 100%')).toBeVisible()
  await material(page, '煤气区域安全').click()
  await expect(top(page).getByText('/ 00:08')).toBeVisible()
  await material(page, '入厂安全须知').click()
  // its length shows before it has loaded again
  await expect.poll(() => position(page)).toBeGreaterThan(0)
  expect(await position(page)).toBeGreaterThanOrEqual(6)

  app.sandbox.injectFault(SAVE, 'failed')
  await watchToEnd(page)
  await said(page, '学习进度未保存')
  // The save was refused, yet the mark is 完 after the reload, so it must not depend on that save
  // having succeeded.
  await page.reload()
  await expect(marks(page)).toHaveText(['完', '待', '待', '待'])

  // An id in the body ties the replay to the record that exists already; without one it would not
  // name any.
  const again = bodyTo(page, '/saveOrUpdate')
  await tap(page, '点击播放视频')
  await watchToEnd(page)
  expect(await again).toMatchObject({ id: expect.any(String), videoProgress: 100 })
})

test('a session that the back end has ended is noticed as the course opens, before the next guest studies in it', async ({
  app,
}) => {
  const page = await app.visit('1002')
  // The browser still holds its token here; that it is worthless can be learnt from the back end
  // alone.
  app.sandbox.endAllSessions()
  await page.goto(`${app.origin}/#${COURSE}`)
  await at(page, '/pages/login/login')
  await page.goto(`${app.origin}/#${COURSE}`)
  await tap(page, '点击播放视频')
  await expect(page.getByPlaceholder('请输入姓名')).toHaveValue('')
})

test('a video that cannot be played says so and stays unfinished', async ({ app }) => {
  const page = await app.visit('1002')
  await page.route(/\.mp4$/, (route) => route.fulfill({ status: 404 }))
  await page.goto(`${app.origin}/#${COURSE}`)
  await tap(page, '点击播放视频')
  await said(page, '获取播放文件失败')
  await expect(marks(page)).toHaveText(['待', '待', '待', '待'])
})

test('no session begins without a token, and whoever has an account is sent to sign in', async ({ app }) => {
  const page = await app.open(COURSE)
  // The guard passes an empty result through unchanged. The registration itself does reach the
  // back end, which is why the second attempt below finds that the user exists.
  await changeResult(page, /addNewGameUser/, (login) => login && { ...login, token: null })
  await tap(page, '去考试')
  await register(page, '田野', '13912345678', '420106199001011234')
  await said(page, '注册失败')
  expect(await page.evaluate(() => localStorage.getItem('login_user_info'))).toBeNull()

  await tap(page, '确认提交')
  await said(page, '用户已存在，请登录！')
  await at(page, '/pages/login/login')
})
