import { asText } from '@/platform/unsent'
import type { Envelope } from '@/service/api'
import { captureSession, failureText, isNoResponse, watchWrites } from '@/service/http'
import type { ResendGuard, Unanswered } from './resendGuard'
import { tip } from './tip'
import type { Act } from './useAct'

const nothing: Envelope<any> = { success: true, message: '', code: 200, result: undefined }

function checksum(input: unknown) {
  let sum = 0
  for (const letter of asText(input) ?? '') sum = (sum * 31 + letter.charCodeAt(0)) | 0
  return sum
}

interface SendingOf {
  guard: ResendGuard
  /** The id under which the guard keeps a record's write. */
  subject: (of: any) => string
  /** What a form sends: only that can change between two tries. */
  input?: () => unknown
  /** Whether a form that changes a stored record holds more than that. */
  differs?: () => Promise<boolean>
  offlineText: string
}

/** Sends what an act does, and finds out of a write without an answer whether it has arrived. */
export function createSending<T, R>(act: Act<T, R>, { guard, subject, input, differs, offlineText }: SendingOf) {
  const currentInput = () => (input && act.hasArrived ? checksum(input()) : undefined)

  /** The outcome that the look-up found, or else what it says; 'failed' has been shown to the user. */
  async function lookUp(of: T, { sent }: Unanswered): Promise<Envelope<R> | 'missing' | 'unknown' | 'failed'> {
    if (!act.hasArrived) return 'unknown'
    try {
      const arrival = await tip.busy('正在确认提交结果', act.hasArrived(of, sent))
      if (!arrival) return arrival === false ? 'missing' : 'unknown'
      guard.note(subject(of))
      if (arrival !== true && 'refused' in arrival) return { ...nothing, success: false, message: arrival.refused }
      return { ...nothing, message: '网络曾中断，已提交成功', ...(arrival !== true && arrival) }
    } catch {
      tip.error('网络中断，不能确定是否已提交，请恢复网络后重试')
      return 'failed'
    }
  }

  return {
    /**
     * Looks up the last write if it got no answer: it may have arrived since the first look. Returns its outcome, or what
     * is known of it; 'none' where there is nothing to look up.
     */
    async lookUpEarlier(of: T) {
      const write = guard.get(subject(of))
      if (!write) return 'none'
      const found = await lookUp(of, write)
      const isChanged = differs ?? (async () => write.input !== currentInput())
      if (typeof found === 'object' && found.success && (await isChanged())) {
        await tip.tell('上次提交的内容已经生效，之后所做的修改没有提交。')
      }
      return found
    },

    /** Returns undefined if no answer came, which the user has been told. */
    async send(of: T): Promise<Envelope<R> | undefined> {
      const isSameSession = captureSession()
      const id = subject(of)
      const earlier = guard.get(id)
      let write: Unanswered | undefined
      /** How many of its requests the back end has taken, or may have. */
      let taken = 0
      const stop = watchWrites((answer) => {
        if (act.resendWarning === false) return
        taken++
        write ??= { sent: act.remember?.(of), input: currentInput() }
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
          const found = await lookUp(of, write!)
          if (typeof found === 'object') return found
          if (found === 'missing') tip.error('网络中断，未提交成功，请重新提交')
          if (found === 'unknown') await guard.tell(failureText(failure, offlineText))
        }
        return undefined
      }
    },
  }
}
