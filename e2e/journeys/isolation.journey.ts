/*
 * Takes an energy isolation record through its steps on the phones of five users, and tests the
 * pages around it: tasks and their lock-outs, the board, the equipment and two mock-ups. `phone`
 * opens a page for a user and collects its writes under /el in an array; phones that are given the
 * same array fill it in the order of their requests. Tests compare that array at the end, which
 * shows wrong contents as well as a request too many. Sandbox faults and aborted routes make the
 * difference between a request that never arrived and one whose answer was lost.
 */
import { changeResult, expect, test, top, type App, type Page } from '../support/app'
import { holdUp } from '../support/codes'
import { addPhoto, answer, at, card, choose, draw, row, said, submit, tab, tap, write } from '../support/form'

const PAGES = '/pages/energyLocking'
const EDIT = 'PUT /el/energyIsolation/edit'
const BREAKER = '更换3号抽屉断路器'
/**
 * Times and upload paths differ from run to run, so only their form is compared. `aPath` forbids a
 * comma and so stands for exactly one path: /a.jpg fits, /a.jpg,/b.jpg doesn't.
 */
const aTime = expect.stringMatching(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/)
const aPath = expect.stringMatching(/^\/[^,]+$/)

/** A phone on one of the pages, by its name or by its tile on the start page. What it writes under /el is added to `sent`. */
async function phone(app: App, username: string, where: string | { tile: string }, sent: any[] = []) {
  const page = await app.open(typeof where === 'string' ? `${PAGES}/${where}` : '/pages/index/index', username)
  if (typeof where !== 'string') await top(page).getByText(where.tile, { exact: true }).click()
  // Requests are noted when they are sent, whatever becomes of them, so a lost attempt counts like
  // a successful one. Listening starts once the page is open, and reads are left out.
  page.on('request', (request) => {
    if (request.method() !== 'GET' && request.url().includes('/el/')) sent.push(request.postDataJSON())
  })
  return page
}

/**
 * The route lives behind the #, and its query with it, so the `searchParams` of the address would
 * be empty. An address that ends in ?id=7&taskId=9 gives { id: '7', taskId: '9' }.
 */
const addressOf = (page: Page) => Object.fromEntries(new URLSearchParams(page.url().split('?')[1]))

/**
 * The offer to sign again is the proof that the drawn signature was taken over; a submit before
 * that could still find none.
 */
async function signByHand(page: Page) {
  await tap(page, '点击签名')
  await draw(page)
  await tap(page, '使用签名')
  await expect(row(page, '电子签名')).toContainText('重新签名')
}

/**
 * Needs a signature that the user already has. It comes without any drawing, and ends with the
 * same proof as `signByHand`.
 */
async function signAsBefore(page: Page) {
  await tap(page, '使用我的签名')
  await expect(row(page, '电子签名')).toContainText('重新签名')
}

async function endsAs(page: Page, status: string) {
  await at(page, `${PAGES}/energyLockingDetail`)
  await expect(card(page, '设备名称')).toContainText(status)
}

/** The query of the next request to a list. */
const nextQuery = (page: Page, path: string) =>
  page
    .waitForRequest((request) => request.url().includes(`${path}?`))
    .then((request) => new URL(request.url()).searchParams)

/**
 * `menu` is the label that the menu shows at the moment, and a choice changes it: after 故障 is
 * chosen under 设备状态, the menu has to be called 故障.
 */
async function filter(page: Page, menu: string, option: string) {
  await tap(top(page), menu)
  await page.getByRole('option', { name: option, exact: true }).click()
}

