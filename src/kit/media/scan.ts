import { events } from '@/host/events'
import { open } from '@/host/stack'
import { isDingTalk, platform } from '@/platform/system'

/** What the full-screen scan page answers on its event: an error, or the code's text. */
export type ScanResult = [error: { errMsg: string } | null, result?: { result: string }]

let asked = 0

/** Scans a code and returns its text; undefined if the user cancelled. Fails where the phone cannot scan. */
export async function scan({ onlyFromCamera = false } = {}): Promise<string | undefined> {
  if (isDingTalk) {
    const { dingtalkScan } = await import('@/platform/dingtalk')
    return dingtalkScan()
  }
  // the phone's own scanner takes no picture from the album
  if (platform === 'android' && onlyFromCamera) {
    const { scanCode } = await import('@/platform/scanner')
    return scanCode()
  }
  const evalName = `qv-scancode${++asked}` as const
  let text: string | undefined
  const stop = events.on(evalName, (...[, result]: ScanResult) => (text = result?.result))
  const page = await open('/pages/component/qv-scancode', { evalName, msg: '扫码', fil: '0,1,2', onlyFromCamera })
  await page.gone
  stop()
  return text
}

declare module '@/host/events' {
  interface AppEvents {
    [scanned: `qv-scancode${string}`]: ScanResult
  }
}
