/*
 * Defines how a plan and the sign-ins to it are laid out as labelled rows. Smaller groups such as
 * `about`, `relatedParty` and `signer` are spread into the exported sets, so a change to one of
 * them shows on several screens. Codes become words on the way, with help from the certificate
 * functions.
 */
import { asImages, asMinute, asSignature, timeSpan } from '@/kit/record/formats'
import { sameCode } from '@/kit/texts'
import type { Content, Row } from '@/kit/types'
import { asCertStatus, holdsCertificate } from './certificates'
import type { DailyPlan, PlanSignRecord } from './records'

/** How plans and sign-ins are shown. */

const orNone = { empty: '无' } as const
/**
 * For rows that are left out when there is no value, where `orNone` would show 无.
 */
const ifSet = { empty: 'hide' } as const

/**
 * Both ends are cut to the minute before they are joined.
 */
export const planSpan = ({ planDate, planEndDate }: DailyPlan) => timeSpan(asMinute(planDate), asMinute(planEndDate))

/**
 * Needs `isDanger` alone, so a row of the user's own sign-ins can be passed as well as a plan.
 */
export const planType = ({ isDanger }: Pick<DailyPlan, 'isDanger'>): Content =>
  sameCode(isDanger, 1) ? { text: '危险作业', tone: 'danger' } : { text: '普通作业', tone: 'idle' }

const about: Row<DailyPlan>[] = [
  ['作业内容：', 'workItem', { head: true }],
  ['计划编号：', 'dailyPlanNumber', orNone],
  ['计划时间：', planSpan],
  ['项目名称：', 'projectName', orNone],
]

/**
 * Plans without a related party show neither row.
 */
const relatedParty: Row<DailyPlan>[] = [
  ['相关方负责人：', 'omRespon', ifSet],
  ['相关方监督人：', 'omObserver', ifSet],
]

/** The plan above a sign-in. */
export const planRows: Row<DailyPlan>[] = [
  ...about,
  ['单位负责人：', 'responsibility'],
  ['车间安全员：', 'safeAdmin'],
  ...relatedParty,
  ['作业类型：', planType, { tag: true }],
]

export const planDetailRows: Row<DailyPlan>[] = [
  ...about,
  ['合同名称：', 'contractName', orNone],
  ['单位负责人：', 'responsibility', orNone],
  ['车间安全员：', 'safeAdmin', orNone],
  ...relatedParty,
  ['计划类型：', planType, { tag: true }],
]

export const signedPictureRows: Row<PlanSignRecord>[] = [
  ['我的签名：', 'signInPic', { as: asSignature, ...ifSet }],
  ['现场照片：', 'headPic', { as: asImages, ...ifSet }],
]

/**
 * The third entry of a row may be a bare function that formats the value, as `asMinute` does here.
 */
export const ownSignInRows: Row<PlanSignRecord>[] = [['签到时间：', 'createTime', asMinute], ...signedPictureRows]

const yesOrNo = (yes: boolean) => (yes ? '是' : '否')

/**
 * Account and name share the head line; a missing one leaves an empty text instead of "undefined".
 */
const signer: Row<PlanSignRecord>[] = [
  ['', ({ signUser, signUserName }) => `${signUser ?? ''} ${signUserName ?? ''}`, { head: true }],
  ['', 'identifyCode', ifSet],
  ['', 'createTime', asMinute],
]
/**
 * A missing `noCert` shows 否, because `holdsCertificate` accepts 0 alone.
 */
const certificateHeld: Row<PlanSignRecord> = ['持有相关证件：', (of) => yesOrNo(holdsCertificate(of))]

/** Somebody's sign-in, as the checker sees it on the day. */
export const signedTodayRows: Row<PlanSignRecord>[] = [
  ...signer,
  ['涉及危险作业：', ({ dangerWork }) => yesOrNo(sameCode(dangerWork, 1))],
  certificateHeld,
  ['相关证件状态：', ({ certStatus }) => asCertStatus(certStatus || '无')],
  ['签到确认人：', 'confirmUser'],
]

/**
 * Unlike the rows for today, these leave out dangerous work and show 无 when nobody confirmed. An
 * empty status also becomes 无, which `asCertStatus` gives the danger tone.
 */
export const signedEarlierRows: Row<PlanSignRecord>[] = [
  ...signer,
  certificateHeld,
  ['证件状态：', ({ certStatus }) => asCertStatus(certStatus || '无')],
  ['签到确认人：', 'confirmUser', orNone],
]
