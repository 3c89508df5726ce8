/*
 * Describes the form for a new plan and turns what was entered into what is sent. `blankPlan`
 * starts a draft, `rows` fills it by typing or picking, `validations` checks it, and `toNewPlan`
 * converts it at the end. Whether a related party takes part is decided in one place,
 * `hasRelatedParty`, which steers the visible rows, the required phones and the flags that go out.
 */
import { pickFromReport } from '@/areas/onlineForms/report'
import { area, minute, custom, people, pills, text } from '@/kit/controls'
import { toMilliseconds } from '@/kit/dates'
import { blankOf, type Control, type Group, type Input, type Validation } from '@/kit/form/useForm'
import { accountsOf, type PickedUser } from '@/kit/pickers/people'
import { me } from '@/service/session'
import type { NewPlan } from './records'
import TypeOrPick from './TypeOrPick.vue'

/** A plan while it is entered. */
export interface PlanDraft extends Omit<
  NewPlan,
  'planDate' | 'planEndDate' | 'responsibility' | 'safeAdmin' | 'isOm' | 'omBind'
> {
  /**
   * Dates stay texts such as "2026-12-26 08:00:00" until `toNewPlan` makes numbers of them.
   */
  planDate: string
  planEndDate: string
  /**
   * People stay whole while the form is open, and are cut down to accounts on sending.
   */
  responsibility: PickedUser[]
  safeAdmin: PickedUser[]
  /** "1" or "0", and '' before the user has chosen. */
  isOm: string
}

/**
 * The keys that may be emptied with ''. Lists of people drop out, and so do `applyDepart` and
 * `licenseNo`, which may be undefined.
 */
type TextField = { [K in keyof PlanDraft]-?: PlanDraft[K] extends string ? K : never }[keyof PlanDraft]

/** `hidden` are the fields that come with a pick unseen. Typing empties them: they would belong to another record. */
const picked = (pick: () => Promise<Partial<PlanDraft> | undefined>, hidden: TextField[]): Control<PlanDraft> =>
  custom<PlanDraft>(
    TypeOrPick,
    { star: true, hint: '请选择', pick, changed: (form) => hidden.forEach((field) => (form[field] = '')) },
    true,
  )

/**
 * The keys are fields of the draft, the values columns of the report. A pick also fills
 * `workItem`, but that has a row of its own, so typing another permit number empties just
 * `dangerBillPerson`.
 */
const pickPermit = () =>
  pickFromReport(
    'dw_alldw',
    { dangerBill: 'license_no', workItem: 'work_content', dangerBillPerson: 'apply_person' },
    { show: 'license_no,work_content,apply_person', search: 'license_no,work_content' },
  )

/**
 * A number typed by hand goes out with an empty `contractId` and `workProject`, since both are
 * known from a pick alone.
 */
const pickContract = () =>
  pickFromReport(
    'contract_list',
    { contractCode: 'contract_code', contractId: 'id', workProject: 'project_name' },
    { show: 'contract_code,contract_name', search: 'contract_code,contract_name' },
  )

/**
 * Before a choice `isOm` is '', which counts as no related party here, though `validations` still
 * asks for the choice.
 */
const hasRelatedParty = ({ isOm }: PlanDraft) => isOm === '1'

/** The name and the phone of one of the related party's people. */
function partyRows(label: string, field: 'omRespon' | 'omObserver'): Input<PlanDraft>[] {
  // For 'omRespon' this fills `omResponName`, `omRespon` and `omResponPhone`. Typing a name
  // afterwards empties the account in `omRespon` but leaves the phone, which the user can see and
  // change.
  const pick = () =>
    pickFromReport(
      'tom_user',
      { [`${field}Name`]: 'realname', [field]: 'username', [`${field}Phone`]: 'phone' },
      { show: 'realname,phone', search: 'realname,phone', param: { tenant: me()?.relTenantIds } },
    )
  const phone = `${label}电话`
  return [
    [label, `${field}Name`, { ...picked(pick, [field]), show: hasRelatedParty }],
    [
      phone,
      `${field}Phone`,
      text({ star: true, kind: 'tel', tall: true, hint: `请输入${phone}`, show: hasRelatedParty }),
    ],
  ]
}

const several = people<PlanDraft>({ star: true, query: { userType: 1, historyType: 'historyAPPSupList' } })

export const rows: Group<PlanDraft>[] = [
  {
    title: '基本信息',
    rows: [
      ['计划日期', 'planDate', minute({ star: true, hint: '请选择计划日期' })],
      ['计划结束日期', 'planEndDate', minute({ star: true, hint: '请选择计划结束日期' })],
      [
        '计划类型',
        'isDanger',
        pills({
          star: true,
          options: [
            ['1', '危险作业'],
            ['2', '普通作业'],
          ],
        }),
      ],
      ['关联作业票', 'dangerBill', picked(pickPermit, ['dangerBillPerson'])],
      ['作业内容', 'workItem', area({ star: true, hint: '请输入作业内容' })],
      ['关联合同号', 'contractCode', picked(pickContract, ['contractId', 'workProject'])],
    ],
  },
  [
    ['单位负责人', 'responsibility', several],
    ['车间安全员', 'safeAdmin', several],
  ],
  {
    title: '其他信息',
    rows: [
      [
        '是否关联相关方',
        'isOm',
        pills({
          star: true,
          options: [
            ['1', '是'],
            ['0', '否'],
          ],
        }),
      ],
      ...partyRows('相关方负责人', 'omRespon'),
      ...partyRows('相关方监督人', 'omObserver'),
    ],
  },
]

/**
 * These fields have no row that `blankOf` could find them by, so they are listed by hand. A new
 * field without a row belongs here too.
 */
export const blankPlan = () =>
  blankOf(rows, {
    applyDepartName: '',
    file: '',
    otherMeasure: '',
    dangerBillPerson: '',
    contractId: '',
    workProject: '',
    omRespon: '',
    omObserver: '',
  })

/**
 * The phone checks pass at once without a related party. With `isOm` at '1' and an empty phone the
 * check yields '', and the message goes to the field named last.
 */
export const validations: Validation<PlanDraft>[] = [
  ['planDate', '请选择计划日期'],
  ['planEndDate', '请选择计划结束日期'],
  ['isDanger', '请选择计划类型'],
  ['dangerBill', '请选择关联作业票'],
  ['workItem', '请输入作业内容'],
  ['contractCode', '请选择关联合同号'],
  ['responsibility', '请选择单位负责人'],
  ['safeAdmin', '请选择车间安全员'],
  ['isOm', '请选择是否关联相关方'],
  [(form) => !hasRelatedParty(form) || form.omResponPhone, '请输入相关方负责人电话', 'omResponPhone'],
  [(form) => !hasRelatedParty(form) || form.omObserverPhone, '请输入相关方监督人电话', 'omObserverPhone'],
]

/**
 * The converted fields must follow the spread, or the draft's texts and lists would overwrite
 * them.
 */
export const toNewPlan = (draft: PlanDraft): NewPlan => ({
  ...draft,
  planDate: toMilliseconds(draft.planDate),
  planEndDate: toMilliseconds(draft.planEndDate),
  responsibility: accountsOf(draft.responsibility),
  safeAdmin: accountsOf(draft.safeAdmin),
  isOm: hasRelatedParty(draft),
  omBind: hasRelatedParty(draft),
})
