/*
 * Lays out supervision records and the lists attached to them as plain data. A row is a label,
 * then a field name or a function of the record, then optionally a formatter or options such as
 * when to hide it. Small shared pieces for the category, the demand and the amounts are spread
 * into the larger exported tables, so a change to one piece shows in several views. The tables are
 * built once at load, while the functions inside them run later on the record being shown.
 */
import { asDay, dict, asImages, tag } from '@/kit/record/formats'
import type { Content, Row } from '@/kit/types'
import type { WithDictText } from '@/service/api'
import { dictText } from '@/service/dictionary'
import { SPECIAL_PROJECT, statusTones } from '@/areas/hidden/records'
import {
  LED_CHECK,
  reviewStatusCode,
  type AssessedPerson,
  type RelatedUnit,
  type StoredCheck,
  type SupervisionRecord,
} from './records'

export type ShownSupervision = WithDictText<SupervisionRecord>
type Rows = Row<ShownSupervision>[]

/** How far the review is, in the server's words where it sent them. */
function reviewState({ reviewStatus, reviewStatus_dictText }: Partial<ShownSupervision>): Content {
  // The loose comparison lets a status of 1 match '1'. With no match the empty array leaves the
  // text undefined and the tone 'idle'; an entry that has no tone of its own gets 'idle' too.
  const [, text, tone = 'idle'] = reviewStatusCode.find(([value]) => value == reviewStatus) ?? []
  // An empty server text also falls back to the local one.
  return { text: reviewStatus_dictText || text, tone }
}

/**
 * Takes a value and the record. troubleStatus calls it by hand, because its rows hold a function
 * where others hold a field name.
 */
const rectifyState = tag(statusTones, 'hiddenTroubleStatus')
/** Nothing until a hidden trouble has come of it. */
const troubleStatus = (of: ShownSupervision) => of.hiddenTroubleStatus_dictText && rectifyState('', of)
/**
 * Both 1 and '1' read as yes. A missing, null or 0 flag reads as no, so an unanswered flag can't
 * be told from a refusal here.
 */
const yesOrNo = (flag: unknown) => (flag == '1' ? '是' : '否')

/** A record in the list, headed by what was found. */
export const listRows: Rows = [
  ['隐患内容：', 'hiddenTroubleDescription', { head: true, lines: 2 }],
  ['审核状态：', reviewState, { tag: true }],
  ['被检查部门：', 'underCheckDepartName'],
  ['隐患级别：', 'hiddenTroubleLevel_dictText'],
  ['检查日期：', 'checkDate', asDay],
  ['隐患状态：', troubleStatus, { empty: 'hide' }],
]

/** The same, headed by the department, with two rows on a line. */
export const pairedListRows: Rows = [
  ['被检查部门：', 'underCheckDepartName', { head: true }],
  ['审核状态：', reviewState, { half: true }],
  ['隐患状态：', troubleStatus, { half: true, empty: '无' }],
  ['隐患级别：', 'hiddenTroubleLevel_dictText', { half: true }],
  ['检查日期：', 'checkDate', { as: asDay, half: true }],
  ['隐患内容：', 'hiddenTroubleDescription', { lines: 2 }],
]

/** Tells which record a page is about. */
const heading = (state: (of: ShownSupervision) => Content): Rows => [
  ['隐患描述：', 'hiddenTroubleDescription', { head: true, lines: 2 }],
  ['状态：', state, { tag: true }],
  ['', 'underCheckDepartName'],
]

export const summaryHeading = heading(reviewState)

/**
 * The spread comes first so that the dictionary's text replaces the one from reviewState and only
 * the tone is kept. The lookup runs for the record shown, not at load.
 */
export const taskHeading = heading((of) => ({ ...reviewState(of), text: dictText('review_status', of.reviewStatus) }))

/**
 * Spread into both detail and underReview. The level is looked up from its code here, while the
 * list rows read the text that came with the record.
 */
const kind: Rows = [
  ['隐患类别：', 'hiddenTroubleTypeName'],
  ['隐患标签：', 'illegalTypeText'],
  ['隐患级别：', 'hiddenTroubleLevel', dict('tdc_hidden_trouble_level')],
]

/**
 * The same array serves as a whole card in detail and in underReview, so changing it in place
 * would alter both.
 */
