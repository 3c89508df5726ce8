/*
 * Takes lockout records through their steps and compares the requests the app sends with what each
 * step should write. The first test runs the whole course with a page for each person; its steps
 * must keep their order, since each one opens on the state the previous one left. The shorter
 * tests start at a single step and disturb it by lost answers, changes made elsewhere or scanned
 * codes. A `Sent` shared by several phones gathers their requests in one list, while `ask` and
 * `steps` change records without adding to it.
 */
import { changeResult, expect, test, top, type Page } from '../support/app'
import { holdUp } from '../support/codes'
import { answer, at, card, row, said, submit, tab, tap, write } from '../support/form'
import { ask, ELECTRICIAN, expectButtons, LEADER, lockPoint, OPERATOR, phone } from '../support/lockout'
import { recordOf, Sent, statusOf, steps, unlockPoint, WORKERS } from '../support/lockout'
import { padlockOf } from '../support/padlocks'

const HUB = '/pages/energyLocking/energyLocking'
const OVERVIEW = '/pages/el/checkTheListing'

async function pick(page: Page, label: string, ...names: string[]) {
  await row(page, label).getByRole('button').click()
  for (const name of names) {
    await top(page).getByRole('searchbox').fill(name)
    await tap(top(page), '搜索')
    // Each name is searched and ticked in turn, and the confirmation comes once at the end, so
    // earlier ticks must outlast the next search. The last match is taken where a name occurs more
    // than once.
    await top(page).getByRole('checkbox').filter({ hasText: name }).last().click()
  }
  await top(page).getByRole('button', { name: '确认' }).click()
}

/**
 * Anchored at the start only, so the name may be followed by a count, as in 开始解锁 with 8.
 */
const tile = (page: Page, name: string) => top(page).getByRole('button', { name: new RegExp(`^${name}`) })

