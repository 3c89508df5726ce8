/** The codes of maintenance tasks and their isolation records, by their labels. They travel as text. */

export const taskStatusCode = { 待执行: '1', 执行中: '2', 已完成: '3', 已取消: '4' } as const

export const energyStatusCode = {
  待上锁: '0',
  已上锁待确认: '1',
  检修中: '2',
  检修完待解锁: '3',
  可送电待确认: '4',
  已解锁待验收: '5',
  已完结: '6',
  已取消: '7',
} as const

export { energyLockedCode as energyLockCode } from '@/areas/lockout/codes'

/** The page of an isolation record, by its status. Each takes `taskId` and `id`. */
export const isolationPages = {
  [energyStatusCode.待上锁]: 'waitLockDetail',
  [energyStatusCode.已上锁待确认]: 'lockedConfirmDetail',
  [energyStatusCode.检修中]: 'underMaintenanceDetail',
  [energyStatusCode.检修完待解锁]: 'waitUnlockDetail',
  [energyStatusCode.可送电待确认]: 'electricityConfirmDetail',
  [energyStatusCode.已解锁待验收]: 'unlockedConfirmDetail',
  [energyStatusCode.已完结]: 'completedDetail',
  [energyStatusCode.已取消]: 'abnormalDetail',
} as const
