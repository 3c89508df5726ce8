/*
 * Turns the flow key and state text of a started process into what can be shown and done with it:
 * filter options, a tone, the record and page of its details, and the acts open to the user. The
 * predicates compare the server's Chinese state texts, not the numeric codes of the filter
 * options. Each act is decided on its own, so a process may allow several of them or none.
 */
import type { Route } from '@/host/pages'
import type { Option, Tone } from '@/kit/types'
import type { Envelope } from '@/service/api'
import { http, type Query } from '@/service/http'
import type { LaunchedProcess } from './records'

type Process = Pick<LaunchedProcess, 'procDefKey' | 'bmpStatus'>

export const launchedStates: Option[] = [
  ['1', '整改中'],
  ['2', '已完成'],
  ['3', '已作废'],
  ['4', '已撤回'],
  ['0', '不限'],
]

/**
 * Has no entry for 整改中, so looking that up gives undefined although the type promises a tone.
 */
export const launchedTones: Record<string, Tone> = {
  待验收: 'due',
  已验收: 'done',
  已完成: 'done',
  已作废: 'idle',
  已撤回: 'idle',
}

export const launchedKinds: Option[] = [
  ['task1003', '流转整改'],
  ['task1002', '自查自改'],
  ['process_gczy', '高处作业'],
  ['process_yxkj', '有限空间'],
  ['process_dhzy', '动火作业'],
  ['process_dzzy', '吊装作业'],
  ['quality1001', '质量整改'],
  ['task101', '安全改善卡'],
  ['hazardP2', '巡查督导'],
  ['om_daily_plan_accept', '每日计划'],
  ['', '不限'],
]

/** The record that a page shows whole, and that page. */
const details: Record<string, [record: string, page: Route]> = {
  process_gczy: ['/dw/highWork/getInfoById', '/pages/dangerWork/highWorkMiddle'],
  process_yxkj: ['/dw/limitSpace/getInfoById', '/pages/dangerWork/limitSpaceMiddle'],
  process_dhzy: ['/dw/fireLicense/getInfoById', '/pages/dangerWork/fireLicenseMiddle'],
  process_dzzy: ['/dw/liftLicense/getInfoById', '/pages/dangerWork/liftLicenseMiddle'],
  process_gas: ['/dw/gasLicense/getInfoById', '/pages/dangerWork/gasLicenseMiddle'],
  quality1001: ['/qu/rectificationRecord/getInfoById', '/pages/quality/qualityDetail'],
  hazardP2: ['/pm/majorHiddenTrouble/queryById', '/pages/supervise/superviseSummary'],
}
/**
 * Undefined for a missing key and for flows without an entry, such as task1003, so a caller has to
 * check before it takes the pair apart.
 */
export const detailOf = ({ procDefKey }: Process) => details[procDefKey ?? '']

/** Asks for a record of another area, which only that area's page reads. */
export const askRecord = http.get as (path: string, query: Query) => Promise<Envelope<any>>

const unfinished = new Set(['整改中', '待验收'])
export const isTrouble = ({ procDefKey }: Process) => procDefKey === 'task1002' || procDefKey === 'task1003'
const isQuality = ({ procDefKey }: Process) => procDefKey === 'quality1001'
export const isDailyPlan = ({ procDefKey }: Process) => procDefKey === 'om_daily_plan_accept'

/** What the user may do with a process that he started. */
export const mayCopy = isTrouble
/**
 * A missing state counts differently by flow: for task1003 null is not 已验收, so voiding is allowed;
 * for quality1001 it becomes '', which is not in the set, so it is refused.
 */
export const mayVoid = (of: Process) =>
  (isTrouble(of) && of.bmpStatus !== '已验收') || (isQuality(of) && unfinished.has(of.bmpStatus ?? ''))
export const mayRecall = (of: Process) => (isTrouble(of) || isDailyPlan(of)) && of.bmpStatus !== '已验收'
