/*
 * Checks the reminders, warnings and questions that pages give about padlocks left open, points
 * shared with other orders, and people who join late. The facts change behind an open page, either
 * through `ask`, which acts for a user without a phone, or through `changeResult`, which rewrites
 * an answer. Coming to the foreground, a reload or the next tap then has to bring the change to
 * light. `toQuestion` builds on `toTrialUnlock`, so the tests on newcomers begin with a confirmed
 * trial run and a connected padlock.
 */
import { changeResult, expect, test, top, type App } from '../support/app'
import { answer, at, card, said, signIn, tap } from '../support/form'
import { addEvidence, ask, ELECTRICIAN, expectButtons, finish, freePadlock, LEADER } from '../support/lockout'
import { lockOut, openSheet, phone, POINT, readyToLock, recordOf, Sent } from '../support/lockout'
import { sheet, steps, submitSheet, submitUnread, unlockPoint, WORKERS } from '../support/lockout'
import { connectTo, lockWith, openWithBluetooth, padlockOf, panel, unlock } from '../support/padlocks'
import { tapNotification, toForeground } from '../support/phone'

/** What people rely on that others have done: an opened padlock, a shared point. */

const [WORKER, LATE] = WORKERS

/** The leader adds 何志强 to the crew of 赵海涛. */
const joinLate = (app: App, mainId: string) =>
  ask(app, LEADER, 'personChangeRecord/addRecord', {
    mainId,
    addPerson: LATE,
    changeReason: '-',
    newPerson: `${WORKER},${LATE}`,
    newPersonName: '赵海涛,何志强',
  })

test('a padlock that is left open is kept in sight until it was read as shut, or its opening is noted', async ({
  app,
}) => {
  const sent = new Sent()
  const padlock = freePadlock(app)
  const id = await readyToLock(app, 0)
  await lockOut(app, sent, id, padlock)
  await steps(app, id, WORKER, LEADER)
  const address = `/pages/el/electricalEnergyUnlockDetails?id=${id}`
  const page = await openWithBluetooth(app, address, ELECTRICIAN, { phone: 'android' })
  // Filtered by its text, so that other alerts at the top of the page are not counted as the
  // reminder.
  const reminder = top(page).getByRole('alert').filter({ hasText: '没有提交解锁' })

  async function open() {
    await openSheet(page, POINT)
    await tap(sheet(page), '打开蓝牙锁')
    await unlock(page, padlock)
  }

  await open()
  // As long as the sheet of the opened padlock is on the screen, the reminder would be noise and
  // stays away.
  await expect(reminder).toHaveCount(0)
  // The notification leads to a page that is already open with unsaved entries, so it has to ask
  // before it discards them.
  await tapNotification(page)
  await answer(page, '继续填写')
  await expect(sheet(page)).toBeVisible()
  // Without a session, the next request from the sheet ends at the login page. The sheet is lost
  // without anybody having cancelled it, and the reminder has to take its place after signing in.
  app.sandbox.endAllSessions()
  await tap(sheet(page), '使用我的签名')
  await at(page, '/pages/login/login')
  await signIn(page, ELECTRICIAN)
  await at(page, '/pages/el/electricalEnergyUnlockDetails')
  await expect(reminder).toContainText(POINT)

  // whoever uses the phone next sees it too
  await page.goto(`${app.origin}/#/pages/common/exit`)
  await tap(page, '返回登录')
  await signIn(page, LEADER)
  await at(page, '/pages/index/index')
  // and so does whoever starts the app anew
  await page.reload()
  await page.goto(`${app.origin}/#/pages/energyLocking/energyLocking`)
  await tap(reminder, '确认已锁上')
  await connectTo(page, padlock)
  // The padlock is still open, so the reminder cannot be dismissed by merely claiming otherwise.
  // The confirmation appears once the padlock reads as shut.
  await expect(panel(page).getByRole('button', { name: '上锁确认' })).toBeHidden()
  padlock.shut()
  await tap(panel(page), '上锁确认')
  await expect(reminder).toHaveCount(0)

  // The second way to end a reminder: the padlock remains open, and the unlock is noted by
  // somebody else.
  const colleague = await phone(app, sent, ELECTRICIAN, `electricalEnergyUnlockDetails?id=${id}`)
  await openSheet(colleague, POINT)
  await tap(sheet(colleague), '打开蓝牙锁')
  await unlock(colleague, padlock)
  await tap(sheet(colleague), '取消')
  await answer(colleague, '离开')
  const left = top(colleague).getByRole('alert')
  await expect(left).toContainText(POINT)
  const [point] = (await ask(app, '1026', `energyLockDtl/list?mainId=${id}`)).records
  const proof = { unlockTime: '2026-12-26 09:00:00', unlockPhoto: '/b.jpg', unlockSign: '/s.png' }
  // The noted point is the stored record with the proof laid over it, so its id and padlock name
  // stay as they were.
  await ask(app, '1026', 'energyLockDtl/listingUnlock', { ...point, ...proof })
  // The page hears of the colleague's entry only when it asks again, which it does on coming to
  // the foreground.
  await toForeground(colleague)
  await expect(left).toHaveCount(0)
})

