/*
 * Plays lockout orders through several phones at once against one app, and checks both what each
 * page shows and which requests the phones sent. A test makes a `Sent` recorder, brings its order
 * to a given state with `readyToLock` and then `lockOut`, `steps` or `ask`, and opens pages for
 * the people involved. Stale pages are opened before the step that outdates them, so the order of
 * those lines is part of the scenario. Where a padlock must stay shut, its own `openFrames` is
 * checked beside the message, because a refusal on the screen alone would not prove it.
 */
import type { Route } from '@playwright/test'
import { expect, test, top, type Page } from '../support/app'
import { answer, card, said, tab, tap } from '../support/form'
import { addEvidence, ask, ELECTRICIAN, expectButtons, finish, freePadlock, LEADER } from '../support/lockout'
import { lockOut, openSheet, OPERATOR, phone, POINT, pointRow, readyToLock, recordOf, Sent } from '../support/lockout'
import { sheet, statusOf, steps, submitSheet, submitUnread, unlockPoint, WORKERS } from '../support/lockout'
import { connectTo, lockWith, padlockOf, padlockRow, panel, unlock, type Padlock } from '../support/padlocks'

/**
 * What a page says when its tap rests on a state that another phone has changed meanwhile.
 */
const CHANGED = '工单状态已变化'
const RUN_OVERVIEW = '/pages/el/trialRun/trialRunDetails'
const [WORKER] = WORKERS

/** In the open sheet: connects and asks for the padlock to be opened. */
async function tryToOpen(page: Page, padlock: Padlock) {
  // The sheet must be open on the point already. The outcome is left to the caller: one call
  // expects the padlock to open, the others a refusal.
  await tap(sheet(page), '打开蓝牙锁')
  await connectTo(page, padlock)
  // Returns right after the tap, so a caller that expects an opening has to wait for it, as
  // `expect.poll` does below.
  await tap(padlockRow(page, padlock), '4. 开锁')
}

/** Others are in range, and hang on other machines. */
const expectNoOther = (page: Page, { name }: Padlock) =>
  expect(panel(page).getByRole('article').getByRole('heading')).toHaveText([name])

