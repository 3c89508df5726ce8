/*
 * Drives the padlock panel from the outside: it is mounted in a real DOM, while Bluetooth, the
 * scanner and the back end are mocks and time is faked. `open` mounts the panel and plays the
 * advertisements; the tests then tap buttons by their label and read the page text, the events and
 * the calls to the mocks. `notify` and `drop` reach the panel through the callbacks it last handed
 * to the mocked client, so a connection must come first. `apps`, `events` and `shown.notice`
 * outlive a test, and the hooks reset them.
 */
import { BleClient, type ScanResult } from '@capacitor-community/bluetooth-le'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createApp, type App } from 'vue'
import { shown } from '@/kit/action/tip'
import { scan } from '@/kit/media/scan'
import { http } from '@/service/http'
import BleOpenLock from './BleOpenLock.vue'
import { ab2hex, hexToBytes } from './bytes'
import { example } from './lplk.fixture'

// The factory gives bare mocks without answers; `beforeEach` has to supply these anew for each
// test.
vi.mock('@capacitor-community/bluetooth-le', () => {
  const methods =
    'disableQueue initialize isEnabled requestLEScan stopLEScan connect disconnect getServices startNotifications read write'
  return { BleClient: Object.fromEntries(methods.split(' ').map((name) => [name, vi.fn()])) }
})
// The other exports of the module stay real; only `http` is replaced, and it has nothing but
// `get`.
vi.mock('@/service/http', async (original) => ({ ...(await original<object>()), http: { get: vi.fn() } }))
vi.mock('@/kit/media/scan', () => ({ scan: vi.fn() }))
// Renders both slots in place, so that the panel's text and buttons can be found in the document.
vi.mock('@/kit/page/Sheet.vue', () => ({
  default: (_: unknown, { slots }: { slots: Record<string, () => unknown> }) => [slots.default!(), slots.foot!()],
}))

const ble = vi.mocked(BleClient)
const { name, deviceId } = example.scanResult.device
/**
 * Its name is the target's plus one character, so a match by prefix would pick the wrong padlock.
 */
const neighbour = { ...example.scanResult, device: { deviceId: 'next', name: `${name}0` } }
const value = (hex: string) => new DataView(hexToBytes(hex).buffer)
const ok = (result: unknown) => ({ success: true, result })

/**
 * A promise that the test settles itself, to let something happen between a question and its
 * answer. The executor runs at once, so `release` is set by the time it is returned.
 */
function held<T>() {
  let release!: (value: T) => void
  return { promise: new Promise<T>((resolve) => (release = resolve)), release }
}

const deviceInUse = vi.fn<() => Promise<unknown>>()
const lockRecord = vi.fn<() => Promise<unknown>>()
/**
 * A test that unmounts its own app has to take it out of here, or `afterEach` would unmount it a
 * second time.
 */
let apps: App[] = []
let events: [string, unknown?][]

/**
 * Also lets pending promises settle, which is all that `pass()` without a time is for.
 */
const pass = (milliseconds = 0) => vi.advanceTimersByTimeAsync(milliseconds)
const buttons = () => [...document.querySelectorAll('button')].map((button) => button.textContent!.trim())
const text = () => document.body.textContent
const notify = (hex: string) => ble.startNotifications.mock.lastCall![3](value(hex))
/**
 * The second argument of `connect` is the callback for a lost link; calling it plays a padlock
 * that goes out of reach.
 */
const drop = () => ble.connect.mock.lastCall![1]!(deviceId)

/**
 * The label must match exactly, and `row` picks among equal ones, counted from 0. A missing button
 * throws, so each tap also checks that the button is there.
 */
async function tap(label: string, row = 0) {
  ;[...document.querySelectorAll('button')].filter((button) => button.textContent!.trim() === label)[row]!.click()
  await pass()
}

/** Opens the panel, lets the padlock and its neighbour advertise, and waits out a connection. */
async function open(props: object = {}) {
  // Vue takes a prop such as `onOpened` as the listener for the event `Opened`.
  const listeners = ['LockConfirm', 'UnlockConfirm', 'Opened', 'Close'].map((event) => [
    `on${event}`,
    (payload: unknown) => events.push([event, payload]),
  ])
  // Replaces what an earlier panel left in the page, so that `buttons` and `text` see only the new
  // one.
  document.body.innerHTML = '<div></div>'
  // The props of a test come after the default name and can replace it, as an empty
  // `bluetoothName` does to search without a target.
  apps.push(createApp(BleOpenLock, { bluetoothName: name, ...props, ...Object.fromEntries(listeners) }))
  apps[apps.length - 1]!.mount('div')
  await pass()
  // Where no scan has begun there is no callback, and nothing is advertised.
  const advertise = ble.requestLEScan.mock.lastCall?.[1]
  // The neighbour comes first, so a panel that took the first padlock it heard would fail.
  for (const result of [neighbour, example.scanResult]) advertise?.(result as ScanResult)
  await pass(2000)
}

