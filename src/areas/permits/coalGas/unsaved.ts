import { computed, reactive, watch } from 'vue'
import { prefill } from '@/kit/form/changes'
import type { Loaded } from '@/kit/record/useLoaded'
import { tip } from '@/kit/action/tip'
import { asText } from '@/platform/unsent'
import { me } from '@/service/session'
import { carriedOver, clashText, contentsOf, isChanged, overwritten, type Changes } from './changes'
import { unsavedSheet } from './drafts'
import type { GasPermit } from './records'
import { isOperator } from './rules'
import { purgeOf, tables, type Purge } from './sheet'

export function keepChanges(id: string, changes: () => Changes | false) {
  const draft = unsavedSheet(id)
  watch(changes, (now) => now && (isChanged(now) ? draft.set(now) : draft.remove()), { deep: true })
}

/** Keeps `own`, the sheet on the screen, at the permit as it last came with the operator's unsaved changes on it. */
export function useUnsavedSheet(permit: Loaded<GasPermit>, id: string, own: Purge) {
  const draft = unsavedSheet(id)
  const seen = reactive(contentsOf(own))
  const maySave = computed(() => !!permit.data && isOperator(permit.data, me()?.username))
  // a copy each time: the screen writes into its rows
  const saved = () => purgeOf(permit.data)

  function show(changes = maySave.value ? draft.get() : undefined) {
    const next = carriedOver(changes, saved())
    Object.assign(seen, next.seen)
    // rows that stay the same keep the cursor, and their photos that are on the way
    for (const [part, value] of Object.entries(next.own))
      if (asText(value) !== asText(own[part as keyof Purge])) prefill(own, { [part]: value })
  }

  watch(
    () => permit.data,
    () => show(),
    { flush: 'sync', immediate: true },
  )
  keepChanges(id, () => maySave.value && { own, seen })

  const clashes = computed(() => {
    const lists = overwritten({ own, seen }, saved())
    return tables.filter(({ list }) => lists.includes(list))
  })

  return reactive({
    maySave,
    seen,
    clashes,
    pending: computed(() => maySave.value && draft.exists()),
    /** Takes in what was changed on another page. */
    resume: () => void (maySave.value && draft.exists() && show()),
    async discard() {
      if (!(await tip.confirm('尚未保存的内容和照片将被清除，确定放弃吗？', { yes: '放弃修改' }))) return
      draft.remove()
      show()
    },
    /** Lets him choose for each table that somebody else has saved otherwise. Returns whether he has chosen. */
    async resolveClashes() {
      for (const table of clashes.value) {
        const theirs = saved()
        const choice = { title: '以哪份为准？', yes: '用已保存的', no: '用我填写的' }
        const takesSaved = await tip.confirm(clashText(table, theirs, own), choice)
        if (takesSaved === undefined) return false
        if (takesSaved) own[table.list] = theirs[table.list]
        seen[table.list] = contentsOf(theirs)[table.list]
      }
      return true
    },
  })
}
