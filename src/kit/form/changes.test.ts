/*
 * Plays out an editor whose record others may change at the same time. `take` brings in the record
 * as it is stored, the user's input lies in `data`, and `pack` gives what he has changed, to be
 * sent or kept. `nextClash` names fields that both sides have changed, one group at a time. What
 * is a change depends on the record taken before and on what became of a request, so the order of
 * the calls matters in each test.
 */
import { expect, test } from 'vitest'
import { holdsChanges, prefill, trackChanges } from './changes'

const stored = { content: '补焊', guardian: 'a', guardianName: '李明', end: '18:00', state: '2', place: null }

/** An editor of that record, in which the user has then made some changes at once. */
async function edit(entered: object) {
  const form = trackChanges<Record<string, unknown>>({ content: '', place: '' })
  form.take(stored)
  // Fields set in one go belong together, and the awaited promise closes that group. What a test
  // sets later is a change of its own.
  Object.assign(form.data, entered)
  await Promise.resolve()
  return form
}

// Each row gives the user's changes, those of others, what the form holds differently from both
// laid together, and the fields named as a clash. The unchanged name 李明 still goes with its
// account, because both were entered in one go.
test.each<[string, object, object, object, string[] | undefined]>([
  ['what only others changed is taken over', { content: '气割' }, { end: '15:00', state: '4' }, {}, undefined],
  ['what both changed is named', { end: '20:00' }, { end: '15:00' }, { end: '20:00' }, ['end']],
  ['both changed it alike', { end: '15:00' }, { end: '15:00' }, {}, undefined],
  [
    'people are told apart by their accounts, and times by their minutes',
    { crew: [{ username: '1005', avatar: '/face.png' }], start: '2026-12-26 08:30:00' },
    { crew: [{ username: '1005', realname: '赵海涛' }], start: '2026-12-26 08:30' },
    {},
    undefined,
  ],
  [
    'a person goes with his own name, though the one before was called the same',
    { guardian: 'b', guardianName: '李明' },
    { guardian: 'c', guardianName: '王强' },
    { guardian: 'b', guardianName: '李明' },
    ['guardian', 'guardianName'],
  ],
  ['an emptied field goes back as null where it was null', { place: '' }, {}, { place: null }, undefined],
])('of a record that others have changed too, %s', async (_, mine, others, kept, clash) => {
  const form = await edit(mine)
  const now = { ...stored, ...others }
  form.take(now)
  expect(form.data).toEqual({ ...now, ...mine, ...kept })
  expect(form.nextClash(now)).toEqual(clash)
  expect(form.nextClash(now), 'it is named once').toBeUndefined()
})

// The record began at 18:00 and now says 15:00. Once the clash is named, 18:00 is measured against
// 15:00, so it is a change and not a return to the start.
test('after a clash was named, the old value that is typed again stays the user’s own', async () => {
  const form = await edit({ end: '20:00' })
  const now = { ...stored, end: '15:00' }
  form.take(now)
  form.nextClash(now)
  form.data.end = '18:00'
  form.take(now)
  expect(form.data.end).toBe('18:00')
})

test('what the user types while his changes are sent is no clash with them', async () => {
  const form = await edit({ end: '20:00' })
  const sent = form.pack()!
  form.data.end = '21:00'
  // From here 20:00 counts as stored, so a record that says so is nobody else's change, and only
  // 21:00 is left to send.
  form.saved(sent)
  const now = { ...stored, ...sent.entered }
  form.take(now)
  expect([form.data.end, form.nextClash(now), form.pack()?.entered]).toEqual(['21:00', undefined, { end: '21:00' }])
})

test('what the back end makes of a save is nobody else’s change, also once its user has typed on', async () => {
  const form = await edit({ crew: ['b', 'a'] })
  form.data.end = '20:00'
  form.saved(form.pack()!)
  form.data.end = '21:00'
  const now = { ...stored, crew: ['a', 'b'], end: '20:00:00' }
  // The `true` marks the record as what came of the user's own save, so the sorted crew and the
  // added seconds are accepted. The later 15:00 comes without it and is a clash.
  form.take(now, true)
  expect([form.nextClash(now), form.pack()?.entered, form.data.crew]).toEqual([undefined, { end: '21:00' }, ['a', 'b']])
  form.take({ ...now, end: '15:00' })
  expect(form.nextClash({ ...now, end: '15:00' })).toEqual(['end'])
})

