import { open, top } from '@/host/stack'
import { scan } from '@/kit/media/scan'
import { tip } from '@/kit/action/tip'
import { failureText, http } from '@/service/http'
import { readCode } from './rules'

const UNREADABLE = '无法识别二维码'

/** Opens the page that a scanned text names, or says that it names none. */
export async function scanContent(text: string, options?: Parameters<typeof readCode>[1]) {
  const target = readCode(text, options)
  if (!target) tip.error(UNREADABLE)
  else if ('open' in target) await open(target.open, target.params)
  else
    await tip.busy('加载中...', 'place' in target ? checkPlace(target.place) : handleCustomCheckTask(target.customTask))
}

/** Opens the check task that the user has for a place or equipment, or what can be read of it. */
export async function checkPlace(id: string) {
  const page = top.value!
  try {
    const { success, result, message } = await http.put('/dc/placeEquipment/validTaskForUser', { id })
    if (!success) tip.error(message)
    else if (page.isOnTop) await open(result ? 'scanCodeTask' : 'scanCodeTaskDetail', { id })
  } catch {
    tip.error(UNREADABLE)
  }
}

async function handleCustomCheckTask(id: string) {
  const page = top.value!
  try {
    const { success, result, message } = await http.get('/dc/customCheckTask/queryById', { id })
    if (!success) tip.error(message)
    else if (page.isOnTop) await open('/pages/customCheckTask/checkTaskDetail', { id }, result)
  } catch (failure) {
    tip.error(failureText(failure, '网络错误,请稍后重试'))
  }
}

/** Scans a code and runs `run` with its text, unless the user cancelled. */
export async function scanThen(run: (text: string) => unknown, options?: Parameters<typeof scan>[0]) {
  try {
    const text = await scan(options)
    if (text !== undefined) await run(text)
  } catch {
    tip.error('扫码失败')
  }
}
