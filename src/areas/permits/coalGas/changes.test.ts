/*
 * Tests how an operator's unsaved sheet is reconciled with the one saved meanwhile. Each case
 * builds sheets that differ in one detection row, then asks which tables saving would overwrite
 * and what carrying the changes over leaves.
 */
import { beforeAll, expect, it } from 'vitest'
import { WAITING } from '@/platform/unsent'
import { settings } from '@/service/settings'
import { carriedOver, contentsOf, isChanged, overwritten } from './changes'
import { purgeOf, type Purge } from './sheet'

/**
 * Photo paths are compared as full addresses, which are built from this setting.
 */
const STORE = 'https://plant.example/static'
beforeAll(() => void (settings.staticDomainURL = STORE))

/** A sheet whose first detection rows, before and after the work, say this. */
function sheet(before: object = {}, after: object = {}): Purge {
  const made = purgeOf({ gasClean: 1 })
  // The rows are changed in place, so this relies on `purgeOf` making new ones at each call.
  Object.assign(made.gasDetectBeforeList[0]!, before)
  Object.assign(made.gasDetectAfterList[0]!, after)
  return made
}

const seen = contentsOf(sheet())
const eight = { measureValue: '8' }
const nine = { measureValue: '9' }

// The last case passes because a null reading counts as blank, the switch is compared as on or
// off, and `id` and `operator` are not compared.
it.each<[string, Purge, boolean]>([
  ['a reading', sheet(eight), true],
  ['the switch', { ...sheet(), gasClean: 0 }, true],
  ['a photo that is not stored yet', sheet({ [WAITING]: { operatePhoto: ['1'] } }), true],
  ['what the back end adds', { ...sheet({ id: '7', operator: '赵海涛', measureValue: null }), gasClean: '1' }, false],
])('knows whether %s is a change', (_, own, changed) => expect(isChanged({ own, seen })).toBe(changed))

it('puts his changes beside what was saved in other tables', () => {
  const saved = sheet({}, nine)
  const before = { own: sheet(eight), seen }
  // His blank second table would erase the saved 9; the first table is no clash, since nobody else
  // has touched it.
  expect(overwritten(before, saved)).toEqual(['gasDetectAfterList'])
  const after = carriedOver(before, saved)
  expect(after.own).toEqual(sheet(eight, nine))
  expect(overwritten(after, saved)).toEqual([])
})

it('keeps his table where both have changed it, and remembers that however often the permit is read', () => {
  const saved = sheet(nine)
  // Carried over twice on purpose: `seen` must keep the old text of the clashing table, or the
  // second reading would take the clash as settled.
  const changes = carriedOver(carriedOver({ own: sheet(eight), seen }, saved), saved)
  expect(changes.own).toEqual(sheet(eight))
  expect(overwritten(changes, saved)).toEqual(['gasDetectBeforeList'])
})

it('knows his own save whose answer was lost', () => {
  // The bare path and the stored address, with `#` as `%23`, become the same text, so the table
  // counts as already saved and the saved rows with their ids replace his.
  const changes = { own: sheet({ ...eight, operatePhoto: '/2#炉.png' }), seen }
  const saved = sheet({ ...eight, operatePhoto: `${STORE}/2%23炉.png`, id: '7', operator: '赵海涛' })
  expect(overwritten(changes, saved)).toEqual([])
  expect(carriedOver(changes, saved)).toEqual({ own: saved, seen: contentsOf(saved) })
})
