import type { MeasureGroup } from '@/areas/dailyPlan/records'

/** The measures that a new plan gets, by the code of their group. */
const templates: Record<string, string[]> = {
  0: ['作业人员已接受安全交底', '劳动防护用品穿戴齐全', '作业区域已设置警戒'],
  1: ['作业人员佩戴全身式安全带，高挂低用', '脚手架、平台已验收挂牌', '作业点下方已设置警戒区'],
  2: ['已可靠隔离，并通风置换', '作业前30分钟内气体检测合格', '监护人在入口处全程监护'],
  3: [
    '动火点周围10米内易燃物已清除',
    '现场配备灭火器不少于两具',
    '氧气瓶与乙炔瓶间距不小于5米',
    '高处动火已设置接火盆',
  ],
  4: ['吊具、索具检查合格', '吊装区域已设置警戒，专人指挥'],
  5: ['已可靠切断煤气来源', '作业人员携带煤气报警仪，现场备有空气呼吸器'],
  6: ['由持证电工接线', '一机一闸一漏保，电缆架空敷设'],
  7: ['地下管线、电缆已确认', '已放坡或设置固壁支撑'],
  8: ['管道已泄压至常压', '盲板已编号挂牌'],
}

/** Permits call temporary power 5 and gas 6; measure groups count them the other way round. */
const groupCodes: Record<string, string> = { 5: '6', 6: '5' }

/** Unanswered measures for the work types of a plan's permits. Work of no known type gets the general ones. */
export function measuresFor(workTypes: string[]): MeasureGroup[] {
  const codes = workTypes.map((type) => groupCodes[type] ?? type).filter((code) => templates[code])
  return (codes.length ? codes : ['0']).map((workType) => ({
    workType,
    measureList: templates[workType]!.map((measure, at) => ({ id: `${workType}0${at + 1}`, measure, involve: null })),
  }))
}
