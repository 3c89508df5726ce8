/*
 * Pins when a list of measures may be sent and what signing them all at once changes.
 */
import { expect, it } from 'vitest'
import { isSigned, signAll, toConfirm, type Measure } from './confirmation'

const measure = (serial: number, more: Partial<Measure> = {}) => ({
  ...toConfirm({ serial, measure: '', other: 0 }),
  ...more,
})

// The message names the serial, 5 here, not the place in the list; a serial of 0 falls back to the
// place. A measure that is not involved needs a signature too.
it.each<[Measure[], string]>([
  [[], '请至少选择一条措施'],
  [[measure(1, { signPic: 'a' }), measure(5, { involve: 0 })], '第5条措施未提交签名'],
  [[measure(0)], '第1条措施未提交签名'],
])('sends no list with a measure unsigned (%#)', (measures, text) => {
  expect(isSigned(measures)).toContain(text)
})

it('signs all at once as involved, without losing a photo of a measure', () => {
  const measures = [measure(1, { involve: 0, signPic: 'before', scenePic: 'own' }), measure(2)]
  signAll(measures, { signPic: 'once', scenePic: 'site' })
  expect(measures).toMatchObject([
    { involve: 1, signPic: 'once', scenePic: 'own' },
    { involve: 1, signPic: 'once', scenePic: 'site' },
  ])
})
