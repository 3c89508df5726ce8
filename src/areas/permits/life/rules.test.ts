/*
 * Checks which buttons, rules, roles and step states follow from how far a permit is and who looks
 * at it. Most tables name a kind of work, a node and a role; `situation` turns these into the
 * permit and node states that the rules read. The last table passes node states to `reviewSteps`
 * directly.
 */
import { expect, it } from 'vitest'
import { kindNamed, type PermitKindName } from '../catalogue'
import { personnelTypeCode } from '../specialWorkCodes'
import type { FlowStep, NodeCode, NodeStateRecord } from './records'
import { buttonsOn, holds, reviewSteps, rolesToAsk, type PermitSituation } from './rules'

/**
 * The order counts: `situation` marks as done whatever stands before the given node.
 */
const nodes: NodeCode[] = ['apply', 'approve', 'safetyBrief', 'acceptBrief', 'siteCheck', 'completionCheck', 'finish']
type At = NodeCode | 'over'
type Role = keyof typeof personnelTypeCode | undefined

/** A permit whose steps before `at` are done, with a user in that role. */
function situation(name: PermitKindName, at: At, role?: Role, isApplicant = false): PermitSituation {
  // At `siteCheck` the index is 4, so the four nodes before it are done. `over` is no node and
  // would give -1, so it takes the full length.
  const done = at === 'over' ? nodes.length : nodes.indexOf(at)
  // Steps ahead hold null rather than being left out, since `isConstructionOperation` requires
  // `finish` to be exactly null.
  const states = nodes.map((node, nth) => [node === 'apply' ? 'applyFor' : node, nth < done ? 1 : null])
  // The approval status follows from the same count: 1 at `apply`, 2 at `approve`, and 3 from
  // `safetyBrief` on, where `approved` holds.
  return {
    permit: { id: '1', dwWorkType: kindNamed(name).code, bpmStatus: String(Math.min(done + 1, 3)) },
    nodeInfo: { ...Object.fromEntries(states), currentNode: at === 'over' ? 'finish' : at },
    personnelType: role && personnelTypeCode[role],
    isApplicant,
  }
}

// Gas analysis asks for no role, so it turns up beside other buttons wherever the kind has gas and
// the work is unfinished. On work without gas the first tab stays empty until approval.
it.each<[PermitKindName, At, Role, string]>([
  ['fire', 'apply', undefined, '气体分析'],
  ['electric', 'siteCheck', '其他人员', '气体分析'],
  ['high', 'siteCheck', '其他人员', ''],
  ['high', 'approve', '安全交底人', ''],
  ['high', 'safetyBrief', '安全交底人', '安全交底'],
  ['high', 'completionCheck', '安全交底人', '安全交底'],
  ['high', 'over', '安全交底人', ''],
  ['dig', 'acceptBrief', '措施确认人', ''],
  ['dig', 'siteCheck', '措施确认人', '措施确认'],
  ['dig', 'completionCheck', '措施确认人', ''],
  ['lift', 'siteCheck', '作业验收人', ''],
  ['lift', 'completionCheck', '作业验收人', '完工验收'],
  ['limit', 'approve', '监护人', '气体分析'],
  ['limit', 'safetyBrief', '监护人', '履职签到 气体分析'],
  ['limit', 'over', '监护人', ''],
  ['fire', 'completionCheck', '作业方完工验收', '气体分析'],
  ['fire', 'finish', '作业方完工验收', '履职签到 气体分析'],
  ['fire', 'finish', '作业负责人', '气体分析'],
  ['high', 'finish', '作业方完工验收', ''],
])('offers on %s work at %s to %s: "%s"', (name, at, role, offered) => {
  expect(buttonsOn('基本信息', kindNamed(name), situation(name, at, role)).join(' ')).toBe(offered)
})

it('offers on another tab only the step that it records', () => {
  const guardian = situation('limit', 'siteCheck', '监护人')
  const offered = (['人员记录', 'JSA分析', '措施确认'] as const).map((tab) =>
    buttonsOn(tab, kindNamed('limit'), guardian),
  )
  // The guardian gets nothing on the last tab because confirming measures takes another role.
  expect(offered).toEqual([['履职签到'], ['气体分析'], []])
})

// Being the applicant opens editing without a role, but not `isConstructionOperation`, which needs
// a chosen role other than 其他人员.
it.each<[Parameters<typeof holds>[0], At, Role, isApplicant: boolean, boolean]>([
  ['isConstructionOperation', 'safetyBrief', '监护人', false, false],
  ['isConstructionOperation', 'acceptBrief', '措施确认人', false, true],
  ['isConstructionOperation', 'acceptBrief', '其他人员', true, false],
  ['isConstructionOperation', 'acceptBrief', undefined, true, false],
  ['isConstructionOperation', 'over', '监护人', false, false],
  ['isEditWorkOperation', 'approve', undefined, true, true],
  ['isEditWorkOperation', 'siteCheck', '作业属地班组长', false, true],
  ['isEditWorkOperation', 'siteCheck', '作业负责人', false, false],
  ['isEditWorkOperation', 'over', '监护人', true, false],
  ['isCharacterSituationUser', 'siteCheck', '作业负责人', true, false],
  ['isUnsent', 'apply', undefined, true, true],
  ['isUnsent', 'apply', undefined, false, false],
  ['isUnsent', 'approve', undefined, true, false],
])('%s at %s for %s (applicant: %s) is %s', (rule, at, role, isApplicant, expected) => {
  expect(holds(rule, situation('limit', at, role, isApplicant))).toBe(expected)
})

it.each<[PermitKindName, At, count: number, first?: string]>([
  ['high', 'approve', 0],
  ['high', 'safetyBrief', 14, '2 可进行【履职签到】操作'],
  ['limit', 'safetyBrief', 14, '2 可进行【履职签到】、【人物出入】操作'],
  ['limit', 'over', 0],
  ['fire', 'finish', 1, '7 可进行【履职签到】操作'],
])('asks for a role on %s work at %s among %i', (name, at, count, first) => {
  const roles = rolesToAsk(situation(name, at)).map(({ value, content }) => `${value} ${content}`)
  // An empty list has no first role, which matches the rows that leave `first` out.
  expect([roles.length, roles[0]]).toEqual([count, first])
})

// The current node shows as `now` even if it is already marked done, as in the second row. A
// finished last step overrides both: the third row has `approve` at null and still shows three
// times `done`.
it.each<[NodeStateRecord, string]>([
  [{ applyFor: 1, currentNode: 'approve' }, 'done now next'],
  [{ applyFor: 1, approve: 1, currentNode: 'approve' }, 'done now next'],
  [{ approve: null, finish: 1, currentNode: 'finish' }, 'done done done'],
  [{}, 'next next next'],
])('shows the steps of %o as %s', (nodeInfo, states) => {
  const stepList = (['apply', 'approve', 'finish'] as const).map((nodeCode): FlowStep => ({ nodeCode, nodeName: '' }))
  expect(
    reviewSteps(stepList, nodeInfo)
      .map(({ state }) => state)
      .join(' '),
  ).toBe(states)
})
