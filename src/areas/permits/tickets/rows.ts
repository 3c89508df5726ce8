import { dict, asMinute } from '@/kit/record/formats'
import type { Look, Row } from '@/kit/types'
import type { PermitKind } from '../catalogue'
import type { Field, Permit } from '../records'

/** The time of the work, from its start to its end. */
export type TicketField = Field | 'termVaild'

/** What the paper forms call a field, unless one of them says otherwise. */
const labels: Partial<Record<TicketField, string>> = {
  licenseNo: '编 号：',
  applyPersonName: '申 请 人：',
  applyPerson: '申 请 人：',
  applyDepart: '申请单位：',
  applyDepartName: '申请单位：',
  applyDate: '申请时间：',
  termVaild: '作业时间：',
  workContent: '作业内容：',
  workPlace: '作业地点：',
  workLevel: '作业级别：',
  dangerHighLevel: '作业级别：',
  workDepart: '作业单位：',
  workUnit: '作业单位：',
  workDepartHeadName: '作业单位负责人：',
  workBlameName: '作业负责人：',
  guardian: '作业负责人：',
  guardianName: '监 护 人：',
  observerInName: '监 护 人：',
  guardPerson: '监护人员：',
  workerInName: '作 业 人：',
  workerIn: '作业人：',
  relevanceNumber: '关联的其他特殊作业安全作业票编号或名称：',
  involve: '关联的其他特殊作业编号或名称：',
  involveWork: '关联的其他特殊作业编号或名称：',
  riskIdent: '风险辨识：',
  result: '风险辨识：',
  analyzeRes: '风险辨识：',
  firePlace: '动火地点：',
  fireWay: '动火方式：',
  personCertificate: '动火人及证书编号：',
  workHeight: '作业高度：',
  limitSpaceName: '有限空间名称：',
  mediumName: '原有介质名称：',
  liftPlace: '吊装地点：',
  slingName: '吊具名称：',
  liftWorkerInName: '吊装作业人：',
  commandUserName: '指挥人员：',
  weight: '吊物质量(t)：',
  liftContent: '吊装内容：',
  inAndPower: '电源接入点及许可用电功率：',
  workVol: '工作电压：',
  equipAndPower: '用电设备名称及额定功率：',
  electricUser: '用电人：',
  workerInCertNo: '电工证号：',
  guardianCertNo: '电工证号：',
  workDetail: '作业范围、内容、方式：',
  workType: '作业类别：',
  equipName: '设备名称：',
  medium: '介质：',
  temperature: '温度：',
  press: '压力：',
  material: '材质：',
  model: '规格：',
  diskNo: '编号：',
  involveDeparts: '涉及相关单位(部门):',
  blockingReason: '断路原因：',
}

/** A line of a ticket: a field alone, or with what differs from the other tickets. */
export type TicketLine =
  | TicketField
  | {
      field: TicketField
      label?: string
      /** What the gas firm calls it. */
      pj?: string
      /** The firms that have it, where not all do. */
      of?: (company: string) => boolean
    }

/** The lines that a firm's ticket has, each with its label. */
export const linesFor = (lines: TicketLine[], company: string): [label: string, field: TicketField][] =>
  lines
    .map((line) => (typeof line === 'string' ? { field: line } : line))
    .filter(({ of }) => !of || of(company))
    .map(({ field, label = labels[field]!, pj }) => [(company === 'pj' && pj) || label, field])

/** The time of the work in words, with `between` before its end. */
export function termOf(
  { fields: { start, end } }: PermitKind,
  of: Permit,
  between = ' 至 ',
  time = (value = '') => value,
) {
  return of[start] ? time(of[start]) + between + time(of[end] ?? '') : ''
}

/** How a line reads. `short` are the times that lose their seconds. */
export function rowOf(
  kind: PermitKind,
  [label, field]: [string, TicketField],
  short: TicketField[] = [],
  look: Look<Permit> = {},
): Row<Permit> {
  const time = (value?: string) => (short.includes(field) ? asMinute(value) : value) ?? ''
  if (field === 'termVaild') return [label, (of) => termOf(kind, of, ' \n至 ', time), look]
  // on a desktop the method of hot work is typed: such words have no code and stay as they are
  const codes = { [kind.fields.level]: kind.levels, workType: 'blind_disk_type', fireWay: 'fire_method' }[field]
  return [label, field, { ...look, as: codes ? dict(codes) : time }]
}
