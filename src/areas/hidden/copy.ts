import { reset } from '@/host/stack'
import { useAct } from '@/kit/action/useAct'
import type { Envelope } from '@/service/api'

/** Makes a draft of the record that a page shows, and leads to the draft box. `what` names the record in the question. */
export const useCopy = (what: string, send: () => Promise<Envelope>) =>
  useAct({
    ask: { title: '', text: `是否要复制${what}？复制成功后请在草稿箱查看`, yes: '确认' },
    send,
    doneText: '保存成功',
    offlineText: '网络错误,请重新操作',
    wait: 2000,
    leave: () => reset('draftBox'),
  })
