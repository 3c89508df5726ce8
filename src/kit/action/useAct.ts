import { shallowReactive } from 'vue'
import { usePage } from '@/host/page'
import type { Envelope } from '@/service/api'
import { failureText, isNoResponse, captureSession, watchPosts } from '@/service/http'
import { useResendGuard, type ResendWarning, type ResendGuard } from './resendGuard'
import type { Loaded } from '@/kit/record/useLoaded'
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
  doneText?: string
  /** Told where a refusal has no words of its own. */
  refusedText?: string
  /**
   * Refusals that the page deals with itself, by their code or as any `other`, in place of the message. The act is free by
   * then: a handler that runs it again answers what that answers.
   */
  refusals?: Partial<Record<number | 'other', (answer: Envelope<any>, of: T) => unknown>>
  /** Told where no answer came. */
  offlineText?: string
  /** What follows a success at once, whether or not the page is still there. */
  next?: (result: R, of: T) => unknown
  /** Where a success leads. It belongs to the page and goes with it; until then the act is not offered again. */
  leave?: (result: R, of: T) => unknown
  /** Milliseconds before it leaves, for its message to be read. */
  wait?: number
  /**
   * A POST that may have arrived without an answer is never sent again unasked. This says so in words of the page's own,
   * and where to look; false where the POST only reads.
   */
  resendWarning?: ResendWarning | false
  /** In place of that doubt, for what the back end takes only once: finds out what became of it. */
  onNoResponse?: (of: T) => unknown
}

export interface Acting<T> {
  busy: boolean
  /** Answers whether it succeeded. */
  run(of: T): Promise<boolean>
}

const nothing: Envelope<any> = { success: true, message: '', code: 200, result: undefined }

/** Whether these records are all there. Where one is not, the user is told. */
export function haveCome(needs: Loaded<any>[] = []): boolean {
  if (needs.every(({ ready }) => ready)) return true
  tip.toast('数据尚未加载完成，请稍候')
  return false
}

const idOf = (of: unknown) => String((of as { id?: unknown } | undefined)?.id ?? '')

/**
 * Something that the user does to a record: one request at a time, with its question, its mask and its messages. Acts
 * that would create one and the same record have their doubts in common: `shared`.
 */
export function useAct<T = void, R = any>(act: Act<T, R>, shared?: ResendGuard): Acting<T> {
  const page = usePage()
  const guard = shared ?? useResendGuard(act.resendWarning || undefined)
  const subject = (of: T) => (shared ? '' : idOf(of))
  const offlineText = act.offlineText ?? '网络错误,请稍后重试'

  /** Nothing where no answer came, which the user has been told. */
  async function send(of: T, isSameSession: () => boolean): Promise<Envelope<R> | undefined> {
    const id = subject(of)
    /** How many of its requests the back end has taken, or may have. */
    let taken = 0
    const stop = watchPosts((answer) => {
      if (act.onNoResponse || act.resendWarning === false) return
      taken++
      guard.note(id, true)
      answer.then(
        ({ success }) => success || taken--,
        (failure: unknown) => isNoResponse(failure) || taken--,
      )
    })
    try {
      const sent = act.send?.(of) ?? Promise.resolve(nothing)
      const answer = await (act.mask ? tip.busy(act.mask, sent) : sent)
      stop()
      guard.note(id, false)
      return answer
    } catch (failure) {
      stop()
      guard.note(id, taken > 0)
      if (!isSameSession()) return undefined // it is nothing to the next person
      if (act.onNoResponse && isNoResponse(failure)) await act.onNoResponse(of)
      else if (taken) await guard.tell(failureText(failure, offlineText))
      else tip.error(failureText(failure, offlineText))
      return undefined
    }
  }

  async function agreed(of: T) {
    if (guard.has(subject(of))) return guard.ask()
    const ask = typeof act.ask === 'function' ? act.ask(of) : act.ask
    const question = typeof ask === 'string' ? { text: ask } : ask
    return !question || tip.confirm(question.text, question)
  }

  async function succeed({ message, result }: Envelope<R>, of: T) {
    tip.success(act.doneText ?? (act.send && (message || '操作成功')))
    try {
      await act.next?.(result, of)
    } catch (failure) {
      tip.error(failureText(failure, offlineText)) // it is done all the same, and must not be done again
    }
    if (act.leave) page.later(act.wait ?? 1500, () => leave(result, of))
  }

  async function leave(result: R, of: T) {
    await act.leave!(result, of)
    acting.busy = false // the page may stand below the one that was opened, and be come back to
  }

  const acting: Acting<T> = shallowReactive({
    busy: false,
    async run(of: T) {
      if (acting.busy || !haveCome(act.needs)) return false
      acting.busy = true
      const isSameSession = captureSession()
      let answer: Envelope<R> | undefined
      try {
        if ((await agreed(of)) && isSameSession()) answer = await send(of, isSameSession)
        if (answer?.success) await succeed(answer, of)
      } finally {
        acting.busy = !!answer?.success && !!act.leave
      }
      if (!answer || answer.success) return !!answer
      const handle = act.refusals?.[Number(answer.code)] ?? act.refusals?.other
      if (handle) return (await handle(answer, of)) === true
      tip.toast(answer.message || (act.refusedText ?? '操作失败'))
      return false
    },
  })
  return acting
}