test('whoever finds his unlock noted by a colleague is neither told to lock again nor reminded', async ({ app }) => {
  const sent = new Sent()
  const padlock = freePadlock(app)
  const id = await readyToLock(app, 0)
  await lockOut(app, sent, id, padlock)
  await steps(app, id, WORKER, LEADER)
  // Starts on another page, so the rewriting is in place before the unlock page loads its points
  // for the first time.
  const page = await phone(app, sent, ELECTRICIAN, 'myTasks')
  // Turns `lockStatus` from text into a number, '2' into 2 for example. The page has to recognise
  // the colleague's unlock whichever of the two it receives.
  await changeResult(page, /listByEquipmentAndEnergyIds/, (points) =>
    points.map((point: { lockStatus: string }) => ({ ...point, lockStatus: Number(point.lockStatus) })),
  )
  await page.goto(`${app.origin}/#/pages/el/electricalEnergyUnlockDetails?id=${id}`)
  await openSheet(page, POINT)
  await tap(sheet(page), '打开蓝牙锁')
  await unlock(page, padlock)
  await addEvidence(page)

  // The colleague notes the unlock after this phone has opened the padlock and before it submits.
  const [point] = (await ask(app, '1026', `energyLockDtl/list?mainId=${id}`)).records
  const proof = { unlockTime: '2026-12-26 09:00:00', unlockPhoto: '/b.jpg', unlockSign: '/s.png' }
  await ask(app, '1026', 'energyLockDtl/listingUnlock', { ...point, ...proof })
  await tap(sheet(page), '提交')
  // The plain message about a changed order is expected here. A demand to shut the padlock again
  // would be wrong, since the point has been properly unlocked.
  await said(page, '工单状态已变化')
  await tap(sheet(page), '取消')
  await answer(page, '离开')
  await expect(sheet(page)).toBeHidden()
  // The opening is on record, though under another user, so nothing is left to remind of.
  await expect(top(page).getByRole('alert')).toHaveCount(0)
})

