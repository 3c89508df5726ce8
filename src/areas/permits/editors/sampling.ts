import { asked, entries } from '@/kit/controls'
import type { Validation, Group, Input } from '@/kit/form/useForm'
import { askAnalysis, gasRows, newAnalysis, OXYGEN_RANGE, readingsOf, type GasAnalysisEntry } from '../life/analysis'
import type { Draft } from './editor'
import { shown } from './fields'

type Analysis = Omit<GasAnalysisEntry, 'mainId' | 'workType' | 'gasList'>

/** A new permit, with the gas analysis that is saved along with it. */
export interface Sampled extends Draft, Partial<Analysis> {
  /** A row that only shows. */
  oxygenRange?: never
}

const summary = {
  analysisPlace: ['分析地点:', '请选择分析地点'],
  analysisTime: ['分析时间:', '请选择分析时间'],
  analysisBy: ['分 析 人:', '请输入分析人'],
  oxygenValue: ['含 氧 量:', '请选择含氧量'],
} as const

type Summed = keyof typeof summary
const summed = Object.keys(summary) as Summed[]

/** Without what would go over the permit's own fields. */
function analysisOf(from: Partial<Analysis>): Analysis {
  const { mainId: _, workType: __, ...analysis } = newAnalysis('', '', from)
  return analysis
}

/** The analysis is written on a page of its own, which a tap on any of its rows opens. */
export function samplingGroup(isRequired: boolean, isVerification: boolean): Group<Sampled> {
  async function addAnalyze(of: Sampled) {
    const answer = await askAnalysis(JSON.parse(JSON.stringify(analysisOf(of))), { isVerification })
    return answer && analysisOf(answer)
  }
  const row = (field: Summed): Input<Sampled> => {
    const [label, hint] = summary[field]
    return [label, field, asked({ hint, star: () => isRequired, ask: addAnalyze })]
  }
  const gases = (label: string, field: 'tdwFlammableGasList' | 'tdwToxicGasList'): Input<Sampled> => [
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

export const samplingValidations = summed.map((field): Validation<Sampled> => [field, summary[field][1]])

/** The gases go in one list. A stored permit sends no analysis: its own are kept beside it. */
export function samplingBody(of: Sampled) {
  const taken = of.id ? {} : of
  return {
    ...Object.fromEntries(summed.map((field) => [field, (taken as Sampled)[field] || undefined])),
    gasList: readingsOf(newAnalysis('', '', taken)),
    tdwFlammableGasList: undefined,
    tdwToxicGasList: undefined,
  }
}