test('a record goes from 已上锁待确认 to 已完结 through five phones', async ({ app }) => {
  // Five phones work one after the other, so the whole chain shares three minutes.
  test.setTimeout(180_000)
  const sent: any[] = []

  const operator = await phone(app, '1021', { tile: '上锁待确认' }, sent)
  await card(operator, BREAKER).click()
  // Sent off without a signature on purpose. If the form let it through, `sent` would hold an
  // entry too many at the end.
  await submit(operator)
  await expect(row(operator, '电子签名')).toContainText('请完成电子签名')
  // Taken from the address while the record is open: `id` is expected in the body of each step,
  // `taskId` goes into the code that is scanned at the end.
  const { id, taskId } = addressOf(operator)
  // Chosen before the visit to the other tab, so the opinion in the first expected body also shows
  // that it survived the change of tabs.
  await tap(operator, '同意')
  await tab(operator, '检修任务')
  await expect(card(operator, BREAKER)).toContainText('电气专业')
  await tab(operator, '确认操作')
  await signByHand(operator)
  await submit(operator)
  await endsAs(operator, '检修中')
  await tap(top(operator), '返回')
  await at(operator, `${PAGES}/lockedConfirmList`)
  await expect(card(operator, BREAKER)).toHaveCount(0)

  // the step arrives, its answer does not
  const leader = await phone(app, '1002', { tile: '检修中' }, sent)
  await card(leader, BREAKER).click()
  await tap(leader, '已完成检修，同意解锁还牌')
  await signByHand(leader)
  app.sandbox.injectFault(EDIT, 'noResponse')
  await submit(leader)
  // The page has to find out by itself that its step arrived. It may not send it again either,
  // since `sent` is allowed one entry of this user.
  await endsAs(leader, '检修完待解锁')

  const chief = await phone(app, '1003', { tile: '待解锁' }, sent)
  await card(chief, BREAKER).click()
  await tap(chief, '不同意')
  await signAsBefore(chief)
  await submit(chief)
  // A refusal doesn't stop the record, it moves on to the next status all the same. The page
  // therefore asks first, and the user can still step back.
  await expect(chief.getByRole('alertdialog')).toContainText('仍将进入“可送电待确认”')
  await answer(chief, '暂不提交')
  // The two entries are those of the operator and the leader: the submit that was called off has
  // sent nothing.
  expect(sent).toHaveLength(2)
  await submit(chief)
  await answer(chief, '仍然提交')
  await endsAs(chief, '可送电待确认')
  await expect(card(chief, '送电人')).toContainText('不同意')

  const electrician = await phone(app, '1004', { tile: '送电待确认' }, sent)
  await card(electrician, BREAKER).click()
  await addPhoto(electrician)
  await signAsBefore(electrician)
  // Clears the photo along with the signature. That shows in the two refusals that follow: first
  // the signature is missing, and once it is back, the photo.
  await tap(electrician, '重置')
  await submit(electrician)
  await expect(row(electrician, '电子签名')).toContainText('请完成电子签名')
  await signAsBefore(electrician)
  await submit(electrician)
  await expect(row(electrician, '解锁照片')).toContainText('请上传解锁照片')
  // The first upload fails and is repeated from its own tile, then a second photo is added. The
  // expected `unlockPhoto` has two paths joined by a comma, so the failed try may leave no trace.
  app.sandbox.injectFault('POST /sys/common/upload', 'failed')
  await addPhoto(electrician)
  await tap(electrician, '照片1 重新上传')
  await addPhoto(electrician)
  await submit(electrician)
  await endsAs(electrician, '已解锁待验收')

  const officer = await phone(app, '1001', { tile: '今日隔离' }, sent)
  // The code has to be in front of the camera before the scan is started. It names the task and
  // not the record, so the page has to get from one to the other.
  await holdUp(officer, JSON.stringify({ type: 'maintenanceTask', key: taskId }))
  await tap(officer, '扫一扫')
  await at(officer, `${PAGES}/unlockedConfirmDetail`)
  await submit(officer)
  await expect(row(officer, '验收照片')).toContainText('请上传验收照片')
  await addPhoto(officer)
  await signAsBefore(officer)
  await submit(officer)
  await endsAs(officer, '已完结')
  await tab(officer, '流程历史')
  await expect(top(officer).getByText('已完成', { exact: true })).toHaveCount(7)

  // Builds the fields that the steps have in common from their stem: 'unlock' gives unlockTime,
  // unlockUser, unlockUserName and unlockSign, next to the record's id.
  const by = (stem: string, username: string, realname: string) => ({
    id,
    [`${stem}Time`]: aTime,
    [`${stem}User`]: username,
    [`${stem}UserName`]: realname,
    [`${stem}Sign`]: aPath,
  })
  // Compares number, order and fields exactly. Five entries for five steps mean that neither the
  // refused submits nor the lost answer led to another request. The last step sends no
  // `recordStatus`, though its record ends as 已完结.
  expect(sent).toEqual([
    { ...by('operatorConfirm', '1021', '马俊'), operatorOpinion: '同意', recordStatus: '2' },
    { ...by('supervisorConfirm', '1002', '周建国'), supervisorOpinion: '已完成检修，同意解锁还牌', recordStatus: '3' },
    { ...by('allowPowerConfirm', '1003', '陈立新'), allowPowerOpinion: '不同意', recordStatus: '4' },
    { ...by('unlock', '1004', '吴敏'), unlockPhoto: expect.stringMatching(/^\/[^,]+,\/[^,]+$/), recordStatus: '5' },
    { ...by('accept', '1001', '林晓峰'), acceptOpinion: '', acceptPhoto: aPath },
  ])
})

