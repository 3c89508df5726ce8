import { kindOfCode, type PermitKind } from '@/areas/permits/catalogue'
import { pageOf } from '@/areas/permits/companies'
import type { MeasureEntry, Permit } from '@/areas/permits/records'
import { stamp } from '../../core/clock'
import { dictionaries } from '../../core/dictionaries'
import { qrPicture } from '../../core/qr'
import { daysOld, records } from '../../core/records'
import { refuse } from '../../core/refusal'

dictionaries({
  dangerous_work:
    '1 高处作业|2 受限空间作业|3 动火作业|4 吊装作业|5 临时用电|6 煤气作业|7 动土作业|8 盲板抽堵|10 断路作业',
  fire_work_level: '0 二级动火|1 一级动火|2 特级动火',
  fire_method: '1 电焊|2 气焊|3 气割|4 砂轮打磨|5 喷灯',
  limit_space_work_level: '0 车间级|1 厂级|2 公司级',
  high_work_danger_level: '0 一级（2-5米）|1 二级（5-15米）|2 三级（15-30米）|3 特级（30米以上）',
  lift_work_level: '0 三级（40吨以下）|1 二级（40-100吨）|2 一级（100吨以上）',
  blind_disk_type: '0 堵盲板|1 抽盲板',
  gas_level: '0 一类|1 二类|2 三类',
  gas_level_52: '0 一类|1 二类|2 三类',
})

const drawn = new Map<string, string>()
const pictureOf = (text: string) => drawn.get(text) ?? drawn.set(text, qrPicture(text)).get(text)

/** Approved special work has two codes: one leads to the permit, the other to its briefing. Drawn when first read. */
function qrCodesOf(permit: Permit): Partial<Permit> {
  const { id, dwWorkType, company, approveTime } = permit
  const kind = kindOf(permit)
  if (!approveTime || kind.name === 'gas' || (company !== 'tx' && company !== 'zd')) return {}
  return {
    qrCode: pictureOf(`${pageOf(kind, company)}?id=${id}&dwWorkDetail=1`),
    acceptQrCode: pictureOf(`/subPages/specialWork/acceptSafetyBriefing?id=${id}&workType=${dwWorkType}&accept=true`),
  }
}

/** The permits of all kinds and firms. */
export const permits = records<Permit>({
  search: [
    'licenseNo',
    'applyDepart',
    'applyPersonName',
    'workContent',
    'workPlace',
    'firePlace',
    'limitSpaceName',
    'liftPlace',
    'liftContent',
    'equipName',
    'blockingReason',
  ],
  filters: { dayNumber: daysOld, workType: (row, code) => row.dwWorkType === code },
  add: qrCodesOf,
})

export const kindOf = ({ dwWorkType }: Permit): PermitKind => kindOfCode(dwWorkType)!

/** A permit that is asked for under the addresses of one kind. */
export function needPermit({ code }: PermitKind, id = ''): Permit {
  const permit = permits.need(id)
  return permit.dwWorkType === code ? permit : refuse('该数据不存在')
}

const measures = records<{ id: string; list: MeasureEntry[] }>({})

export const measuresOf = (id: string) => measures.get(id)?.list ?? []

export function keepMeasures(id: string, sent: MeasureEntry[]) {
  const list = sent.map(({ serial, measure, other, safeMeasure }) => ({
    serial,
    measure,
    other,
    safeMeasure,
    businessKey: id,
  }))
  if (measures.get(id)) measures.edit(id, { list })
  else measures.rows.push({ id, list })
}

/** How many numbers were given out, by prefix and day. */
const numbers = records<{ id: string; given: number }>({})

/** "FL-20261226-003": no two people get the same, whether or not they use it. */
export function nextNumber({ prefix }: PermitKind): string {
  const id = `${prefix}-${stamp().slice(0, 10).replaceAll('-', '')}`
  if (!numbers.get(id)) numbers.rows.push({ id, given: 0 })
  return `${id}-${String(++numbers.need(id).given).padStart(3, '0')}`
}
