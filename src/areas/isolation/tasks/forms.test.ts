/*
 * Checks what the lockout form sends and refuses for each kind of energy, and whether a task that
 * got no answer can be found among the stored ones.
 */
import { expect, test } from 'vitest'
import type { MaintenanceTask } from '../records'
import { blankLockout, checkPoints, toNewLockout } from './lockoutForm'
import { arrivalAmong, blankTask, toNewTask } from './taskForm'

const point = (energyName: string) => ({ equipmentName: '风机', energyName })
/**
 * The cast lets a number through, because 3 must choose the same points as '3'.
 */
const lockout = (energyLock: string | number, electrical = '主电源') => ({
  ...blankLockout(),
  energyLock: energyLock as string,
  mechanicalEnergyList: [point('风门')],
  electricalEnergyList: [point(electrical)],
})

// '1' sends the mechanical points, '2' the electrical ones, '3' both in that order, and '4' none.
test.each([
  ['1', ['1 风门']],
  ['2', ['2 主电源']],
  ['3', ['1 风门', '2 主电源']],
  ['4', []],
  [3, ['1 风门', '2 主电源']],
])('energy %j sends the points %j', (energyLock, points) => {
  const { energyLockDtlList } = toNewLockout(lockout(energyLock))
  expect(energyLockDtlList!.map(({ energyType, energyName }) => `${energyType} ${energyName}`)).toEqual(points)
})

// The electrical list is left out for '1', so its blank name passes; for '3' the answer names the
// text and the path of the field, counted from 0.
test('a blank point counts only in a list that is shown', () => {
  expect(checkPoints(lockout('1', ' '))).toBe(true)
  expect(checkPoints(lockout('3', ' '))).toEqual(['请输入能量点名称', 'electricalEnergyList.0.energyName'])
})

const SECOND = '2026-12-26 09:00:07'
const DAY = '2026-12-26'

// Where either side has only the day, the result is undefined, neither found nor missing.
test.each<[string, string, Partial<MaintenanceTask>, unknown]>([
  ['it is there', SECOND, {}, true],
  ["only a colleague's is", SECOND, { createBy: '1003' }, false],
  ['only other work is', SECOND, { checkContent: '加油' }, false],
  ["only yesterday's is", SECOND, { taskTime: '2026-12-25 09:00:07' }, false],
  ['the server keeps only the day', SECOND, { taskTime: DAY }, undefined],
  ['the user chose a day', DAY, {}, undefined],
])('a task without an answer: %s', (_, taskTime, stored, arrival) => {
  const sent = toNewTask({ ...blankTask(), taskTime, equipmentId: '9', checkContent: '换皮带' })
  // `stored` is spread last to override what was sent; '1002' is the user, so '1003' is a
  // colleague.
  expect(arrivalAmong([{ ...sent, id: '1', createBy: '1002', ...stored }], sent, '1002')).toBe(arrival)
})
