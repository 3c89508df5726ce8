/*
 * Keeps the lists of measured gases and the gas analyses of permits, and decides whether an
 * analysis still holds. Analyses come in with a new permit, from the site or from the seeds, and
 * all go through keepAnalysis. The steps on the site ask needAnalysis, needFreshAnalysis or
 * latestAnalysis before they let work begin or resume.
 */
import type { Gas, GasAnalysis, GasAnalysisRecord, GasReadingRow } from '@/areas/permits/life/records'
import type { Permit } from '@/areas/permits/records'
import { on, reply } from '../../core/answers'
import { now, stamp } from '../../core/clock'
import { idOf } from '../../core/ids'
import { records, type Kept } from '../../core/records'
import { refuse } from '../../core/refusal'
import { permits } from './store'

/**
 * Reads one gas from each part between the bars: '乙炔 0.2' with '%' becomes an upper limit of '0.2'
 * and a lower limit of '0'. The unit goes into the id along with the name.
 */
const gases = (list: string, unit: string) =>
  records<Gas>({
    seed: () =>
      list.split('|').map((line) => {
        const [gasName = '', upperLimit = ''] = line.split(' ')
        return { id: idOf(`gas ${gasName} ${unit}`), gasName, upperLimit, lowerLimit: '0', unit }
      }),
  })

export const flammableGases = gases('高炉煤气 0.5|焦炉煤气 0.5|转炉煤气 0.5|氢气 0.5|甲烷 0.5|乙炔 0.2|丙烷 0.2', '%')
export const toxicGases = gases(
  '一氧化碳 24|硫化氢 7|二氧化硫 2|氨 26|苯 1.8|甲苯 13|二氧化氮 2.6|氰化氢 0.9|氯气 0.3|臭氧 0.15|二氧化碳 5000|萘 9.5',
  'ppm',
)

on('GET /dw/tdwFlammableGas/list', (call) => flammableGases.page(call))
on('GET /dw/tdwToxicGas/list', (call) => toxicGases.page(call))

type SentAnalysis = Partial<GasAnalysis> & { gasList?: GasReadingRow[] }

const analyses = records<GasAnalysisRecord & Kept & { gasList: GasReadingRow[] }>({
  add: () => ({ gasList: undefined }),
})

/**
 * Missing fields are stored as empty strings and a missing list as an empty one, so readers need
 * not test for undefined.
 */
export function keepAnalysis({ id }: Permit, sent: SentAnalysis, by: string) {
  const { analysisPlace = '', analysisTime = '', analysisBy = '', oxygenValue = '', gasList = [] } = sent
  analyses.add({ mainId: id, analysisPlace, analysisTime, analysisBy, oxygenValue, gasList }, by)
}

/**
 * The name of the analyst alone does not count as an analysis.
 */
const hasContent = (sent: SentAnalysis) =>
  !!(sent.analysisPlace || sent.analysisTime || sent.oxygenValue || sent.gasList?.length)

/** The analysis that comes with a new permit, if one does. */
export function keepFirstAnalysis(permit: Permit, sent: SentAnalysis) {
  if (hasContent(sent)) keepAnalysis(permit, sent, permit.createBy!)
}

/**
 * Takes the first match, which relies on the store keeping its newest row first.
 */
export const latestAnalysis = ({ id }: Permit) => analyses.rows.find(({ mainId }) => mainId === id)

export const needAnalysis = (permit: Permit) => latestAnalysis(permit) ?? refuse('尚未进行气体分析')

/** An analysis holds for two hours from the sample, which cannot be later than its record. */
export function needFreshAnalysis(permit: Permit) {
  // Called first so that a permit without any analysis gets its own words, not those about two
  // hours.
  needAnalysis(permit)
  // Stamps are compared as text, which works because they run from year to second. At 10:00 the
  // limit is 08:00: a sample of 07:50 recorded at 09:00 fails, one without a time recorded at
  // 08:30 passes.
  const since = stamp(new Date(now().getTime() - 2 * 3_600_000))
  // Any analysis of the permit may satisfy this, not just the latest.
  const holds = analyses.rows.some(
    ({ mainId, analysisTime, createTime }) =>
      mainId === permit.id && createTime! >= since && (analysisTime || createTime!) >= since,
  )
  if (!holds) refuse('气体分析已超过2小时，请重新进行气体分析')
}

on('POST /dw/gasAnalysisRecord/confirmGasAnalysis', ({ body, user }) => {
  const sent: (SentAnalysis & { mainId: string })[] = Array.isArray(body) ? body : []
  if (!sent.length || !sent.every(hasContent)) refuse('气体分析记录不能为空')
  // All permits are checked before the first analysis is kept, so a list with one ended permit
  // stores nothing.
  for (const { mainId } of sent) {
    const { bpmStatus, constructionStatus } = permits.need(mainId)
    if (bpmStatus === '4' || constructionStatus === 2) refuse('该作业票已结束，不能进行气体分析')
  }
  for (const one of sent) keepAnalysis(permits.need(one.mainId), one, user.username)
  return reply('提交成功', null)
})

on('GET /dw/gasAnalysisRecord/list', (call) => analyses.page(call))
on(
  'GET /dw/gasAnalysisRecord/listGasAnalysisRecordDtlByMainId',
  ({ query }) => analyses.need(query.tdwGasAnalysisRecordId ?? '').gasList,
)
// A permit without an analysis gets an empty gas list, not a refusal.
on(
  'POST /dw/gasAnalysisRecord/getGasAnalysisDetail',
  ({ body }) => latestAnalysis(permits.need(body.mainId)) ?? { gasList: [] },
)
// The answer is null while an analysis holds; otherwise the refusal carries the reason.
on('GET /dw/dangerousWork/gasAnalysisTimeCheck', ({ query }) => {
  needFreshAnalysis(permits.need(query.mainId ?? ''))
  return null
})