test('eleven points of both kinds go from the order to 已完结, over a change of shift and a rejection', async ({
  app,
}) => {
  // 900,000 ms are fifteen minutes: eleven points are locked and unlocked one by one, and the
  // others' pages are checked at many steps.
  test.setTimeout(900_000)
  const sent = new Sent()
  const machine = '2号高炉风机'
  const [first, second] = WORKERS
  const phones = new Map<string, Page>()
  for (const one of [LEADER, OPERATOR, ELECTRICIAN, first, second])
    phones.set(one, await phone(app, sent, one, 'myTasks'))

  /** Goes from the hub over a tile to the machine's row. */
  async function go(username: string, state: string, kind?: string) {
    // The tile stands for a state, so the machine's row is found behind it only while its record
    // is at that step.
    const page = phones.get(username)!
    await page.goto(`${app.origin}/#${HUB}`)
    await tile(page, state).first().click()
    if (kind) await tab(page, kind)
    await card(page, machine).click()
    return page
  }

  /** Everybody looks at the step, and only one can take it. */
  async function step(state: string, actor: string, ...buttons: string[]) {
    for (const other of phones.keys()) if (other !== actor) await expectButtons(await go(other, state))
    const page = await go(actor, state)
    await expectButtons(page, ...buttons)
    return page
  }

  /** On an ordinary day no overview warns of anything. */
  async function finish(page: Page, button: string) {
    await tap(page, button)
    await at(page, OVERVIEW)
    // The machine's card must be visible first; an overview that is not drawn yet would show no
    // alert either.
    await expect(card(page, machine).first()).toBeVisible()
    await expect(top(page).getByRole('alert')).toHaveCount(0)
  }

  const leader = await go(LEADER, '检修任务')
  await submit(leader)
  await expect(row(leader, '能量锁定')).toContainText('请选择能量锁定！')
  await top(leader).getByRole('radio', { name: '电+机械' }).click()
  await submit(leader)
  await expect(row(leader, '作 业 人')).toContainText('请选择作业人！')
  await pick(leader, '作 业 人', '赵海涛')
  await finish(leader, '提交')
  expect(sent.to('energyLock/addRecord')).toMatchObject([
    { operationDesk: '2号高炉', equipmentCode: '2001', energyLock: '3', workManage: LEADER, workUser: first },
  ])
  const { id } = await recordOf(app, machine)

  await finish(await step('允许上锁确认', OPERATOR, '允许上锁'), '允许上锁')
  expect(sent.to('energyLock/updateStatus')).toMatchObject([{ id, recordStatus: '2', currentHandler: '1021,1022' }])

  // the last of the mechanical points lies beyond the tenth of the catalogue
  const mechanical =
    '润滑油站出口阀 动力油总阀 冷却水进水阀 冷却水回水阀 密封氮气阀 盘车装置离合器 拨风阀 仪表气源阀'.split(' ')
  const electrical = ['10kV主电机断路器', '励磁柜电源', '盘车电机电源']
  // Ten padlocks from the front and the last of the list make eleven, one for each of the 8
  // mechanical and 3 electrical points. The last padlock falls to 盘车电机电源.
  const free = [...app.sandbox.padlockNames.slice(0, 10), app.sandbox.padlockNames.at(-1)!]
  const padlocks = new Map([...mechanical, ...electrical].map((point, nth) => [point, padlockOf(app, free[nth]!)]))
  const halves = [
    { kind: '机械能', actor: OPERATOR, stranger: ELECTRICIAN, points: mechanical },
    { kind: '电能', actor: ELECTRICIAN, stranger: OPERATOR, points: electrical },
  ]

  for (const { kind, actor, stranger, points } of halves) {
    await expectButtons(await go(stranger, '锁定点上锁', kind))
    const page = await go(actor, '锁定点上锁', kind)
    for (const point of points) await top(page).getByRole('checkbox', { name: point }).click()
    await tap(page, `选择完毕，点击去上锁（${points.length}）`)
    for (const point of points) {
      // Checked before each point: the button that confirms the half must not appear while a point
      // is still open.
      await expectButtons(page)
      await lockPoint(page, point, padlocks.get(point)!, { draws: point === mechanical[0] })
    }
    await finish(page, '锁定点确认已上锁')
  }
  // A `Map` keeps the order of insertion, mechanical before electrical, which is also the order of
  // locking. The arrays must have equal length, so this proves one request for each point, with
  // the right padlock and person.
  expect(sent.to('energyLockDtl/listingLock')).toMatchObject(
    Array.from(padlocks, ([energyName, { name, mac }]) => ({
      energyName,
      bluetoothName: name,
      deviceId: mac,
      bluetoothStatus: '2',
      lockStatus: '1',
      lockUser: mechanical.includes(energyName) ? OPERATOR : ELECTRICIAN,
      lockPhoto: expect.stringContaining('/group1/'),
      lockSign: expect.stringContaining('/group1/'),
    })),
  )
  const ends = sent.to('energyLockOperation/addRecord')
  expect(ends.map(({ overhaulType, operationList }) => `${overhaulType}: ${operationList.length}`)).toEqual([
    '1: 8',
    '2: 3',
  ])

  await finish(await step('已上锁确认', LEADER, '已上锁确认'), '已上锁确认')
  await finish(await step('同意挂牌', OPERATOR, '同意挂牌'), '同意挂牌')

  await go(LEADER, '人员变动')
  // 赵海涛 belongs to the crew already and is picked again on purpose. The request must name only 何志强
  // as added, yet give the whole crew as the new one.
  await pick(leader, '增加作业人', '赵海涛', '何志强')
  await write(leader, '变动原因', '夜班接手')
  await finish(leader, '提交')
  expect(sent.to('personChangeRecord/addRecord')).toMatchObject([
    { mainId: id, recordStatus: '6', addPerson: second, newPerson: '1005,1007', newPersonName: '赵海涛,何志强' },
  ])

  // Uses `go` and not `step`, because both workers may act now and `step` expects no buttons for
  // the others. Once the first has begun, the history shows 1/2 and the second is the only one
  // left.
  await finish(await go(first, '开始解锁'), '开始解锁')
  await tab(phones.get(first)!, '流程历史')
  await expect(top(phones.get(first)!)).toContainText('开始解锁(1/2)')
  await finish(await step('开始解锁', second, '开始解锁'), '开始解锁')

  await step('可解锁确认', LEADER, '驳回', '可解锁确认')
  await tap(leader, '驳回')
  await tap(leader, '确认')
  await said(leader, '请至少选择一条数据')
  await leader.getByRole('checkbox', { name: '赵海涛' }).click()
  await finish(leader, '确认')
  // The rejection concerns 赵海涛 alone. He has to begin again, while `step` checks that the second
  // worker, whose start still counts, gets no button.
  expect(sent.to('energyLock/reject')).toEqual([{ id, username: first, realname: '赵海涛' }])
  await finish(await step('开始解锁', first, '开始解锁'), '开始解锁')
  // Up to this point no padlock may have received a frame that opens it; unlocking comes after the
  // leader's confirmation.
  expect(Array.from(padlocks.values()).filter(({ openFrames }) => openFrames)).toEqual([])
  await finish(await go(LEADER, '可解锁确认'), '可解锁确认')

  for (const { kind, actor, points } of halves) {
    const page = await go(actor, `${kind}解锁`)
    for (const point of points) {
      await expectButtons(page)
      await unlockPoint(page, point, padlocks.get(point)!)
    }
    await finish(page, '锁定点确认已解锁')
  }
  // One frame for each padlock: every lock was opened, and none was sent the command twice.
  for (const { isOpen, openFrames } of padlocks.values()) expect([isOpen, openFrames]).toEqual([true, 1])

  await finish(await step('提交还牌', LEADER, '提交还牌'), '提交还牌')
  const operator = await step('同意还牌', OPERATOR, '同意还牌')
  await finish(operator, '同意还牌')
  await expect(card(operator, '设备编号')).toContainText('已完结')
  // The numbers follow the buttons: 2 允许上锁, 4 已上锁确认, 5 同意挂牌, 6 for each 开始解锁, 7 可解锁确认, 9 提交还牌, 10
  // 同意还牌. The 6 occurs three times, for two workers and the repeat after the rejection. Locking
  // and unlocking the points add nothing to this list.
  expect(
    sent
      .to('energyLock/updateStatus')
      .map(({ recordStatus }) => recordStatus)
      .join(),
  ).toBe('2,4,5,6,6,6,7,9,10')
  await tab(operator, '操作记录')
  // Eleven points and the heading make twelve rows.
  await expect(top(operator).getByRole('region', { name: '锁定点记录列表' }).getByRole('row')).toHaveCount(12)
  await expect(top(operator).getByRole('region', { name: '人员变动列表' })).toContainText('夜班接手')
})