test('a step needs its record but not its task, and is not sent after a colleague has taken it', async ({ app }) => {
  const sent: any[] = []
  const late = await phone(app, '1003', 'lockedConfirmList', sent)
  // Without its record the step must not be offered: a button to try again stands there, and 提交 is
  // missing until the record has come.
  app.sandbox.injectFault('GET /el/energyIsolation/queryById', 'lost')
  await card(late, BREAKER).click()
  await expect(top(late).getByRole('button', { name: '网络请求失败' })).toBeVisible()
  await expect(top(late).getByRole('button', { name: '提交' })).toHaveCount(0)
  await tap(late, /网络请求失败/)
  await signAsBefore(late)

  const quick = await phone(app, '1001', 'lockedConfirmList', sent)
  // Only the task is cut off here. The record still loads, and the step has to go through without
  // the task.
  await quick.route(/maintenanceTask\/queryById/, (route) => route.abort())
  await card(quick, BREAKER).click()
  await signAsBefore(quick)
  app.sandbox.injectFault(EDIT, 'lost')
  await submit(quick)
  await said(quick, '未提交成功')
  await submit(quick)
  await endsAs(quick, '检修中')

  await submit(late)
  await expect(top(late)).toContainText('该步骤已由林晓峰完成')
  // Both entries belong to the quick phone: the lost attempt and its repetition. The late one has
  // asked first and sent nothing.
  expect(sent.map(({ operatorConfirmUser }) => operatorConfirmUser)).toEqual(['1001', '1001'])
})

async function chooseSwitchgear(page: Page) {
  await row(page, '设备名称').getByRole('button').click()
  await page.getByRole('dialog').getByRole('searchbox').fill('低压')
  await tap(page.getByRole('dialog'), '搜索')
  await page.getByRole('radio', { name: '低压开关柜' }).click()
  // Takes either wording of the button, 确认 or 确定.
  await tap(page, /^确[认定]/)
}

test('other work on a machine is not taken for the task before it that got no answer', async ({ app }) => {
  const sent: any[] = []
  const page = await phone(app, '1002', { tile: '今日检修' }, sent)
  const create = async (work: string) => {
    await tap(page, '新增检修')
    await write(page, '检修内容', work)
    await chooseSwitchgear(page)
    await submit(page)
  }
  app.sandbox.injectFault('POST /el/maintenanceTask/add', 'noResponse')
  // Together with the lost answer this leaves the page no way to look up whether its task has
  // arrived, so it may claim neither success nor failure.
  await page.route('**/el/maintenanceTask/list*', (route) => route.abort())
  await create('更换绝缘子')
  await said(page, '不能确定是否已提交')
  // From here on the list can be read again, and may show the first task on the same machine. The
  // second has other contents, so that one must not pass for it; the user is asked, and both are
  // sent.
  await page.unroute('**/el/maintenanceTask/list*')
  await tap(top(page), '返回')
  await create('清扫灰尘')
  await answer(page, '再次提交')
  await at(page, `${PAGES}/overhaulTasksList`)
  expect(sent.map(({ checkContent }) => checkContent)).toEqual(['更换绝缘子', '清扫灰尘'])
})

