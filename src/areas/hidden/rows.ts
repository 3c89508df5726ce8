import { dict, asImages, asMinute, tag } from '@/kit/record/formats'
import type { Format, Row, Tone } from '@/kit/types'
import type { WithDictText } from '@/service/api'
import { dictText } from '@/service/dictionary'
import { me } from '@/service/session'
import {
  rectifyTones,
  SPECIAL_CHECK,
  SPECIAL_PROJECT,
  statusTones,
  warnings,
  warningTones,
  type HiddenTroubleRecord,
  type RelevanceCheck,
} from './records'
import { causes, isOfTenant } from './rootCause'

type Rows = Row<WithDictText<HiddenTroubleRecord>>[]

/** A state by its dictionary, in its colour and shape. */
const state =
  (code: string, tones: Record<string, Tone>): Format<HiddenTroubleRecord> =>
  (value) =>
    value && { text: dictText(code, value), tone: tones[value] ?? 'act' }

export const status = state('hidden_trouble_status', statusTones)
export const rectifyStatus = state('hidden_trouble_rectify_status', rectifyTones)

const warningTags = Object.fromEntries(warnings.map(([value, text]) => [value, { text, tone: warningTones[value] }]))
export const warning: Format<HiddenTroubleRecord> = (value) => warningTags[value]

const type = dict('hidden_trouble_type')
const flag = dict('common_type')

const states: Rows = [
  ['隐患状态：', 'hiddenTroubleStatus', status],
  ['整改状态：', 'rectifyStatus', rectifyStatus],
]

const where: Rows = [
  ['所属部门：', 'hiddenTroubleOrgName'],
  ['场所：', 'placeFullName'],
  ['具体位置：', 'location'],
]

/** Only tenant 11 writes them down. */
const rootCauses: Rows = causes.map(([field, label]) => [
  label,
  field,
  { empty: '暂无', show: () => isOfTenant('11', me()?.relTenantIds) },
])

const assessed: Rows = [
  ['违反禁令：', 'violateBan', flag],
  ['考核金额：', 'checkMoney'],
  ['考核分数：', 'checkScore'],
  ['考核依据：', 'checkGist'],
  ['检查类型：', 'checkType', dict('hidden_trouble_check_type')],
  [
    '专题专项：',
    'specialProject',
    { as: dict('special_project'), show: ({ checkType }) => checkType == SPECIAL_PROJECT },
  ],
]

const finder: Rows = [
  ['排查人：', 'checkPersonName'],
  ['排查人部门：', 'checkPersonOrgFullName'],
]

const rectifier: Rows = [
  ['整改人：', 'rectifyRealPersonName'],
  ['整改人部门：', 'rectifyPersonOrgFullName'],
]

/** Tells which record a page is about. */
export const heading: Rows = [
  ['隐患描述：', 'hiddenTroubleDescribe', { head: true, lines: 2 }],
  ['隐患状态：', 'hiddenTroubleStatus', { as: status, tag: true }],
  ['', ({ placeFullName, location }) => [placeFullName, location].filter(Boolean).join(' '), { lines: 2 }],
]

/** The whole record, as tasks and tracking pages show it: what was found, and who has to do with it. */
export const wholeRecord: Rows[] = [
  [
    ['隐患编码：', 'hiddenTroubleNumber'],
    ['创建时间：', 'createTime'],
    ...states,
    ['一级隐患类别：', 'firstHiddenTroubleType'],
    ['二级隐患类别：', 'secondHiddenTroubleType'],
    ['隐患类别：', 'hiddenTroubleType', type],
    ['隐患等级：', 'hiddenTroubleLevel', dict('tdc_hidden_trouble_level')],
    ...where,
    ['关联项目：', 'projectName'],
    ['隐患描述：', 'hiddenTroubleDescribe'],
    ...rootCauses,
    ...assessed,
    ['备注：', 'remark'],
    ['整改时限日期：', 'rectifyDate'],
    ['整改要求：', 'rectifyRequirement'],
    ['整改措施：', 'rectifyMeasure'],
  ],
  [...finder, ...rectifier, ['整改结果：', 'rectifyResult']],
]