test.each<[string, object, string, object | undefined]>([
  ['holds what was sent', { end: '20:00' }, '18:00', { end: '18:00' }],
  ['was changed by somebody else', { end: '15:00' }, '15:00', undefined],
])('what is set back after a save without an answer, where the record %s', async (_, others, shown, sent) => {
  const form = await edit({ end: '20:00' })
  // Neither `saved` nor `refused` follows, so it is open whether 20:00 arrived. If the record
  // holds it, going back to 18:00 must be sent. If it says 15:00, the user is back where he began,
  // and the other's value is taken over.
  form.send()
  form.data.end = '18:00'
  const now = { ...stored, ...others }
  form.take(now)
  expect([form.nextClash(now), form.data.end, form.pack()?.entered]).toEqual([undefined, shown, sent])
})

test('a refused change that is set back is none', async () => {
  const form = await edit({ end: '20:00' })
  // The refusal settles that 20:00 was not stored, so 18:00 equals the record again.
  form.refused(form.send()!)
  form.data.end = '18:00'
  expect(form.isTouched()).toBe(false)
})

test('what may not be kept stands nowhere in what is kept', async () => {
  const form = await edit({ number: '42010619800101' })
  form.send()
  // The whole text is searched, not just what was entered, since a request under way may hold the
  // number as well.
  expect(JSON.stringify(form.pack({ number: undefined }))).not.toContain('4201')
})

test('what the app has filled in stays while nobody changes the record, and what that lacks stays out', () => {
  const form = trackChanges<Record<string, unknown>>({ place: '', units: [] })
  const record = { ...stored, units: undefined }
  form.take(record)
  prefill(form.data, { place: '高炉' })
  // The same record again leaves 高炉 alone. A record with a new place wins over it without a clash,
  // since the user never typed it.
  form.take(record)
  expect([form.data.place, form.data.units, form.isTouched()]).toEqual(['高炉', undefined, false])
  form.take({ ...record, place: '转炉' })
  expect(form.data.place).toBe('转炉')
})

test('what a reload has kept is laid over the record as it is by then', async () => {
  // The old 18:00 has to survive as JSON too; without it, 15:00 could not be known as somebody
  // else's change.
  const kept = JSON.parse(JSON.stringify((await edit({ end: '20:00' })).pack()))
  const form = trackChanges<Record<string, unknown>>({ content: '' })
  const now = { ...stored, content: '气割', end: '15:00' }
  form.take(now)
  form.unpack(kept)
  expect(form.data).toEqual({ ...now, end: '20:00' })
  expect(form.nextClash(now)).toEqual(['end'])
})

test('after a reload too, each field that both have changed is named, and only what belongs together goes together', async () => {
  const first = await edit({ end: '20:00' })
  Object.assign(first.data, { guardian: 'b', guardianName: '李明' })
  await Promise.resolve()
  const form = trackChanges<Record<string, unknown>>({ content: '' })
  form.take(stored)
  form.unpack(JSON.parse(JSON.stringify(first.pack())))
  await Promise.resolve()
  const now = { ...stored, end: '15:00', guardian: 'c' }
  form.take(now)
  expect(form.data).toMatchObject({ end: '20:00', guardian: 'b', guardianName: '李明' })
  // The guardian and his name were entered in one go and are named together; the end was entered
  // before them and is named by itself.
  expect([form.nextClash(now), form.nextClash(now)]).toEqual([['guardian', 'guardianName'], ['end']])
})

test('what the app fills in is no input, nor does it belong together', async () => {
  const form = trackChanges<Record<string, unknown>>({ number: '' })
  prefill(form.data, { number: 'FL-001', unit: '高炉车间' })
  await Promise.resolve()
  expect([form.data.number, form.isTouched()]).toEqual(['FL-001', false])
  form.data.number = 'FL-002'
  // Number and unit were filled in together, yet changing the number does not send the unit along.
  expect(form.pack()?.entered).toEqual({ number: 'FL-002' })
})

// True needs every changed field to have arrived, false needs them all as before. Anything between
// cannot be told and gives undefined.
test.each([
  ['holds it', { end: '20:00', content: '气割' }, true],
  ['is as it was', stored, false],
  ['was changed otherwise', { end: '15:00', content: '气割' }, undefined],
  ['holds only one of its fields', { end: '20:00', content: '补焊' }, undefined],
])('whether a change without an answer arrived, where the record %s', async (_, now, arrived) => {
  expect(holdsChanges(now, (await edit({ end: '20:00', content: '气割' })).pack()!)).toBe(arrived)
})
