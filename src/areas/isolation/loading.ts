import { asAnswer } from '@/service/paging'
import { usePage } from '@/host/page'
import { tip } from '@/kit/action/tip'
import { useLoaded, useLoadedAfter, type Loaded, type LoadOptions } from '@/kit/record/useLoaded'
import type { Envelope } from '@/service/api'
import { http } from '@/service/http'
import type { IsolationRecord, MaintenanceTask } from './records'

const NO_ID = '缺少任务ID'
const NO_TASK = '获取检修任务数据失败'

/** Loads a record by its id, again whenever the page shows. Without an id that is said, and the page stays empty. */
function useById<T>(id: string, noIdText: string, ask: () => Promise<Envelope<T>>, options: LoadOptions<T>) {
  if (!id) tip.toast(noIdText)
  return useLoaded(id ? ask : () => asAnswer<T>(Promise.resolve(null)), { reload: 'show', ...options })
}

const getTaskDetail = (id: string) => http.get('/el/maintenanceTask/queryById', { id })

export const useIsolation = (id: string) =>
  useById(id, NO_ID, () => http.get('/el/energyIsolation/queryById', { id }), { refusedText: '获取能量锁定数据失败' })

export const useTask = (id: string, onLoaded?: (task: MaintenanceTask) => void) =>
  useById(id, NO_ID, () => getTaskDetail(id), { refusedText: NO_TASK, onLoaded })

export const useEquipment = (id: string) =>
  useById(id, '缺少设备ID', () => http.get('/el/equipmentInfo/queryById', { id }), { refusedText: '获取设备详情失败' })

/** The task that a record names, whatever the address says. No step depends on it, so its failure costs only its tab. */
export function useTaskOf(record: Loaded<IsolationRecord>) {
  const taskId = usePage().id('taskId')
  return useLoadedAfter(
    record,
    ({ maintenanceTaskId }) => {
      const id = maintenanceTaskId || taskId
      return id ? getTaskDetail(id) : undefined
    },
    { refusedText: NO_TASK },
  )
}
