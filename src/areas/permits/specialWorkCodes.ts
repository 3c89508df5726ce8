/** The codes of special work, looked up by the words that the plant has for them. */

/** The tabs of a permit's page, by their position. */
export const tabCode = {
  基本信息: 0,
  措施确认: 1,
  审批流程: 2,
  JSA分析: 3,
  分析记录: 4,
  安全交底: 5,
  完工验收: 6,
  人员记录: 7,
  人物情况: 8,
} as const

/** The steps of a permit's life, in their order. They are the fields of its state too. */
export const workflowNodeCode = {
  作业票申请: 'apply',
  作业审批: 'approve',
  安全交底: 'safetyBrief',
  接受安全交底: 'acceptBrief',
  现场验票: 'siteCheck',
  完工验收: 'completionCheck',
  作业完结: 'finish',
} as const

/** `dwWorkType`. There is no "9". */
export const workTypeCode = {
  高度作业: '1',
  有限空间作业: '2',
  动火作业: '3',
  起重吊装作业: '4',
  临时用电作业: '5',
  煤气作业: '6',
  动土作业: '7',
  盲板抽堵作业: '8',
  断路作业: '10',
} as const

/** The roles in which somebody stands on the site. */
export const personnelTypeCode = {
  作业负责人: '1',
  监护人: '2',
  属地安全员: '3',
  措施确认人: '4',
  作业验收人: '5',
  属地车间领导: '6',
  作业方完工验收: '7',
  其他人员: '8',
  安全交底人: '9',
  作业属地班组长: '10',
  作业单位安全员: '11',
  作业单位车间领导: '12',
  厂级安全管理员: '13',
  作业单位厂级管理员: '14',
  作业指挥人: '15',
} as const

/** A record may have them as texts: compare loosely. */
export const bpmStatusCode = { 待提交: 1, 处理中: 2, 已完成: 3, 已作废: 4, 已挂起: 5 } as const

export const licenseNoPrefixCode = {
  高度作业: 'HW',
  有限空间作业: 'LS',
  动火作业: 'FL',
  起重吊装作业: 'LI',
  临时用电作业: 'EU',
  煤气作业: 'GA',
  动土作业: 'DI',
  盲板抽堵作业: 'BD',
  断路作业: 'RB',
} as const satisfies Record<keyof typeof workTypeCode, string>
