import { dict, timeSpan } from '@/kit/record/formats'
import type { Row } from '@/kit/types'
import type { GasPermit } from './records'

/** A coal-gas permit as it is read, above its measures and its sheet. */
export const cards = {
  基本信息: [
    ['编 号：', 'licenseNo'],
    ['申请单位：', 'applyUnit'],
    ['申请时间：', 'applyDate'],
    ['监护人：', 'guardian'],
    ['作业单位：', 'workDepart'],
    ['作业人员：', (of) => of.workerName || of.worker],
    ['涉及相关单位（部门）：', 'belongDepart'],
    ['关联作业：', 'relevanceNumber'],
    ['作业类别：', () => '带煤气作业'],
    ['作业级别:', 'workLevel', { as: dict('gas_level_52'), star: true }],
    ['作业内容：', 'workContent'],
    ['风险辨识结果：', 'riskIdent'],
  ],
  作业时间: [
    ['开始时间：', 'startDate'],
    ['结束时间：', 'endDate'],
    ['作业实施时间：', ({ startDate, endDate }) => startDate && timeSpan(startDate, endDate)],
  ],
  其他信息: [
    ['作业负责人：', (of) => of.workDepartHeadName || of.workDepartHead],
    ['车间负责人：', (of) => of.belongClassPersonName || of.belongClassPerson],
  ],
} satisfies Record<string, Row<GasPermit>[]>