/** The photos of the whole record: a heading stands only over photos. */
export const recordPhotos: Rows = [
  ['隐患照片：', 'hiddenTroubleFile', { as: asImages, empty: 'hide' }],
  ['整改照片：', 'rectifyPic', { as: asImages, empty: 'hide' }],
]

/** What is looked at before a task is done: how it was found and, once it is rectified, how it is now. */
export const evidence: Rows = [...recordPhotos, ['整改结果：', 'rectifyResult']]

/** A record by its tabs, as the list of all hidden troubles opens it. */
export const basics: Rows = [
  ['隐患编码：', 'hiddenTroubleNumber'],
  ['排查时间：', 'createTime'],
  ...finder,
  ...states,
  ['隐患类别：', 'hiddenTroubleType', type],
  ['隐患等级：', 'hiddenTroubleLevel', dict('hidden_trouble_level_20240220')],
  ...where,
  ['隐患描述：', 'hiddenTroubleDescribe'],
  ...rootCauses,
  ...assessed,
  [
    '专项类型：',
    'specialCheckType',
    { as: dict('tbd_special_check_type,task_name,id'), show: ({ checkType }) => checkType == SPECIAL_CHECK },
  ],
  ['需集团公司协调解决：', 'coordinate', { as: flag, show: ({ checkType }) => checkType == SPECIAL_CHECK }],
  ['备注：', 'remark'],
]

export const rectification: Rows[] = [
  [
    ...rectifier,
    ['整改时限：', 'rectifyDate'],
    ['整改日期：', 'rectifyRealDate'],
    ['整改资金(元)：', 'rectifyMoney'],
    ['整改措施：', 'rectifyMeasure'],
    ['整改要求：', 'rectifyRequirement'],
    ['整改结果：', 'rectifyResult'],
    ['整改超期：', 'overTimeFlag', flag],
    ['未处理人：', 'overTimeUntreatedUser'],
  ],
  [
    ['验收人：', 'acceptPersonName'],
    ['验收时间：', 'acceptDate'],
    ['验收结论：', 'acceptResult'],
    ['驳回原因：', 'rejectReason'],
    ['驳回次数：', ({ rejectNumber }) => `${rejectNumber ?? ''}次`],
  ],
]

export const photos: Rows = [
  ['隐患照片：', 'hiddenTroubleFile', asImages],
  ['整改照片：', 'rectifyPic', asImages],
]

/** A record in the list of the user's own. */
export const myTrouble: Rows = [
  ['描述: ', 'hiddenTroubleDescribe', { head: true, lines: 2 }],
  ['状态: ', 'hiddenTroubleStatus', { as: tag(statusTones, 'hiddenTroubleStatus'), tag: true }],
  ['编码: ', 'hiddenTroubleNumber'],
  ['排查时间: ', ({ checkDate }) => checkDate?.slice(0, -3)],
  ['任务来源: ', 'hiddenTroubleSource_dictText'],
]

/** A record in the list of all. */
export const anyTrouble: Rows = [
  ['隐患描述：', 'hiddenTroubleDescribe', { head: true, lines: 1 }],
  ['隐患状态：', 'hiddenTroubleStatus', { as: tag(statusTones, 'hiddenTroubleStatus'), tag: true }],
  ['排查时间：', 'checkDate'],
  ['整改状态：', 'rectifyStatus', { as: tag(rectifyTones, 'rectifyStatus'), half: true }],
  ['预警状态：', 'warnStatus', { as: warning, half: true }],
  ['整改期限：', 'rectifyDate', asMinute],
  ['待处理人：', ({ taskHandler }) => taskHandler ?? '无'],
]

/** A department that is assessed for the hidden trouble too. */
export const relatedCheck: Row<WithDictText<RelevanceCheck>>[] = [
  ['关联部门：', 'relevanceDepartName'],
  ['考核金额：', 'checkMoney', { half: true }],
  ['考核分数：', 'checkScore', { half: true }],
  ['被考核人账号：', 'portalCheckPerson'],
  ['被考核人姓名：', 'realname'],
  ['是否关联黑名单：', 'isBlack_dictText'],
]
