import { reactive } from 'vue'
import { onBackKey, top } from '@/host/stack'

export type Look = 'plain' | 'done' | 'failed'

interface Question {
  title: string
  text: string
  yes: string
  no: string
  answer(yes?: boolean): void
}

/** What stands above the pages now. */
export const shown = reactive({
  notice: undefined as { text: string; look: Look } | undefined,
  mask: undefined as string | undefined,
  question: undefined as Question | undefined,
})

let timer = 0

function notify(text: string, look: Look, milliseconds = Math.min(5000, 1500 + text.length * 80)) {
  if (!text) return
  shown.notice = { text, look }
  clearTimeout(timer)
  timer = window.setTimeout(() => (shown.notice = undefined), milliseconds)
}

/** The app's short messages and questions. */
export const tip = {
  toast: (text: string) => notify(text, 'plain'),
  success: (text: string) => notify(text, 'done'),
  error: (text: string) => notify(text, 'failed'),
  alert: (text: string, milliseconds?: number) => notify(text, 'plain', milliseconds),
  hide: () => (shown.notice = undefined),

  /**
   * Asks, and answers whether the user agreed; nothing where the user only went back. Without a `no` there is nothing to
   * decide, and no way around it.
   */
  confirm: (text: string, { title = '提示', yes = '确定', no = '取消' } = {}) =>
    new Promise<boolean | undefined>((resolve) => {
      shown.question?.answer()
      const forget = top.value ? onBackKey(top.value, () => no && question.answer()) : () => undefined
      const question: Question = {
        title,
        text,
        yes,
        no,
        answer(agreed) {
          forget()
          shown.question = undefined
          resolve(agreed)
        },
      }
      shown.question = question
    }),

  /** Says something that has to be read before going on. */
  tell: (text: string, title = '提示信息') => tip.confirm(text, { title, no: '' }),

  /** Covers the screen while the work runs, and uncovers it however it ends. */
  async busy<T>(text: string, work: Promise<T>): Promise<T> {
    shown.mask = text
    try {
      return await work
    } finally {
      shown.mask = undefined
    }
  },
}
