import type { Page } from '@playwright/test'
import { changeResult, expect, test, top, watchSent } from '../support/app'
import { answer, swipe } from '../support/form'

const field = (page: Page, label: string) => top(page).getByRole('group', { name: label, exact: true })
const sheet = (page: Page) => page.getByRole('dialog')

// a wheel of hours cannot turn on late in the evening
test.use({ hour: 10 })

async function choose(page: Page, label: string, ...texts: string[]) {
  await field(page, label).getByRole('button').last().click()
  for (const text of texts) await sheet(page).getByText(text, { exact: true }).first().click()
}

test('fills in an online form with every kind of field, and has it approved', async ({ app }) => {
  const page = await app.open('/pages/check/paper/paper', '1002')
  await top(page).getByRole('button', { name: '设备检修' }).click()
  await expect(top(page).getByText('表单【设备检修申请】发起申请')).toBeVisible()

  // from a report that fills the code beside the name
  await field(page, '检修设备：').getByRole('button').click()
  await top(page).getByRole('button', { name: '确认' }).click()
  await expect(page.getByText('请选择', { exact: true }).last()).toBeVisible()
  await top(page).getByPlaceholder('请输入设备名称').fill('除尘')
  await top(page).getByRole('button', { name: '搜索' }).click()
  await top(page).getByRole('checkbox').click()
  await top(page).getByRole('button', { name: '确认' }).dblclick() // in a hurry, and the form below stays open
  await expect(field(page, '检修设备：')).toContainText('除尘风机')
  await expect(field(page, '设备编号：').getByRole('textbox')).toHaveValue('200102')

  await choose(page, '检修类别：', '抢修')
  await field(page, '紧急程度：').getByRole('radio', { name: '紧急' }).click()
  await choose(page, '计划日期：', '确定')
  await choose(page, '停机时间：', '确定')
  await field(page, '预计工时：').getByRole('textbox').fill('6.5')
  await field(page, '作业人数：').getByRole('textbox').fill('4')
  await choose(page, '主要风险：', '触电', '机械伤害', '确定')
  await field(page, '安全措施：').getByRole('checkbox', { name: '停电挂牌' }).click()
  await choose(page, '检修部门：', '高炉车间', '确认')
  await choose(page, '厂家所在地：', '湖北省', '武汉市', '青山区', '确定')
  await field(page, '检修内容：').getByRole('textbox').fill('更换叶轮，校正联轴器')
  const picture = { name: 'site.png', mimeType: 'image/png', buffer: Buffer.from('picture') }
  for (const [label, name] of [
    ['现场照片：', '添加现场照片：'],
    ['检修方案：', '上传'],
  ] as const) {
    const chooser = page.waitForEvent('filechooser')
    await field(page, label).getByRole('button', { name }).click()
    await (await chooser).setFiles(picture)
  }
  await expect(field(page, '检修方案：')).toContainText('site.png')
  await field(page, '运输路线：').getByRole('textbox').fill('北门至二高炉')

  // the server misses what is still to come, and nothing is lost
  await top(page).getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('检修负责人为必填项')).toBeVisible()
  await field(page, '检修负责人：').getByRole('button').click()
  await sheet(page).getByRole('checkbox', { name: '赵海涛' }).click()
  await sheet(page).getByRole('button', { name: '确认' }).click()
  await expect(field(page, '检修负责人：')).toContainText('赵海涛')
  await top(page).getByRole('button', { name: '提交' }).click()
  await answer(page, '确认')
  await expect(top(page).getByText('个人审批')).toBeVisible()

  const director = await app.open('/pages/activity/myWaitProcess', '1003')
  await top(director).getByText('更换叶轮').click()
  const record = top(director).locator('.record')
  for (const text of [
    '除尘风机',
    '抢修',
    '机械伤害，触电',
    '赵海涛',
    '高炉车间',
    '湖北省/武汉市/青山区',
    '更换叶轮，校正联轴器',
    '北门至二高炉',
  ])
    await expect(record).toContainText(text)
  await expect(record.getByRole('textbox')).toHaveCount(0)
  await top(director).getByRole('tab', { name: '任务处理' }).click()
  await top(director).getByPlaceholder('请输入审批语句').fill('同意检修')
  await top(director).getByRole('button', { name: '确认提交' }).click()
  await director.getByRole('alertdialog').getByRole('button').last().click()
  await expect(top(director).getByText('待办任务')).toBeVisible()
  await expect(top(director).getByText('更换叶轮')).toBeHidden()
})

