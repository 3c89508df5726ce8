import { events } from '@/host/events'
import { back, open } from '@/host/stack'
import { isDingTalk, platform } from '@/platform/system'

/** What the full-screen scan page answers on its event: an error, or the code's text. */
export type ScanResult = [error: { errMsg: string } | null, result?: { result: string }]

let asked = 0

/** Scans a code and answers its text; nothing where the user gave up. Fails where the phone cannot scan. */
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
  const evalName = `qv-scancode${++asked}`
  let stop = () => {}
  const scanned = new Promise<ScanResult>((resolve) => {
    stop = events.on(evalName, (...answer) => resolve(answer as unknown as ScanResult))
  })
  const page = await open('/pages/component/qv-scancode', { evalName, msg: '扫码', fil: '0,1,2', onlyFromCamera })
  const [, result] = await Promise.race([scanned, page.gone.then((): ScanResult => [null])])
  stop()
  if (page.open) await back()
  return result?.result
}