test('a task is created and listed, and its lock-out carries its equipment and points into the hub', async ({
  app,
}) => {
  test.setTimeout(120_000)
  const sent: any[] = []
  const work = '更换分支母线绝缘子'
  const page = await phone(app, '1002', { tile: '今日检修' }, sent)
  await tap(page, '新增检修')
  await write(page, '检修内容', work)
  await submit(page)
  await expect(row(page, '设备名称')).toContainText('请输入设备名称')
  await chooseSwitchgear(page)
  await row(page, '专业类型').getByRole('button', { name: '请选择' }).click()
  await page.getByRole('option', { name: '电气专业' }).click()
  await expect(row(page, '作业类型')).toContainText('电气检修')
  // Unlike in the test before, the list can be read, so the page finds its task there and returns
  // as after a success.
  app.sandbox.injectFault('POST /el/maintenanceTask/add', 'noResponse')
  await submit(page)
  await at(page, `${PAGES}/overhaulTasksList`)
  const ofEquipment = { equipmentId: '200201', equipmentName: '低压开关柜', equipmentCode: '200201' }
  // Fields that aren't named are allowed, but the array's length has to fit: one task, sent once.
  expect(sent).toMatchObject([
    {
      ...ofEquipment,
      areaName: '能源动力厂/1号变电所',
      taskTime: aTime,
      checkContent: work,
      riskType: '2',
      planEndTime: '',
    },
  ])

  await card(page, work).click()
  await submit(page)
  await expect(row(page, '能量锁定')).toContainText('请选择能量锁定！')
  // Read while the task is open, as the lock-out has to name it in `telMaintenanceTaskId`.
  const taskId = addressOf(page).id
  await top(page).getByRole('radio', { name: '电+机械' }).click()
  await submit(page)
  await expect(row(page, '作 业 人')).toContainText('请选择作业人！')
  await row(page, '作 业 人').getByRole('button').click()
  await top(page).getByRole('checkbox').filter({ hasText: '赵海涛' }).last().click()
  await tap(top(page), /^确认/)
  await tap(page, '添加电能点')
  await submit(page)
  await expect(row(page, '能量点名称')).toContainText('请输入能量点名称')
  await write(page, '能量点名称', '进线断路器')
  await tap(page, '添加机械能点')
  await row(page, '机械能').getByPlaceholder('请输入能量点名称').fill('抽屉联锁')
  // The points and choices made so far have to come back after a reload, since the submit below
  // sends them without anything being typed again.
  await page.reload()
  await expect(row(page, '机械能').getByPlaceholder('请输入能量点名称')).toHaveValue('抽屉联锁')
  await submit(page)
  await at(page, `${PAGES}/overhaulTasksList`)
  // The first entry, the creation of the task, is skipped. The points go out by type and not in
  // the order they were added: the mechanical one was added last and stands first.
  expect(sent.slice(1)).toEqual([
    {
      telMaintenanceTaskId: taskId,
      operationDesk: '2号高炉',
      equipment: '低压开关柜',
      equipmentCode: '200201',
      energyLock: '3',
      workManage: '1002',
      workManageName: '周建国',
      workUser: '1005',
      workUserName: '赵海涛',
      operator: '',
      operatorName: '',
      energyLockDtlList: [
        { energyType: '1', equipmentName: '', energyName: '抽屉联锁' },
        { energyType: '2', equipmentName: '', energyName: '进线断路器' },
      ],
    },
  ])

  // it no longer waits, and a chosen status takes the place of that one
  await expect(card(page, '更换传动皮带')).toBeVisible()
  await expect(card(page, work)).toHaveCount(0)
  // Has to be called before the filter is tapped, because it listens from then on. `getAll` would
  // show a status that was added to the old one, where `get` returns just the first.
  const asked = nextQuery(page, 'mobile/queryList')
  await filter(page, '待执行', '执行中')
  expect((await asked).getAll('taskStatus')).toEqual(['2'])
  await expect(card(page, work)).toBeVisible()

  const operator = await phone(app, '1021', 'energyLocking')
  await tap(operator, /^允许上锁确认/)
  await card(operator, '低压开关柜').click()
  await tap(operator, '允许上锁')
  await at(operator, '/pages/el/checkTheListing')
  for (const name of ['抽屉联锁', '进线断路器']) await expect(top(operator)).toContainText(name)
})

