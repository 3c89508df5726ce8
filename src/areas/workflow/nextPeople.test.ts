/*
 * Pins down when an approver is told to choose the next people, and which opinions or kinds of
 * work change what has to happen first. The phone's own rules are tried by form, node and level,
 * the server's by department code. Both give undefined when there is nobody to choose.
 */
import { expect, test } from 'vitest'
import { needsGasAnalysis, needsNoNextPeople, reminderFor, serverReminder } from './nextPeople'
import type { TaskVars } from './records'

const vars = (form: string, node: string, more: TaskVars = {}): TaskVars => ({
  BPM_FORM_KEY: form,
  BPM_TASK_KEY: node,
  ...more,
})

// Gas permits remind below a level, the other permits above one: at the gas officer's node 1 < 2
// gives a text and 2 does not, while a fire permit's department leader needs more than 1. A
// missing level never reminds.
test.each<[TaskVars, string | undefined]>([
  [vars('tdw_gas_license', 'task_workshop_safety_officer_gas', { highLevel: 1 }), '请指定所在单位人员审批'],
  [vars('tdw_gas_license', 'task_workshop_safety_officer_gas', { highLevel: 2 }), undefined],
  [vars('tdw_gas_license', 'project_leader_gas', { highLevel: 0 }), '请指定安全管理科室人员审批'],
  [vars('tdw_gas_license', 'task_depart_leader', { highLevel: 3 }), undefined],
  [vars('tdw_fire_license', 'task_workshop_safety_officer', { highLevel: 1 }), '请指定基地经理审批'],
  [vars('tdw_limit_space', 'task_workshop_safety_officer', { highLevel: 1 }), undefined],
  [vars('tdw_limit_space', 'task_depart_leader', { highLevel: 2 }), '请指定安全科和设备科人员审批'],
  [vars('tdw_fire_license', 'task_depart_leader', { highLevel: 1 }), undefined],
  [vars('tdw_fire_license', 'task_depart_leader'), undefined],
  [vars('tpm_violate_report', 'start_user', { report_type: 1 }), '请指定所在单位人员审批'],
  [vars('tpm_violate_report', 'start_user', { report_type: 3 }), undefined],
  [vars('tpm_violate_report', 'pro_unit', { report_type: 3 }), '请指定所在单位人员审批'],
  [vars('any', 'my_selected_node'), '请人员审批'],
  [{}, undefined],
])('the phone’s rules for %o say %s', (of, text) => {
  expect(reminderFor(of)).toBe(text)
})

test('the server’s rules go by the record’s department', () => {
  // `select` stands last, so only the department prefix can bring it forward; otherwise the empty
  // `first` is passed over and `second` is taken.
  const names = { first: '', second: '请选择厂长', select: '请选择作业区' }
  expect(serverReminder(names, { belong_class_org_code: 'A01A01A17A01' })).toBe('请选择作业区')
  expect(serverReminder(names, { belong_class_org_code: 'A01A01A02' })).toBe('请选择厂长')
  expect(serverReminder({ first: '' }, {})).toBeUndefined()
  expect(serverReminder(null, {})).toBeUndefined()
})

test('a refusal and a hand-over to the group need no next people', () => {
  expect(['不同意', '同意，转交集团', '同意'].map(needsNoNextPeople)).toEqual([true, true, false])
})

test.each([
  ['2', 'tx', true],
  [2, 'tx', true],
  ['3', 'tx', false],
  ['2', 'zd', false],
])('work of the kind %j in the firm %s needs a gas analysis: %s', (kind, company, needs) => {
  // The cast lets the row with the number 2 through, as the field is typed as text but must match
  // either way.
  expect(needsGasAnalysis({ dw_work_type: kind as string, company })).toBe(needs)
})
