import type { Route } from '@/host/pages'
import { usePage } from '@/host/page'
import { open } from '@/host/stack'
import { NOTE } from '@/platform/unsent'
import { tip } from './tip'
import { draftOf } from '@/kit/form/drafts'
import { markLook, useUnsent } from '@/kit/form/unsent'

export interface ResendWarning {
  /** The warning: what may have happened although no answer came. */
  text: string
  /** Where the user can see whether it did: what the button says, and the page. */
  look?: [text: string, page: Route]
}

const plain: ResendWarning = { text: '上次提交没有收到答复，可能已经成功。再次提交可能造成重复。' }

/** A write that may have arrived without an answer. */
export interface Unanswered {
  /** What the act has remembered of it, for its look-up. */
  sent?: any
  /** A checksum of the input that it carried. */
  input?: number
}

type Notes = Record<string, Unanswered>

/** Notes that survive a reload and end with the calling component. */
function useOwnNotes() {
  const kept = useUnsent<Notes>(`${NOTE} doubts`)
  let notes = kept.get()
  return {
    get: () => notes,
    set: (next: Notes) => kept.set((notes = next)),
    remove() {
      notes = undefined
      kept.remove()
    },
  }
}

/**
 * Remembers, by record id, which writes may have arrived without an answer. A write is noted when it leaves, and the
 * note survives a reload. Notes that are `keptAs` a name also outlast their sheet, their page and the app.
 */
export function useResendGuard(own?: ResendWarning, keptAs?: string) {
  const page = usePage()
  const notes = keptAs ? draftOf<Notes>(`unanswered ${keptAs}`) : useOwnNotes()
  const { text, look } = own ?? plain

  async function openLook() {
    if (look && page.isOpen) markLook(await open(look[1]))
  }

  return {
    get: (id = ''): Unanswered | undefined => notes.get()?.[id],
    /** Notes a write, or without one forgets it. */
    note(id: string, write?: Unanswered) {
      const { [id]: before, ...others } = notes.get() ?? {}
      if (write) notes.set({ ...others, [id]: write })
      else if (Object.keys(others).length) notes.set(others)
      else if (before) notes.remove()
    },
    /** Tells the user that no answer came: with the page's warning if it has one, else as an ordinary failure. */
    async tell(offlineText: string) {
      if (!look || !page.isOpen) tip.error(own?.text ?? offlineText)
      else if (await tip.confirm(text, { title: '没有收到答复', yes: look[0], no: '关闭', page })) await openLook()
    },
    /** Asks the user, and returns whether to send it again. */
    async ask(): Promise<boolean> {
      const again = await tip.confirm(text, { title: '再次提交？', yes: '再次提交', no: look?.[0] ?? '取消', page })
      if (again === false) await openLook()
      return !!again
    },
  }
}

export type ResendGuard = ReturnType<typeof useResendGuard>
