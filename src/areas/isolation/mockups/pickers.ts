/*
 * Makes the pickers for devices and for safety measures, which differ in title, path and rows and
 * share the settings in `several`.
 */
import { pickRows } from '@/kit/pickers/pickRows'

const several = {
  many: true,
  endsBy: 'size',
  // Blanks at the ends are dropped, but input of blanks alone would become empty, so it is sent as
  // typed.
  search: (typed: string) => ({ keyword: typed.trim() || typed }),
} as const

/** With `need`, an empty choice is refused in those words. */
export const deviceSelect = (need?: string) =>
  pickRows({
    ...several,
    title: '选择设备',
    path: '/dw/tdwMonitorEquipment/queryList',
    query: { deviceName: '', deviceCode: '' },
    rows: [
      ['设备名称：', 'equipmentName', { head: true }],
      ['设备编码：', 'equipmentCode'],
      ['位置：', 'areaName'],
    ],
    need,
  })

export const safetyMeasuresSelect = (need?: string) =>
  pickRows({
    ...several,
    title: '选择安全措施',
    path: '/pm/majorHiddenTrouble/queryList',
    rows: [['安全措施：', 'startUserName']],
    need,
  })
