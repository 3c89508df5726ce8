/*
 * Builds the input form of a gas analysis: basics, two lists of gases and oxygen. Gases are chosen
 * from reference lists, and every new row starts with the time, place and analyst of the first
 * reading there is. Later edits of these three are copied to the rows of both lists, so the
 * readings stay alike, while each gas keeps its own value.
 */
import { entries, minute, text } from '@/kit/controls'
import type { Group, Input } from '@/kit/form/useForm'
import { pickRows } from '@/kit/pickers/pickRows'
import { gasRows, OXYGEN_RANGE, rangeOf, readingsOf } from './analysis'
import type { GasAnalysisEntry, GasReadingRow } from './records'

const FlammableGasSelect = { title: '选择可燃气体', path: '/dw/tdwFlammableGas/list', gasType: '3' } as const
const ToxicGasSelect = { title: '选择有毒有害气体', path: '/dw/tdwToxicGas/list', gasType: '1' } as const

type GasSelect = typeof FlammableGasSelect | typeof ToxicGasSelect

/** One sample is taken for all gases of an analysis: what is said of it in one row holds for all. */
function readingRows(of: GasAnalysisEntry): Input<GasReadingRow>[] {
  const shared = (field: 'analysisTime' | 'analysisSite' | 'analyzedBy', hint: string) => ({
    star: true as const,
    hint,
    // readingsOf makes a new array but holds the entry's own rows, so writing to them changes both
    // lists. The edited row must already hold its new value when this runs.
    changed: (row: GasReadingRow) => readingsOf(of).forEach((other) => (other[field] = row[field])),
  })
  return [
    ['数  值:', 'value', text({ star: true, hint: '请输入数值' })],
    ['分析时间:', 'analysisTime', minute(shared('analysisTime', '请选择取样分析时间'))],
    ['分析部位:', 'analysisSite', text(shared('analysisSite', '请输入分析部位'))],
    ['分 析 人:', 'analyzedBy', text(shared('analyzedBy', '请输入分析人'))],
  ]
}

async function pickGases({ title, path, gasType }: GasSelect, before: GasReadingRow[], of: GasAnalysisEntry) {
  const picked = await pickRows({
    title,
    path,
    // A typed CO is sent as *CO*; an empty search sends null.
    search: (typed) => ({ gasName: typed ? `*${typed}*` : null }),
    rows: [
      ['气体名称：', 'gasName'],
      ['参考范围：', rangeOf],
    ],
    many: true,
    need: '数据不能为空，请选择数据！',
  })
  // Flammable gases come first in readingsOf, so a first toxic gas still takes over what was
  // written for them. Without any reading the three start empty.
  const { analysisTime = '', analysisSite = '', analyzedBy = '' } = readingsOf(of)[0] ?? {}
  const begun = { gasType, checked: true, value: '', analysisTime, analysisSite, analyzedBy }
  // Gases already in this list are dropped by id, so a second choice does not add them twice. The
  // starting values are laid over the chosen record last, so the value begins empty whatever the
  // record holds. Going back without a choice gives undefined.
  return picked?.filter(({ id }) => !before.some((one) => one.id === id)).map((gas) => Object.assign({}, gas, begun))
}

/**
 * The first two gas rows, name and range, are only shown; the others are inputs here. Reordering
 * gasRows would change what this shows.
 */
const gases = (select: GasSelect) =>
  entries<GasAnalysisEntry, GasReadingRow>({
    shown: gasRows.slice(0, 2),
    rows: readingRows,
    add: select.title,
    next: (before, of) => pickGases(select, before, of),
    asks: ({ gasName }) => `你确定要删除【${gasName}】吗？`,
  })

export function analysisRows(isBasicInfoRequired: boolean): Group<GasAnalysisEntry>[] {
  // Stars the basics and oxygen together. The gas rows keep their star regardless, as faultOf
  // checks them in either case.
  const star = () => isBasicInfoRequired
  return [
    {
      title: '基本信息',
      rows: [
        ['分析地点:', 'analysisPlace', text({ star, hint: '请输入分析地点' })],
        ['分析时间:', 'analysisTime', minute({ star, hint: '请选择分析时间' })],
        ['分 析 人:', 'analysisBy', text({ star, hint: '请输入分析人' })],
      ],
    },
    [['可燃气体参考标准', 'tdwFlammableGasList', gases(FlammableGasSelect)]],
    [['有毒有害气体介质及含量参考标准', 'tdwToxicGasList', gases(ToxicGasSelect)]],
    {
      title: `含氧量参考标准 ${OXYGEN_RANGE}`,
      rows: [['含 氧 量:', 'oxygenValue', text({ star, hint: '请输入含氧量' })]],
    },
  ]
}
