import type { Step } from '@/kit/record/Timeline.vue'
import type { PermitKind } from '../catalogue'
import type { Permit } from '../records'
import { bpmStatusCode, personnelTypeCode, tabCode, workTypeCode } from '../specialWorkCodes'
import type { FlowStep, NodeCode, NodeStateRecord } from './records'

type RoleName = keyof typeof personnelTypeCode
export type TabName = keyof typeof tabCode

/** A permit, and the user's role on its site. He chooses the role himself, so it only decides which buttons he sees. */
export interface PermitSituation {
  permit: Permit
  nodeInfo: NodeStateRecord
  /** Of `personnelTypeCode`. */
  personnelType?: string
  isApplicant?: boolean
}

const isDone = (nodeInfo: NodeStateRecord, node: NodeCode) => nodeInfo[node === 'apply' ? 'applyFor' : node] === 1

type Condition = (of: PermitSituation) => boolean

const hasRole =
  (...roles: RoleName[]): Condition =>
  ({ personnelType }) =>
    roles.some((role) => personnelTypeCode[role] === personnelType)
const areDone =
  (...nodes: NodeCode[]): Condition =>
  ({ nodeInfo }) =>
    nodes.every((node) => isDone(nodeInfo, node))
const isAt =
  (node: NodeCode): Condition =>
  ({ nodeInfo }) =>
    nodeInfo.currentNode === node

const approved: Condition = ({ permit }) => Number(permit.bpmStatus) === bpmStatusCode.已完成
const unfinished: Condition = ({ nodeInfo }) => Number(nodeInfo.finish) !== 1
const beforeLast: Condition = (of) => !isAt('finish')(of)
const hotWork: Condition = ({ permit }) => String(permit.dwWorkType) === workTypeCode.动火作业

const onDuty = hasRole(
  '作业负责人',
  '监护人',
  '属地安全员',
  '属地车间领导',
  '作业属地班组长',
  '作业单位安全员',
  '作业单位车间领导',
  '厂级安全管理员',
  '作业单位厂级管理员',
  '作业指挥人',
)

/** A rule holds if all its conditions are met. */
const rules = {
  isSignatureUser: [onDuty, approved, beforeLast],
  isFireOperator: [hasRole('作业方完工验收'), hotWork, approved, isAt('finish')],
  isSafetyBriefingUser: [hasRole('安全交底人'), areDone('apply', 'approve'), unfinished],
  isMeasuresUser: [hasRole('措施确认人'), approved, isAt('siteCheck')],
  isCompletedUser: [
    hasRole('作业验收人'),
    areDone('apply', 'approve', 'safetyBrief', 'acceptBrief', 'siteCheck'),
    unfinished,
  ],
  isCharacterSituationUser: [hasRole('监护人'), approved, beforeLast],
  isConstructionOperation: [
    (of) => !!of.personnelType && !hasRole('其他人员')(of),
    areDone('safetyBrief'),
    ({ nodeInfo }) => nodeInfo.finish === null,
  ],
  isEditWorkOperation: [(of) => !!of.isApplicant || hasRole('作业属地班组长', '监护人')(of), unfinished],
  isGasAnalysisUser: [unfinished],
  isUnsent: [({ permit, isApplicant }) => !!isApplicant && Number(permit.bpmStatus) === bpmStatusCode.待提交],
} satisfies Record<string, Condition[]>

export const holds = (rule: keyof typeof rules, of: PermitSituation) =>
  rules[rule].every((condition: Condition) => condition(of))

/** The buttons of the steps: the tab that shows what each records, and who is offered it. */
const buttons = [
  ['履职签到', '人员记录', ['isSignatureUser', 'isFireOperator']],
  ['气体分析', 'JSA分析', ['isGasAnalysisUser']],
  ['安全交底', '安全交底', ['isSafetyBriefingUser']],
  ['措施确认', '措施确认', ['isMeasuresUser']],
  ['完工验收', '完工验收', ['isCompletedUser']],
] as const

export type StepButton = (typeof buttons)[number][0]

export function hasTab({ gas, name }: PermitKind, tab: TabName): boolean {
  if (tab === 'JSA分析' || tab === '分析记录') return !!gas
  return tab !== '人物情况' || name === 'limit'
}

/** The first tab offers every step that the user may take, each other tab its own. */
export function buttonsOn(tab: TabName, kind: PermitKind, of: PermitSituation): StepButton[] {
  if (tab === '基本信息' && !kind.gas && !approved(of)) return []
  return buttons
    .filter(([, own]) => hasTab(kind, own) && (tab === own || tab === '基本信息'))
    .filter(([, , who]) => who.some((rule) => holds(rule, of)))
    .map(([text]) => text)
}

export interface RoleOption {
  value: string
  text: RoleName
  /** What the role may do. */
  content: string
}

const usualRoles: RoleName[] = [
  '监护人',
  '措施确认人',
  '安全交底人',
  '作业负责人',
  '作业属地班组长',
  '属地安全员',
  '属地车间领导',
  '厂级安全管理员',
  '作业验收人',
  '作业单位车间领导',
  '作业单位安全员',
  '作业单位厂级管理员',
  '作业指挥人',
  '其他人员',
]

/** The roles that the user is asked to choose from when a permit opens; none where he is not asked. */
export function rolesToAsk(of: PermitSituation): RoleOption[] {
  const confined = String(of.permit.dwWorkType) === workTypeCode.有限空间作业
  const contents: Partial<Record<RoleName, string>> = {
    措施确认人: '可进行【措施确认】操作',
    安全交底人: '可进行【安全交底】操作',
    作业验收人: '可进行【作业验收】操作',
    其他人员: '可查看作业详情，无法进行任何操作',
    ...(confined && { 监护人: '可进行【履职签到】、【人物出入】操作' }),
  }
  const offer = (text: RoleName) => ({
    value: personnelTypeCode[text],
    text,
    content: contents[text] ?? '可进行【履职签到】操作',
  })
  if (beforeLast(of)) return approved(of) ? usualRoles.map(offer) : []
  return hotWork(of) ? [offer('作业方完工验收')] : []
}

/** The steps of a permit's life, each as far as it is. Once the last one is done, all are. */
export function reviewSteps(stepList: FlowStep[], nodeInfo: NodeStateRecord): Step[] {
  const isOver = stepList.slice(-1).some(({ nodeCode }) => isDone(nodeInfo, nodeCode))
  return stepList.map(({ nodeCode, nodeName: title }) => {
    if (!isOver && nodeCode === nodeInfo.currentNode) return { title, state: 'now' }
    return { title, state: isOver || isDone(nodeInfo, nodeCode) ? 'done' : 'next' }
  })
}
