/*
 * Describes the two report forms as data: groups of rows, the validations to run, and where the
 * form leads when it is done. A row joins a label, a field of `Report` and a control, whose
 * options may be functions of the report, so that one answer shows, hides or resets others. Both
 * forms share most rows and take their conditions from the report module, which also decides by
 * them what is asked for and sent.
 */
import { back, renew, replace } from '@/host/stack'
import { RECENT_PEOPLE } from '@/kit/pickers/recent'
import { area, picker, choice, day, depart, entries, number, people, photos, pills, place, text } from '@/kit/controls'
import { addYears, today } from '@/kit/dates'
import type { Validation, Input } from '@/kit/form/useForm'
import type { DepartWay } from '@/kit/pickers/trees'
import type { Option } from '@/kit/types'
import { getSpecialCheckType, openPopupSelect } from './choices'
import { directions, illegalTypes, optionTypes, SPECIAL_PROJECT, type RelatedDepartCheck } from './records'
import { addCheck, checkRows } from './relatedChecks'
import {
  validations,
  isHandedOn,
  isSpecialCheck,
  isSupervised,
  usesTags,
  supervisionChosen,
  type Report,
} from './report'

type Row = Input<Report>

const required = { star: true, hint: '必填', most: 200 } as const
const optional = { hint: '选填', most: 200 } as const
/**
 * Numbers, because `restore` brings the flags to 0 or 1. `isSafeProvement` is kept as text, so its
 * row turns these values into strings.
 */
const noOrYes: Option[] = [
  [0, '否'],
  [1, '是'],
]

const description: Row = ['隐患描述:', 'hiddenTroubleDescribe', area(required)]
const type: Row = [
  '隐患类别:',
  'hiddenTroubleType',
  choice({ star: true, options: 'hidden_trouble_type', first: true }),
]
const level: Row = [
  '隐患级别:',
  'hiddenTroubleLevel',
  choice({ star: true, options: 'hidden_trouble_level_20240220', first: true }),
]
/**
 * Fills two fields, the id and, through `names`, the department's name. `by` differs between the
 * forms.
 */
const owner = (by: DepartWay): Row => [
  '所属部门:',
  'hiddenTroubleOrgId',
  depart({ star: true, hint: '必填', by, names: 'hiddenTroubleOrgName' }),
]
const where = (label: string): Row => [label, 'placeId', place({ leafOnly: true })]
const location: Row = ['具体位置:', 'location', area(optional)]
const pictures: Row = ['隐患照片: ', 'hiddenTroubleFile', photos({ star: true })]

/**
 * `isHandedOn` hides the last two rows where the finder rectifies it alone. `needsRectifier` and
 * `toRecord` use the same test, so rectifiers that are out of sight are neither asked for nor put
 * into `userNames`.
 */
const handling: Row[] = [
  ['操作类型:', 'optionType', pills({ options: optionTypes })],
  [
    '上报/下达:',
    'submissionType',
    choice({
      options: directions,
      show: isHandedOn,
      // each direction leads to other people
      changed: (of) => Object.assign(of, { rectifiers: [], assessed: [] }),
    }),
  ],
  [
    '整改人',
    'rectifiers',
    people<Report>({
      star: true,
      show: isHandedOn,
      // A function, since the direction can change while the form is open. The key `optionType`
      // carries the report's `submissionType` here, not its field of the same name.
      query: (of) => ({ userType: 1, optionType: of.submissionType, historyType: RECENT_PEOPLE }),
    }),
  ],
]

/**
 * The limits are functions because these rows are built once, when the module loads, while the day
 * moves on. Today is allowed, as it is in `isAhead`.
 */
const requirements: Row[] = [
  ['整改时限:', 'rectifyDate', day({ star: true, from: today, to: () => addYears(today(), 2) })],
  ['整改要求:', 'rectifyRequirement', area(required)],
  ['整改措施:', 'rectifyMeasure', area(optional)],
]

/**
 * One condition for all three rows: the scan form passes `isHandedOn`, the full form passes none.
 */
const assessment = (show?: (of: Report) => boolean): Row[] => [
  ['考核金额(元):', 'checkMoney', number({ hint: '选填', show })],
  ['考核分数:', 'checkScore', number({ hint: '选填', show })],
  ['考核依据:', 'checkGist', area({ ...optional, show })],
]

type HasPermission = (permission: string) => boolean

