/*
 * Plays through what people see when the sandbox carries out one of their requests twice during a
 * lockout or a trial run. The tests look up a seeded record with recordOf, open a page for one
 * person with phone, set the fault with injectFault, and check the notices and the padlock
 * buttons. Steps that are not the subject go through ask as direct requests. An open page is
 * reloaded before it is expected to show what ask has changed, so the order of steps matters
 * throughout.
 */
import { expect, test, top } from '../support/app'
import { answer, at, card, tap } from '../support/form'
import { ask, expectButtons, LEADER, phone, pointRow, recordOf, Sent, WORKERS } from '../support/lockout'

/** What people are told when a phone or browser has repeated a request by itself. */

const [first, last] = WORKERS
const ELECTRICIAN = '1029'
const RECORD_STEP = 'POST /el/energyLock/updateStatus'
const RUN_STEP = 'POST /el/energyLockTestRun/updateStatus'

test('a trial run that ends with its points open is no success, and its record says so until they are shut', async ({
  app,
}) => {
  const leader = await phone(app, new Sent(), LEADER, 'trialRun/trialRunCompletedList')
  await card(leader, '布料溜槽').click()
  await expectButtons(leader, '试机完成')
  await expect(top(leader).getByRole('alert')).toHaveCount(0)
  // One updateStatus moves a run one step on. The repeated one therefore completes the run and
  // also passes its 试机上锁 step, though nobody has locked anything.
  app.sandbox.injectFault(RUN_STEP, 'twice')
  await tap(leader, '试机完成')
  await expect(leader.getByRole('alertdialog')).toContainText('没有重新上锁')
  await answer(leader)
  await at(leader, '/pages/el/trialRun/trialRunDetails')
  await expect(top(leader).getByRole('alert')).toContainText('马上离开设备')

  const { id, equipmentCode } = await recordOf(app, '布料溜槽')
  const worker = await phone(app, new Sent(), first, `checkTheListing?id=${id}`)
  await expect(top(worker).getByRole('alert')).toContainText('马上离开设备')
  // the next application locks nothing yet
  await ask(app, LEADER, 'energyLockTestRun/addRecord', { id })
  await worker.reload()
  await expect(card(worker, '是否试机')).toContainText('是')
  await expect(top(worker).getByRole('alert')).toContainText('没有重新上锁')
  const points = `energyLockDtl/listByEquipmentAndEnergyIds?id=${id}&equipmentCode=${equipmentCode}`
  // Every listed point is sent back whole with only its bluetoothStatus replaced. The warning may
  // go only after the whole list is done.
  for (const point of await ask(app, LEADER, points))
    await ask(app, LEADER, 'energyLockDtl/trialLock', { ...point, bluetoothStatus: '2' })
  await worker.reload()
  // Wait for content first: a page that is still loading has no alert either, and the count of 0
  // would pass too early.
  await expect(card(worker, '布料溜槽')).toBeVisible()
  await expect(top(worker).getByRole('alert')).toHaveCount(0)
})

test("a worker's repeated start is told to him, to the leader, and to whoever opens a padlock in his place", async ({
  app,
}) => {
  const { id } = await recordOf(app, '氧枪升降机')
  const start = `startUnlockDetails?id=${id}`
  const early = await phone(app, new Sent(), first, start)
  app.sandbox.injectFault(RECORD_STEP, 'twice')
  await tap(early, '开始解锁')
  await expect(early.getByRole('alertdialog')).toContainText('多记了一次赵海涛')
  const leader = await phone(app, new Sent(), LEADER, `checkTheListing?id=${id}`)
  await expect(top(leader).getByRole('alert')).toContainText('多记了一次赵海涛')

  const late = await phone(app, new Sent(), last, start)
  // This time the repeat finds no worker's start left to record. It falls on the next step, 可解锁确认,
  // which then stands in the worker's name instead of the leader's.
  app.sandbox.injectFault(RECORD_STEP, 'twice')
  await tap(late, '开始解锁')
  await expect(late.getByRole('alertdialog')).toContainText('“可解锁确认”记的是作业人何志强')

  const electrician = await phone(app, new Sent(), ELECTRICIAN, `electricalEnergyUnlockDetails?id=${id}`)
  await expect(top(electrician).getByRole('alert')).toContainText('先问作业负责人')
  // The notice warns but does not block: the unlock button stays on offer.
  await expect(pointRow(electrician, '主电源开关').getByRole('button')).toHaveText('解锁')
})

test('of two trial runs of one application, the one that is left over opens nothing', async ({ app }) => {
  const { id } = await recordOf(app, '氧枪升降机')
  const leader = await phone(app, new Sent(), LEADER, `trialRun/trialRunApplicationDetails?id=${id}`)
  app.sandbox.injectFault('POST /el/energyLockTestRun/addRecord', 'twice')
  await tap(leader, '申请试机')
  await expect(leader.getByRole('alertdialog')).toContainText('两条试机记录')

  const runs = (await ask(app, LEADER, `energyLockTestRun/queryList?mainId=${id}`)).records
  // Both runs are confirmed by both workers and the leader, six requests in all, so either run
  // could be unlocked next.
  for (const run of runs)
    for (const username of [first, last, LEADER])
      await ask(app, username, 'energyLockTestRun/updateStatus', { id: run.id })
  const address = `trialRun/trialRunUnlockElectricalDetails?id=${id}&mainId=${runs[1].id}`
  const electrician = await phone(app, new Sent(), ELECTRICIAN, address)
  const unlock = pointRow(electrician, '主电源开关').getByRole('button')
  await expect(unlock).toHaveText('解锁')
  // 试机解锁, 试机完成 and 试机上锁 of the other
  for (let step = 0; step < 3; step++) await ask(app, LEADER, 'energyLockTestRun/updateStatus', { id: runs[0].id })
  // Run 0 has now gone through its three steps, while run 1, which this page shows, still waits to
  // be unlocked.
  await electrician.reload()
  await expect(pointRow(electrician, '主电源开关')).toBeVisible()
  await expect(unlock).toHaveCount(0)
  // the next trial run has yet to get the crew out
  await ask(app, LEADER, 'energyLockTestRun/addRecord', { id })
  await electrician.reload()
  await expect(card(electrician, '是否试机')).toContainText('是')
  await expect(pointRow(electrician, '主电源开关')).toBeVisible()
  await expect(unlock).toHaveCount(0)
})
