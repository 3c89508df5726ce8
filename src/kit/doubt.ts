import { reactive } from 'vue'
import { tip } from './tip'
import { keepUnsent } from './unsent'

interface DoubtOf {
  /** What may have happened although no answer came. */
  text: string
  /** Where the user can see whether it did. */
  look?: { text: string; open(): unknown }
}

/**
 * For what must not be sent twice unasked: where no answer came, `unheard` says that the request may have arrived all
 * the same, and `gate` asks before the next one goes out.
 */
export function useDoubt({ text, look }: DoubtOf) {
  // it outlasts a reload, as the input does
  const sent = reactive({ doubtful: false })
  keepUnsent(sent)

  return {
    async unheard() {
      sent.doubtful = true
      const question = { title: '没有收到答复', yes: look?.text, no: '关闭' }
      if (!look) tip.error(text)
      else if (await tip.confirm(text, question)) look.open()
    },
    async gate(): Promise<boolean> {
      if (!sent.doubtful) return true
      const again = await tip.confirm(text, { title: '再次提交？', yes: '再次提交', no: look?.text ?? '取消' })
      if (again) sent.doubtful = false
      else if (again === false) look?.open()
      return !!again
    },
  }
}

/**
 * For the end of a task, which the back end takes once: where no answer came, asks it what became of that, and tells
 * the user. `what` names it. Answers whether it had arrived.
 */
export async function hasArrived(
  what: string,
  { isOpen, isMine }: Record<'isOpen' | 'isMine', () => Promise<boolean>>,
): Promise<boolean> {
  try {
    if (await tip.busy('正在确认提交结果', isOpen())) tip.error(`网络中断，${what}未提交，请重新提交`)
    else if (!(await isMine())) tip.error('该任务已被处理，请刷新待办列表')
    else {
      tip.success(`网络曾中断，${what}已提交成功`)
      return true
    }
  } catch {
    tip.error(`网络中断，不能确定${what}是否已提交，请恢复网络后重试`)
  }
  return false
}
