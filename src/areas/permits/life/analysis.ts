import type { Fault } from '@/kit/form/useForm'
import { openPicker } from '@/kit/pickers/pick'
import type { Row } from '@/kit/types'
import type { User } from '@/service/records'
import { me } from '@/service/session'
import { FUEL_TENANT } from '../companies'
import type { Gas, GasAnalysisEntry, GasReadingRow } from './records'

export type { GasAnalysisEntry, GasReadingRow }

export const OXYGEN_RANGE = '19.5-21%'

/** The power plant's people and the fuel firm's may leave out place, time, analyst and oxygen. */
export const isOxygenValueRequired = (user: Partial<User> | undefined = me()) =>
  !user?.orgCode?.includes('A01A01A17') && Number(user?.relTenantIds) !== FUEL_TENANT

/** The reference lists name the upper limit first. */
export const rangeOf = ({ upperLimit, lowerLimit, unit }: Gas) => `${upperLimit ?? ''}~${lowerLimit ?? ''}${unit ?? ''}`

/** The card of a gas that was measured. */
export const gasRows: Row<GasReadingRow>[] = [
  ['名  称:', 'gasName', { head: true }],
  ['参考范围:', rangeOf],
  ['数  值:', 'value'],
  ['分析时间:', 'analysisTime'],
  ['分析部位:', 'analysisSite'],
  ['分 析 人:', 'analyzedBy'],
]

/** Lets the user write the analysis of a permit that is not stored yet. Nothing where he went back. */
export async function askAnalysis(before?: Partial<GasAnalysisEntry>, { isVerification = true } = {}) {
  const answer = await openPicker<Required<GasAnalysisEntry>>(
    'analyze',
    isVerification ? {} : { isVerification },
    before,
  )
  return answer?.[0]
}

export const newAnalysis = (mainId = '', workType = '', from: Partial<GasAnalysisEntry> = {}): GasAnalysisEntry => ({
  mainId,
  workType,
  analysisPlace: from.analysisPlace ?? '',
  analysisTime: from.analysisTime ?? '',
  analysisBy: from.analysisBy ?? '',
  oxygenValue: from.oxygenValue ?? '',
  tdwFlammableGasList: from.tdwFlammableGasList ?? [],
  tdwToxicGasList: from.tdwToxicGasList ?? [],
})

export const readingsOf = (of: GasAnalysisEntry) => [...of.tdwFlammableGasList, ...of.tdwToxicGasList]

const isBlank = (text?: string | null) => !String(text ?? '').trim()

const basics = [
  ['analysisPlace', '请输入分析地点'],
  ['analysisTime', '请选择分析时间'],
  ['analysisBy', '请输入分析人'],
] as const

const lists = [
  ['tdwToxicGasList', '有毒有害气体'],
  ['tdwFlammableGasList', '可燃气体'],
] as const

const readings = [
  ['value', '数值'],
  ['analysisTime', '分析时间'],
  ['analysisSite', '分析部位'],
  ['analyzedBy', '分析人'],
] as const

/** The first thing that an analysis lacks. Its values are not judged. */
export function faultOf(of: GasAnalysisEntry, isBasicInfoRequired: boolean): Fault | undefined {
  for (const [field, text] of basics) if (isBasicInfoRequired && isBlank(of[field])) return [text, field]
  for (const [list, gases] of lists) {
    for (const [field, label] of readings) {
      const at = of[list].findIndex((row) => isBlank(row[field]))
      if (at >= 0) return [`第${at + 1}个${gases}${label}不能为空`, `${list}.${at}.${field}`]
    }
  }
  return isBasicInfoRequired && isBlank(of.oxygenValue) ? ['请输入含氧量', 'oxygenValue'] : undefined
}

/** A day, or a time to the minute, as a time with its seconds. */
const withSeconds = (time?: string | null) =>
  (time ?? '')
    .trim()
    .replace(/^\d{4}-\d\d-\d\d$/, '$& 00:00')
    .replace(/^\d{4}-\d\d-\d\d \d\d:\d\d$/, '$&:00')

const timed = <T extends { analysisTime?: string | null }>(of: T): T => ({
  ...of,
  analysisTime: withSeconds(of.analysisTime),
})

/** An analysis as the back end and the editors take it. */
export function analysisToSend(of: GasAnalysisEntry): Required<GasAnalysisEntry> {
  const sent = {
    ...timed(of),
    tdwFlammableGasList: of.tdwFlammableGasList.map(timed),
    tdwToxicGasList: of.tdwToxicGasList.map(timed),
  }
  return { ...sent, gasList: readingsOf(sent) }
}
