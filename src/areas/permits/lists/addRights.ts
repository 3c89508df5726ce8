import { shallowRef, triggerRef } from 'vue'
import { store } from '@/platform/store'
import { http } from '@/service/http'
import type { Company, PermitKind } from '../catalogue'

type Rights = Partial<Record<Company, true>>

/** In the order of the buttons. */
const buttons: [company: Company, permission: string, text: string][] = [
  ['pj', 'dw:add:hv', '新增 (气体)'],
  ['rw', 'dw:add:rw', '新增 (Mesquel)'],
  ['zd', 'dw:add:zd', '新增 (工贸)'],
  ['tx', 'dw:add:tx', '新增'],
]

const KEPT = 'dw_addPermissionType'
/** A list that was opened before the answer came gets its buttons then. */
const kept = shallowRef(() => store.get<Rights>(KEPT))

/** Asks whose permits the user may write, and keeps it for the lists. Without an answer, what was known holds. */
export async function getPermisList() {
  const answer = await http.get('/customSys/user/getPermisList').catch(() => undefined)
  if (!answer?.success) return
  const held = new Set((answer.result ?? []).map(({ perms }) => perms))
  store.set(KEPT, Object.fromEntries(buttons.filter(([, code]) => held.has(code)).map(([company]) => [company, true])))
  triggerRef(kept)
}

/** The firms whose permits of a kind the user may write, with the words of their buttons. */
export const addButtons = (kind: PermitKind) =>
  buttons
    .filter(([company]) => kept.value()?.[company] && company in kind.formUrls)
    .map(([company, , text]) => ({ company, text }))
