/*
 * Runs the coal-gas editor's validations and its request body on a draft that is complete except
 * for the purge sheet.
 */
import { expect, it } from 'vitest'
import { firstFailing } from '@/kit/form/useForm'
import { bodyOf } from '../editors/editor'
import { gasEditor, type GasDraft } from './editor'

const editorOf = (isAdd: boolean) => gasEditor({ isAdd, disabled: false })

/**
 * Starting from the editor's own `start` values brings in the blank tables that the sheet's check
 * and the body read.
 */
const written = (more: Partial<GasDraft> = {}) =>
  ({
    ...editorOf(true).start!(''),
    applyDate: '2020-01-01 08:00',
    applyUnit: '高炉车间',
    worker: '1005',
    workDepart: '7',
    workDepartHead: '1002',
    workContent: '更换补偿器',
    workLevel: '0',
    ...more,
  }) as GasDraft

// A blank sheet matters only when switched on, as number or as text. Seven days exactly are
// allowed, and one minute more is not.
it.each<[Partial<GasDraft>, boolean]>([
  [{}, false],
  [{ gasClean: 1 }, true],
  [{ gasClean: '1' }, true],
  [{ startDate: '2026-12-01 08:00', endDate: '2026-12-08 08:00' }, false],
  [{ startDate: '2026-12-01 08:00', endDate: '2026-12-08 08:01' }, true],
])('with a blank sheet and %j, stops the submit: %s', async (more, stops) => {
  expect(await firstFailing(editorOf(true).validations, written(more))).toBe(stops)
})

it('sends the tables as one list even where they are switched off, and dates only a new permit anew', () => {
  // The round trip through JSON drops the fields set to undefined, leaving what is really sent.
  const sent = (isAdd: boolean) => JSON.parse(JSON.stringify(bodyOf(editorOf(isAdd), written())))
  expect(Object.keys(sent(true)).filter((field) => field.endsWith('List'))).toEqual(['appendixList'])
  expect(sent(true).appendixList).toHaveLength(9)
  // Text comparison is enough, as the year comes first.
  expect(sent(true).applyDate > sent(false).applyDate).toBe(true)
  expect(sent(false).applyDate).toBe('2020-01-01 08:00')
})
