/*
 * Checks `toGcj02` with a point that is shifted and one that returns unchanged, as its longitude
 * 2.35 lies below 72.
 */
import { expect, test } from 'vitest'
import { toGcj02 } from './location'

test.each([
  ['Beijing', [39.915, 116.404], [39.91640428150164, 116.41024449916938]],
  ['a place abroad', [48.85, 2.35], [48.85, 2.35]],
])('shifts %s as maps do', (_, [latitude, longitude], [shownLatitude, shownLongitude]) => {
  const shown = toGcj02({ latitude: latitude!, longitude: longitude! })
  expect(shown.latitude).toBeCloseTo(shownLatitude!, 8)
  expect(shown.longitude).toBeCloseTo(shownLongitude!, 8)
})