test('a trial run moves once for a lost answer and a stale phone, and opens nothing after its end', async ({ app }) => {
  // One recorder for all phones of the test, so the counts at the end cover the stale pages too.
  const sent = new Sent()
  const padlock = freePadlock(app)
  const id = await readyToLock(app, 0)
  await lockOut(app, sent, id, padlock)
  // Opened before the trial run is applied for. The page goes on offering 开始解锁 although the run
  // then blocks that step.
  const staleWorker = await phone(app, sent, WORKER, `startUnlockDetails?id=${id}`)
  await expectButtons(staleWorker, '开始解锁')

  // Enters the order the way each person would, through the list of his step: `from('Start',
  // WORKER)` goes to `trialRun/trialRunStartList` and taps the card of the machine. `kind` picks
  // an energy tab and is passed for the Unlock and Lock lists only.
  async function from(list: string, username: string, kind?: string) {
    const page = await phone(app, sent, username, `trialRun/trialRun${list}List`)
    if (kind) await tab(page, kind)
    await card(page, '除尘风机').click()
    return page
  }

  await finish(await from('Application', LEADER), '申请试机')
  await tap(staleWorker, '开始解锁')
  await said(staleWorker, CHANGED)
  await finish(await from('Start', WORKER), '试机开始', RUN_OVERVIEW)
  await finish(await from('Confirm', LEADER), '试机确认', RUN_OVERVIEW)

  // Two pages that are used again only after the run has ended. One stays at the row and the other
  // already has its sheet open, because the refusal has to come at a different point in each: on
  // opening the sheet, or on opening the padlock.
  const [staleRow, staleSheet] = [await from('Unlock', '1026', '电能'), await from('Unlock', '1026', '电能')]
  await expect(pointRow(staleRow, POINT).getByRole('button')).toHaveText('解锁')
  await openSheet(staleSheet, POINT)
  const electrician = await from('Unlock', ELECTRICIAN, '电能')
  await unlockPoint(electrician, POINT, padlock)
  await finish(electrician, '试机已解锁确认', '/pages/el/dataBoard')
  await expect(top(electrician).getByRole('heading', { level: 1 })).toHaveText('试机数据看板')

  const [leader, staleLeader] = [await from('Completed', LEADER), await from('Completed', LEADER)]
  // Waits until the second page has loaded the old state. Without this it might load after the
  // completion and would not be stale at all.
  await expectButtons(staleLeader, '试机完成')
  // The answer to the completion is lost, yet `finish` must still reach the overview. The count of
  // three below leaves no room for a repeated request, nor for one from the stale leader.
  app.sandbox.injectFault('POST /el/energyLockTestRun/updateStatus', 'noResponse')
  await finish(leader, '试机完成', RUN_OVERVIEW)
  await tap(staleLeader, '试机完成')
  await said(staleLeader, CHANGED)
  // Called without names, this expects that the page offers no step any more.
  await expectButtons(staleLeader)
  // start, confirmation, completion
  expect(sent.to('energyLockTestRun/updateStatus')).toHaveLength(3)

  const again = await from('Lock', ELECTRICIAN, '电能')
  await openSheet(again, POINT)
  await tap(sheet(again), '打开蓝牙锁')
  await connectTo(again, padlock)
  await expectNoOther(again, padlock)
  // The padlock was still open when it was connected. Shutting it now checks that the open panel
  // notices the change by itself and only then offers the confirmation.
  padlock.shut()
  await expect(panel(again).getByRole('button', { name: '上锁确认' })).toBeVisible()
  await expect(panel(again).getByRole('button', { name: '4. 开锁' })).toBeHidden()
  await tap(panel(again), '上锁确认')
  await addEvidence(again)
  await submitSheet(again)
  await finish(again, '试机已上锁确认', RUN_OVERVIEW)
  await expect(card(again, '试机状态')).toContainText('已完结')
  // `toMatchObject` also compares the length of an array, so this allows exactly one `trialLock`
  // request with exactly one point.
  expect(sent.to('energyLockTestRun/trialLock')).toMatchObject([
    { mainId: id, processType: '2', lockPointType: '2', energyList: [{ energyName: POINT, lockStatus: '2' }] },
  ])

  // the crew is back in the machine
  await pointRow(staleRow, POINT).getByRole('button').click()
  // This page learns of the change on the tap itself, and then takes the button off the row.
  await said(staleRow, CHANGED)
  await expect(pointRow(staleRow, POINT).getByRole('button')).toHaveCount(0)
  // The sheet was opened while the run allowed it, so this phone still gets as far as connecting.
  // The check has to be made again at the moment of opening.
  await tryToOpen(staleSheet, padlock)
  await said(staleSheet, CHANGED)
  await expectNoOther(staleSheet, padlock)
  // The one opening is the electrician's during the run, and the padlock has been shut since. The
  // refused attempt just above would have made it two.
  expect([padlock.openFrames, padlock.isOpen]).toEqual([1, false])
  // The worker's refused 开始解锁 must not have sent a step of the order itself, as distinct from the
  // steps of the run.
  expect(sent.to('energyLock/updateStatus')).toEqual([])
})