beforeEach(() => {
  vi.useFakeTimers()
  // Has to come before the answers below, because it wipes them along with the recorded calls.
  vi.resetAllMocks()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  // By default a call succeeds with nothing; the lines after this replace the few whose result
  // matters.
  for (const method of Object.values(ble)) vi.mocked(method as () => Promise<void>).mockResolvedValue()
  ble.isEnabled.mockResolvedValue(true)
  ble.getServices.mockResolvedValue([example.service as never])
  ble.read.mockResolvedValue(value(example.shut))
  deviceInUse.mockResolvedValue(ok(false))
  lockRecord.mockResolvedValue(ok({ bleLockName: name, bleLockCode: example.openCode }))
  vi.mocked(http.get).mockImplementation(
    (path) => (path.endsWith('deviceInUse') ? deviceInUse() : lockRecord()) as never,
  )
  // Answers any address with the fixture's settings, whose key fits the frames of the fixture.
  vi.stubGlobal('fetch', async () => ({ ok: true, json: async () => example.settings }))
  shown.notice = undefined
  events = []
})

// Unmounting comes while the timers are still fake, and `pass` lets its clean-up finish, so
// nothing runs on into the next test.
afterEach(async () => {
  for (const app of apps) app.unmount()
  apps = []
  await pass()
  vi.useRealTimers()
})

test('only the target is connected and opened, with the code from the back end, and can then be confirmed', async () => {
  await open({ lockType: 2 })
  expect(ble.connect.mock.calls.map(([id]) => id)).toEqual([deviceId])
  // The padlock still reads as shut, so there is no unlocking to confirm yet.
  expect(buttons()).not.toContain('解锁确认')

  ble.read.mockResolvedValue(value(example.open))
  // Two taps in the same moment must send a single frame, as the next line checks.
  await Promise.all([tap('4. 开锁'), tap('4. 开锁')])
  expect(ble.write.mock.calls.map((call) => ab2hex(new Uint8Array(call[3].buffer)))).toEqual([example.openFrame])
  // Long enough for the state to be read again after the open frame; before that the panel does
  // not offer the confirmation.
  await pass(1600)
  await tap('解锁确认')
  expect(events).toMatchObject([
    ['Opened', undefined],
    ['UnlockConfirm', { deviceId, name, mac: deviceId, lockStatus: '1', lockStatusHex: '6F', lockPower: 87 }],
  ])
  expect(ble.disconnect).toHaveBeenCalledWith(deviceId)
})

// Without manufacturer data the advertisement is empty, and there are no random bytes to derive a
// nonce from. If the search ended on it, the complete report that follows would be missed.
test('a first report of the target without its random value does not end the search', async () => {
  await open({ bluetoothName: 'LPLK_LATE' })
  const late = { ...example.scanResult, device: { deviceId: 'late', name: 'LPLK_LATE' } }
  for (const result of [{ ...late, manufacturerData: {} }, late]) {
    ble.requestLEScan.mock.lastCall![1](result as ScanResult)
    await pass(2000)
  }
  expect(ble.connect.mock.calls.map(([id]) => id)).toEqual(['late'])
})

test('a target that fell asleep is connected again as it wakes, by what it advertises then', async () => {
  await open()
  // Reads the nonce off the page, and throws where none is shown.
  const nonce = () => /nonce：(\w+)/.exec(text())![1]
  expect(nonce()).toBe('68c16d96c3592d9f9d14ad4f')
  drop()
  // Silence alone must not lead to a new attempt, however long it lasts.
  await pass(20_000)
  expect(ble.connect).toHaveBeenCalledTimes(1)
  // The nonce comes from the first four bytes of the advertisement, two of which are the company
  // id. These were 9d3e71c4 and are now 9d3e0000, so a nonce kept from before would no longer fit.
  const manufacturerData = { 16029: value('000000010203040506070809') }
  ble.requestLEScan.mock.lastCall![1]({ ...example.scanResult, manufacturerData })
  await pass(2000)
  expect(ble.connect).toHaveBeenCalledTimes(2)
  expect(nonce()).not.toBe('68c16d96c3592d9f9d14ad4f')
})

