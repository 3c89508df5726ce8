import { shallowReactive } from 'vue'
import { usePage } from '@/host/page'
import type { Envelope } from '@/service/api'
import { failureText, HttpFailure } from '@/service/http'
import type { Loaded } from './loaded'
import { tip } from './tip'

type Question = string | { title?: string; text: string; yes?: string; no?: string }

export interface Act<T, R = any> {
  /** The question before it; true where the user was asked already. */
  ask?: Question | ((of: T) => Question)
  mask?: string
  /** It waits for these records: what never loaded cannot be sent back. */
  needs?: Loaded<any>[]
  /** Absent where it sends nothing, but only tells another page. */
  send?: (of: T) => Promise<Envelope<R>>
  /** Told on success; the server's own message where absent, nothing where ''. */
  done?: string
  /** Told where a refusal has no words of its own. */
  refused?: string
  /** Told where no answer came. */
  offline?: string
  /** What follows a success at once, whether or not the page is still there. */
  next?: (result: R, of: T) => unknown
  /** Where a success leads. It belongs to the page and goes with it; until then the act is not offered again. */
  leave?: (result: R, of: T) => unknown
  /** Milliseconds before it leaves, for its message to be read. */
  wait?: number
  /** Told in place of `offline` where the request may have arrived although no answer came. */
  unheard?: (of: T) => unknown
}

export interface Acting<T> {
  busy: boolean
  /** Answers whether it succeeded. */
  run(of: T): Promise<boolean>
}

const nothing: Envelope<any> = { success: true, message: '', code: 200, result: undefined }

/** Something that the user does to a record: one request at a time, with its question, its mask and its messages. */
export function useAct<T = void, R = any>(act: Act<T, R>): Acting<T> {
  const page = usePage()

  async function attempt(of: T): Promise<boolean> {
    try {
      const sent = act.send?.(of) ?? Promise.resolve(nothing)
      const answer = await (act.mask ? tip.busy(act.mask, sent) : sent)
      if (!answer.success) {
        tip.toast(answer.message || (act.refused ?? '操作失败'))
        return false
      }
      tip.success(act.done ?? (act.send && (answer.message || '操作成功')))
      await act.next?.(answer.result, of)
      if (act.leave) page.later(act.wait ?? 1500, () => leave(answer.result, of))
      return true
    } catch (failure) {
      if (act.unheard && failure instanceof HttpFailure && !failure.answered && !failure.unsent) await act.unheard(of)
      else tip.error(failureText(failure, act.offline ?? '网络错误,请稍后重试'))
      return false
    }
  }

  async function leave(result: R, of: T) {
    await act.leave!(result, of)
    acting.busy = false // the page may stand below the one that was opened, and be come back to
  }

  const acting: Acting<T> = shallowReactive({
    busy: false,
    async run(of: T) {
      if (acting.busy) return false
      if (act.needs?.some(({ ready }) => !ready)) {
        tip.toast('数据尚未加载完成，请稍候')
        return false
      }
      acting.busy = true
      let done = false
      try {
        const ask = typeof act.ask === 'function' ? act.ask(of) : act.ask
        const question = typeof ask === 'string' ? { text: ask } : ask
        if (!question || (await tip.confirm(question.text, question))) done = await attempt(of)
      } finally {
        acting.busy = done && !!act.leave
      }
      return done
    },
  })
  return acting
}