test('of two orders that share a point only the last opens it, also from a stale page', async ({ app }) => {
  const sent = new Sent()
  const padlock = freePadlock(app)
  // The two orders are for different machines but both contain `POINT`, which makes it a shared
  // point.
  const [first, second] = [await readyToLock(app, 0), await readyToLock(app, 1)]
  await lockOut(app, sent, first, padlock)
  await steps(app, first, WORKER, LEADER)
  // The first order may unlock from here on. Its sheet is opened before the second order locks the
  // point, so the page still believes that nobody else depends on the padlock.
  const firstOut = await phone(app, sent, ELECTRICIAN, `electricalEnergyUnlockDetails?id=${first}`)
  await openSheet(firstOut, POINT)

  // the second order takes over the padlock that hangs there
  const secondIn = await phone(app, sent, ELECTRICIAN, `electricalEnergyDetails?id=${second}`)
  // The count is of the other orders on the point, here the first one.
  await expect(pointRow(secondIn, POINT)).toContainText('关联数量 1')
  await openSheet(secondIn, POINT)
  await addEvidence(secondIn)
  await submitUnread(secondIn)
  // Entry 0 is the first order's listing, made in `lockOut`. Entry 1 is the second's, and it names
  // the same padlock although this phone has never connected to it.
  expect(sent.to('energyLockDtl/listingLock')[1]).toMatchObject({ bluetoothName: padlock.name, bluetoothStatus: '2' })
  await finish(secondIn, '锁定点确认已上锁')

  await tryToOpen(firstOut, padlock)
  await said(firstOut, '该蓝牙锁已被其他工单使用，不可开锁操作')
  await expectNoOther(firstOut, padlock)
  // once both are unlocking, the back end calls the padlock free: only the count of the others holds it shut
  await steps(app, second, LEADER, OPERATOR, WORKER, LEADER)
  // The padlock is still connected from the attempt before, so only the last tap is repeated. The
  // message differs now, since the reason is no longer a padlock in use but a count that has
  // changed.
  await tap(padlockRow(firstOut, padlock), '4. 开锁')
  await said(firstOut, CHANGED)
  expect(padlock.openFrames).toBe(0)
  // Back out of the panel and then the sheet, to see that the row itself now shows the point as
  // held by another order.
  await tap(panel(firstOut), '返回')
  await tap(sheet(firstOut), '取消')
  await expect(pointRow(firstOut, POINT)).toContainText('其他工单关联未解锁')

  const secondOut = await phone(app, sent, ELECTRICIAN, `electricalEnergyUnlockDetails?id=${second}`)
  // This page must load while the first order still holds the point. That is why it already offers
  // the final step with the padlock unopened.
  await expectButtons(secondOut, '锁定点确认已解锁')
  // The first order leaves without opening anything, since the second one still relies on the
  // padlock.
  await finish(firstOut, '锁定点确认已解锁')
  // the second is the last now, and must not leave the padlock hanging
  await tap(secondOut, '锁定点确认已解锁')
  await said(secondOut, CHANGED)
  await unlockPoint(secondOut, POINT, padlock)
  await finish(secondOut, '锁定点确认已解锁')
  // One record for each order, in the order they left. A record from the second order's refused
  // tap would show up here as a third entry.
  expect(sent.to('energyLockOperation/addUnlockRecord').map(({ mainId }) => mainId)).toEqual([first, second])
  expect([padlock.openFrames, await statusOf(app, second)]).toEqual([1, '9'])
})

test('whoever has opened a padlock that another order has come to rely on is told to shut it again', async ({
  app,
}) => {
  const sent = new Sent()
  const padlock = freePadlock(app)
  const [first, second] = [await readyToLock(app, 0), await readyToLock(app, 1)]
  await lockOut(app, sent, first, padlock)
  await steps(app, first, WORKER, LEADER)
  const page = await phone(app, sent, ELECTRICIAN, `electricalEnergyUnlockDetails?id=${first}`)
  await openSheet(page, POINT)
  await tap(sheet(page), '打开蓝牙锁')
  // The padlock is open from here on, and nothing has been submitted yet. The second order comes
  // in during just this gap.
  await unlock(page, padlock)
  await addEvidence(page)

  const [shared] = (await ask(app, '1026', `energyLockDtl/list?mainId=${second}`)).records
  // Replays the first order's own listing with only the `id` exchanged, so the second order now
  // hangs on the same padlock without needing a phone.
  await ask(app, '1026', 'energyLockDtl/listingLock', { ...sent.to('energyLockDtl/listingLock')[0], id: shared.id })
  await tap(sheet(page), '提交')
  await expect(page.getByRole('alertdialog')).toContainText('请立即重新锁上蓝牙锁')
  // The unlock must not be noted, or the record would call a point free on which the second order
  // has just locked.
  expect(sent.to('energyLockDtl/listingUnlock')).toEqual([])
})