test("a task's earlier lock-out is no proof that a second one has arrived", async ({ app }) => {
  const page = await phone(app, '1002', 'overhaulTasksList')
  // this server leaves a task waiting when its lock-out is opened
  await changeResult(page, /maintenanceTask\/queryById/, (task) => ({ ...task, taskStatus: '1' }))
  // The default filter shows waiting tasks alone; without it the task stays in reach whatever
  // status the list gives it.
  await filter(page, '待执行', '不限')
  async function openLockout() {
    await card(page, '更换传动皮带').click()
    await top(page).getByRole('radio', { name: '无', exact: true }).click()
    await submit(page)
  }
  await openLockout()
  await at(page, `${PAGES}/overhaulTasksList`)

  // The task already has a lock-out from the first round. A page that merely looked for one would
  // take it for this request and report success.
  app.sandbox.injectFault('POST /el/energyLock/addRecord', 'lost')
  await openLockout()
  await said(page, '未提交成功')
  // Now the second one does arrive, and the page has to recognise it as new. The form is still
  // open and filled, so submitting is enough.
  app.sandbox.injectFault('POST /el/energyLock/addRecord', 'noResponse')
  await submit(page)
  await at(page, `${PAGES}/overhaulTasksList`)
})

test('the board counts the lists, shows "-" for one that failed, and filters by status', async ({ app }) => {
  const page = await app.visit('1001')
  // Set before the page is opened, as the board asks for its numbers while it loads. One list
  // fails and shows "-", the other tiles keep their counts.
  await page.route(/listItem\?.*recordStatus=2/, (route) => route.abort())
  await page.goto(`${app.origin}/#${PAGES}/dataBoard`)
  // of the two closed records only today's counts, and at midnight none
  await expect(top(page).locator('[aria-pressed] b')).toHaveText(['1', '1', '-', '1', '1', '1', /^[01]$/, '1'])
  await filter(page, '状态', '待上锁')
  await expect(top(page).getByRole('article')).toHaveText([/待上锁/])
  // the search takes the place of the status, which is no longer shown as chosen
  await tap(page, /已完结$/)
  await expect(top(page).getByRole('button', { name: '状态', exact: true })).toBeVisible()
  await tap(page, '搜索')
  await expect(top(page).getByRole('article')).toHaveText([/已完结/, /已完结/])
})

test('equipment is filtered, and opened from its list', async ({ app }) => {
  const page = await phone(app, '1001', 'equipmentList')
  await filter(page, '设备状态', '故障')
  await expect(top(page).getByRole('article')).toHaveText([/2号助燃风机/])
  const asked = nextQuery(page, 'equipmentInfo/list')
  await filter(page, '故障', '不限')
  // Going back to 不限 has to leave the parameter out altogether, not send it without a value.
  expect((await asked).has('equipmentStatus')).toBe(false)
  await filter(page, '设备区域', '能源动力厂/1号变电所')
  await filter(page, '设备类型', '配电柜')
  await expect(top(page).getByRole('article')).toHaveText([/低压开关柜/])
  await card(page, '低压开关柜').click()
  await expect(card(page, '区域编码')).toContainText('100301')
})

test('the mock-ups check their input, send nothing, and say so', async ({ app }) => {
  const sent: any[] = []
  async function chooseTime(page: Page) {
    await row(page, '上锁时间').getByRole('button').click()
    await tap(page, /^确[认定]/)
  }

  const page = await phone(app, '1001', 'waitLockList', sent)
  await tap(page, '临时上锁')
  await submit(page)
  await expect(row(page, '上锁时间')).toContainText('请选择上锁时间！')
  await chooseTime(page)
  await signAsBefore(page)
  await addPhoto(page)
  await submit(page)
  await said(page, '该功能暂未实现')

  const form = await phone(app, '1001', 'waitLockForm', sent)
  // `phone` notes only writes under /el. This adds the address of any POST, so that an upload of
  // the photo or the signature would be noticed too.
  form.on('request', (request) => request.method() === 'POST' && sent.push(request.url()))
  await choose(form, '安全措施', '安全措施2')
  await chooseTime(form)
  await addPhoto(form)
  await tap(form, '点击签名')
  await draw(form)
  await tap(form, '使用签名')
  // A blob: address exists only inside this browser, so the signature is shown without having been
  // uploaded.
  await expect(row(form, '电子签名').locator('img')).toHaveAttribute('src', /^blob:/)
  await row(form, '停电设备').getByRole('button').click()
  for (const name of ['1号防爆球机', '2号防爆球机']) await form.getByRole('dialog').getByText(name).click()
  await tap(form, '确认(2)')
  await expect(row(form, '停电设备')).toContainText('1号防爆球机，2号防爆球机')
  await submit(form)
  await said(form, '该功能暂未实现')
  // Checked after both forms have given their message, when a request would have been noted
  // already.
  expect(sent).toEqual([])
})
