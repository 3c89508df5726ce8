/** The codes of lock-out, by their labels. They travel as text. */

export const recordStatusCode = {
  检修任务: '1',
  允许上锁确认: '2',
  锁定点上锁: '3',
  已上锁确认: '4',
  同意挂牌: '5',
  开始解锁: '6',
  可解锁确认: '7',
  锁定点解锁: '8',
  提交还牌: '9',
  同意还牌: '10',
  已完结: '11',
  异常状态: '12',
} as const

export const testRunStatusCode = {
  申请试机: '1',
  试机开始: '2',
  试机确认: '3',
  试机解锁: '4',
  试机完成: '5',
  试机上锁: '6',
  已完结: '7',
  异常状态: '8',
} as const

/** Which kinds of energy a record locks. */
export const energyLockedCode = { 机械能: '1', 电能: '2', '电+机械': '3', 无: '4' } as const
/** The kind of one point. */
export const lockPointTypeCode = { 机械能: '1', 电能: '2' } as const
export const lockStatusCode = { 待上锁: '1', 已上锁: '2', 待解锁: '3', 已解锁: '4' } as const
/** A padlock's shackle. */
export const lockSwitchCode = { 开: '1', 关: '2' } as const
export const personTypeCode = { 作业负责人: '1', 操作工: '2', 电工: '3', 作业人员: '4' } as const
export const maintenanceStatusCode = { 待检修: '1', 检修中: '2', 已完成: '3' } as const
export const isTestRunCode = { 否: '0', 是: '1' } as const