test('a step is not sent while its record cannot be read, and one without an answer is looked up', async ({ app }) => {
  const sent = new Sent()
  const { id } = await recordOf(app, '净环水泵')
  const page = await phone(app, sent, OPERATOR, `agreePlaceBrandDetails?id=${id}`)
  await expectButtons(page, '同意挂牌')

  // The record is read again before a step is sent. If that fails, the buttons must go and no
  // request may leave, since the step may no longer be due.
  app.sandbox.injectFault('GET /el/devicePlaqueRelation/list', 'lost')
  await tap(page, '同意挂牌')
  await expect(top(page).getByRole('alert')).toContainText('刷新失败')
  await expectButtons(page)
  expect(sent.all).toEqual([])

  await tap(page, /重试/)
  app.sandbox.injectFault('POST /el/energyLock/updateStatus', 'lost')
  await tap(page, '同意挂牌')
  await said(page, '未提交成功')
  // Here the app gets no usable answer, but finds by looking the record up that the step was
  // taken, and goes on to the overview. The two requests counted below are the lost one and this
  // one.
  app.sandbox.injectFault('POST /el/energyLock/updateStatus', 'gateway')
  await tap(page, '同意挂牌')
  await at(page, OVERVIEW)
  expect(sent.all).toHaveLength(2)
  expect((await recordOf(app, '净环水泵')).startUnlockUser).toBeNull()
})

test('an order gets one record, in spite of a lost answer, a changed form and a stale second phone', async ({
  app,
}) => {
  const sent = new Sent()
  const page = await phone(app, sent, LEADER, 'maintenanceTaskList')
  const stale = await phone(app, sent, '1003', 'maintenanceTaskList')
  for (const one of [page, stale]) {
    await card(one, '叶轮清灰').click()
    await top(one).getByRole('radio', { name: '无' }).click()
  }

  // the signal goes once the request is out, so the first look-up fails too
  await page.route(/addRecord$/, async (route) => {
    // `fetch` lets the sandbox store the record and `abort` then hides its answer, so the app
    // faces a request that was carried out without its knowing.
    await route.fetch()
    app.sandbox.injectFault('GET /el/energyLock/listMyCreatedTasks', 'lost')
    await route.abort()
  })
  await submit(page)
  await said(page, '不能确定是否已提交')
  // this back end leaves the order waiting, and the user comes back to it
  await changeResult(page, /queryByOrderNo/, (order) => ({ ...order, maintenanceStatus: '1' }))
  const address = page.url()
  await tap(page, '取消')
  await at(page, '/pages/el/maintenanceTaskList')
  await page.goto(address)
  // Filled in differently from the first time, with 电能 in place of 无. The record found for this
  // order has the earlier values, so the app must say that the later changes were not submitted.
  await top(page).getByRole('radio', { name: '电能' }).click()
  await pick(page, '作 业 人', '赵海涛')
  await submit(page)
  await expect(page.getByRole('alertdialog')).toContainText('之后所做的修改没有提交')
  await answer(page)
  await at(page, OVERVIEW)
  await expect(card(page, '2号助燃风机')).toContainText('允许上锁确认')

  await tab(stale, '检修信息')
  await submit(stale)
  await said(stale, '任务状态已变化')
  // Both phones write to `sent`, so a single entry also proves that the stale one sent nothing.
  expect(sent.all).toHaveLength(1)
})

