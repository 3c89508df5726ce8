/*
 * Checks when a permit's sheet opens, who counts as its operator, and how a task's row of mixed
 * field and column names becomes a permit.
 */
import { expect, it } from 'vitest'
import { isGasEdit, isOperator, mapFieldsFromBackend } from './rules'

it.each<[object, boolean]>([
  [{}, true],
  [{ id: '' }, false],
  [{ bpmStatus: '2' }, false],
  [{ bpmStatus: 3 }, true],
  [{ gasOperator: ' ' }, false],
  [{ gasOperator: null }, false],
])('opens the sheet of an approved permit with %j: %s', (change, opens) => {
  // Spread last, the change overrides the good permit.
  expect(isGasEdit({ id: '1', bpmStatus: '3', gasOperator: '1005', ...change })).toBe(opens)
})

it('knows an operator by his whole account', () => {
  // '100' begins one of the accounts' neighbours in form only, and '' is the default name; neither
  // may match.
  const accounts = ['1005', '1007', '100', '', undefined]
  expect(accounts.filter((one) => isOperator({ gasOperator: '1005, 1007,' }, one))).toEqual(['1005', '1007'])
})

it('reads a permit from the row of its task, by the first name that holds something', () => {
  // The 0 in gasClean is dropped as empty, so gas_clean supplies the 1; involveDept stands before
  // involve_dept among the other names.
  const vars = {
    id: '7',
    license_no: 'GA-1',
    gas_clean: 1,
    gasClean: 0,
    applyUnit: '高炉车间',
    apply_unit: '炼铁厂',
    belongDepart: '',
    involve_dept: '保卫部',
    involveDept: '能源动力厂',
    worker_name: '赵海涛',
  }
  expect(mapFieldsFromBackend(vars)).toMatchObject({
    id: '7',
    licenseNo: 'GA-1',
    gasClean: 1,
    applyUnit: '高炉车间',
    belongDepart: '能源动力厂',
    worker: '赵海涛',
    workerName: '赵海涛',
  })
})
