/*
 * Checks who may change a coal gas permit in each state, and how the purge sheet is kept once the
 * permit is approved. A change that succeeds answers null, a refused one its text.
 */
import { beforeEach, expect, it } from 'vitest'
import type { GasPermit } from '@/areas/permits/coalGas/records'
import { ask } from '../../ask'
import { reset } from '../../index'
import { seededPermit, type State } from './seed'

beforeEach(reset)

/**
 * Cloned, so that what a test alters cannot reach into the store.
 */
const read = async (state: State): Promise<Required<GasPermit>> =>
  structuredClone(await ask('1001', 'GET /dw/gasLicense/queryById', { id: seededPermit('gas', 'tx', state) }))
const save = (by: string, permit: GasPermit) => ask(by, 'POST /dw/gasLicense/editRecord', permit)

it.each<[State, string, string | null]>([
  ['written', '1002', null],
  ['running', '1005', '只能修改自己的作业票'],
  ['approved', '1002', '只有煤气作业人员可以填写记录表'],
  ['approved', '1007', null],
  ['void', '1002', '该作业票已结束，不能修改'],
])('answers a change of a permit that is %s by %s', async (state, by, words) => {
  // The sender names himself as operator, which must gain him nothing: only the stored operators
  // count.
  expect(await save(by, { ...(await read(state)), gasOperator: by })).toBe(words)
})

it('takes only the sheet from an operator, and names him in the rows that he changed', async () => {
  const permit = await read('finished')
  const [kept, changed] = permit.appendixList!
  // The first row differs only in its operator and the host of its photo, so it counts as
  // unchanged. The last repeats an id already used and has to become a new row.
  const appendixList = [
    { ...kept!, operator: '别人', operatePhoto: `https://plant.example${kept!.operatePhoto}` },
    { ...changed!, targetName2: '关' },
    { ...changed! },
  ]
  await save('1007', { ...permit, workContent: '别的作业', appendixList })
  const stored = await read('finished')
  expect(stored.workContent).toBe(permit.workContent)
  expect(stored.appendixList!.map(({ operator }) => operator)).toEqual(['赵海涛', '何志强', '何志强'])
  expect(new Set([kept!.id, changed!.id, ...stored.appendixList!.map(({ id }) => id)]).size).toBe(3)
})
