/*
 * Checks the table of permit kinds against what is built on it. Its firms must lead to pages that
 * the host has, and starting a permit must pick the flow code and the two form addresses by kind,
 * firm and tenant. The remaining tests cover how ticked measures and handwritten words become the
 * saved list, and how two times become the text of a permit's validity.
 */
import { describe, expect, it } from 'vitest'
import { isPage, pagePath } from '@/host/pages'
import { kindNamed, kinds, type Company, type PermitKindName } from './catalogue'
import { editorOf, pageOf, permitProcess } from './companies'
import { firmMeasures, specialMeasures } from './measureLists'
import { measuresToSave } from './measures'
import { calculateValidTime } from './shown'

describe.each(kinds)('$title', (kind) => {
  it('has a list, and a page to write and to open it for each of its firms', () => {
    const companies = Object.keys(kind.formUrls) as Company[]
    // Gas is asked only for its editor; the other kinds need a page to open as well, for each firm
    // that has a form address.
    const pages = companies.flatMap((one) =>
      kind.name === 'gas' ? [editorOf(kind, one)] : [editorOf(kind, one), pageOf(kind, one)],
    )
    // Comparing the leftovers with an empty list makes a failure name the missing pages.
    expect(pages.filter((page) => !isPage(page))).toEqual([])
    expect(pagePath(kind.list)).toBeDefined()
  })
})

// Tenant 12 moves "tx" to the "mq" flow where a kind has one: high work gives
// `dev_tdw_high_work_tx_mq`, while "rw" is unaffected and gas, without an "mq" code, keeps its
// "tx" one. Road blocking names no firm and falls to its default, "pj".
it.each<[PermitKindName, string | null, number, string, string, string]>([
  ['fire', 'pj', 11, 'dev_tdw_fire_license_pj', 'dw/modules/pj/FireLicensePjForm', 'applyform/fire'],
  ['fire', 'tx', 3, 'dev_tdw_fire_license_tx', 'dw/special/modules/FireWorkForm', 'applyform/fireForm'],
  ['high', 'tx', 12, 'dev_tdw_high_work_tx_mq', 'dw/special/modules/HighWorkTxForm', 'applyform/highWorkForm'],
  ['high', 'rw', 12, 'dev_tdw_high_work_rw', 'dw/modules/rw/HighWorkRwForm', 'applyform/highWork'],
  ['dig', 'yh', 3, 'dev_tdw_dig_work_001', 'dw/modules/DigWorkForm', 'applyform/digWork'],
  ['dig', 'tx', 12, 'dev_tdw_dig_special_work_mq', 'dw/special/modules/DigWorkTxForm', 'applyform/digWorkForm'],
  ['limit', 'zd', 3, 'dev_tdw_limit_space_zd', 'dw/zdSpecial/LimitSpaceZdForm', 'applyform/limitSpace'],
  ['gas', 'tx', 12, 'dev_tdw_gas_license', 'dw/special/modules/GasLicenseForm', 'applyform/gas'],
  ['block', null, 3, 'dev_tdw_road_blocking_pj', 'dw/modules/pj/RoadBlockingPjForm', 'applyform/roadBlocking'],
])('starts a %s permit of %s, tenant %i, into %s', (name, company, tenantId, flowCode, formUrl, formUrlMobile) => {
  expect(permitProcess(kindNamed(name)).start({ id: '1', company, tenantId })).toEqual({
    flowCode,
    formUrl,
    formUrlMobile,
  })
})

it("starts a permit that names no firm with the user's own, whatever was started before it", () => {
  const { start } = permitProcess(kindNamed('lift'), () => 'rw')
  // The same `start` is used twice, so a firm remembered from this call would show in the next:
  // the result must be neither "pj" nor the kind's own default "kb", but the "rw" of the callback.
  start({ id: '1', company: 'pj' })
  expect(start({ id: '2', company: null }).flowCode).toBe('dev_tdw_lift_license_rw')
})

it('writes the measure by hand once, and takes it back with its words', () => {
  // Two serials must give two measures: the words go into a ticked measure and add no third one.
  const texts = (written: string) =>
    measuresToSave(specialMeasures.fire, { serials: [18, 9] }, written).map(({ measure }) => measure)
  expect(texts('铺防火毯')).toEqual(['电焊机所处位置已考虑防火防爆要求,且已可靠接地', '其他安全措施：铺防火毯'])
  // This would still show the earlier words if they had been written into the shared measure list.
  expect(texts('')[1]).toBe('其他安全措施：')
  // Words alone save nothing while no measure is ticked.
  expect(measuresToSave(firmMeasures.fire, { serials: [] }, '铺防火毯')).toEqual([])
})

// Seconds are dropped and `2026/12/27 8:05` is padded to `2026-12-27 08:05`. A time that is empty
// or cannot be read is left out together with the "~".
it.each([
  ['2026-12-26 09:30:12', '2026/12/27 8:05', '2026-12-26 09:30 ~ 2026-12-27 08:05'],
  ['2026-12-26 09:30:12', '', '2026-12-26 09:30'],
  ['待定', '2026-12-27 17:00', '2026-12-27 17:00'],
])('holds from %s to %s', (approveTime, validEndTime, text) => {
  expect(calculateValidTime({ approveTime, validEndTime })).toBe(text)
})
