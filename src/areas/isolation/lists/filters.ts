import { span } from '@/kit/controls'
import { lastDays } from '@/kit/list/lastDays'
import type { Filter } from '@/kit/list/usePagedList'
import type { Option } from '@/kit/types'
import { settings } from '@/service/settings'

/** A filter among words that are sent as they stand. Without words it is not offered. */
const byWord = (title: string, key: string, words: string[]): Filter => ({
  title,
  key,
  options: words.length ? [...words.map((word): Option => [word, word]), [null, '全部']] : [],
})

export const byArea = (title: string) => byWord(title, 'areaName', settings.isolationAreas ?? [])

export const byEquipmentType = byWord('设备类型', 'equipmentType', ['配电柜', '变压器', '开关', '电缆', '其他'])

export const byEquipmentStatus: Filter = {
  title: '设备状态',
  key: 'equipmentStatus',
  options: 'tel_equipment_status',
  any: null,
}

export const byDays = lastDays(['beginDate', 'endDate'])

export const byDateRange: Filter = {
  title: '日期',
  panel: [['日期', 'dateRange', span({ clearable: true })]],
  start: { dateRange: [] },
  key: ({ dateRange: [beginDate, endDate] }) => (beginDate && endDate ? { beginDate, endDate } : {}),
}

/** `start` is the status that the list shows until the user chooses another. */
export const taskFilters = (start?: string): Filter[] => [
  { title: '任务状态', key: 'taskStatus', options: 'tel_maintenanceTask_status', any: null, start },
  byArea('检修区域'),
  byDays,
]
