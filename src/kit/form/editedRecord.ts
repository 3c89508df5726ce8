import { watch } from 'vue'
import { usePage } from '@/host/page'
import { tip } from '@/kit/action/tip'
import type { Loaded } from '@/kit/record/useLoaded'
import { holdsChanges, type Changes, type TrackedChanges } from './changes'
import { isOnScreen, tellFault } from './faults'

/** A text or a date reads as it is stored. A code does not. */
const isReadable = (value: unknown) => typeof value === 'string' && /[^\x20-\x7e]|^\d{4}-\d\d/.test(value)

type Values = Record<PropertyKey, any>

interface EditedRecordOf {
  from: Loaded<any>
  fill: (record: any) => Values
  lockedIn?: (record: any) => string[]
  mask?: string
}

/** The stored record that a form edits. Others may change it while the form stands open. */
export function useEditedRecord({ data, ...changes }: TrackedChanges, { from, fill, lockedIn, mask }: EditedRecordOf) {
  const page = usePage()
  /** What is being sent. */
  let leaving: Changes | undefined
  /** The next read tells how the back end writes what was saved. */
  let isJustSaved = false

  /** Takes in the record as it was just read. Returns what that has brought: a change by others, or one of the user's that is locked by now. */
  function take(record: unknown): 'news' | 'clash' | undefined {
    if (!record) return undefined
    const now = fill(record)
    const lost = changes.giveUp(lockedIn?.(record) ?? [], now)
    const isNew = changes.take(now, isJustSaved)
    isJustSaved = false
    if (!lost) return isNew ? 'news' : undefined
    tellFault(data, ['此处已锁定，您的修改没有保留', String(lost)])
    return 'clash'
  }
  // the page loads the record once; after that, the form reads it anew when it is sent
  watch(
    () => !!from.data,
    (isLoaded) => isLoaded && take(from.data),
    { flush: 'sync', immediate: true },
  )

  /** Says once where somebody else has changed what the user has changed, too. */
  function tellClash(): boolean {
    const record = fill(from.data)
    const fields = changes.nextClash(record)
    if (!fields) return false
    const theirs = fields.map((field) => record[field]).find(isReadable)
    const text = `他人刚${theirs ? `改为“${theirs}”` : '修改过这里'}，再次提交则以您填写的为准`
    if (page.isOpen) tellFault(data, [text, fields.map(String).find((field) => isOnScreen(data, field))])
    else void tip.tell('他人刚修改过同一处，您填写的内容没有提交')
    return true
  }

  /** Whether the form holds anything that the record does not. */
  function differs(record: Values): boolean {
    const entered = changes.pack()
    return !!entered && !holdsChanges(record, entered)
  }

  return {
    /** Reads the record as it is now, right before it is sent. */
    async renew() {
      const reading = from.read()
      const change = take(await (mask ? tip.busy(mask, reading) : reading))
      if (change === 'clash' || tellClash()) return 'clash'
      return change
    },
    /** Loads the record again where it could not be read for the last try. */
    retry: () => (from.stale ? from.reload() : undefined),
    /** The changes leave as they are now. */
    send: () => void (leaving = changes.send()),
    refused: () => void (leaving && changes.refused(leaving)),
    saved: () => void (leaving && changes.saved(leaving)),
    /** A form that stays open after it was saved starts again from what was stored. */
    async startAgain() {
      isJustSaved = true
      try {
        const record = await from.read()
        if (record === from.data) take(record) // one that a later read has overtaken tells nothing
      } catch {
        isJustSaved = false // by the time of the next one, others may have changed it
      }
    },
    differs: async () => differs(fill(await from.read())),
    /** The record tells by itself whether the changes have arrived. What was typed since is still to be sent. */
    lookUp: {
      remember: () => leaving,
      async hasArrived(_: unknown, sent?: Changes) {
        if (!sent) return undefined
        leaving = sent // a reload has forgotten it
        const record = fill(await from.read())
        return holdsChanges(record, sent) && !differs(record)
      },
    },
    /** Lays kept changes over the record. */
    unpack(kept: Changes) {
      changes.unpack(kept)
      take(from.data)
    },
  }
}