test('keeps an online form as a draft, and starts it later', async ({ app }) => {
  const page = await app.open('/pages/check/paper/paper', '1005')
  await top(page).getByRole('button', { name: '劳保用品' }).click()
  await choose(page, '用品名称：', '防尘口罩')
  await field(page, '申领数量：').getByRole('textbox').fill('2')
  await field(page, '申领说明：').getByRole('textbox').fill('原料车间粉尘大')
  await top(page).getByRole('button', { name: '提交' }).click()
  await answer(page, '取消')
  await expect(top(page).getByText('个人审批')).toBeVisible()

  await page.goto(`${app.origin}/#/pages/check/draft/draft`)
  await top(page).getByText('原料车间粉尘大').click()
  await expect(field(page, '用品名称：')).toContainText('防尘口罩')
  await field(page, '申领说明：').getByRole('textbox').fill('原料车间粉尘大，夜班用')
  await top(page).getByRole('button', { name: '提交' }).click()
  await answer(page, '取消')
  await expect(top(page).getByText('审批草稿')).toBeVisible()
  await top(page).getByText('夜班用').click()
  await field(page, '申领数量：').getByRole('textbox').fill('3')
  await top(page).getByRole('button', { name: '提交' }).click()
  await answer(page, '确认')
  await expect(top(page).getByText('审批草稿')).toBeVisible()
  await expect(top(page).getByText('原料车间粉尘大')).toBeHidden()

  // whoever hands it out changes the record in the task itself
  const store = await app.open('/pages/activity/myWaitProcess', '1001')
  const task = top(store).locator('.row', { hasText: '原料车间粉尘大' })
  await task.click()
  await store.getByRole('alertdialog').getByRole('button').last().click()
  await expect(task.getByText('待签收')).toHaveCount(0)
  await task.click()
  await field(store, '实发数量：').getByRole('textbox').fill('2')
  for (const name of ['任务处理', '流程图', '单据']) await top(store).getByRole('tab', { name }).click()
  await expect(field(store, '实发数量：').getByRole('textbox')).toHaveValue('2')
  await top(store).getByRole('button', { name: '提交' }).click()
  await expect(store.getByText('保存成功')).toBeVisible()
  await expect(field(store, '实发数量：').getByRole('textbox')).toHaveValue('2')
})

test('an online form whose start failed is sent again as the same record', async ({ app }) => {
  const page = await app.open('/pages/check/paper/paper', '1005')
  await top(page).getByRole('button', { name: '劳保用品' }).click()
  await choose(page, '用品名称：', '防尘口罩')
  await field(page, '申领数量：').getByRole('textbox').fill('2')
  await field(page, '申领说明：').getByRole('textbox').fill('粉尘大')
  app.sandbox.injectFault('POST /act/process/extActProcess/startMutilProcess', 'failed')
  await top(page).getByRole('button', { name: '提交' }).click()
  await answer(page, '确认')
  await expect(page.getByText('服务器繁忙')).toBeVisible()
  await field(page, '申领说明：').getByRole('textbox').fill('粉尘大，夜班用')
  await page.reload()
  await expect(field(page, '申领说明：').getByRole('textbox')).toHaveValue('粉尘大，夜班用')
  await top(page).getByRole('button', { name: '提交' }).click()
  await answer(page, '取消')
  await expect(top(page).getByText('个人审批')).toBeVisible()
  await page.goto(`${app.origin}/#/pages/check/draft/draft`)
  await expect(top(page).getByText('粉尘大')).toHaveText(['粉尘大，夜班用'])
})

test('an online form whose process has started without an answer is not started again', async ({ app }) => {
  const page = await app.open('/pages/check/paper/paper', '1005')
  const starts = watchSent(page, '/startMutilProcess')
  await top(page).getByRole('button', { name: '劳保用品' }).click()
  await choose(page, '用品名称：', '防尘口罩')
  await field(page, '申领数量：').getByRole('textbox').fill('2')
  await field(page, '申领说明：').getByRole('textbox').fill('粉尘大')
  app.sandbox.injectFault('POST /act/process/extActProcess/startMutilProcess', 'lost')
  await top(page).getByRole('button', { name: '提交' }).click()
  await answer(page, '确认')
  await expect(page.getByText('未提交成功')).toBeVisible()
  app.sandbox.injectFault('POST /act/process/extActProcess/startMutilProcess', 'noResponse')
  await top(page).getByRole('button', { name: '提交' }).click()
  // where the connection has gone, the look after the start fails too
  await page.route(
    '**/startMutilProcess',
    (route) => (app.sandbox.injectFault('GET /activity/queryApplyProcessList', 'lost'), route.continue()),
    { times: 1 },
  )
  await answer(page, '确认')
  await expect(page.getByText('不能确定是否已提交')).toBeVisible()
  await top(page).getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('已提交成功')).toBeVisible()
  await expect(top(page).getByText('个人审批')).toBeVisible()
  expect(starts).toHaveLength(2)
})