// A refusal by the page itself shows no notice, hence the `undefined`; a question that fails does
// show one.
test.each([
  ['another order holds it', () => deviceInUse.mockResolvedValue(ok(true)), '该蓝牙锁已被其他工单使用，不可开锁操作'],
  ['that question is refused', () => deviceInUse.mockResolvedValue({ success: false }), '查询蓝牙锁占用状态失败'],
  ['that question is lost', () => deviceInUse.mockRejectedValue(new Error()), '网络错误,请稍后重试'],
  ['the page says no', (ask: typeof deviceInUse) => ask.mockResolvedValue(false), undefined],
  ['the page cannot tell', (ask: typeof deviceInUse) => ask.mockRejectedValue(new Error()), '网络错误,请稍后重试'],
])('no open frame leaves when %s', async (_, arrange, toast) => {
  // The page agrees unless the row says otherwise, so in the first three rows only the back end
  // can stop the frame.
  const beforeOpen = vi.fn().mockResolvedValue(true)
  arrange(beforeOpen)
  await open({ beforeOpen })
  await tap('4. 开锁')
  expect([ble.write.mock.calls, events, shown.notice?.text]).toEqual([[], [], toast])
})

// The answer is held back until the interruption is over. A yes counts only for the panel and the
// connection it was asked for.
test.each([
  ['the panel is closed', () => tap('返回')],
  ['its page goes away', () => apps.pop()!.unmount()],
  ['the link drops', drop],
  [
    'another padlock is connected',
    async () => {
      await tap('断开当前')
      await tap('搜索蓝牙设备')
      // The same name under another id: a check by name would take the old yes for this padlock.
      ble.requestLEScan.mock.lastCall![1]({ ...example.scanResult, device: { name, deviceId: 'twin' } })
      await pass(2000)
    },
  ],
])('a yes that comes after %s opens nothing', async (_, interrupt) => {
  const answer = held<boolean>()
  await open({ beforeOpen: () => answer.promise })
  await tap('4. 开锁')
  await interrupt()
  answer.release(true)
  await pass(2000)
  expect(ble.write).not.toHaveBeenCalled()
})

test('a "free" from before a question that stalled is asked for anew, and opens nothing', async () => {
  // The third argument of `setTimeout` is passed on to `resolve`, so the answer is yes after 20
  // seconds.
  const beforeOpen = vi.fn(() => new Promise<boolean>((resolve) => setTimeout(resolve, 20_000, true)))
  // The first question is answered with "free", later ones with "in use". Had the panel relied on
  // the first answer, the frame would have left.
  deviceInUse.mockResolvedValueOnce(ok(false)).mockResolvedValue(ok(true))
  await open({ beforeOpen })
  await tap('4. 开锁')
  await pass(20_000)
  expect([ble.write.mock.calls, shown.notice?.text]).toEqual([[], '该蓝牙锁已被其他工单使用，不可开锁操作'])
})

// In the second row the code, repeated five times, gives 20 bytes: as long as a real reply, but
// with a tag that does not verify.
test.each([
  ['no read succeeds', () => ble.read.mockRejectedValue(new Error('failed')), '读取状态失败'],
  ['its reply does not verify', () => ble.read.mockResolvedValue(value(example.openCode.repeat(5))), '状态解析失败'],
])('a padlock is not taken for shut when %s, whatever the last one said', async (_, arrange, status) => {
  // With no target both padlocks are listed and neither is connected by itself, so the test has to
  // tap.
  await open({ bluetoothName: '' })
  await tap('3. 连接', 1)
  await pass(2000)
  expect(buttons()).toContain('上锁确认')
  // Only now do reads go wrong; the first connection has already said "shut", and that must not
  // carry over.
  arrange()
  await tap('3. 连接', 1)
  await pass(300)
  ble.requestLEScan.mock.lastCall![1](neighbour)
  await pass(2000)
  // Makes sure that the padlocks were really switched, without which the unknown state would prove
  // less.
  expect(ble.connect.mock.lastCall![0]).toBe('next')
  expect(text()).toContain(status)
  expect(text()).toContain('锁的状态：未知')
  expect(buttons()).not.toContain('上锁确认')
})

test('"shut" does not outlast a read that fails', async () => {
  await open()
  expect(buttons()).toContain('上锁确认')
  ble.read.mockRejectedValue(new Error('failed'))
  await tap('3. 连接')
  await pass(2000)
  expect(text()).toContain('锁的状态：未知')
  expect(buttons()).not.toContain('上锁确认')
})

// After an open frame a "shut" may be older than the opening. It is not believed at 1000 ms, but
// is at 1600 ms.
test('"shut" does not outlast an open frame, even one whose write fails, nor the link', async () => {
  await open()
  await tap('4. 开锁')
  notify(example.shut)
  await pass(1000)
  expect(buttons()).not.toContain('上锁确认')
  await pass(600)
  expect(buttons()).toContain('上锁确认')

  ble.write.mockRejectedValue(new Error('Write timeout.'))
  await tap('4. 开锁')
  // Nothing but the two taps on open can have raised events here, so the write that failed has
  // raised one too: its frame may still have arrived.
  expect([shown.notice?.text, events.length]).toEqual(['开锁失败', 2])
  expect(buttons()).not.toContain('上锁确认')

  notify(example.shut)
  drop()
  await pass()
  expect(buttons()).not.toContain('上锁确认')
})

