/*
 * Describes the supervision form as groups of rows, each row tying a label and a key of Finding to
 * a control. The rows influence one another only through the Finding: `changed` callbacks write to
 * it, and `show`, `star`, `fixed` and `locked` read from it. So choosing a level or ticking a box
 * can alter the flags, the amount and what is locked in other rows.
 */
import { area, picker, checks, choice, choices, combo, day, entries, number, people, photos } from '@/kit/controls'
import { addYears, today } from '@/kit/dates'
import type { Input } from '@/kit/form/useForm'
import { openPicker } from '@/kit/pickers/pick'
import { getSpecialCheckType, openPopupSelect } from '@/areas/hidden/choices'
import { SPECIAL_CHECK, SPECIAL_PROJECT } from '@/areas/hidden/records'
import { BAN, bindLevelChange, checkboxChange, hasLeaders, NOTICE, type Finding } from './finding'
import { illegalTypeCode, isSerious, RECENT, type RelatedUnit } from './records'
import { leaders, levelDeparts } from './supervision'

type Rows = Input<Finding>[]

/**
 * Choosing a check type clears wasLed, after which the leaders' row depends on the type alone. The
 * date limits are functions, so that they are not fixed to the day on which the module loads.
 */
const check: Rows = [
  [
    '所属部门:',
    'underCheckOrg',
    combo({ star: true, hint: '请选择所属部门', options: levelDeparts(), names: 'orgFullName', clearable: true }),
  ],
  ['检查日期:', 'checkDate', day({ star: true, from: () => addYears(today(), -1), to: today })],
  [
    '检查类型:',
    'checkType',
    choice({ star: true, options: 'hidden_trouble_check_type', first: true, changed: (of) => (of.wasLed = false) }),
  ],
  ['带队领导:', 'checkLeader', choices({ star: true, hint: '请选择集团领导', options: leaders, show: hasLeaders })],
  [
    '专题专项:',
    'specialProject',
    choice({ star: true, options: 'special_project', first: true, show: (of) => of.checkType == SPECIAL_PROJECT }),
  ],
  [
    '专项类型:',
    'specialCheckType',
    choice({ options: { fetch: getSpecialCheckType }, first: true, show: (of) => of.checkType == SPECIAL_CHECK }),
  ],
]

/**
 * bindLevelChange reads the level from the Finding, so the new one must be stored before `changed`
 * runs. It also resets the amount: a typed 300 becomes 500 at level 7.
 */
const trouble: Rows = [
  ['隐患类别:', 'hiddenTroubleType', choice({ star: true, options: 'hidden_trouble_type', first: true })],
  ['隐患标签:', 'illegalType', choice({ star: true, options: illegalTypeCode })],
  [
    '隐患级别:',
    'hiddenTroubleLevel',
    choice({ star: true, options: 'hidden_trouble_level_20240220', first: true, changed: bindLevelChange }),
  ],
  ['关联项目:', 'projectName', picker<Finding>({ hint: '请选择关联项目', ask: openPopupSelect })],
  ['隐患描述:', 'hiddenTroubleDescription', area({ star: true, hint: '请输入隐患描述', most: 200 })],
  ['整改要求:', 'rectifyRequirement', area<Finding>({ star: isSerious, hint: '请输入整改要求', most: 200 })],
  ['整改时限:', 'rectifyDate', day({ from: today, to: () => addYears(today(), 2) })],
]

/**
 * Repeats the sums set in bindLevelChange and checkboxChange, so it has to change along with them.
 */
const prescribed = '重点隐患、重大隐患考核1000元，违反禁令考核10000元，金额不能修改'

const assessment: Rows = [
  [
    '选\u2003\u2003择:',
    'boxes',
    checks({
      options: [
        [BAN, '违反禁令'],
        [NOTICE, '通报'],
      ],
      // Level 5 fixes notice, level 6 both boxes. A ticked ban fixes notice alone, so the ban
      // itself can still be unticked.
      fixed: (of) => of.locks.boxes,
      changed: checkboxChange,
    }),
  ],
  [
    '考核金额:',
    'checkMoney',
    number({ star: true, hint: '请输入考核金额', help: prescribed, locked: (of) => of.locks.amount }),
  ],
  ['考核分数:', 'checkScore', number({ star: true, hint: '请输入考核分数' })],
  ['考核人数:', 'checkPersonAmount', number({ star: true, whole: true, hint: '请输入最大考核人数' })],
]

const units = entries<Finding, RelatedUnit>({
  add: '选择关联单位',
  // Yields undefined if nothing was picked or if a known unit has the same timestamp; neither name
  // nor unitId is compared.
  async next(known) {
    const [unit] = (await openPicker<RelatedUnit>('relevanceUnit')) ?? []
    return known.some(({ timestamp }) => timestamp === unit?.timestamp) ? undefined : unit
  },
  shown: [
    ['考核金额：', 'checkMoney'],
    ['考核分数：', 'checkScore'],
    ['被考核人数：', 'checkPersonAmount'],
    ['整改人：', 'rectifyPersonName'],
  ],
})

/** Who is to rectify may be anybody. */
export const rectifiers = { star: true, query: { userType: 1, optionType: '05', historyType: RECENT } } as const

export const findingRows: Rows[] = [
  check,
  trouble,
  assessment,
  [
    ['隐患照片:', 'pic', photos({ star: true })],
    ['履职照片:', 'picsLeader', photos()],
  ],
  [
    ['整改人', 'rectifiers', people(rectifiers)],
    ['检查人', 'checkers', people({ star: true, query: { userType: 1, isAllUser: 1, historyType: RECENT } })],
  ],
  [['关联单位:', 'relevanceUnits', units]],
]
