/** What the back end knows of a padlock. */
export interface BleLockRecord {
  id: string
  /** The name that it advertises. */
  bleLockName?: string | null
  /** Its open code, 8 hex digits: never shown, logged or stored. */
  bleLockCode?: string | null
  /** The text of the code printed on it. */
  bleLockQrCode?: string | null
}

export const inUseText = (act: '开锁' | '上锁') => `该蓝牙锁已被其他工单使用，不可${act}操作`

declare module '@/service/api' {
  interface Api {
    /** By `bleLockName` or by `bleLockQrCode`. */
    'GET /el/bleLock/queryOneByCondition': BleLockRecord | null
    /** By `bleLockName`: whether another work order uses the padlock. */
    'GET /el/energyLockDtl/deviceInUse': boolean | null
  }
}