test('saves a designer form as a draft, and starts it from there', async ({ app }) => {
  const page = await app.open('/pages/check/paper/paper', '1002')
  const designer = page.frameLocator('iframe').frameLocator('iframe')
  await top(page).getByRole('button', { name: '安全合理' }).click()
  await designer.getByLabel('建议主题').fill('[急]加装护栏 100%')
  await designer.getByRole('button', { name: '保存' }).click()
  await expect(page.getByText('保存成功')).toBeVisible()
  await answer(page, '取消')
  await expect(top(page).getByText('个人审批')).toBeVisible()

  await page.goto(`${app.origin}/#/pages/check/draft/draft`)
  await top(page).getByText('[急]加装护栏 100%').click()
  await expect(designer.getByLabel('建议主题')).toHaveValue('[急]加装护栏 100%')
  await designer.getByLabel('建议内容').fill('热风炉平台北侧')
  await designer.getByRole('button', { name: '保存' }).click()
  await answer(page, '确认')
  await expect(top(page).getByText('审批草稿')).toBeVisible()
  await expect(top(page).getByText('[急]加装护栏 100%')).toBeHidden()

  const director = await app.open('/pages/activity/myWaitProcess', '1003')
  await top(director).getByText('[急]加装护栏 100%').click()
  await expect(top(director).frameLocator('iframe').getByText('热风炉平台北侧')).toBeVisible()
})

test('takes a project out of a report into a form of another area', async ({ app }) => {
  const page = await app.open('/pages/checkTask/checkTaskSubmission', '1001')
  await field(page, '隐患描述:').getByRole('textbox').fill('护栏松动')
  await field(page, '关联项目:').getByRole('button').click()
  await top(page).getByPlaceholder('请输入项目编号').fill('P2026-021-3')
  await top(page).getByRole('button', { name: '搜索' }).click()
  await expect(top(page).getByRole('checkbox')).toHaveCount(1)
  await top(page).getByRole('checkbox').click()
  await top(page).getByRole('button', { name: '确认' }).click()
  await expect(field(page, '关联项目:')).toContainText('煤气除尘系统改造（3期）')
  await expect(field(page, '隐患描述:').getByRole('textbox')).toHaveValue('护栏松动')
})

test('says what is wrong with a form instead of showing an empty page', async ({ app }) => {
  const page = await app.visit('1002')
  await changeResult(page, /queryOnlineFormList/, ([form]) => [{ ...form, desformCode: 'gone', desformName: '旧表单' }])
  await page.goto(`${app.origin}/#/pages/check/paper/paper`)
  await top(page).getByRole('button', { name: '旧表单' }).click()
  await expect(top(page).getByText('表单不存在')).toBeVisible()
})

test('a wheel enters what stands in its middle, also while it still turns', async ({ app }) => {
  const page = await app.open('/pages/check/paper/paper', '1002')
  await page.evaluate(() => {
    const look = () => {
      const columns = [...document.querySelectorAll('.van-picker-column')]
      const middle = columns.map((column) => {
        const { x, y, width, height } = column.getBoundingClientRect()
        return document.elementFromPoint(x + width / 2, y + height / 2)!.textContent
      })
      Object.assign(window, { seen: { middle, turning: document.getAnimations().length > 0 } })
    }
    addEventListener('pointerdown', look, true)
  })
  /** Turns a wheel, taps beside it at once, and returns what stood in the middle of them all. */
  async function turn(wheel: number, name: string) {
    const column = page.locator('.van-picker-column').nth(wheel)
    await column.click({ trial: true }) // once the sheet has risen
    const { x, y, width, height } = (await column.boundingBox())!
    const next = (await sheet(page).getByRole('button', { name, exact: true }).boundingBox())!
    await swipe(page, x + width / 2, y + height / 2, y + height / 2 - 100)
    await page.touchscreen.tap(next.x + next.width / 2, next.y + next.height / 2)
    const { turning, middle } = await page.evaluate(() => (window as any).seen)
    expect(turning).toBe(true)
    return middle as string[]
  }

  await top(page).getByRole('button', { name: '设备检修' }).click()
  await choose(page, '停机时间：')
  const [year, month, day, hour, minute] = await turn(3, '确定')
  await expect(field(page, '停机时间：')).toContainText(`${year}-${month}-${day} ${hour}:${minute}`)
  await choose(page, '厂家所在地：')
  const region = await turn(0, '确定')
  await expect(field(page, '厂家所在地：')).toContainText(region[0]!)

  await page.goto(`${app.origin}/#/pages/hiddentrouble/hiddentroubleSearch`)
  await choose(page, '排查日期：')
  const start = await turn(2, '下一步')
  const end = await turn(0, '确定')
  await expect(field(page, '排查日期：')).toContainText(`${start.join('-')} 至 ${end.join('-')}`)
})
