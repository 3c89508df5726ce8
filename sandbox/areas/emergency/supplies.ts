/*
 * Keeps the emergency supplies in one in-memory table, seeded from the short lines in stock, and
 * answers the routes that list, show and edit them. The routes under a place read the same rows
 * through placeId, so an edit shows there too. The edit checks the caller and the body first and
 * writes only at the end, so a refused edit changes nothing.
 */
import type { SuppliesRecord } from '@/areas/emergency/records'
import { on, onPublic } from '../../core/answers'
import { at, day } from '../../core/clock'
import { depart } from '../../core/departs'
import { dictionaries, textOf } from '../../core/dictionaries'
import { idOf } from '../../core/ids'
import { placePath, places } from '../../core/plant'
import { records, type Kept } from '../../core/records'
import { refuse } from '../../core/refusal'

dictionaries({ supplies_store_type: '1 应急柜|2 仓库|3 现场配置' })

/**
 * The position is what stock refers to, and item tests for 2 to choose the store type. Add new
 * categories at the end, or both go wrong.
 */
const categories = ['个体防护', '检测报警', '消防器材', '医疗救护', '抢险工具']

interface Item extends SuppliesRecord, Kept {
  placeId?: string | null
}

/** Who keeps the supplies of a place: department, workshop and person. */
const keepers = {
  100201: ['炼铁厂', '高炉车间', '周建国'],
  100202: ['炼铁厂', '高炉车间', '陈立新'],
  100301: ['能源动力厂', '电气车间', '吴敏'],
  100302: ['能源动力厂', null, '吴敏'],
  100501: ['炼钢厂', '转炉车间', '马俊'],
} as const

/**
 * The category is an index into categories. The count holds the amount and the unit with one space
 * between them, because item splits it there.
 */
type Line = [keyof typeof keepers, name: string, category: number, count: string, model: string | null, status?: string]

const stock: Line[] = [
  [100202, '正压式空气呼吸器', 0, '4 套', 'RHZK 6.8/30'],
  [100202, '便携式一氧化碳报警仪', 1, '6 台', '0-2000 ppm', '01'],
  [100202, '自动苏生器', 3, '1 台', 'MZS-30'],
  [100201, '干粉灭火器', 2, '8 具', 'MFZ/ABC8'],
  [100201, '隔热服', 0, '2 套', '1000 ℃'],
  [100201, '折叠担架', 3, '1 副', null],
  [100301, '二氧化碳灭火器', 2, '4 具', 'MT/7'],
  [100301, '绝缘手套', 0, '3 双', '12 kV', '01'],
  [100301, '防爆应急灯', 4, '2 盏', '30 W'],
  [100302, '氧含量检测仪', 1, '2 台', '0-30 %VOL'],
  [100501, '烧伤急救箱', 3, '2 个', null],
  [100501, '消防沙箱', 2, '3 个', '0.5 m³'],
]

/**
 * Fills a whole record from one line. The second line, nth 1, gives '6' and '台', a valid date of
 * day(160), a creation time of at(-21) and the status '01' instead of the default '02'. A line
 * without a model also gets no valid date.
 */
function item([placeId, suppliseName, category, count, specificationModel, status = '02']: Line, nth: number): Item {
  const [owner, workshop, directorName] = keepers[placeId]
  const [suppliseCount, countUnit] = count.split(' ')
  return {
    id: idOf(`supplies ${nth}`),
    placeId: String(placeId),
    belongsOrgCode: depart(owner).id,
    belongOrgName: owner,
    belongsOrgDetail: workshop && depart(workshop).id,
    belongOrgDetailName: workshop,
    storageLocationo: placePath(String(placeId)).split('/').pop(),
    suppliseTypeId: categories[category],
    suppliseName,
    suppliseCount,
    countUnit,
    specificationModel,
    directorName,
    validDate: specificationModel && day(120 + 40 * nth),
    status,
    suppliesStoreType: category === 2 ? '3' : '1',
    createBy: '1001',
    createTime: at(-20 - nth),
  }
}

const supplies = records<Item>({
  search: ['suppliseName', 'storageLocationo', 'directorName'],
  add: ({ countUnit, suppliesStoreType }) => ({
    countUnit_dictText: countUnit ?? null,
    suppliesStoreTypeDict: textOf('supplies_store_type', suppliesStoreType) || null,
  }),
  // map passes the position as nth, from which the id and the dates come, so reordering stock
  // changes them.
  seed: () => stock.map(item),
})

on('GET /em/supplies/listForApp', (call) => supplies.page(call))
on('GET /em/supplies/getOneById', ({ query }) => supplies.show(supplies.need(query.id ?? '')))
on('GET /bd/suppliseType//listType', () => categories)

// the body takes the record's place: a column that it lacks is lost
on('PUT /em/supplies/edit', ({ body, user }) => {
  // Asked before the lookup, so this user type gets the same refusal whatever id it sends.
  if (user.userType === '2') refuse('相关方人员不能修改应急物资')
  const stored = supplies.need(body.id)
  if (!body.belongsOrgCode || !body.belongsOrgDetail || !body.suppliseTypeId) refuse('物资信息不完整')
  // Takes '4' and '2.5'; an empty amount, '-1', '.5' or '4 套' is refused, because the unit has its
  // own field.
  if (!/^\d+(\.\d+)?$/.test(body.suppliseCount ?? '')) refuse('数量须为数字')
  const sent: Record<string, unknown> = { ...body }
  // Goes by the fields of the stored record, so a field that only the body has is dropped, and one
  // that the body lacks becomes null.
  Object.assign(stored, Object.fromEntries(Object.keys(stored).map((field) => [field, sent[field] ?? null])))
  return null
})

function placeOf(id = '') {
  // An unknown or missing id ends here with the refusal, so code is read from a real place only.
  const { code } = places.find((place) => place.id === id) ?? refuse('未找到对应场所')
  return { placeFullname: placePath(id), placeNumber: code }
}

/** An area holds the supplies of every place within it. */
const isWithin = (area: string, id?: string | null): boolean =>
  !!id && (id === area || isWithin(area, places.find((place) => place.id === id)?.parent))

onPublic('GET /bd/place/queryById', ({ query }) => placeOf(query.id))
// Matches the very place alone, unlike the route of the same name below, which also takes the
// places within it.
onPublic('GET /bd/place/getEmList', ({ query }) =>
  supplies.rows.filter(({ placeId }) => placeId === query.id).map(supplies.show),
)
on('GET /em/supplies/queryById', ({ query }) => placeOf(query.id))
// isWithin climbs from the item's place through its parents until it meets the area, and gives
// false at the top. A missing id becomes '' and finds nothing.
on('GET /em/supplies/getEmList', ({ query }) =>
  supplies.rows.filter(({ placeId }) => isWithin(query.id ?? '', placeId)).map(supplies.show),
)
