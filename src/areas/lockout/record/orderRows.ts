/*
 * Sorts the fields of a maintenance order into titled sections of label and value. Only the status
 * row computes its value, by looking its code up in the table of states; every other row names a
 * field.
 */
import type { Content, Row } from '@/kit/types'
import type { MaintenanceOrder } from '../records'

/**
 * An en space is half a character wide, so 3 characters and 2 spaces fill the width of 4. The
 * spaces are part of the string: a plain 安全牌 does not equal it.
 */
export const SAFETY_TAG = '安\u2002全\u2002牌'

/**
 * The keys are status codes. An order without a status is looked up as '' and, like an unknown
 * code, finds undefined.
 */
export const orderStates: Record<string, Content> = {
  1: { text: '待检修', tone: 'act' },
  2: { text: '检修中', tone: 'due' },
  3: { text: '已完成', tone: 'done' },
}

/** A maintenance order, section by section. */
export const orderForm: Record<string, Row<MaintenanceOrder>[]> = {
  基本信息: [
    ['工单编号：', 'orderNo'],
    ['检修状态：', ({ maintenanceStatus }) => orderStates[maintenanceStatus ?? '']],
    ['设备编码：', 'deviceCode'],
    ['设备名称：', 'deviceName'],
    [`${SAFETY_TAG}：`, 'safetyTag'],
    ['项目分类：', 'projectCategory'],
    ['检修分类：', 'repairCategory'],
    ['请修原因：', 'repairReason'],
    ['项目名称：', 'repairItemName'],
    ['工作内容：', 'workContent'],
  ],
  施工信息: [
    ['施工类别：', 'constructionCategory'],
    ['施工班组负责人：', 'teamLeader'],
    ['建议施工班组编号：', 'suggestedTeamCode'],
    ['建议施工班组名称：', 'suggestedTeamName'],
    ['实际施工班组名称：', 'actualTeamName'],
  ],
  风险信息: [
    ['危险类别：', 'dangerCategory'],
    ['检修等级：', 'repairLevel'],
    ['安全风险：', 'safetyRisk'],
    ['安全措施：', 'safetyMeasures'],
  ],
  时间信息: [
    ['预计完工日期：', 'expectedFinishDate'],
    ['实际施工日期：', 'actualStartDate'],
    ['实际完工日期：', 'actualFinishDate'],
    ['创建时间：', 'createTime'],
  ],
  其他信息: [
    ['周期单位：', 'cycleUnit'],
    ['验收标准：', 'acceptanceStandard'],
    ['项目类别：', 'itemCategory'],
    ['工单审核状态：', 'orderAuditStatus'],
    ['实绩审核状态：', 'performanceAuditStatus'],
    ['计划名称：', 'planName'],
    ['创建人部门：', 'creatorDept'],
    ['创建人姓名：', 'creatorName'],
    ['机组名称：', 'unitName'],
    ['检修标准编号：', 'repairStandardCode'],
  ],
}
