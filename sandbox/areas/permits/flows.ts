import { kinds, type PermitKind, type PermitKindName } from '@/areas/permits/catalogue'
import type { Permit } from '@/areas/permits/records'
import { headingOf } from '@/areas/permits/shown'
import { now, stamp } from '../../core/clock'
import { applicant, flow, type Flow, type Node } from '../../core/flows'
import { column } from '../../core/records'
import { permits } from './store'

type Step = [
  key: string,
  name: string,
  who: string | ((permit: Permit) => string | null | undefined),
  when?: (permit: Permit) => boolean,
]

/** How high the work is, or how dangerous the gas, in the numbers that the approvers' pages go by. */
const highLevel = ({ dangerHighLevel, workLevel, dwWorkType }: Permit) =>
  Number(dwWorkType === '6' ? workLevel : dangerHighLevel) || 0

const head = ({ belongClassPerson }: Permit) => belongClassPerson || '1003'

const special: Step[] = [
  ['measure_confirm', '措施确认', (of) => of.measureVerifier, (of) => !of.skipProcess && !!of.measureVerifier],
  ['task_workshop_safety_officer', '车间安全员审核', '1001'],
  ['task_depart_leader', '所在单位负责人审批', head],
  ['task_security_depart', '安全科和设备科审批', '1004', (of) => highLevel(of) > 1],
]

/** Who approves, firm by firm. */
const steps: Record<keyof PermitKind['flowCodes'], Step[]> = {
  tx: special,
  mq: [...special, ['task_fuel_safety', '燃料公司安全科审批', '1004']],
  kb: [
    ['task_workshop_audit', '车间审核', '1001'],
    ['task_plant_audit', '厂部审批', '1003'],
  ],
  pj: [
    ['task_gas_firm_safety', '气体公司安全员审核', '1001'],
    ['task_gas_firm_manager', '基地经理审批', '1003'],
  ],
  rw: [
    ['task_fuel_production', '燃料公司生产科审核', '1004'],
    ['task_fuel_manager', '燃料公司领导审批', '1003'],
  ],
  zd: [
    ['task_work_unit', '作业单位审批', (of) => of.workDepartHead, (of) => !!of.workDepartHead],
    ['task_workshop_head', '车间负责人审批', head],
  ],
}

/** The first class of coal-gas work goes the longest way. */
const coalGas: Step[] = [
  ['task_workshop_safety_officer_gas', '车间安全员审核', '1001'],
  ['task_depart_leader_gas', '所在单位负责人审批', head],
  ['project_leader_gas', '项目主管科室审批', '1004', (of) => highLevel(of) < 1],
  ['task_security_leader_gas', '安全管理科室审批', '1001', (of) => highLevel(of) < 1],
  ['task_plant_leader_gas', '厂主管领导审批', '1003', (of) => highLevel(of) < 1],
]

/** The nodes of all firms in one row: a run passes those of the firm by whose code it was started. */
function nodesOf({ name, flowCodes }: PermitKind): Node<Permit>[] {
  const own: Partial<typeof steps> = name === 'gas' ? { tx: coalGas } : steps
  const firms = Object.keys(flowCodes) as (keyof typeof steps)[]
  return [...new Set(firms.flatMap((firm) => own[firm]!))].map((step) => {
    const [key, name, who, when] = step
    const codes = new Set(firms.filter((firm) => own[firm]!.includes(step)).map((firm) => flowCodes[firm]))
    return {
      key,
      name,
      who: (permit) => [typeof who === 'string' ? who : who(permit)!],
      when: (permit, run) => codes.has(run.code) && (!when || when(permit)),
    }
  })
}

/** The keys by which the list of launched runs knows a flow. */
const keys: Partial<Record<PermitKindName, string>> = {
  high: 'process_gczy',
  limit: 'process_yxkj',
  fire: 'process_dhzy',
  lift: 'process_dzzy',
  gas: 'process_gas',
}

/** An approved permit holds for a shift, unless it names its own end. */
function approve(kind: PermitKind, permit: Permit) {
  permit.approveTime = stamp()
  permit.validEndTime = permit[kind.fields.end] || stamp(new Date(now().getTime() + 8 * 3_600_000))
  if (kind.name === 'gas') permit.gasOperator = permit.worker
}

const declare = (kind: PermitKind) =>
  flow<Permit>({
    key: keys[kind.name] ?? kind.flowCodes.kb!,
    code: Object.values(kind.flowCodes),
    name: `${kind.title}审批流程`,
    table: `tdw_${column(kind.family)}`,
    of: permits,
    // the start leaves the applicant a task of his own, which the client ends for him
    nodes: [{ ...applicant, begins: false }, ...nodesOf(kind)],
    title: ({ licenseNo }) => `${kind.title} ${licenseNo}`,
    about: (permit) => headingOf(kind, permit),
    status: (_permit, { state }) => ({ open: '审批中', done: '已完成', void: '已作废', withdrawn: '已撤回' })[state],
    data: (permit) => ({ company: permit.company, highLevel: highLevel(permit) }),
    follow: (permit, state) => state === 'done' && approve(kind, permit),
  })

export const permitFlows = Object.fromEntries(kinds.map((kind) => [kind.name, declare(kind)])) as Record<
  PermitKindName,
  Flow<Permit>
>
