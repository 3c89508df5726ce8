/*
 * Pins the order in which faultOf finds what is missing, who may leave out the basics, and the
 * shape in which an analysis is sent.
 */
import { expect, it } from 'vitest'
import { analysisToSend, faultOf, isOxygenValueRequired, newAnalysis } from './analysis'
import type { GasAnalysisEntry, GasReadingRow } from './records'

/**
 * A complete reading, so that each case blanks only the field it is about.
 */
const gas = (more: Partial<GasReadingRow> = {}): GasReadingRow => ({
  id: '1',
  gasName: '一氧化碳',
  upperLimit: '24',
  lowerLimit: '0',
  unit: 'ppm',
  value: '0',
  analysisTime: '2026-12-26 08:00',
  analysisSite: '人孔',
  analyzedBy: '吴敏',
  ...more,
})
const basics = { analysisPlace: '风箱', analysisTime: '2026-12-26', analysisBy: '吴敏', oxygenValue: '20.9' }

// Each case gives its name, the entry, whether the basics are required and the expected text; no
// text means no fault. Values are searched through a whole list before analysts, so the second gas
// without a value is named ahead of the first without an analyst.
it.each<[string, Partial<GasAnalysisEntry>, required: boolean, string?]>([
  ['nothing, without any gas', basics, true],
  [
    'nothing in values beyond their range',
    { ...basics, oxygenValue: '3', tdwToxicGasList: [gas({ value: '900' })] },
    true,
  ],
  ['a place of blanks', { ...basics, analysisPlace: '  ' }, true, '请输入分析地点'],
  ['the time before the analyst', { analysisPlace: '风箱' }, true, '请选择分析时间'],
  [
    'every value before any analyst',
    { ...basics, tdwToxicGasList: [gas({ analyzedBy: '' }), gas({ value: '' })] },
    true,
    '第2个有毒有害气体数值不能为空',
  ],
  [
    'toxic gases before flammable ones',
    { ...basics, tdwFlammableGasList: [gas({ value: '' })], tdwToxicGasList: [gas({ analysisSite: '' })] },
    true,
    '第1个有毒有害气体分析部位不能为空',
  ],
  ['oxygen', { ...basics, oxygenValue: '' }, true, '请输入含氧量'],
  ['no basics where they are free', { tdwToxicGasList: [gas()] }, false],
  ['gases all the same', { tdwFlammableGasList: [gas({ analysisTime: '' })] }, false, '第1个可燃气体分析时间不能为空'],
])('misses %s', (_, entered, required, text) => {
  // newAnalysis fills what a case leaves out with blanks and empty lists, which faultOf needs to
  // walk through.
  expect(faultOf(newAnalysis('', '', entered), required)?.[0]).toBe(text)
})

// The first user is exempt by organisation code, the second by tenant. 112 shows that the tenant
// is compared as a whole number, not searched for 12, and an unknown user must give oxygen.
it.each([
  [{ orgCode: 'A01A01A17A01', relTenantIds: '3' }, false],
  [{ orgCode: 'A01A02', relTenantIds: '12' }, false],
  [{ orgCode: 'A01A01', relTenantIds: '112' }, true],
  [{}, true],
])('wants oxygen of %o: %s', (user, required) => expect(isOxygenValueRequired(user)).toBe(required))

it('sends times with seconds, and flammable gases before toxic ones', () => {
  // The blanks around the time are trimmed, and seconds already there stay at 31.
  const tdwToxicGasList = [gas({ id: 'toxic', analysisTime: ' 2026-12-26 08:00:31 ' })]
  const sent = analysisToSend(newAnalysis('7', '2', { ...basics, tdwToxicGasList, tdwFlammableGasList: [gas()] }))
  expect(sent.analysisTime).toBe('2026-12-26 00:00:00')
  expect(sent.gasList.map(({ id, analysisTime }) => [id, analysisTime])).toEqual([
    ['1', '2026-12-26 08:00:00'],
    ['toxic', '2026-12-26 08:00:31'],
  ])
})
