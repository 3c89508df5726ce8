import { expect, top, type App, type Page } from './app'
import { addPhoto, answer, at, draw, tap } from './form'
import { lockWith, openWithBluetooth, padlockOf, unlock, type Padlock } from './padlocks'

export const LEADER = '1002'
export const OPERATOR = '1021'
export const ELECTRICIAN = '1004'
export const WORKERS = ['1005', '1007'] as const

/** Asks the back end as somebody, for what happens beside the journey. A refusal throws. */
export async function ask(app: App, username: string, address: string, body?: object) {
  const { token } = app.sandbox.signIn(app.sandbox.who(username))
  const answer = await fetch(`${app.origin}/korvane/el/${address}`, {
    headers: { 'x-access-token': token, ...(body && { 'content-type': 'application/json' }) },
    ...(body && { method: 'POST', body: JSON.stringify(body) }),
  })
  const { success, message, result } = await answer.json()
  if (!success) throw new Error(`${address}: ${message}`)
  return result
}

/** The seeded record of a machine. */
export const recordOf = async (app: App, equipment: string) =>
  (await ask(app, LEADER, `energyLock/queryList?equipment=${equipment}`)).records[0]

export const statusOf = async (app: App, id: string) =>
  (await ask(app, LEADER, `energyLock/queryById?id=${id}`)).recordStatus

/** Takes a record's next steps, one for each of these people. */
export async function steps(app: App, id: string, ...people: string[]) {
  for (const username of people) await ask(app, username, 'energyLock/updateStatus', { id })
}

/** The dust fan's power supply. */
export const POINT = '主电源QF-12'

export const freePadlock = (app: App, nth = 0) => padlockOf(app, app.sandbox.padlockNames[nth]!)

/** Opens a record for the dust fan, and brings it to 锁定点上锁 with these points chosen. */
export async function readyToLock(app: App, nth: 0 | 1, points = [POINT]): Promise<string> {
  const order = (await ask(app, LEADER, 'maintenanceOrder/list?deviceCode=200102')).records[nth]
  const { data } = await ask(app, LEADER, 'energyLock/addRecord', {
    telMaintenanceTaskId: order.orderNo,
    operationDesk: '2号高炉',
    equipment: order.deviceName,
    equipmentCode: order.deviceCode,
    energyLock: '2',
    workManage: LEADER,
    workManageName: '周建国',
    workUser: WORKERS[0],
    workUserName: '赵海涛',
    energyLockDtlList: points.map((energyName) => ({ energyType: '2', energyName })),
  })
  await steps(app, data.id, OPERATOR)
  return data.id
}

/** What phones have posted to the lock-out's addresses, in order. */
export class Sent {
  readonly all: { address: string; body: any }[] = []

  watch(page: Page) {
    page.on('request', (request) => {
      const address = /\/korvane\/el\/([^?]+)/.exec(request.url())?.[1]
      if (address && request.method() === 'POST') this.all.push({ address, body: request.postDataJSON() })
    })
    return page
  }

  to = (address: string) => this.all.filter((one) => one.address === address).map(({ body }) => body)
}

/** A phone with Bluetooth on a page under /pages/el/, whose posts are noted. */
export const phone = async (app: App, sent: Sent, username: string, address: string) =>
  sent.watch(await openWithBluetooth(app, `/pages/el/${address}`, username))

/** The buttons at the foot of a page, once its record is shown. */
export async function expectButtons(page: Page, ...names: string[]) {
  await expect(top(page).getByText('安全挂牌信息', { exact: true })).toBeVisible()
  await expect(top(page).locator('footer').getByRole('button')).toHaveText(names)
}

export const pointRow = (page: Page, name: string) => top(page).getByRole('row', { name })
export const sheet = (page: Page) => page.getByRole('dialog', { name: /^[上解]锁操作$/ })

export async function openSheet(page: Page, point: string) {
  await pointRow(page, point).getByRole('button').click()
  await expect(sheet(page)).toContainText(point)
}

/** A photo and a signature. Whoever has none of his own draws one. */
export async function addEvidence(page: Page, { draws = false } = {}) {
  await addPhoto(page, sheet(page))
  await tap(sheet(page), draws ? '点击签名' : '使用我的签名')
  if (draws) {
    const kept = page.waitForResponse(/uploadSignature$/)
    await draw(page)
    await tap(page, '使用签名')
    await kept
  }
  await expect(sheet(page).getByRole('button', { name: '重新签名' })).toBeVisible()
}

export async function submitSheet(page: Page) {
  await tap(sheet(page), '提交')
  await expect(sheet(page)).toBeHidden()
}

/** Submits a lock that stands on another order's padlock. */
export async function submitUnread(page: Page) {
  await tap(sheet(page), '提交')
  await answer(page, '看到锁着')
  await expect(sheet(page)).toBeHidden()
}

const handle =
  (work: typeof lockWith) =>
  async (page: Page, point: string, padlock: Padlock, { draws = false } = {}) => {
    await openSheet(page, point)
    await tap(sheet(page), '打开蓝牙锁')
    await work(page, padlock)
    await addEvidence(page, { draws })
    await submitSheet(page)
  }

export const lockPoint = handle(lockWith)
export const unlockPoint = handle(unlock)

export async function finish(page: Page, button: string, ends = '/pages/el/checkTheListing') {
  await tap(page, button)
  await at(page, ends)
}

/** Locks a record's one point, and brings the record to 开始解锁. */
export async function lockOut(app: App, sent: Sent, id: string, padlock: Padlock) {
  const page = await phone(app, sent, ELECTRICIAN, `electricalEnergyDetails?id=${id}`)
  await lockPoint(page, POINT, padlock)
  await finish(page, '锁定点确认已上锁')
  await steps(app, id, LEADER, OPERATOR)
}
