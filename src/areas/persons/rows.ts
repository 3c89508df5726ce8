import { asMinute } from '@/kit/record/formats'
import type { Row } from '@/kit/types'
import type { ProjectJoined, TrainingTaken } from './records'

export const trainingTime = (of: TrainingTaken) =>
  `${asMinute(of.trainingStartTime) ?? ''}至${asMinute(of.trainingEndTime) ?? ''}`

const taken = (flag: string) => ({ 是: '已完成', 否: '未完成' })[flag] ?? '已预约'

export const projectRows: Row<ProjectJoined>[] = [
  ['项目名称：', 'projectName', { head: true }],
  ['合同名称：', 'contractName'],
  ['合同编号：', 'contractCode'],
  ['业主单位：', 'ownerUnitNameTxt'],
  ['公司级培训：', 'companyFlag', taken],
  ['厂级培训：', 'factoryFlag', taken],
  ['车间班组级培训：', 'classFlag', taken],
]
