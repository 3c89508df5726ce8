/*
 * Declares the form of a coal-gas permit, which also serves to save the sheet of an approved one.
 * A draft is the permit with the sheet's tables laid open beside its fields: `start` and `opened`
 * put them in, and `body` folds them back into one list. Before sending, `recheck` compares the
 * draft with the latest saved permit, and after saving, the copy kept on the phone is removed.
 * What is locked depends on whether the permit is new, disabled or approved.
 */
import { back, open, top } from '@/host/stack'
import { RECENT_PEOPLE } from '@/kit/pickers/recent'
import { area, depart, custom, person, text, toggle } from '@/kit/controls'
import FieldButton from '@/kit/controls/FieldButton.vue'
import { now } from '@/kit/dates'
import type { Validation, Input } from '@/kit/form/useForm'
import { tip } from '@/kit/action/tip'
import { kindNamed } from '../catalogue'
import { timeValidations, type Editor, type Opening, type PermitDraft } from '../editors/editor'
import { measuresGroup, rowOf, type EditorField, type FieldEntry } from '../editors/fields'
import { specialMeasures } from '../measureLists'
import { serialsOf } from '../measures'
import type { Permit } from '../records'
import { toMinute } from '../shown'
import { overwritten, type Contents } from './changes'
import { hasSheet, isGasEdit, isProcessCompleted } from './rules'
import { faultOf, flatten, purgeOf, sheetOf, type Purge } from './sheet'
import { unsavedSheet } from './drafts'

export interface GasDraft extends PermitDraft, Purge {
  workDepartId?: string
  /** Comes with a sheet from the ticket: the saved one that it has started from. */
  seen?: Contents
}

const kind = kindNamed('gas')
const measures = specialMeasures.gas
/**
 * The longest span of the work in days, shared by the validations and the time fields so that both
 * keep the same limit.
 */
const DAYS = 7

/**
 * The last rule looks at the sheet only when it is switched on; `|| true` turns "no fault" into a
 * pass.
 */
const validations: Validation<GasDraft>[] = [
  ...timeValidations(kind, DAYS),
  [({ applyUnit }) => applyUnit?.trim(), '请输入申请单位', 'applyUnit'],
  ['worker', '请选择作业人员'],
  ['workDepart', '请输入作业单位'],
  ['workDepartHead', '请选择作业负责人', 'workDepartHeadName'],
  [({ workContent }) => workContent?.trim(), '请输入作业内容', 'workContent'],
  ['workLevel', '请选择作业级别'],
  (of) => (hasSheet(of) && faultOf(of, isGasEdit(of))) || true,
]

/** The back end keeps the sheet that was sent last, whole: an operator's own must not undo what others have saved since. */
async function overwritesNothing(own: GasDraft, latest: Permit): Promise<boolean> {
  // Without `seen` the draft did not start from a ticket, and there is nothing to compare.
  // Otherwise a part blocks the submit only if its saved text differs both from his and from what
  // he started with.
  if (!own.seen || !overwritten({ own, seen: own.seen }, purgeOf(latest)).length) return true
  await tip.tell('记录表刚有新的保存，本次没有提交。您填写的内容仍在，请返回核对后再提交。')
  // Read after the notice, when another page may be on top. It goes back only if that is still the
  // page of this very permit.
  const { name, query } = top.value!
  if (name === 'specialgasLicense' && query.id === own.id) void back()
  return false
}

/** The tables leave the permit, which keeps their rows in one list. */
const withoutTables = Object.fromEntries(Object.keys(sheetOf()).map((list) => [list, undefined]))

