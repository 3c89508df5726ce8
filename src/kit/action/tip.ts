import { reactive, watch } from 'vue'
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
  /** A question has only just been answered: the second half of a double tap is not meant for the next. */
  early: false,
})

let timer = 0

/** The back end's messages may be missing. */
type Words = string | null | undefined

function notify(text: Words, look: Look, milliseconds?: number) {
  if (!text) return
  shown.notice = { text, look }
  clearTimeout(timer)
  timer = window.setTimeout(() => (shown.notice = undefined), milliseconds ?? Math.min(5000, 1500 + text.length * 80))
}

/** Questions that wait for the one on the screen to be answered. */
const waiting: Question[] = []

let settling = 0

function askNext() {
  shown.question = waiting.shift()
  // also where none waits: the answer itself may lead to the next one
  shown.early = true
  clearTimeout(settling)
  settling = window.setTimeout(() => (shown.early = false), 400)
}

// the back key is the question's, whichever page comes to stand below it
watch(
  () => [shown.question, top.value] as const,
  ([question, page], _, onCleanup) => {
    if (question && page) onCleanup(onBackKey(page, () => question.no && question.answer()))
  },
  { flush: 'sync' },
)

/** The app's short messages and questions. */
export const tip = {
  toast: (text: Words) => notify(text, 'plain'),
  success: (text: Words) => notify(text, 'done'),
  error: (text: Words) => notify(text || '操作失败', 'failed'),
  alert: (text: Words, milliseconds?: number) => notify(text, 'plain', milliseconds),
  hide: () => (shown.notice = undefined),

  /**
   * Asks, and answers whether the user agreed; nothing where the user only went back. Without a `no` there is nothing to
   * decide, and no way around it. Questions wait their turn.
   */
  confirm: (text: string, { title = '提示', yes = '确定', no = '取消' } = {}) =>
    new Promise<boolean | undefined>((resolve) => {
      const answer = (agreed?: boolean) => {
        askNext()
        resolve(agreed)
      }
      waiting.push({ title, text, yes, no, answer })
      if (!shown.question) shown.question = waiting.shift()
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