test("an order locks on another's padlock only if it was seen shut, and learns that a trial run has opened it", async ({
  app,
}) => {
  const sent = new Sent()
  const padlock = freePadlock(app)
  const [first, second] = [await readyToLock(app, 0), await readyToLock(app, 1)]
  await lockOut(app, sent, first, padlock)

  const secondIn = await phone(app, sent, ELECTRICIAN, `electricalEnergyDetails?id=${second}`)
  await openSheet(secondIn, POINT)
  await addEvidence(secondIn)
  // This phone has not read the padlock, so the submit asks whether it was seen shut. Answering
  // 还没看 keeps the sheet, and the only listing remains that of the first order.
  await tap(sheet(secondIn), '提交')
  await answer(secondIn, '还没看')
  await expect(sheet(secondIn)).toBeVisible()
  expect(sent.to('energyLockDtl/listingLock')).toHaveLength(1)
  await submitUnread(secondIn)
  await finish(secondIn, '锁定点确认已上锁')
  const overview = await phone(app, sent, WORKER, `checkTheListing?id=${second}`)
  // Waits for the point to be shown first. Otherwise the absence of an alert could be found on a
  // page that has not loaded yet.
  await expect(card(overview, POINT)).toBeVisible()
  await expect(top(overview).getByRole('alert')).toHaveCount(0)

  await ask(app, LEADER, 'energyLockTestRun/addRecord', { id: first })
  const [run] = (await ask(app, LEADER, `energyLockTestRun/queryList?mainId=${first}`)).records
  // The address needs both keys: `id` is the order and `mainId` the trial run that belongs to it.
  const keys = `id=${first}&mainId=${run.id}`
  const leader = await phone(app, sent, LEADER, `trialRun/trialRunConfirmDetails?${keys}`)
  await expect(top(leader).getByRole('alert')).toContainText('其他工单的人也都离开了设备')
  // The run starts and a newcomer joins while the leader's page is open. He has to see the new
  // warning before he confirms.
  await ask(app, WORKER, 'energyLockTestRun/updateStatus', { id: run.id })
  await joinLate(app, first)
  await toForeground(leader)
  await expect(top(leader).getByRole('alert')).toContainText('何志强是申请试机后才加入的')
  // he has read both, and his step has added nothing
  await tap(leader, '试机确认')
  await said(leader, '更新状态成功')
  const electrician = await phone(app, sent, ELECTRICIAN, `trialRun/trialRunUnlockElectricalDetails?${keys}`)
  await expect(top(electrician).getByRole('alert')).toContainText(`“${POINT}”还有其他工单锁着`)
  await unlockPoint(electrician, POINT, padlock)

  // The overview belongs to the second order, which has done nothing itself. It has to learn from
  // the shared point that its protection is gone.
  await toForeground(overview)
  await expect(top(overview).getByRole('alert')).toContainText(`其他工单打开了“${POINT}”的锁`)
  padlock.shut()
  const [point] = (await ask(app, LEADER, `energyLockDtl/list?mainId=${first}`)).records
  // The overview has no connection to the padlock. What it can see is this entry, so the warning
  // goes once the lock is noted again with `bluetoothStatus` '2'.
  await ask(app, ELECTRICIAN, 'energyLockDtl/trialLock', { ...point, bluetoothStatus: '2' })
  await toForeground(overview)
  await expect(top(overview).getByRole('alert')).toHaveCount(0)
})

/** The electrician's page of a trial run whose padlock is to be opened. `next` takes somebody's step in the run. */
async function toTrialUnlock(app: App) {
  // Takes the order through locking, application, start and confirmation, the last three without
  // phones. The steps of the run must come from the worker first and then the leader.
  const padlock = freePadlock(app)
  const id = await readyToLock(app, 0)
  await lockOut(app, new Sent(), id, padlock)
  await ask(app, LEADER, 'energyLockTestRun/addRecord', { id })
  const [run] = (await ask(app, LEADER, `energyLockTestRun/queryList?mainId=${id}`)).records
  const next = (username: string) => ask(app, username, 'energyLockTestRun/updateStatus', { id: run.id })
  await next(WORKER)
  await next(LEADER)
  const address = `trialRun/trialRunUnlockElectricalDetails?id=${id}&mainId=${run.id}`
  const page = await phone(app, new Sent(), ELECTRICIAN, address)
  await expectButtons(page)
  // Nothing is warned of at the outset, so an alert in a test that builds on this comes from what
  // that test has changed.
  await expect(top(page).getByRole('alert')).toHaveCount(0)
  return { page, padlock, id, next }
}

/** The same, with the padlock connected, and a newcomer whom the page does not show. */
async function toQuestion(app: App) {
  const { page, padlock, ...run } = await toTrialUnlock(app)
  // He joins after the page has loaded, and nothing refreshes the page in between. That is what
  // makes him unknown to it.
  await joinLate(app, run.id)
  await openSheet(page, POINT)
  await tap(sheet(page), '打开蓝牙锁')
  await connectTo(page, padlock)
  // The locator asks for an enabled button, so a click through it waits until the connected
  // padlock can be opened.
  return { page, padlock, ...run, open: panel(page).getByRole('button', { name: '4. 开锁', disabled: false }) }
}

