import { asMinute } from '@/kit/record/formats'
import { http, resultOf } from '@/service/http'
import { kindOfCode } from '../catalogue'
import { workTypeCode } from '../specialWorkCodes'
import type { CompletionCheckItem } from './records'

export const ALL_LEFT = '所有现场人员、工器具已离场'

/** What is checked after hot work. A last check is written by hand. */
const fireChecks = [
  '电焊机、砂轮机等相关电器临时电源断开或切除',
  '作业部位已经冷却或恢复到动火前状态',
  '动火现场及周边可能因动火产生的火种已经清除',
  '动火点周边可燃、易燃物已经检查或清理',
  '所有气瓶、气源已经关闭并固定好',
  '动火现场所有消防设施已经恢复并处于备用状态',
]

export interface Acceptance {
  acceptUserSign: string
  acceptanceTime: string
  acceptOpinion: string
  acceptDescription: string
  /** The serials of the checks that are switched on. */
  checked: number[]
  otherCheck: string
}

export const checkList = [...fireChecks, '其他安全内容'].map((measure, at) => ({
  serial: at + 1,
  measure,
  other: at < fireChecks.length ? 0 : 1,
}))

export function acceptanceRequest(id: string, workType: string, { checked, otherCheck, ...entered }: Acceptance) {
  const list = checkList.map(({ serial, measure, other }): CompletionCheckItem => ({
    serial,
    projectText: other ? otherCheck : measure,
    executeFlag: checked.includes(serial) ? 1 : 0,
    other,
    mainId: id,
    workType,
  }))
  const acceptanceTime = entered.acceptanceTime.slice(0, 16)
  return { id, workType, ...entered, acceptanceTime, ...(workType === workTypeCode.动火作业 && { list }) }
}

/** By what an acceptance is known again: a permit is accepted once. */
export type Signed = Pick<Acceptance, 'acceptUserSign' | 'acceptanceTime'>

/** Whether the permit bears this acceptance; undefined where its kind is not known. */
export async function isAccepted(id: string, workType: string, sent: Signed) {
  const kind = kindOfCode(workType)
  if (!kind) return undefined
  const { acceptUserSign, acceptanceTime } = await resultOf(http.get(`/dw/${kind.family}/queryById`, { id }))
  return acceptUserSign === sent.acceptUserSign && asMinute(acceptanceTime) === asMinute(sent.acceptanceTime)
}
