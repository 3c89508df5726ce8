import { computed, reactive, shallowReactive, watch } from 'vue'
import { onBackKey, top, type Page } from '@/host/stack'

type NoticeLook = 'plain' | 'done' | 'failed'

interface Question {
  id: number
  /** It is shown only while this page is on top, and ends with it. */
  page?: Page | null
  title: string
  text: string
  yes: string
  no: string
  answer(yes?: boolean): void
}

interface Asking extends Partial<Pick<Question, 'title' | 'yes' | 'no'>> {
  /** Whose question it is, if not that of the page on top: null for one that outlasts all pages. */
  page?: Page | null
}

/** The questions that have no answer yet, the eldest first. */
const questions = shallowReactive<Question[]>([])

/** The message, mask and question that are shown above the pages. */
export const shown = reactive({
  notice: undefined as { text: string; look: NoticeLook } | undefined,
  mask: undefined as string | undefined,
  question: computed(() => questions.find(({ page }) => !page || page === top.value)),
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
let settling = 0

/** Also where no question waits: the answer may lead to a new one. */
function letSettle() {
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
   * Asks a question. Returns whether the user agreed, or undefined after the back key or if its page has closed. After a
   * wait, say whose question it is: by then another page may be on top. Questions are shown one after the other.
   */
  confirm: (text: string, { title = '提示', yes = '确定', no = '取消', page = top.value }: Asking = {}) =>
    new Promise<boolean | undefined>((resolve) => {
      const question: Question = { id: ++asked, page, title, text, yes, no, answer }
      function answer(agreed?: boolean) {
        const at = questions.indexOf(question)
        if (at < 0) return
        questions.splice(at, 1)
        letSettle()
        resolve(agreed)
      }
      questions.push(question)
      void page?.gone.then(() => answer())
    }),

  /** Says something that has to be read before going on, whichever page is on top by then. */
  tell: (text: string, title = '提示信息') => tip.confirm(text, { title, no: '', page: null }),

  /** Has a failure that is shown now confirmed by the user, where the next message would cover it at once. */
  async untilRead() {
    const { notice } = shown
    if (!notice || notice.look === 'done') return
    tip.hide()
    await tip.tell(notice.text)
  },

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
