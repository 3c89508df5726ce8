/*
 * Opens the pickers that the permit editors use for other permits, monitoring devices and people.
 * Each function waits for the user's choice and turns the chosen rows into text that the draft can
 * hold. The permit picker gives one string, which the caller puts under its own field, while the
 * other two give the fields to fill. Without a choice the result is undefined.
 */
import { RECENT_PEOPLE } from '@/kit/pickers/recent'
import { pickPeople } from '@/kit/pickers/people'
import { pickRows } from '@/kit/pickers/pickRows'
import { join, split } from '@/kit/texts'
import { dictionary } from '@/service/dictionary'
import { ref } from 'vue'

/** The numbers of the permits that the user ticks, joined by ",". */
export async function associationWorkSelect(): Promise<string | undefined> {
  const types = ref<Record<string, string>>({})
  // Not awaited, so the list opens without waiting for the names of the kinds. Until they arrive,
  // a code that has no name is left out of its row.
  dictionary('dangerous_work')
    .then((items) => (types.value = Object.fromEntries(items.map(({ value, text }) => [value, text]))))
    .catch(() => undefined) // the permits are listed without their kind
  const picked = await pickRows({
    title: '关联作业列表',
    path: '/dw/common/getList',
    search: (typed) => ({ keyword: typed.trim() || null }),
    filters: [{ title: '作业类型', key: 'workType', options: 'dangerous_work', any: null, start: null }],
    rows: [
      ['作业内容：', 'workContent', { head: true, lines: 2 }],
      ['作业编号：', 'licenseNo'],
      ['开 票 人：', (permit) => permit.applyPersonName || permit.applyPerson],
      [
        '作业类型：',
        ({ workType }) =>
          split(workType)
            .flatMap((code) => types.value[code] ?? [])
            .join(', '),
      ],
    ],
    many: true,
    endsBy: 'size',
    need: '请选择关联作业',
  })
  return picked && join(picked.map(({ licenseNo }) => licenseNo))
}

export async function monitorDeviceSelect() {
  const picked = await pickRows({
    title: '选择监控设备',
    path: '/dw/tdwMonitorEquipment/queryList',
    search: (typed) => ({ keyWord: typed.trim() || typed }),
    rows: [
      ['设备名称：', 'equipmentName', { head: true }],
      ['设备厂商：', 'manufacturer'],
      ['场所名称：', 'placeName'],
    ],
    many: true,
    endsBy: 'size',
    need: '请选择监控设备',
  })
  // Both strings are joined from the same rows in the same order, so the second id belongs to the
  // second name.
  return (
    picked && {
      relEquipmentId: picked.map(({ id }) => id).join(','),
      relEquipmentName: picked.map(({ equipmentName }) => equipmentName).join(','),
    }
  )
}

/** One person, as the account in a field and the name beside it. `isAllUser` offers everybody, contractors too. */
export async function personSelect(field: string, isAllUser?: 1) {
  // For 'workDepartHead' the account goes to `workDepartHead` and the name to
  // `workDepartHeadName`, so callers pass the field without its "Name".
  const [one] = (await pickPeople({ userType: 0, historyType: RECENT_PEOPLE, isAllUser })) ?? []
  return one && { [field]: one.username, [`${field}Name`]: one.realname }
}