// In the last two rows the back end says "free", so only what happened during the question can
// hold the confirmation back.
test.each([
  ['another order holds the padlock', true, () => {}],
  ['it has opened meanwhile', false, () => notify(example.open)],
  ['the link has dropped meanwhile', false, drop],
])('locking is not confirmed when %s', async (_, isInUse, meanwhile) => {
  const answer = held<unknown>()
  deviceInUse.mockReturnValue(answer.promise)
  await open()
  await tap('上锁确认')
  meanwhile()
  answer.release(ok(isInUse))
  await pass()
  expect(events).toEqual([])
})

test('a connection that hangs neither speaks up after its panel has closed nor holds up the next panel', async () => {
  const hanging = held<void>()
  // Only the first connection hangs; the next panel's goes through by default.
  ble.connect.mockReturnValueOnce(hanging.promise)
  await open()
  await tap('返回')
  expect(ble.disconnect).toHaveBeenCalledTimes(1)

  await open()
  hanging.release()
  await pass(2000)
  // Both panels use the same device id, so a late disconnect by the first would cut the link of
  // the second.
  expect(ble.disconnect).toHaveBeenCalledTimes(1)
  await tap('上锁确认')
  // The list spans both panels: `Close` is from the first, `LockConfirm` from the second.
  expect(events).toMatchObject([
    ['Close', undefined],
    ['LockConfirm', { lockStatus: '2' }],
  ])
  expect(shown.notice).toBeUndefined()
})

test('a connection that is made after its panel has closed is given up', async () => {
  const hanging = held<void>()
  ble.connect.mockReturnValueOnce(hanging.promise)
  await open()
  await tap('返回')
  // Closing has already called `disconnect` once. Forgetting that call leaves only one made after
  // the late connection to satisfy the check.
  ble.disconnect.mockClear()
  hanging.release()
  await pass(2000)
  expect(ble.disconnect).toHaveBeenCalledWith(deviceId)
  expect(ble.getServices).not.toHaveBeenCalled()
})

// No record, a record without a code, and a code of one byte where four are needed.
test.each([null, { bleLockName: name, bleLockCode: null }, { bleLockName: name, bleLockCode: '12' }])(
  'a padlock whose record is %o is not connected',
  async (record) => {
    lockRecord.mockResolvedValue(ok(record))
    await open()
    expect(text()).toContain('未查询到蓝牙锁配置')
    expect(ble.connect).not.toHaveBeenCalled()
  },
)

// The target is found but waits for its record. The taps in between must neither start a second
// scan nor throw the find away.
test('impatient taps on the search let the target that it has found be connected', async () => {
  const record = held<unknown>()
  lockRecord.mockReturnValue(record.promise)
  await open()
  for (let taps = 0; taps < 10; taps++) await tap('搜索蓝牙设备')
  record.release(ok({ bleLockCode: example.openCode }))
  await pass(2000)
  expect([ble.requestLEScan, ble.connect].map(({ mock }) => mock.calls.length)).toEqual([1, 1])
  expect(buttons()).toContain('上锁确认')
})

test('a record that comes after the panel has closed connects nothing', async () => {
  const record = held<unknown>()
  lockRecord.mockReturnValue(record.promise)
  await open()
  await tap('返回')
  record.release(ok({ bleLockCode: example.openCode }))
  await pass(2000)
  expect(ble.connect).not.toHaveBeenCalled()
})

test('a scanned code makes its padlock the target, until the next search', async () => {
  const advertise = async () => {
    for (const result of [neighbour, example.scanResult]) ble.requestLEScan.mock.lastCall![1](result)
    await pass(2000)
  }
  await open({ bluetoothName: '', isScan: true })
  vi.mocked(scan).mockResolvedValue(undefined)
  await tap('扫码')
  expect(shown.notice?.text).toBe('扫码失败')

  vi.mocked(scan).mockResolvedValue('a&b')
  // Holds for one lookup only, so the second scan of the same code gets the usual record.
  lockRecord.mockResolvedValueOnce(ok(null))
  await tap('扫码')
  expect(shown.notice?.text).toBe('未获取到蓝牙锁信息')

  await tap('扫码')
  expect(scan).toHaveBeenLastCalledWith({ onlyFromCamera: true })
  // The code goes in as a parameter, not as part of the path, where its `&` would split it.
  expect(http.get).toHaveBeenLastCalledWith('/el/bleLock/queryOneByCondition', { bleLockQrCode: 'a&b' })
  await advertise()
  expect(text()).not.toContain(neighbour.device.name)

  // A new search drops the scanned target: the neighbour is listed again, yet nothing further is
  // connected.
  await tap('搜索蓝牙设备')
  await advertise()
  expect(text()).toContain(neighbour.device.name)
  expect(ble.connect.mock.calls.map(([id]) => id)).toEqual([deviceId])
})
