/*
 * Runs `handleScan` with a faked camera, back end and page opening. Each case gives the scanned
 * text, the result of the look-up and the outcome: a string is the notice, an array the arguments
 * of `open`, and undefined means neither.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { open } from '@/host/stack'
import { shown, tip } from '@/kit/action/tip'
import { scan } from '@/kit/media/scan'
import { http } from '@/service/http'
import { handleScan } from './scan'

vi.mock('@/kit/media/scan')
// Only `open` is replaced. `top` stays real, because `lookUp` compares it before and after the
// request.
vi.mock('@/host/stack', async (original) => ({ ...(await original<object>()), open: vi.fn<typeof open>() }))

// The notice outlives a case and is looked at first below, so one left over would hide the next
// outcome.
beforeEach(() => {
  vi.clearAllMocks()
  tip.hide()
})

const task = '{"type":"maintenanceTask","key":"t"}'
const record = '{"type":"energyLock","key":"1"}'

// A task without a key is invalid, since `readPayload` makes the key ''. Status '9' has no page of
// its own, so the task's page opens instead.
test.for<[code: string | undefined, result: unknown, outcome: string | [string, object] | undefined]>([
  [undefined, null, '扫码失败'],
  ['null', null, '无效的二维码'],
  ['200101', null, '无效的二维码'],
  ['https://example.com', null, '无效的二维码'],
  ['{"type":"maintenanceTask"}', null, '无效的二维码'],
  [record, { id: '1', recordStatus: '8' }, ['lockingPointUnlockList', { id: '1' }]],
  [record, { id: '1', recordStatus: '13' }, undefined],
  [task, { records: [{ id: 'i', recordStatus: '5' }] }, ['unlockedConfirmDetail', { taskId: 't', id: 'i' }]],
  [task, { records: [{ id: 'i', recordStatus: '9' }] }, ['overhaulTasksDetail', { id: 't' }]],
  [task, { records: null }, ['overhaulTasksDetail', { id: 't' }]],
  ['{"type":"elEquipment","key":"code"}', { id: 'e' }, ['equipmentDetail', { id: 'e' }]],
  ['{"type":"elEquipment","key":"code"}', null, '获取设备详情失败'],
])('%s, answered by %j', async ([code, result, outcome]) => {
  vi.mocked(scan).mockResolvedValue(code)
  vi.spyOn(http, 'get').mockResolvedValue({ success: true, result } as never)
  await handleScan()
  expect(scan).toHaveBeenCalledWith({ onlyFromCamera: true })
  expect(shown.notice?.text ?? vi.mocked(open).mock.calls[0]).toEqual(outcome)
})
