/*
 * Describes the cards of a person's projects and trainings and the lines about the person, as
 * labels paired with a field or a function that works out the content. The first two are fixed
 * lists, while the last is built on each call for the page that shows it.
 */
import { trainingTime } from '@/areas/training/rows'
import type { Content, Row } from '@/kit/types'
import type { User } from '@/service/records'
import type { ProjectJoined, TrainingTaken } from './records'

/**
 * Any text but 是 and 否 counts as booked, so a flag that holds a date reads 已预约.
 */
const trainingState = (flag: string) => ({ 是: '已完成', 否: '未完成' })[flag] ?? '已预约'

export const projectRows: Row<ProjectJoined>[] = [
  ['项目名称：', 'projectName', { head: true }],
  ['合同名称：', 'contractName'],
  ['合同编号：', 'contractCode'],
  ['业主单位：', 'ownerUnitNameTxt'],
  ['公司级培训：', 'companyFlag', trainingState],
  ['厂级培训：', 'factoryFlag', trainingState],
  ['车间班组级培训：', 'classFlag', trainingState],
]

export const trainingRows: Row<TrainingTaken>[] = [
  ['课程标题：', 'trainingTitle', { head: true }],
  ['考试完成情况：', 'trainingStuRecordStatus'],
  ['授课人：', 'lecturerName', { empty: '无' }],
  ['培训时间：', trainingTime],
  ['类型：', 'trainingType_dictText'],
  ['级别：', 'trainingLevel_dictText'],
]

const blocked: Content = { text: '已被拉黑', tone: 'danger' }
/**
 * Shown for whatever does not loosely equal 1, a missing `isBlack` included.
 */
const notBlocked: Content = { text: '未被拉黑', tone: 'done' }

/** The checker's page has longer words for some lines than the page of a personal code. */
export const personRows = (full: boolean): Row<User>[] => [
  [full ? '用户姓名：' : '姓名：', 'realname'],
  ['人员类型：', 'userTypeDetail'],
  ['身份证号：', 'identifyCode'],
  [full ? '手机号码：' : '手机号：', 'phone'],
  ['用户类型：', ({ userType }) => (userType == '2' ? '相关方' : '本厂职工')],
  [full ? '拉黑状态：' : '', ({ isBlack }) => (isBlack == 1 ? blocked : notBlocked), { tag: true }],
]
