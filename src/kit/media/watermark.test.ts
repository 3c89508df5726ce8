/*
 * Checks the watermark's geometry and texts without a canvas: `layOut` gets a `measure` that takes
 * each character to be as wide as the font size, so widths can be worked out by hand.
 */
import { expect, test, vi } from 'vitest'
import { layOut, moment } from './watermark'

vi.mock('@/platform/system', () => ({ platform: 'web' }))

const measure = (text: string, size: number) => text.length * size
const texts = { userName: '吴敏', weekday: '星期六', systemName: 'Korvane', subtitle: '' }

test('the panel stands in the middle, above the lower edge', () => {
  // Here u is 1 and the texts need 298 + 46 + 286 + 40 = 670, so the minimum of 716 holds and x is
  // (750 - 716) / 2 = 17.
  const { panel, large } = layOut({ width: 750, height: 1000 }, texts, measure)
  expect([panel.x, panel.width, panel.y + panel.height, large]).toEqual([17, 716, 980, 28])
})

test('everything grows with the photo', () => {
  const { panel, badge } = layOut({ width: 3000, height: 4000 }, texts, measure)
  expect([panel.width, badge.height]).toEqual([2864, 200])
})

// The first name has 8 characters and needs 434 + 46 + 286 + 40 = 806 pixels, so the layout is
// done again with u = 750 / 806.
test.each(['古丽娜尔·买买提', '阿卜杜热合曼·阿卜杜克热木江'])(
  '%s: a long name widens the panel within the photo',
  (userName) => {
    const { panel, divider, logo, badge, u, large } = layOut(
      { width: 750, height: 1000 },
      { ...texts, userName },
      measure,
    )
    expect(panel.width).toBeGreaterThan(716)
    expect(panel.x).toBeGreaterThanOrEqual(0)
    expect(panel.x + panel.width / 2).toBeCloseTo(375)
    expect(divider.x).toBeGreaterThanOrEqual(badge.x + 210 * u + measure(userName, large))
    expect(logo.x).toBeGreaterThan(divider.x + divider.width)
  },
)

test('tells the moment of the photo', () => {
  expect(moment(new Date(2026, 0, 4, 7, 5))).toEqual({ time: '07:05', date: '2026年01月04日', weekday: '星期日' })
})