test('an order that comes later neither opens the padlock on a shared point, nor takes it for shut once read open', async ({
  app,
}) => {
  const sent = new Sent()
  const padlock = freePadlock(app)
  const [first, second] = [await readyToLock(app, 0), await readyToLock(app, 1)]
  await lockOut(app, sent, first, padlock)
  // from here on the back end calls the padlock free
  await steps(app, first, WORKER, LEADER)
  const comer = await phone(app, sent, '1026', `electricalEnergyDetails?id=${second}`)
  await openSheet(comer, POINT)
  await tryToOpen(comer, padlock)
  await said(comer, '该蓝牙锁已被其他工单使用，不可开锁操作')
  expect(padlock.openFrames).toBe(0)
  await tap(panel(comer), '返回')
  // Opening was refused, but connecting has read the padlock as shut, and that reading stands.
  await expect(sheet(comer)).toContainText('已上锁')

  // the first order opens it, and has not submitted yet
  const leaver = await phone(app, sent, ELECTRICIAN, `electricalEnergyUnlockDetails?id=${first}`)
  await openSheet(leaver, POINT)
  await tap(sheet(leaver), '打开蓝牙锁')
  await unlock(leaver, padlock)
  // The same phone connects once more, now that the padlock is open. The new reading has to
  // replace the earlier one, so the submit is turned down.
  await tap(sheet(comer), '打开蓝牙锁')
  await connectTo(comer, padlock)
  await tap(panel(comer), '返回')
  await tap(sheet(comer), '提交')
  await expect(sheet(comer)).toContainText('请进行蓝牙锁操作!')
  await tap(sheet(comer), '取消')
  await openSheet(comer, POINT)
  await expect(sheet(comer)).not.toContainText('已上锁')
  // What was entered for a point outlives a reload, so the outdated reading could come back from
  // there. It must be gone after the reload as well as after closing the sheet.
  await comer.reload()
  await openSheet(comer, POINT)
  await expect(sheet(comer)).not.toContainText('已上锁')

  // the first order shuts it again, and this phone sees it
  await tap(sheet(comer), '打开蓝牙锁')
  // Shut before connecting, so that the first thing this connection reads is a shut padlock.
  padlock.shut()
  await connectTo(comer, padlock)
  await tap(panel(comer), '返回')
  await addEvidence(comer, { draws: true })
  await submitUnread(comer)
  expect(sent.to('energyLockDtl/listingLock')[1]).toMatchObject({ bluetoothName: padlock.name, bluetoothStatus: '2' })
})

test('a padlock that two phones have confirmed is noted for one point only', async ({ app }) => {
  const sent = new Sent()
  const padlock = freePadlock(app)
  const other = '加热器电源'
  const id = await readyToLock(app, 0, [POINT, other])
  const address = `electricalEnergyDetails?id=${id}`
  const slow = await phone(app, sent, ELECTRICIAN, address)
  const quick = await phone(app, sent, ELECTRICIAN, address)
  // Both phones lock the same padlock, each for another point of the same order, and neither has
  // submitted. So far each of them is right to take it for free.
  for (const page of [slow, quick]) {
    await openSheet(page, page === slow ? other : POINT)
    await tap(sheet(page), '打开蓝牙锁')
    await lockWith(page, padlock)
    await addEvidence(page)
  }

  // the quick one submits while the slow one's submit is reading the record
  const submitFirst = (route: Route) => submitSheet(quick).then(() => route.continue())
  // Once only, so that the later submit of the slow phone reads the record without being held up.
  await slow.route('**/energyLock/queryById*', submitFirst, { times: 1 })
  await tap(sheet(slow), '提交')
  await said(slow, '该蓝牙锁已被其他工单使用，不可上锁操作')
  // The refusal takes the padlock off the sheet but leaves photo and signature, so below only a
  // new padlock is needed before submitting.
  await expect(sheet(slow)).not.toContainText(padlock.name)
  await tap(sheet(slow), '打开蓝牙锁')
  await lockWith(slow, freePadlock(app, 1))
  await submitSheet(slow)
  // Exactly two listings are allowed. The slow phone's first submit must have stopped before
  // sending one.
  expect(sent.to('energyLockDtl/listingLock')).toMatchObject([
    { energyName: POINT, bluetoothName: padlock.name },
    { energyName: other, bluetoothName: freePadlock(app, 1).name },
  ])
})

