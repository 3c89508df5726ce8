import { tip } from './tip'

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
  let doubtful = false

  return {
    async unheard() {
      doubtful = true
      const question = { title: '没有收到答复', yes: look?.text, no: '关闭' }
      if (!look) tip.error(text)
      else if (await tip.confirm(text, question)) look.open()
    },
    async gate(): Promise<boolean> {
      if (!doubtful) return true
      const again = await tip.confirm(text, { title: '再次提交？', yes: '再次提交', no: look?.text ?? '取消' })
      if (again) doubtful = false
      else if (again === false) look?.open()
      return !!again
    },
  }
}
