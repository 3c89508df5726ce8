import { computed, reactive, watch } from 'vue'
import { draftOf } from '@/kit/form/drafts'
import type { Loaded } from '@/kit/record/useLoaded'
import { tip } from '@/kit/action/tip'
import { asText } from '@/platform/unsent'
import { me } from '@/service/session'
import { carriedOver, clashText, isChanged, overwritten, wordingOf, type Changes } from './changes'
import type { GasPermit } from './records'
import { isOperator } from './rules'
import { purgeOf, tables, type Purge } from './sheet'

/** Hours lie between the two stages, and only both together can be saved. Until then the sheet stays on the phone. */
export const unsavedSheet = (id: string) => draftOf<Changes>(`purge ${id}`)

export function keepChanges(id: string, changes: () => Changes | false) {
  const draft = unsavedSheet(id)
  watch(changes, (now) => now && (isChanged(now) ? draft.set(now) : draft.remove()), { deep: true })
}

/** Keeps `own`, the sheet on the screen, at the permit as it last came with the operator's unsaved changes on it. */
export function useUnsavedSheet(permit: Loaded<GasPermit>, id: string, own: Purge) {
  const draft = unsavedSheet(id)
  const seen = reactive(wordingOf(own))
  const saves = computed(() => !!permit.data && isOperator(permit.data, me()?.username))
  // a copy each time: the screen writes into its rows
  const saved = () => purgeOf(permit.data)

  function show(changes = saves.value ? draft.get() : undefined) {
    const next = carriedOver(changes, saved())
    Object.assign(seen, next.seen)
    // rows that stay the same keep the cursor, and their photos that are on the way
    for (const [part, value] of Object.entries(next.own))
      if (asText(value) !== asText(own[part as keyof Purge])) Object.assign(own, { [part]: value })
  }

  watch(
    () => permit.data,
    () => show(),
    { flush: 'sync', immediate: true },
  )
  keepChanges(id, () => saves.value && { own, seen })

  const clashes = computed(() => {
    const lists = overwritten({ own, seen }, saved())
    return tables.filter(({ list }) => lists.includes(list))
  })

  return reactive({
    saves,
    seen,
    clashes,
    pending: computed(() => saves.value && draft.exists()),
    /** Takes in what was changed on another page. */
    resume: () => void (saves.value && draft.exists() && show()),
    async discard() {
      if (!(await tip.confirm('尚未保存的内容和照片将被清除，确定放弃吗？', { yes: '放弃修改' }))) return
      draft.remove()
      show()
    },
    /** Lets him choose for each table that somebody else has saved otherwise. Answers whether he has. */
    async settle() {
      for (const table of clashes.value) {
        const theirs = saved()
        const choice = { title: '以哪份为准？', yes: '用已保存的', no: '用我填写的' }
        const yields = await tip.confirm(clashText(table, theirs, own), choice)
        if (yields === undefined) return false
        if (yields) own[table.list] = theirs[table.list]
        seen[table.list] = wordingOf(theirs)[table.list]
      }
      return true
    },
  })
}