test('a reading counts for one opening of one point, and the neighbour keeps his padlock', async ({ app }) => {
  const sent = new Sent()
  const padlock = freePadlock(app)
  const other = '加热器电源'
  const id = await readyToLock(app, 0, [POINT, other])
  const page = await phone(app, sent, ELECTRICIAN, `electricalEnergyDetails?id=${id}`)
  // A locator is evaluated anew at each use, so this one counts the photos of whichever sheet is
  // open at that moment.
  const photos = sheet(page).getByRole('button', { name: /^照片/ })

  // Looks at everything recorded rather than at one path, so a submission of any kind up to this
  // point would fail the test.
  async function expectNoSubmit() {
    await tap(sheet(page), '提交')
    await expect(sheet(page)).toContainText('请进行蓝牙锁操作!')
    expect(sent.all).toEqual([])
  }

  await openSheet(page, POINT)
  // The evidence comes first, so the padlock reading is the only thing lacking when the submit is
  // turned down.
  await addEvidence(page)
  await tap(sheet(page), '打开蓝牙锁')
  await lockWith(page, padlock)
  await expect(sheet(page)).toContainText('已上锁')
  // The padlock was read as shut and is now opened again from the same sheet, which has to cancel
  // that reading.
  await tryToOpen(page, padlock)
  await expect.poll(() => padlock.isOpen).toBe(true)
  await tap(panel(page), '返回')
  await expectNoSubmit()
  await tap(sheet(page), '取消')
  await answer(page, '继续填写')

  // Looks up a padlock that hangs on another machine, by the name noted for the first point of
  // that order.
  const { records } = await ask(app, LEADER, 'energyLock/queryList?equipment=净环水泵')
  const [hanging] = (await ask(app, LEADER, `energyLockDtl/list?mainId=${records[0].id}`)).records
  const neighbour = padlockOf(app, hanging.bluetoothName)
  await tryToOpen(page, neighbour)
  await said(page, '该蓝牙锁已被其他工单使用，不可开锁操作')
  // The neighbour's padlock is shut, so its state alone would permit the confirmation. It has to
  // be refused because it belongs to another order.
  await tap(panel(page), '上锁确认')
  await said(page, '该蓝牙锁已被其他工单使用，不可上锁操作')
  expect([neighbour.openFrames, neighbour.isOpen]).toEqual([0, false])
  await lockWith(page, padlock)

  // `lockWith` has just produced a valid reading again. After the reload the photo of `POINT` is
  // still there, but the reading is not, and the padlock has to be read once more. The other point
  // must have received neither photo nor signature.
  await page.reload()
  await openSheet(page, other)
  await expect(photos).toHaveCount(0)
  await expect(sheet(page).getByRole('button', { name: '点击签名' })).toBeVisible()
  await expectNoSubmit()
  await tap(sheet(page), '取消')
  await openSheet(page, POINT)
  await expect(photos).toHaveCount(1)
  await expectNoSubmit()

  await tap(sheet(page), '打开蓝牙锁')
  await lockWith(page, padlock)
  app.sandbox.injectFault('POST /el/energyLockDtl/listingLock', 'noResponse')
  await submitSheet(page)
  // A single entry in the whole record: the lost answer has not led to a second listing, and none
  // of the refused submits went out.
  expect(sent.all).toMatchObject([{ body: { energyName: POINT, bluetoothName: padlock.name } }])
})

test('a point without a padlock is noted with time, photo and signature alone', async ({ app }) => {
  const sent = new Sent()
  const id = await readyToLock(app, 0)
  // The worker may look at the page, but gets neither a step nor a button on the point.
  const stranger = await phone(app, sent, WORKER, `lockingPointLockedDetails?id=${id}`)
  await expectButtons(stranger)
  await expect(pointRow(stranger, POINT).getByRole('button')).toHaveCount(0)

  const page = await phone(app, sent, ELECTRICIAN, `lockingPointLockedDetails?id=${id}`)
  await openSheet(page, POINT)
  await addEvidence(page)
  await submitSheet(page)
  await expectButtons(page, '锁定点已上锁')
  const [body] = sent.to('energyLockDtl/edit')
  // Compares the complete list of keys in their order, so a padlock field slipping into the
  // request would fail.
  expect(Object.keys(body)).toEqual(['id', 'energyType', 'energyName', 'lockTime', 'lockPhoto', 'lockSign'])
})