test('whoever joins during a trial run is asked about until that is confirmed, and named to everybody until the padlock is shut', async ({
  app,
}) => {
  const { page, padlock, open, id, next } = await toQuestion(app)
  // The page does not show the newcomer yet, so the question can only appear if the crew is looked
  // up again on the tap.
  await open.click()
  await expect(page.getByRole('alertdialog')).toContainText('何志强')
  await answer(page, '先不开锁')
  // from now on the page shows him too, but that confirms nothing
  await page.reload()
  await expect(top(page).getByRole('alert')).toContainText('何志强')
  await openSheet(page, POINT)
  await tap(sheet(page), '打开蓝牙锁')
  await connectTo(page, padlock)
  await open.click()
  await expect(page.getByRole('alertdialog')).toContainText('何志强')
  // Two questions have been put and none confirmed, so no opening may have reached the padlock.
  expect(padlock.openFrames).toBe(0)
  await answer(page, '已确认，开锁')
  await tap(panel(page), '解锁确认')
  await addEvidence(page)
  await submitSheet(page)
  await finish(page, '试机已解锁确认', '/pages/el/dataBoard')

  // The newcomer gets the warning on his own page too, although he has had no part in the run.
  const newcomer = await phone(app, new Sent(), LATE, `startUnlockDetails?id=${id}`)
  const warning = top(newcomer).getByRole('alert')
  await expect(warning).toContainText('何志强')
  await next(LEADER)
  const [point] = (await ask(app, LEADER, `energyLockDtl/list?mainId=${id}`)).records
  // Noting the lock is not enough to end the warning. It disappears after the electrician has also
  // taken the closing step of the run, when 开始解锁 is offered again.
  await ask(app, ELECTRICIAN, 'energyLockDtl/trialLock', { ...point, bluetoothStatus: '2' })
  await toForeground(newcomer)
  await expect(warning).toContainText('何志强')
  await next(ELECTRICIAN)
  await toForeground(newcomer)
  await expectButtons(newcomer, '开始解锁')
  await expect(warning).toHaveCount(0)
})

test('quick taps on one spot open no padlock past the question about a newcomer', async ({ app }) => {
  const { page, padlock, open } = await toQuestion(app)
  await page.setViewportSize({ width: 360, height: 800 })
  // Measured once, before the first tap. The later taps hit the same spot even if a dialog has
  // meanwhile put a button of its own there.
  const { x, y, width, height } = (await open.boundingBox())!
  for (let nth = 0; nth < 3; nth++) {
    // Taps bare coordinates. A tap through a locator would wait for its own button and could not
    // land on whatever has appeared above it.
    await page.touchscreen.tap(x + width / 2, y + height / 2)
    await page.waitForTimeout(300)
  }
  // Whether the question is still open or has been declined does not matter. Either is fine as
  // long as the padlock has received no opening.
  await expect(open.or(page.getByRole('alertdialog'))).toBeVisible()
  expect(padlock.openFrames).toBe(0)
})

test('whoever comes back from a newcomer learns that the padlock has fallen asleep meanwhile', async ({ app }) => {
  const { page, padlock, open } = await toQuestion(app)
  await open.click()
  await expect(page.getByRole('alertdialog')).toContainText('何志强')
  // The connection breaks while the question covers the panel. Waiting for the panel to notice
  // makes sure that the answer comes after the break.
  padlock.fallAsleep()
  await expect(panel(page)).toContainText('连接已断开')
  await answer(page, '已确认，开锁')
  await said(page, '断开')
})

test('whoever opens a shared padlock is asked anew when one more order has locked it', async ({ app }) => {
  const { page, padlock } = await toTrialUnlock(app)
  // The rewriting function reads this variable at each answer, so raising it to 2 later changes
  // what the next request returns without setting up anything new.
  let relTaskNumber = 1
  await changeResult(page, /listByEquipmentAndEnergyIds/, ([point]) => [{ ...point, relTaskNumber }])
  await toForeground(page)
  await expect(top(page).getByRole('alert')).toContainText(`“${POINT}”还有其他工单锁着`)
  // The electrician has read the warning when one other order held the point. With a second one
  // that knowledge is outdated, so the opening must ask although the warning was already on the
  // page.
  relTaskNumber = 2
  await openSheet(page, POINT)
  await tap(sheet(page), '打开蓝牙锁')
  await connectTo(page, padlock)
  await tap(panel(page), '4. 开锁')
  await expect(page.getByRole('alertdialog')).toContainText(POINT)
  expect(padlock.openFrames).toBe(0)
})