/** The editor of coal-gas work. An approved permit comes here only to have its sheet saved, and is locked. */
export function gasEditor({ isAdd, disabled, stored }: Opening): Editor<GasDraft> {
  // A new permit has nothing stored, so it can never count as completed.
  const completed = !!stored && isProcessCompleted(stored)
  const locked = completed || undefined
  // Workers, work content and the two people in charge close earlier than the other fields:
  // already when the editor is disabled, not only after approval.
  const signed = completed || disabled || undefined
  // `more` is spread last, so a row can replace the usual `locked` with `signed`.
  const sharedRow = (field: EditorField, more?: Partial<FieldEntry>): Input<GasDraft> =>
    rowOf({ kind, required: [], days: DAYS }, field, false, { locked, help: undefined, ...more })

  const basic: Input<GasDraft>[] = [
    ['申请单位:', 'applyUnit', area({ hint: '请输入申请单位', star: true, locked })],
    ['监护人:', 'guardian', text({ hint: '请输入监护人', locked })],
    [
      '作业人员:',
      'worker',
      person({
        many: true,
        names: 'workerName',
        query: { historyType: RECENT_PEOPLE, isAllUser: 1 },
        hint: '请选择作业人员',
        help: '作业人员，可选择相关方人员',
        star: true,
        locked: signed,
      }),
    ],
    sharedRow('applyDate', { hint: '提交时自动获取' }),
    ['作业单位:', 'workDepart', depart({ by: 'reported', star: true, locked })],
    [
      '涉及相关单位（部门）:',
      'belongDepart',
      text({ hint: '请输入涉及相关单位（部门）', tall: true, star: true, locked }),
    ],
    sharedRow('workLevel', { star: true }),
    ['是否吹扫置换:', 'gasClean', toggle({ on: 1, off: 0, locked })],
    sharedRow('relevanceNumber', { hint: '请输入关联的其他特殊作业' }),
    ['作业内容:', 'workContent', area({ hint: '请输入作业内容', most: 1000, star: true, locked: signed })],
    sharedRow('riskIdent', { label: '风险辨识:', hint: '请选择风险辨识结果' }),
  ]

  const confirmation = custom<GasDraft>(FieldButton, {
    text: '点击进入措施确认',
    // A new permit has no id yet. Hiding the button also keeps `stored!` below from being read
    // while it is undefined.
    show: () => !isAdd,
    locked: disabled || undefined,
    onClick: () => open('/subPages/specialWork/measureConfirm', { id: stored!.id, workType: stored!.dwWorkType ?? '' }),
  })

  const others: Input<GasDraft>[] = [
    ['措施确认', 'id', confirmation],
    sharedRow('workDepartHeadName', { hint: '请选择作业负责人', star: true, locked: signed }),
    sharedRow('belongClassPersonName', { label: '车间负责人:', hint: '请选择车间负责人', locked: signed }),
  ]

  // An approved permit comes here for its sheet, so these two groups are not given 'open' then,
  // while the group with the confirmation button stays open.
  const fold = completed || 'open'
  return {
    kind,
    company: 'tx',
    title: '煤气作业许可证',
    rows: [
      { title: '基本信息', fold, rows: basic },
      { title: '作业时间', fold, rows: [sharedRow('startDate'), sharedRow('endDate')] },
      { title: '其他信息', fold: 'open', rows: others },
      measuresGroup(measures, completed),
    ],
    validations,
    recheck: overwritesNothing,
    measures,
    // `purgeOf()` adds the blank tables, so a new draft has rows to edit and to flatten from the
    // beginning.
    start: () => ({ skipProcess: 0, serials: serialsOf(measures), workDepart: '', workDepartId: '', ...purgeOf() }),
    opened: purgeOf,
    // A new permit is dated at the moment of sending, whatever its draft says; a stored one keeps
    // its date, and gets the present time only if it has none. `appendixList` is filled even when
    // the sheet is switched off.
    body: (of) => ({
      ...withoutTables,
      seen: undefined,
      applyDate: (!isAdd && of.applyDate) || toMinute(now()),
      appendixList: flatten(of),
    }),
    // Only a draft with `seen` came from a sheet on the phone. Removing that copy here, and not
    // earlier, keeps his entries if the save fails.
    saved: (of) => of.seen && unsavedSheet(of.id!).remove(),
  }
}
