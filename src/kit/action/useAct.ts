import { shallowReactive } from 'vue'
import { usePage } from '@/host/page'
import { asText } from '@/platform/unsent'
import type { Envelope } from '@/service/api'
import { failureText, isNoResponse, captureSession, watchWrites } from '@/service/http'
import { useResendGuard, type ResendWarning, type ResendGuard, type Unanswered } from './resendGuard'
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

const nothing: Envelope<any> = { success: true, message: '', code: 200, result: undefined }

/** Whether these records are loaded and current. If one is not, the user is told. */
export function areLoaded(needs: Loaded<any>[] = []): boolean {
  if (needs.every(({ ready, stale, missing }) => ready && !stale && !missing)) return true
  if (needs.some(({ missing }) => missing)) tip.toast(MISSING)
  else tip.toast(needs.some(({ stale }) => stale) ? '数据刷新失败，请先重试' : '数据尚未加载完成，请稍候')
  return false
}

function checksum(input: unknown) {
  let sum = 0
  for (const letter of asText(input) ?? '') sum = (sum * 31 + letter.charCodeAt(0)) | 0
  return sum
}

/**
 * Something that the user does to a record: one request at a time, with its question, its mask and its messages. Acts
 * that would create the same record share one resend guard: `shared`.
 */
export function useAct<T = void, R = any>(act: Act<T, R>, shared?: ResendGuard) {
  const page = usePage()
  const guard = shared ?? useResendGuard(act.resendWarning || undefined, act.keptAs)
  const subject = (of: any) => (shared ? '' : String(of?.[act.rowKey ?? 'id'] ?? ''))
  const offlineText = act.offlineText ?? '网络错误,请稍后重试'

  /** Only a form's input can change between two tries. */
  const inputOf = (of: T) => (shared && act.hasArrived ? checksum(of) : undefined)

  /** The outcome that the look-up found, or else what it says; 'failed' has been shown to the user. */
  async function lookUp(of: T, { sent }: Unanswered): Promise<Envelope<R> | 'missing' | 'unknown' | 'failed'> {
    try {
      const arrival = await tip.busy('正在确认提交结果', act.hasArrived!(of, sent))
      if (!arrival) return arrival === false ? 'missing' : 'unknown'
      guard.note(subject(of))
      if (arrival !== true && 'refused' in arrival) return { ...nothing, success: false, message: arrival.refused }
      return { ...nothing, message: '网络曾中断，已提交成功', ...(arrival !== true && arrival) }
    } catch {
      tip.error('网络中断，不能确定是否已提交，请恢复网络后重试')
      return 'failed'
    }
  }

  /** Returns undefined if no answer came, which the user has been told. */
  async function send(of: T, isSameSession: () => boolean): Promise<Envelope<R> | undefined> {
    const id = subject(of)
    const earlier = guard.get(id)
    let write: Unanswered | undefined
    /** How many of its requests the back end has taken, or may have. */
    let taken = 0
    const stop = watchWrites((answer) => {
      if (act.resendWarning === false) return
      taken++
      write ??= { sent: act.remember?.(of), input: inputOf(of) }
      guard.note(id, write)
      answer.then(
        ({ success }) => success || taken--,
        (failure: unknown) => isNoResponse(failure) || taken--,
      )
    })
    try {
      const sent = act.send?.(of) ?? Promise.resolve(nothing)
      const answer = await (act.mask ? tip.busy(act.mask, sent) : sent)
      stop()
      guard.note(id)
      return answer
    } catch (failure) {
      stop()
      guard.note(id, taken ? write : earlier)
      if (!isSameSession()) return undefined // another user has signed in meanwhile, and must not see this
      if (!taken) tip.error(failureText(failure, offlineText))
      else {
        const found = act.hasArrived ? await lookUp(of, write!) : 'unknown'
        if (typeof found === 'object') return found
        if (found === 'missing') tip.error('网络中断，未提交成功，请重新提交')
        if (found === 'unknown') await guard.tell(failureText(failure, offlineText))
      }
      return undefined
    }
  }

  /** A write that was not there at the first look may have arrived since, so it is looked up before each new try. */
  async function attempt(of: T, isSameSession: () => boolean): Promise<Envelope<R> | undefined> {
    const write = guard.get(subject(of))
    let earlier: Awaited<ReturnType<typeof lookUp>> = 'missing'
    if (write) earlier = act.hasArrived ? await lookUp(of, write) : 'unknown'
    if (typeof earlier === 'object') {
      const isChanged = earlier.success && write!.input !== inputOf(of)
      if (isChanged) await tip.tell('上次提交的内容已经生效，之后所做的修改没有提交。')
      return earlier
    }
    if (earlier === 'failed') return undefined
    const goesOn = await (earlier === 'unknown' ? guard.ask() : agreed(of))
    return goesOn && isSameSession() ? send(of, isSameSession) : undefined
  }

  async function agreed(of: T) {
    const ask = typeof act.ask === 'function' ? act.ask(of) : act.ask
    if (!ask) return true
    const question = typeof ask === 'string' ? { text: ask } : ask
    return tip.confirm(question.text, question)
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
    const isSameSession = captureSession()
    let answer: Envelope<R> | undefined
    try {
      answer = await attempt(of, isSameSession)
      if (answer?.success) await succeed(answer, of)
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
        await tip.busy('请稍候', current!.ended)
        return page.open && acting.run(of)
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