const demand: Rows = [
  ['整改人：', 'rectifyPersonName'],
  ['整改时限：', 'rectifyDate'],
  ['整改要求：', 'rectifyRequirement'],
]

const amounts: Rows = [
  ['考核金额：', 'checkMoney'],
  ['考核人数：', 'checkPersonAmount'],
  ['考核分数：', 'checkScore'],
]

const description: Row<ShownSupervision> = ['隐患描述：', 'hiddenTroubleDescription']
/**
 * Without pictures this row disappears, whereas the one in found stays and says '无'.
 */
const photos: Row<ShownSupervision> = ['隐患照片：', 'pic', { as: asImages, empty: 'hide' }]
/**
 * One options object for two rows of detail: an empty, null or missing related department hides
 * both of them together.
 */
const isRelated = { show: (of: ShownSupervision) => !!of.relCheckDepartName }

/** What was found. It stands above all else. */
export const found: Rows = [
  description,
  ['隐患照片：', 'pic', { as: asImages, empty: '无' }],
  ['履职照片：', 'picsLeader', { as: asImages, empty: '无' }],
]

/** The rest of the record, card by card. */
export const detail: Rows[] = [
  [
    ['编号：', 'troubleNumber'],
    ['检查人：', 'checkPeopleName'],
    ['检查日期：', 'checkDate'],
    ['提交时间：', 'createTime'],
    ['被检查部门：', 'underCheckDepartName'],
    ['检查类型：', 'checkType', dict('hidden_trouble_check_type')],
    ['带队领导：', 'checkLeaderName', { show: (of) => of.checkType == LED_CHECK }],
    ['专题专项：', 'specialProject', { as: dict('special_project'), show: (of) => of.checkType == SPECIAL_PROJECT }],
    ...kind,
  ],
  demand,
  [
    ...amounts,
    ['违反禁令：', 'violateBan', yesOrNo],
    ['通报：', 'notification', yesOrNo],
    ['关联考核单位：', 'relCheckDepartName', isRelated],
    ['关联考核金额：', 'checkMoney', isRelated],
    ['关联考核确认人：', 'relCheckConfirmPersonName', { empty: 'hide' }],
  ],
]

/** The record as its reviewers read it. */
export const underReview: Rows[] = [
  [description, photos],
  [
    ['编号：', 'troubleNumber'],
    ['检查人：', 'checkPeopleName'],
    ['提交时间：', 'createTime'],
    ['被检查部门：', 'underCheckDepartName'],
    ...kind,
    ['关联项目：', 'projectName'],
  ],
  demand,
  [
    ['违反禁令：', 'violateBan', dict('violateBan_flag')],
    ['通报：', 'notification', dict('notification_flag')],
    ...amounts,
  ],
]

/** What is looked at before a review is given. */
export const evidence: Rows = [
  photos,
  ['隐患级别：', 'hiddenTroubleLevel', { as: dict('tdc_hidden_trouble_level'), half: true }],
  ['考核金额：', 'checkMoney', { half: true }],
]

/**
 * The common start of the two tables below, which differ in where the person's name comes from.
 */
const assessment: Row<StoredCheck>[] = [
  ['考核金额(元)：', 'checkMoney', { half: true }],
  ['考核分数：', 'checkScore', { half: true }],
  ['被考核人账号：', 'portalCheckPerson'],
]

/** Another department that is assessed: where the record is read, and where it is reviewed. */
export const detailCheck: Row<StoredCheck>[] = [
  ...assessment,
  ['被考核人姓名：', 'realname', { half: true }],
  ['是否关联黑名单：', 'isBlackText', { half: true }],
]
/**
 * The name is read from the dictionary text of the account field, not from realname as in
 * detailCheck.
 */
export const reviewedCheck: Row<StoredCheck>[] = [...assessment, ['被考核人姓名：', 'portalCheckPersonName_dictText']]

export const relatedUnit: Row<RelatedUnit>[] = [
  ['关联单位整改人：', 'rectifyPerson'],
  ['被考核人数：', 'checkPersonAmount'],
  ['考核金额：', 'checkMoney'],
  ['考核分数：', 'checkScore'],
]

export const assessedColumns: Row<AssessedPerson>[] = [
  ['被考核人', 'realname'],
  ['岗位', 'post'],
  ['考核金额', 'checkMoney'],
]
