import { reactive, watch } from 'vue'
import { onBackKey, top } from '@/host/stack'

type NoticeLook = 'plain' | 'done' | 'failed'

interface Question {
  id: number
  title: string
  text: string
  yes: string
  no: string
  answer(yes?: boolean): void
}

/** The message, mask and question that are shown above the pages. */
export const shown = reactive({
  notice: undefined as { text: string; look: NoticeLook } | undefined,
  mask: undefined as string | undefined,
  question: undefined as Question | undefined,
  /** A question was answered a moment ago: the second tap of a double tap must not answer the next one. */
  early: false,
})

let timer = 0

/** The back end's messages may be missing. */
type Words = string | null | undefined

function notify(text: Words, look: NoticeLook, milliseconds?: number) {
  if (!text) return
  shown.notice = { text, look }
  clearTimeout(timer)
  timer = window.setTimeout(() => (shown.notice = undefined), milliseconds ?? Math.min(5000, 1500 + text.length * 80))
}

let asked = 0

/** Questions that wait for the one on the screen to be answered. */
const waiting: Question[] = []

let settling = 0

function askNext() {
  shown.question = waiting.shift()
  // even if none is waiting: the answer may lead to a new question
  shown.early = true
  clearTimeout(settling)
  settling = window.setTimeout(() => (shown.early = false), 400)
}

// the back key closes the question, whichever page is on top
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
   * Asks a question. Returns whether the user agreed, or undefined after the back key. With `no: ''` it can only be
   * confirmed. Questions are shown one after the other.
   */
  confirm: (text: string, { title = '提示', yes = '确定', no = '取消' } = {}) =>
    new Promise<boolean | undefined>((resolve) => {
      const answer = (agreed?: boolean) => {
        askNext()
        resolve(agreed)
      }
      waiting.push({ id: ++asked, title, text, yes, no, answer })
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
