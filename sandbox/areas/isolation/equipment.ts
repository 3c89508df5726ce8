/*
 * Builds the store of equipment from the plant's shared list and answers queries on it. The plant
 * list gives identity and place, while a small table of exceptions gives status, type and remarks.
 * The isolation tasks look equipment up in this same store, so its ids must match those that tasks
 * carry.
 */
import type { EquipmentRecord } from '@/areas/isolation/records'
import { on } from '../../core/answers'
import { dictionaries } from '../../core/dictionaries'
import { equipmentList, placePath } from '../../core/plant'
import { qrPicture } from '../../core/qr'
import { records } from '../../core/records'

dictionaries({ tel_equipment_status: '1 正常|2 故障|3 维修中|4 报废' })

/** The places at which equipment stands. */
export const isolationAreas = Array.from(new Set(equipmentList.map(({ place }) => placePath(place))))

/** Whatever is not named here is sound, and of no special type. */
const special: Record<string, Partial<EquipmentRecord>> = {
  200101: { equipmentStatus: '2', remarks: '轴承温度偏高，已安排检修' },
  200102: { equipmentStatus: '3' },
  2002: { equipmentType: '变压器' },
  200201: { equipmentType: '配电柜' },
}

export const equipment = records<EquipmentRecord>({
  search: ['equipmentName', 'equipmentCode'],
  // Keys of the exceptions are equipment ids: 200102 gets status '3' from there but no type, so
  // its type falls back to the default.
  seed: () =>
    equipmentList.map(({ id, equipmentCode, equipmentName, place }) => ({
      id,
      equipmentCode,
      equipmentName,
      areaCode: place,
      areaName: placePath(place),
      equipmentStatus: special[id]?.equipmentStatus ?? '1',
      equipmentType: special[id]?.equipmentType ?? '其他',
      qrCode: qrPicture(JSON.stringify({ type: 'elEquipment', key: id })),
      remarks: special[id]?.remarks,
    })),
})

on('GET /el/equipmentInfo/list', (call) => equipment.page(call))

// Two addresses give the same answer, so both are bound to one handler.
for (const line of ['GET /el/equipmentInfo/queryById', 'GET /el/equipment/mobile/detail'] as const) {
  on(line, ({ query }) => equipment.show(equipment.need(query.id ?? '')))
}
