import { sameCode } from '@/kit/texts'
import type { TaskVars } from './records'

const GAS = 'tdw_gas_license'
const VIOLATION = 'tpm_violate_report'
/** After it come two people: one for safety, one for the equipment. */
const DEPART_LEADER = 'task_depart_leader'

/** At which nodes the approver chooses the next people, and the reminder to do so. The last rule that fits counts. */
const rules: [fits: (form: string, node: string, vars: TaskVars) => boolean, text: string][] = [
  [gasNode('task_workshop_safety_officer_gas', 2), '请指定所在单位人员审批'],
  [gasNode('task_depart_leader_gas', 1), '请指定项目主管科室人员审批'],
  [gasNode('project_leader_gas', 1), '请指定安全管理科室人员审批'],
  [gasNode('task_security_leader_gas', 1), '请指定厂主管领导人员审批'],
  [
    (form, node, { highLevel }) =>
      form !== 'tdw_limit_space' && form !== GAS && node === 'task_workshop_safety_officer' && highLevel! > 0,
    '请指定基地经理审批',
  ],
  [
    (form, node, { highLevel }) => form !== GAS && node === DEPART_LEADER && highLevel! > 1,
    '请指定安全科和设备科人员审批',
  ],
  [
    (form, node, { report_type }) =>
      form === VIOLATION &&
      (['task_dept2_audit', 'task_dept3_audit', 'pro_unit', 'task_group_audit'].includes(node) ||
        (node === 'start_user' && report_type !== 3)),
    '请指定所在单位人员审批',
  ],
  [(_, node) => node === 'task1684809408634' || node.includes('select'), '请人员审批'],
]

function gasNode(key: string, below: number) {
  return (form: string, node: string, { highLevel }: TaskVars) =>
    form === GAS && node === key && (highLevel ?? below) < below
}

/** The reminder to choose the next people, by the phone's own rules; undefined if there are none to choose. */
export function reminderFor(vars: TaskVars): string | undefined {
  return rules.filter(([fits]) => fits(vars.BPM_FORM_KEY ?? '', vars.BPM_TASK_KEY ?? '', vars)).pop()?.[1]
}

/** The same by the server's rules for the node. */
export function serverReminder(names: Record<string, string> | null, vars: TaskVars): string | undefined {
  if (names?.select && vars.belong_class_org_code?.startsWith('A01A01A17')) return names.select
  return Object.values(names ?? {}).find(Boolean)
}

/** With such an opinion the task does not go on to the next node, or goes to the group. */
export const needsNoNextPeople = (opinion: string) => opinion.includes('不同意') || opinion.includes('转交集团')

export const needsTwoPeople = ({ BPM_TASK_KEY }: TaskVars) => BPM_TASK_KEY === DEPART_LEADER

export const isViolation = (processName: string, { BPM_FORM_KEY, processName: ofRecord }: TaskVars) =>
  [processName, BPM_FORM_KEY, ofRecord].includes(VIOLATION)

/** Whose approvals carry a signature. */
export const isSigned = ({ company }: TaskVars) => ['pj', 'rw', 'tx'].includes(company ?? '')

/** Whose tasks can be handed to somebody else. */
export const canEntrust = ({ company }: TaskVars) => ['tx', 'zd'].includes(company ?? '')

/** A confined space is only approved while its gas analysis is up to date. */
export const needsGasAnalysis = ({ company, dw_work_type }: TaskVars) => sameCode(dw_work_type, 2) && company === 'tx'