test('no question holds up the locking of a point whose loose padlock has to open first', async ({ app }) => {
  const padlock = freePadlock(app)
  // A loose padlock that is shut has to be opened before it can be hung on the point. This opening
  // endangers nobody.
  padlock.shut()
  const id = await readyToLock(app, 0, [POINT, '操作电源QF-13'])
  const page = await phone(app, new Sent(), ELECTRICIAN, `electricalEnergyDetails?id=${id}`)
  await openSheet(page, POINT)
  // another order's trial run opens the padlock of the other point
  await changeResult(page, /listByEquipmentAndEnergyIds/, ([point, other]) => [
    point,
    { ...other, lockStatus: '2', bluetoothStatus: '1' },
  ])
  await tap(sheet(page), '打开蓝牙锁')
  await connectTo(page, padlock)
  await tap(panel(page), '4. 开锁')
  // The button goes once the padlock is open, so waiting for that also makes the count below
  // reliable. A question would have kept both from happening.
  await expect(panel(page).getByRole('button', { name: '4. 开锁' })).toBeHidden()
  expect(padlock.openFrames).toBe(1)
})

test('whoever ends the unlocking for a trial run is told who has joined since its last padlock opened', async ({
  app,
}) => {
  const { page, padlock, id } = await toTrialUnlock(app)
  await unlockPoint(page, POINT, padlock)
  // He joins after the only padlock was opened, so the question at opening could not have named
  // him. The closing step is the last chance to do so.
  await joinLate(app, id)
  await tap(page, '试机已解锁确认')
  await expect(page.getByRole('alertdialog')).toContainText('何志强')
})

test("after a trial run, a point whose padlock has no name takes no other machine's", async ({ app }) => {
  const { id } = await recordOf(app, '喷煤给料机')
  const [run] = (await ask(app, LEADER, `energyLockTestRun/queryList?mainId=${id}`)).records
  const page = await phone(app, new Sent(), ELECTRICIAN, 'trialRun/trialRunLockList')
  // With every name gone, the page has nothing to compare the connected padlock with. That must
  // not make any padlock count as the right one.
  await changeResult(page, /listByEquipmentAndEnergyIds/, (points) =>
    points.map((point: object) => ({ ...point, bluetoothName: null })),
  )
  await page.goto(`${app.origin}/#/pages/el/trialRun/trialRunLockElectricalDetails?id=${id}&mainId=${run.id}`)
  await openSheet(page, '主电源开关')
  await tap(sheet(page), '打开蓝牙锁')
  const other = await recordOf(app, '净环水泵')
  const [hanging] = (await ask(app, LEADER, `energyLockDtl/list?mainId=${other.id}`)).records
  await connectTo(page, padlockOf(app, hanging.bluetoothName))
  await tap(panel(page), '上锁确认')
  // Another order holds this padlock, and that is reason enough to refuse it even without a name
  // to compare.
  await said(page, '该蓝牙锁已被其他工单使用，不可上锁操作')
  await tap(panel(page), '返回')
  await tap(sheet(page), '打开蓝牙锁')
  // A padlock that nobody uses is accepted, so the point can still be locked.
  await lockWith(page, freePadlock(app))
  await expect(sheet(page)).toContainText('已上锁')
})

test('an overview shows its record though the points or the open runs fail to load, and says so', async ({ app }) => {
  const { id } = await recordOf(app, '布料溜槽')
  const page = await phone(app, new Sent(), WORKER, 'myTasks')
  const retry = top(page).getByRole('button', { name: /^部分内容加载失败/ })
  // Each round lets one of the two side requests fail, while the record itself loads.
  for (const line of ['energyLockDtl/listByEquipmentAndEnergyIds', 'energyLockTestRun/queryList']) {
    app.sandbox.injectFault(`GET /el/${line}`, 'failed')
    await page.goto(`${app.origin}/#/pages/el/checkTheListing?id=${id}`)
    await expectButtons(page)
    // The fault applies to the first load only, so the retry succeeds, and the notice has to go
    // with it.
    await retry.click()
    await expect(retry).toHaveCount(0)
    await expect(card(page, '主电源开关')).toBeVisible()
    // The next round goes to the same address again. Leaving the page first makes it load anew and
    // meet the next fault.
    await page.goto(`${app.origin}/#/pages/el/myTasks`)
  }
})
