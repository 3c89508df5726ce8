import { isolationPages } from '@/areas/isolation/codes'
import { readJson } from '@/host/address'
import { open, top } from '@/host/stack'
import { tip } from '@/kit/action/tip'
import { scan } from '@/kit/media/scan'
import type { Envelope } from '@/service/api'
import { failureText, http } from '@/service/http'
import { toPage } from './navigation'
import type { LockoutRecord } from './records'

/** What the codes on records, maintenance tasks and equipment say. */
export interface QrPayload {
  type: string
  key: string
}

/** Never throws: a text of another shape has the type ''. */
export function readPayload(text: string): QrPayload {
  const { type, key } = readJson<Record<string, unknown> | null>(text) ?? {}
  return {
    type: typeof type === 'string' ? type : '',
    key: typeof key === 'string' || typeof key === 'number' ? String(key) : '',
  }
}

/** Scans with the camera only: whoever acts has to stand at the machine. Undefined if that failed, which has been told. */
async function scanCode(): Promise<QrPayload | undefined> {
  const text = await scan({ onlyFromCamera: true }).catch(() => undefined)
  if (text !== undefined) return readPayload(text)
  tip.toast('扫码失败')
  return undefined
}

/** Undefined if the look-up failed, which has been told, or if the user has gone elsewhere meanwhile. */
async function lookUp<T>(call: Promise<Envelope<T>>, refusedText: (message: string) => string) {
  const page = top.value
  try {
    const { success, result, message } = await tip.busy('加载中...', call)
    if (success && result) return top.value === page ? result : undefined
    tip.toast(refusedText(success ? '' : message))
  } catch (failure) {
    tip.toast(failureText(failure, '网络错误,请稍后重试'))
  }
  return undefined
}

const findRecord = (id: string) =>
  lookUp(http.get('/el/energyLock/queryById', { id }), (message) => message || '请求失败')

async function energyLockQrCode(id: string) {
  const record = await findRecord(id)
  if (record) await toPage(record)
}

async function checkTaskQrCode(taskId: string) {
  const found = await lookUp(
    http.get('/el/energyIsolation/list', { telMaintenanceTaskId: taskId }),
    (message) => message || '获取能量锁定数据失败',
  )
  if (!found) return
  const [first] = found.records ?? []
  const page = Object.entries(isolationPages).find(([status]) => status === String(first?.recordStatus))?.[1]
  await (first && page ? open(page, { taskId, id: first.id }) : open('overhaulTasksDetail', { id: taskId }))
}

async function getEquipmentDetail(id: string) {
  const equipment = await lookUp(http.get('/el/equipment/mobile/detail', { id }), () => '获取设备详情失败')
  if (equipment) await open('equipmentDetail', { id: equipment.id })
}

/** Scans the code of a record, a maintenance task or a piece of equipment, and opens the page of its present state. */
export async function handleScan() {
  const code = await scanCode()
  if (!code) return
  if (code.type === 'energyLock') await energyLockQrCode(code.key)
  else if (code.type === 'maintenanceTask' && code.key) await checkTaskQrCode(code.key)
  else if (code.type === 'elEquipment') await getEquipmentDetail(code.key)
  else tip.toast('无效的二维码')
}

/** Scans the code of a record and returns that record. Other codes are ignored. */
export async function scanRecord(): Promise<LockoutRecord | undefined> {
  const code = await scanCode()
  return code?.type === 'energyLock' ? findRecord(code.key) : undefined
}