test('a change of crew builds on the crew as it is now, and a scanned record inherits no pick', async ({ app }) => {
  const sent = new Sent()
  const [one, other] = [await recordOf(app, '净环水泵'), await recordOf(app, '摆动溜嘴')]
  const addTo = (mainId: string, newPerson: string, newPersonName: string) =>
    ask(app, LEADER, 'personChangeRecord/addRecord', {
      mainId,
      addPerson: '-',
      changeReason: '-',
      newPerson,
      newPersonName,
    })
  // This 王磊 is 9001, while the one picked below is 1024. A name alone cannot tell them apart, so
  // the app has to ask.
  await addTo(one.id, '1005,9001', '赵海涛,王磊')

  const page = await phone(app, sent, LEADER, `shiftChangeDetails?id=${one.id}`)
  await pick(page, '增加作业人', '王磊', '张敏')
  await expect(page.getByRole('alertdialog')).toContainText('王磊（1024）与现有作业人同名')
  await answer(page)
  await expect(card(page, '工单信息')).toContainText('赵海涛,王磊,张敏')

  await holdUp(page, JSON.stringify({ type: 'energyLock', key: other.id }))
  await tap(page, '扫一扫')
  await expect(card(page, '工单信息')).toContainText('摆动溜嘴')
  // The crew picked for the first record must be gone after the scan, so submitting has to
  // complain about an empty field.
  await submit(page)
  await expect(row(page, '增加作业人')).toContainText('请选择增加作业人！')

  await pick(page, '增加作业人', '张敏')
  await write(page, '变动原因', '换班')
  // The crew grows and the record moves on while the form is open. The request must therefore join
  // the picked 1023 to the present 1005,1007,1025 and carry the present status.
  await addTo(other.id, '1005,1007,1025', '赵海涛,何志强,李强')
  await steps(app, other.id, LEADER)
  await submit(page)
  await at(page, OVERVIEW)
  expect(sent.all).toMatchObject([{ body: { mainId: other.id, recordStatus: '5', newPerson: '1005,1007,1025,1023' } }])
})

test('a newcomer whom a moved record did not take is not shown as one of its crew', async ({ app }) => {
  const sent = new Sent()
  const { id } = await recordOf(app, '净环水泵')
  const page = await phone(app, sent, LEADER, `shiftChangeDetails?id=${id}`)
  await pick(page, '增加作业人', '张敏')
  await write(page, '变动原因', '换班')
  await expect(card(page, '工单信息')).toContainText('张敏')
  // The record passes the last step at which this change is possible while the form is open. The
  // app must notice before sending, then show the record's real crew without 张敏.
  await steps(app, id, OPERATOR, ...WORKERS)
  await submit(page)
  await said(page, '工单状态已变化')
  await expect(card(page, '工单信息')).toContainText('可解锁确认')
  await expect(top(page)).not.toContainText('张敏')
  expect(sent.all).toEqual([])
})

test('the hub counts for its desk and its user, scans, and the board lists what a tile counts', async ({ app }) => {
  const page = await app.open(HUB, ELECTRICIAN)
  await expect(tile(page, '电能上锁')).toContainText('1')
  await expect(tile(page, '机械能上锁')).not.toContainText('1')
  await expect(tile(page, '开始解锁')).toContainText('8')
  await tap(page, /^挂牌点/)
  await page.getByRole('option', { name: '2号高炉' }).click()
  await expect(tile(page, '开始解锁')).toContainText('7')

  await holdUp(page, '{"type":"signIn","key":"1"}')
  await tap(page, '扫一扫')
  await said(page, '无效的二维码')
  const { id } = await recordOf(app, '泥炮')
  await holdUp(page, `{"type":"energyLock","key":${id}}`)
  await tap(page, '扫一扫')
  await at(page, '/pages/el/agreeRecyclingBrandDetails')
  // Scanning only opens the page of the step that is due. The status is still 10, so 同意还牌 has not
  // been carried out by it.
  expect(await statusOf(app, id)).toBe('10')
  await tap(page, '返回')

  await tile(page, '数据看板').first().click()
  // The same 7 that the tile showed for the chosen desk, and the list behind it must have as many
  // cards.
  await tap(page, /7\s*项\s*开始解锁/)
  await expect(card(page, '作业负责人')).toHaveCount(7)
  await tap(page, '当前环节')
  await page.getByRole('option', { name: '同意还牌' }).click()
  await expect(card(page, '作业负责人')).toHaveText([/泥炮/])
  // Choosing a step by hand replaces the count as the filter, so no count may remain pressed.
  await expect(top(page).getByRole('button', { pressed: true })).toHaveCount(0)

  await tap(page, '挂牌')
  await page.getByRole('option', { name: '试机' }).click()
  await tap(page, /1\s*项\s*试机完成/)
  await expect(card(page, '作业负责人')).toHaveText([/布料溜槽/])
  await card(page, '布料溜槽').click()
  await expect(card(page, '试机状态')).toContainText('试机完成')
  await tap(page, '返回')
  await tap(page, /申请试机/)
  await card(page, '软水循环泵').click()
  await at(page, '/pages/el/trialRun/trialRunApplicationDetails')
})
