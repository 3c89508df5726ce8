import { picker, entries } from '@/kit/controls'
import type { Validation, Group, Input } from '@/kit/form/useForm'
import { askAnalysis, gasRows, newAnalysis, OXYGEN_RANGE, readingsOf, type GasAnalysisEntry } from '../life/analysis'
import type { PermitDraft } from './editor'
import { shown } from './fields'

type Analysis = Omit<GasAnalysisEntry, 'mainId' | 'workType' | 'gasList'>

/** A new permit, with the gas analysis that is saved along with it. */
export interface SampledDraft extends PermitDraft, Partial<Analysis> {
  /** A row that only shows. */
  oxygenRange?: never
}

const summary = {
  analysisPlace: ['分析地点:', '请选择分析地点'],
  analysisTime: ['分析时间:', '请选择分析时间'],
  analysisBy: ['分 析 人:', '请输入分析人'],
  oxygenValue: ['含 氧 量:', '请选择含氧量'],
} as const

type SummaryField = keyof typeof summary
const summaryFields = Object.keys(summary) as SummaryField[]

/** Without the fields that would replace the permit's own. */
function analysisOf(from: Partial<Analysis>): Analysis {
  const { mainId: _, workType: __, ...analysis } = newAnalysis('', '', from)
  return analysis
}

/** The analysis is written on a page of its own, which a tap on any of its rows opens. */
export function samplingGroup(isRequired: boolean, isVerification: boolean): Group<SampledDraft> {
  async function addAnalyze(of: SampledDraft) {
    const answer = await askAnalysis(JSON.parse(JSON.stringify(analysisOf(of))), { isVerification })
    return answer && analysisOf(answer)
  }
  const row = (field: SummaryField): Input<SampledDraft> => {
    const [label, hint] = summary[field]
    return [label, field, picker({ hint, star: () => isRequired, ask: addAnalyze })]
  }
  const gases = (label: string, field: 'tdwFlammableGasList' | 'tdwToxicGasList'): Input<SampledDraft> => [
    label,
    field,
    entries({ shown: gasRows, show: (of) => !!of[field]?.length, locked: true, add: '', next: () => undefined }),
  ]
  return {
    title: '气体取样分析',
    fold: 'open',
    rows: [
      row('analysisPlace'),
      row('analysisTime'),
      row('analysisBy'),
      gases('可燃气体参考标准', 'tdwFlammableGasList'),
      gases('有毒有害气体介质及含量参考标准', 'tdwToxicGasList'),
      ['含氧量参考标准', 'oxygenRange', shown({ read: () => OXYGEN_RANGE })],
      row('oxygenValue'),
    ],
  }
}

export const samplingValidations = summaryFields.map((field): Validation<SampledDraft> => [field, summary[field][1]])

/** The gases go in one list. A stored permit sends no analysis: its own are kept beside it. */
export function samplingBody(of: SampledDraft) {
  const taken = of.id ? {} : of
  return {
    ...Object.fromEntries(summaryFields.map((field) => [field, (taken as SampledDraft)[field] || undefined])),
    gasList: readingsOf(newAnalysis('', '', taken)),
    tdwFlammableGasList: undefined,
    tdwToxicGasList: undefined,
  }
}
