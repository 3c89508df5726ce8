import { dictionary } from '@/service/dictionary'
import { failureText, http } from '@/service/http'
import { tip } from '@/kit/action/tip'

/** The sentences that an opinion can be taken from: the plant's own, then those that the user keeps. */
export async function phrasesFor(violation: boolean): Promise<string[]> {
  const common = await dictionary('approval_remarks').catch(() => [])
  if (!common.length) return []
  const all = new Set(common.map(({ text }) => text))
  if (violation) all.add('同意，转交集团')
  try {
    const { success, result, message } = await http.get('/dw/approval/ana/getList?value=true')
    if (!success) tip.error(message || '获取数据失败')
    for (const { text, value } of (success && result) || []) if (text || value) all.add(text || value)
  } catch (failure) {
    tip.error(failureText(failure, '获取数据失败'))
  }
  return Array.from(all)
}
