/*
 * Reads the colours out of the stylesheet's text and checks the WCAG contrast of each pair of ink
 * and ground.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'

const style = readFileSync('src/app/style.css', 'utf8')

function luminance(name: string) {
  // Only six-digit hex colours match; another notation makes the test throw.
  const [, ...channels] = new RegExp(`--${name}: #(..)(..)(..);`).exec(style)!
  const [red, green, blue] = channels
    .map((hex) => parseInt(hex, 16) / 255)
    .map((part) => (part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4))
  return 0.2126 * red! + 0.7152 * green! + 0.0722 * blue!
}

test.each([
  ['act-deep', 'act-soft'],
  ['due', 'due-soft'],
  ['danger', 'danger-soft'],
  ['done', 'done-soft'],
  ['ink-soft', 'ground'],
])('a tag in %s on %s can be read in sunlight', (ink, ground) => {
  // The ground must be the lighter colour: swapped, the ratio falls below 1.
  expect((luminance(ground) + 0.05) / (luminance(ink) + 0.05)).toBeGreaterThanOrEqual(4.5)
})
