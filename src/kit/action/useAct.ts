import { shallowReactive } from 'vue'
import { usePage } from '@/host/page'
import type { Envelope } from '@/service/api'
import { captureSession, failureText } from '@/service/http'
import { useResendGuard, type ResendGuard, type ResendWarning } from './resendGuard'
import { createSending } from './sending'
import { MISSING, type Loaded } from '@/kit/record/useLoaded'
import { tip } from './tip'

type Question = string | { title?: string; text: string; yes?: string; no?: string }

/**
 * What a look-up found of a write without an answer: it arrived (with its `result`, where `next` or `leave` need one), it
 * did not, it did not and is too late now (`refused` says why), or undefined where the records cannot tell.
 */
export type Arrival<R = any> = boolean | { result: R } | { refused: string } | undefined

export interface Act<T, R = any> {
  /** What tells the rows of its list apart, if not `id`. */
  rowKey?: keyof T & string
  /** The question before it is sent; '' for none. */
  ask?: Question | ((of: T) => Question)
  /**
   * Looks once more at what may have changed while the question stood, since it can stand for hours. Nothing is sent
   * unless it returns true; it has told the user why.
   */
  recheck?: (of: T) => Promise<boolean>
  /** The text of the mask that covers the screen while it is sent. */
  mask?: string
  /** Nothing is sent until these records have loaded, or while one of them is stale. */
  needs?: Loaded<any>[]
  /** Absent if it sends nothing and only tells another page. */
  send?: (of: T) => Promise<Envelope<R>>
  /** Shown on success. Absent: the server's message. '': nothing. */
  doneText?: string
  /** Shown for a refusal that has no message of its own. */
  refusedText?: string
  /**
   * Refusals that the page handles itself in place of the message, by their code or as any `other`. The act is free again
   * by then: a handler may run it once more and return that outcome.
   */
  refusals?: Partial<Record<number | 'other', (answer: Envelope<any>, of: T) => unknown>>
  /** Shown when no answer came. */
  offlineText?: string
  /** Runs right after a success, even if the page has closed. */
  next?: (result: R, of: T) => unknown
  /** Where a success leads, unless the page has closed. Until then the act cannot be run again. */
  leave?: (result: R, of: T) => unknown
  /** Milliseconds before it leaves, so that its message can be read. */
  wait?: number
  /**
   * A write that may have arrived without an answer is never sent again unasked. This gives that warning the page's own
   * words, and a list to look at; false for a POST that only reads, or does no harm twice.
   */
  resendWarning?: ResendWarning | false
  /**
   * Looks up whether this very write arrived, when it got no answer: at once, and again before the next try, also after a
   * reload. If it did, the act succeeds without being sent again. The look-up must throw when it is refused or fails; then
   * nothing is sent.
   */
  hasArrived?: (of: T, sent: any) => Promise<Arrival<R>>
  /**
   * What `hasArrived` gets as `sent`: plain data, taken when the write leaves, such as what it carried and how many rows
   * there were before. By the next try the input may have changed, and a reload has brought the new rows.
   */
  remember?: (of: T) => unknown
  /** The name of the record that a missing answer belongs to, if that must outlast the sheet or page of the act. */
  keptAs?: string
}

export interface Acting<T> {
  busy: boolean
  /** Returns whether it succeeded. */
  run(of: T): Promise<boolean>
}

/** Whether these records are loaded and current. If one is not, the user is told. */
export function areLoaded(needs: Loaded<any>[] = []): boolean {
  if (needs.every(({ ready, stale, missing }) => ready && !stale && !missing)) return true
  if (needs.some(({ missing }) => missing)) tip.toast(MISSING)
  else tip.toast(needs.some(({ stale }) => stale) ? '数据刷新失败，请先重试' : '数据尚未加载完成，请稍候')
  return false
}

/** A form whose acts would create the same record: they share one resend guard. */
interface Around {
  guard: ResendGuard
  input: () => unknown
  differs?: () => Promise<boolean>
}

/** Something that the user does to a record: one request at a time, with its question, its mask and its messages. */
export function useAct<T = void, R = any>(act: Act<T, R>, form?: Around) {
  const page = usePage()
  const guard = form?.guard ?? useResendGuard(act.resendWarning || undefined, act.keptAs)
  const subject = (of: any) => (form ? '' : String(of?.[act.rowKey ?? 'id'] ?? ''))
  const offlineText = act.offlineText ?? '网络错误,请稍后重试'
  const sending = createSending(act, { ...form, guard, subject, offlineText })

  async function agreed(of: T) {
    const ask = typeof act.ask === 'function' ? act.ask(of) : act.ask
    if (!ask) return true
    const question = typeof ask === 'string' ? { text: ask } : ask
    return tip.confirm(question.text, { ...question, page })
  }

  /** The outcome, if one is known. */
  async function attempt(of: T): Promise<Envelope<R> | undefined> {
    const isSameSession = captureSession()
    const earlier = await sending.lookUpEarlier(of)
    if (typeof earlier === 'object') return earlier
    if (earlier === 'failed') return undefined
    const goesOn =
      (await (earlier === 'unknown' ? guard.ask() : agreed(of))) && (!act.recheck || (await act.recheck(of)))
    return goesOn && isSameSession() ? sending.send(of) : undefined
  }

  async function succeed({ message, result }: Envelope<R>, of: T) {
    tip.success(act.doneText ?? (act.send && (message || '操作成功')))
    try {
      await act.next?.(result, of)
    } catch (failure) {
      tip.error(failureText(failure, offlineText)) // the write itself succeeded, so it must not be offered again
    }
    if (act.leave) page.later(act.wait ?? 1500, () => leave(result, of))
  }

  async function leave(result: R, of: T) {
    await act.leave!(result, of)
    acting.busy = false // the page may still be open below the new one, and the user may return to it
  }

  /** The run that is under way, and the record that it acts on. */
  let current: { id: string; ended: Promise<unknown> } | undefined

  async function run(of: T): Promise<boolean> {
    let answer: Envelope<R> | undefined
    try {
      answer = await attempt(of)
      if (answer?.success) await succeed(answer, of)
    } catch (failure) {
      tip.error(failureText(failure, offlineText)) // what it needs could not be read
    } finally {
      acting.busy = !!answer?.success && !!act.leave
    }
    if (!answer || answer.success) return !!answer
    const handle = act.refusals?.[Number(answer.code)] ?? act.refusals?.other
    if (handle) return (await handle(answer, of)) === true
    tip.toast(answer.message || (act.refusedText ?? '操作失败'))
    return false
  }

  const acting = shallowReactive({
    busy: false,
    /** Whether its last write got no answer, and no look-up has settled it. */
    isUnanswered: (of: T) => !!guard.get(subject(of)),
    async run(of: T): Promise<boolean> {
      const id = subject(of)
      if (acting.busy) {
        if (act.leave || current?.id === id) return false
        // another row of a list waits its turn: if it were dropped, the first one's success would seem to be its own
        if (!(await tip.busy('请稍候', current!.ended))) await tip.untilRead()
        return page.isOpen && acting.run(of)
      }
      if (!areLoaded(act.needs)) return false
      acting.busy = true
      const running = run(of)
      current = { id, ended: running.catch(() => undefined) }
      return running
    },
  })
  return acting
}
