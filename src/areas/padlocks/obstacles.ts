import { tip } from '@/kit/action/tip'
import { failureOf, type Reason } from '@/platform/bluetooth'
import { MissingSettings } from './settings'

/** What keeps a phone from every padlock, in words that say what to do about it. */
export const obstacles = {
  locationOff: 'Android 扫描蓝牙需要开启系统定位服务',
  denied: '请授予蓝牙权限后重试',
  off: '请开启蓝牙',
  unsupported: '当前设备不支持蓝牙',
} satisfies { [R in Reason]?: string }

export function obstacleOf(error: unknown): string {
  if (error instanceof MissingSettings) return error.message
  return (obstacles as { [R in Reason]?: string })[failureOf(error).reason] ?? ''
}

/** What has to be changed in the phone's settings is said in a dialog. Returns whether it was such a failure. */
export function askToAllow(error: unknown): boolean {
  const text = obstacleOf(error)
  if (text !== obstacles.denied && text !== obstacles.locationOff) return false
  void tip.tell(text, '提示')
  return true
}
