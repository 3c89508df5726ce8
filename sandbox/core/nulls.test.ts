/*
 * Checks that withNulls fills in whatever a record lacks, and that it does so on a copy. The
 * comparison is strict, since a looser one would take an undefined field for a missing one.
 */
import { expect, test } from 'vitest'
import { withNulls } from './nulls'
import { records } from './records'

interface Valve {
  id: string
  state?: string
  remark?: string
  closedBy?: string
}

const valves = records<Valve>({
  columns: ['closedBy'],
  texts: { state: 'valve_state' },
  seed: () => [{ id: '1' }, { id: '2', state: '1', remark: '渗漏' }],
})
/**
 * The keys state and remark are known from the second row, closedBy only from the declared
 * columns.
 */
const bare = { id: '1', state: null, remark: null, closedBy: null }

test.each<[string, () => unknown, unknown]>([
  ['an empty text or no value', () => ({ a: '', b: undefined, c: 0, d: false }), { a: null, b: null, c: 0, d: false }],
  ['a key that only another row has', () => [{ a: [{ b: '' }] }, {}], [{ a: [{ b: null }] }, { a: null }]],
  ['a stored record', () => valves.need('1'), bare],
  ['a shown record', () => ({ ...valves.show(valves.need('1')) }), { ...bare, state_dictText: null }],
])('null is sent for %s', (_, answer, sent) => {
  expect(withNulls(answer())).toStrictEqual(sent)
  expect(valves.need('1'), 'what is stored stays as it is').toStrictEqual({ id: '1' })
})
