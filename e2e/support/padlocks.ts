import { expect, type App, type Page } from './app'
import { tap } from './form'

declare global {
  interface Window {
    /** The phone's own switches: Bluetooth, the app's permission, and Android's location service. */
    radio: { isOn: boolean; isAllowed: boolean; hasLocation: boolean }
  }
}

/** Gives a phone of `app.visit` Bluetooth, before it opens its first address. */
export const addBluetooth = (app: App, page: Page, switches: Partial<Window['radio']> = {}) =>
  page.addInitScript(`${app.sandbox.radioScript}; Object.assign(window.radio, ${JSON.stringify(switches)})`)

/** As `app.open`, on a phone that reaches the padlocks of the local back end through the plugin. */
export async function openWithBluetooth(app: App, address: string, ...who: Parameters<App['visit']>): Promise<Page> {
  const page = await app.visit(...who)
  await addBluetooth(app, page)
  await page.goto(`${app.origin}/#${address}`)
  return page
}

export const setRadio = (page: Page, switches: Partial<Window['radio']>) =>
  page.evaluate((values) => void Object.assign(window.radio, values), switches)

export type Padlock = ReturnType<typeof padlockOf>

/** A padlock from its own side. */
export function padlockOf({ sandbox }: App, name: string) {
  const record = sandbox.padlocks.need(name)
  return {
    name,
    qrCode: sandbox.qrCodeOf(name),
    mac: sandbox.macOf(name),
    switchOn: () => sandbox.byHand.switchOn(record),
    fallAsleep: () => sandbox.byHand.switchOff(record),
    /** By hand. */
    shut: () => sandbox.byHand.shut(record),
    drop: () => sandbox.byHand.drop(record),
    flat: () => sandbox.byHand.flat(record),
    defect: (defect: typeof record.defect) => void (record.defect = defect),
    get isOpen() {
      return record.isOpen
    },
    get isConnected() {
      return sandbox.isConnected(record)
    },
    get frames() {
      return record.frames
    },
    /** How many open frames have reached it, right or wrong. */
    get openFrames() {
      return record.frames.filter(({ command }) => command === 'open').length
    },
  }
}

export const panel = (page: Page) => page.getByRole('dialog', { name: '蓝牙锁列表' })
/** A padlock's row in the panel or on the test page. */
export const padlockRow = (page: Page, { name }: Padlock) =>
  page.getByRole('article').filter({ hasText: name }).filter({ hasText: 'RSSI' })

/** Switches a padlock on and connects to it; where it is the panel's target, the panel does that by itself. */
export async function connectTo(page: Page, padlock: Padlock) {
  padlock.switchOn()
  const row = padlockRow(page, padlock)
  await row.waitFor()
  // for a target the button is disabled at first, and the tap then only reads the state again
  await tap(row, '3. 连接')
  await expect(row).toContainText('已连接')
  await expect(row.getByRole('button', { name: '3. 连接' })).toBeEnabled()
}

/** In the open panel: connects, shuts the padlock by hand and confirms. */
export async function lockWith(page: Page, padlock: Padlock) {
  await connectTo(page, padlock)
  padlock.shut()
  await tap(panel(page), '上锁确认')
  await expect(panel(page)).toBeHidden()
}

/** In the open panel: connects, opens the padlock and confirms. */
export async function unlock(page: Page, padlock: Padlock) {
  await connectTo(page, padlock)
  await tap(padlockRow(page, padlock), '4. 开锁')
  await tap(panel(page), '解锁确认')
  await expect(panel(page)).toBeHidden()
}