test('the unlock page without padlocks leaves a shared point alone, and takes its step once', async ({ app }) => {
  const sent = new Sent()
  const own = '加热器电源'
  const [id, other] = [await readyToLock(app, 0, [POINT, own]), await readyToLock(app, 1)]
  // Locks every point of both orders directly, without phones. `sent` thus holds only what the two
  // pages send later.
  for (const mainId of [id, other]) {
    for (const point of (await ask(app, LEADER, `energyLockDtl/list?mainId=${mainId}`)).records) {
      const proof = { lockTime: '2026-12-26 09:00:00', lockPhoto: '/a.jpg', lockSign: '/s.png' }
      await ask(app, ELECTRICIAN, 'energyLockDtl/edit', { id: point.id, ...proof })
    }
  }
  await steps(app, id, ELECTRICIAN, LEADER, OPERATOR)
  const page = await phone(app, sent, ELECTRICIAN, `lockingPointUnlockDetails?id=${id}`)
  // The leader and the operator have taken their steps, but the unlocking has not got as far as
  // the electrician, so nothing is offered yet.
  await expectButtons(page)
  await steps(app, id, WORKER, LEADER)
  await page.reload()
  // Loaded while the step is still open, to be used after the other phone has taken it.
  const stale = await phone(app, sent, '1026', `lockingPointUnlockDetails?id=${id}`)
  await expectButtons(stale, '锁定点解锁')

  await expect(pointRow(page, POINT)).toContainText('其他工单关联未解锁')
  // Only the order's own point is unlocked. The shared one stays locked for the other order and
  // must not hold up the final step.
  await openSheet(page, own)
  await addEvidence(page)
  await submitSheet(page)
  const [body] = sent.to('energyLockDtl/edit')
  expect(Object.keys(body)).toEqual(['id', 'energyType', 'energyName', 'unlockTime', 'unlockPhoto', 'unlockSign'])

  app.sandbox.injectFault('POST /el/energyLock/updateStatus', 'noResponse')
  await finish(page, '锁定点解锁')
  await tap(stale, '锁定点解锁')
  await said(stale, CHANGED)
  // One request in all, despite the lost answer and the tap on the stale phone. The status is then
  // read back from the server, since the page has had no answer to go by.
  expect(sent.to('energyLock/updateStatus')).toMatchObject([{ id, recordStatus: '8' }])
  expect(await statusOf(app, id)).toBe('9')
})

test('the step of the lock page without padlocks ends the electrical half, and the page stays', async ({ app }) => {
  const sent = new Sent()
  const { id } = await recordOf(app, '炉前天车')
  // The keys become the energy type as a string: '1' for the valve, then '2' for the switch, each
  // chosen in a request of its own.
  for (const [energyType, energyName] of Object.entries({ 1: '隔离阀', 2: '主电源开关' })) {
    const choice = `energyLockDtl/addEnergyPointList?id=${id}&energyType=${energyType}`
    await ask(app, OPERATOR, choice, [{ energyId: energyName, energyName }])
  }
  const page = await phone(app, sent, ELECTRICIAN, `lockingPointLockedDetails?id=${id}`)
  await tap(page, '锁定点待上锁')
  await said(page, '还有能量点未上锁')
  // Only the electrical point gets locked. The valve remains unlocked, and the step must succeed
  // all the same.
  await openSheet(page, '主电源开关')
  await addEvidence(page)
  await submitSheet(page)
  await tap(page, '锁定点待上锁')
  await said(page, '更新状态成功')
  await expectButtons(page)
  // Entry 0 is the first tap, which was sent and then refused. Entry 1 is the accepted one, and
  // its `overhaulType` '2' is the same type as that of the main switch.
  expect(sent.to('energyLock/updateStatus')[1]).toMatchObject({ id, recordStatus: '3', overhaulType: '2' })
})