function fullRows(hasPermission: HasPermission): Row[][] {
  // Asks for the permission whenever a row's `show` runs, not once while the rows are built.
  const maySupervise = () => hasPermission('submission:isPartol')
  return [
    [
      description,
      type,
      level,
      [
        '检查类型:',
        'checkType',
        choice({
          options: 'hidden_trouble_check_type',
          first: true,
          // clears the fields that only the former type has
          changed: (of) => Object.assign(of, { specialCheckType: '', specialProject: '', coordinate: 0 }),
        }),
      ],
      [
        '专项类型:',
        'specialCheckType',
        choice({ options: { fetch: getSpecialCheckType }, first: true, show: isSpecialCheck }),
      ],
      [
        '专题专项:',
        'specialProject',
        choice({ options: 'special_project', first: true, show: (of) => of.checkType == SPECIAL_PROJECT }),
      ],
      ['需集团公司协调解决:', 'coordinate', pills({ options: noOrYes, show: isSpecialCheck })],
    ],
    [
      owner('chooseDepartSubmission'),
      where('场  所:'),
      location,
      [
        '关联项目:',
        'projectName',
        picker<Report>({
          hint: '请选择关联项目',
          ask: async () => {
            const project = await openPopupSelect()
            // Without a chosen project the empty answer is handed back as it is, so no name is
            // read from nothing. Of a chosen one only the name is kept.
            return project && { projectName: project.projectName }
          },
        }),
      ],
    ],
    [pictures],
    handling,
    requirements,
    [['违反禁令:', 'violateBan', pills({ options: noOrYes, show: maySupervise })], ...assessment()],
    [
      [
        '巡查督导:',
        'isPortalSupervision',
        pills({ options: noOrYes, show: maySupervise, changed: (of) => void supervisionChosen(of) }),
      ],
      ['巡查层级:', 'patrolLevel', choice({ star: true, options: 'patrol_level', first: true, show: isSupervised })],
      ['被考核人', 'assessed', people({ query: { userType: 1, historyType: RECENT_PEOPLE }, show: isSupervised })],
      [' 隐患标签: ', 'illegalType', choice({ options: illegalTypes, star: isSupervised, show: usesTags })],
      [
        '关联考核单位:',
        'relevanceCheckListList',
        entries<Report, RelatedDepartCheck>({
          // Entries keep the row in sight after supervision is switched off. If the amount drops
          // to 99 with two departments listed, the length still gives true here, while `full`
          // turns true as well. The list may be undefined, as `restore` leaves it where the server
          // sent none.
          show: (of) => isSupervised(of) || !!of.relevanceCheckListList?.length,
          full: (of) => !isSupervised(of),
          add: '请选择关联考核单位',
          next: addCheck,
          shown: checkRows,
        }),
      ],
    ],
    [
      [
        '改善卡申请:',
        'isSafeProvement',
        pills({
          options: noOrYes.map(([value, name]): Option => [String(value), name]),
          show: () => hasPermission('submission:isSafeProvement'),
        }),
      ],
      ['备注', 'remark', area(optional)],
    ],
  ]
}

/**
 * A constant, as no row here depends on a permission. The equipment row is locked and shows only
 * when the report has a name for it.
 */
const scanRows: Row[][] = [
  [['设备设施:', 'equipment', text({ locked: true, show: (of) => !!of.equipment })], description, type, level],
  [owner('chooseDepart'), where('场所：'), location],
  [pictures],
  handling,
  requirements,
  [...assessment(isHandedOn), ['备注:', 'remark', area(optional)]],
]

/** What differs from one report form to the other. */
export interface ReportKind {
  rows: (hasPermission: HasPermission) => Row[][]
  validations: Validation<Report>[]
  /** Where the form leads when it is done, by what it was opened with. */
  leave: (query: Record<string, string>) => unknown
  /** It asks what kind of check found the hidden trouble. */
  asksCheckType?: true
  /** Going back leads there too, after offering to keep a draft. */
  offersDraft?: true
}

export const fullReport: ReportKind = {
  rows: fullRows,
  validations: validations.full,
  // Opened with an `id` or a `customTaskId`, it goes back to the page before; opened with neither,
  // or with empty ones, it is replaced by the list of check tasks.
  leave: ({ id, customTaskId }) => (id || customTaskId ? back() : replace('checkTaskList')),
  asksCheckType: true,
}

/** The report of somebody who has scanned a place, a piece of equipment or a major hazard, and returns to its checks. */
export const scanReport: ReportKind = {
  rows: () => scanRows,
  validations: validations.scan,
  // A hazard number takes precedence over a `placeEquipmentId`. With neither, no page is opened
  // and the empty value is returned.
  leave({ hazardNumber, placeEquipmentId }) {
    if (hazardNumber) return renew('scanCodeMajorHazard', { hazardNumber })
    return placeEquipmentId && renew('scanCodeTask', { id: placeEquipmentId })
  },
  offersDraft: true,
}
