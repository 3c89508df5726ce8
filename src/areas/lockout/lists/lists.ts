/*
 * Defines the lists of lock-out records and trial runs as data: what each asks for, which lines
 * its rows have and what opening a row does. Small builders make the common shapes, one for a
 * record state, one for a run state, and halfView for one kind's part of a point step, which fills
 * a tab or a list alone. The builders for states look up both the code and the page by the state's
 * label.
 */
import type { RouteName } from '@/host/pages'
import { tip } from '@/kit/action/tip'
import { lastDays } from '@/kit/list/lastDays'
import type { Filter } from '@/kit/list/usePagedList'
import type { Row } from '@/kit/types'
import type { Query } from '@/service/http'
import { isTestRunCode, recordStatusCode, testRunStatusCode } from '../codes'
import { toDetails, toPage } from '../navigation'
import type { RecordOrRun } from '../records'
import { directionText, kindNames, kinds, pointSteps, recordStates, runStates } from '../states'
import type { KindName, PointStepName, RecordState, RunState } from '../states'
import { elListItem, halfLine, isTestRunLine, recordStatusLine } from './rows'

/** What a list, or one tab of it, asks for and does. */
export interface View {
  tab?: KindName
  path:
    | `/el/energyLock/${'queryList' | 'listItem' | 'listMyTasks' | 'listMyCreatedTasks' | 'listApplyTestRun' | 'dataBoardList'}`
    | '/el/energyLockTestRun/queryList'
  query?: Query
  rows: Row<RecordOrRun>[]
  open(row: RecordOrRun): unknown
  /**
   * Says whether a row belongs in the view, for what its query does not express.
   */
  only?(row: RecordOrRun): boolean
}

export interface LockoutList {
  title: string
  views: View[]
  filters?: Filter[]
  /** A record can also be opened by scanning its code. */
  scans?: boolean
}

const opens = (page: RouteName) => (row: RecordOrRun) => toDetails(page, row)

/**
 * The label is the key to the code and to the page, so a state must have the same name in both
 * tables. For 同意挂牌 the query is recordStatus '5' and the title 同意挂牌列表.
 */
const recordsAt = (state: RecordState, ...lines: Row<RecordOrRun>[]): LockoutList => ({
  title: `${state}列表`,
  views: [
    {
      path: '/el/energyLock/queryList',
      query: { recordStatus: recordStatusCode[state] },
      rows: elListItem(...lines),
      open: opens(recordStates[state].page),
    },
  ],
})

const runsAt = (state: RunState): LockoutList => ({
  title: `${state}列表`,
  views: [
    {
      path: '/el/energyLockTestRun/queryList',
      query: { testRunStatus: testRunStatusCode[state] },
      rows: elListItem(),
      open: opens(runStates[state].page),
    },
  ],
})

/**
 * A trial step asks for runs by testRunStatus, a step of the record itself for records by
 * recordStatus. 试机上锁 gives testRunStatus '6', 锁定点上锁 gives recordStatus '3'; in both, energyLock_in
 * adds the codes that kinds holds for this kind.
 */
function halfView(step: PointStepName, kind: KindName): View {
  // mark is the start of the field names for this half: with User added, it names the field that
  // is filled once the half is done.
  const { mark, page } = pointSteps[step][kind]
  const energyLock_in = kinds[kind].energyLocks.join(',')
  return {
    tab: kind,
    ...(step === '试机解锁' || step === '试机上锁'
      ? { path: '/el/energyLockTestRun/queryList', query: { testRunStatus: testRunStatusCode[step], energyLock_in } }
      : { path: '/el/energyLock/listItem', query: { recordStatus: recordStatusCode[step], energyLock_in } }),
    rows: elListItem(halfLine(mark)),
    // A row whose half is already done opens no page and only gives a message. Such rows can turn
    // up in a tab, because the query does not ask for the mark.
    open: (row) =>
      row[`${mark}User`] ? tip.toast(`${pointSteps[step].shortName}-${kind}，已完成`) : toDetails(page, row),
  }
}

/** A tab for each kind. */
const bothHalves = (step: PointStepName): LockoutList => ({
  title: `${step}列表`,
  views: kindNames.map((kind) => halfView(step, kind)),
})

/** One kind alone, without the records in which it is done. */
const openHalves = (step: PointStepName, kind: KindName): LockoutList => ({
  title: `${kind}${directionText[pointSteps[step].direction]}列表`,
  views: [{ ...halfView(step, kind), only: (row) => !row[`${pointSteps[step][kind].mark}User`] }],
})

export const createdWithin = lastDays(['createTime_begin', 'createTime_end'])

/**
 * These lists are not tied to one state, so no page is fixed here: toPage gets the row alone, and
 * a filter lets the user narrow the list by state.
 */
const own = (title: string, path: View['path'], ...lines: Row<RecordOrRun>[]): LockoutList => ({
  title,
  views: [{ path, rows: elListItem(...lines), open: toPage }],
  filters: [{ title: '当前环节', key: 'recordStatus', options: 'el_record_status', any: null }, createdWithin],
})

/** The records that a trial run can be applied for. */
export const withoutRun = { recordStatus_in: recordStatusCode.开始解锁, isTestRun: isTestRunCode.否 }

/** Every list of records and trial runs, by the name of its page. */
export const lists = {
  allowLockedList: recordsAt('允许上锁确认'),
  lockingPointLockedList: bothHalves('锁定点上锁'),
  lockConfirmationList: recordsAt('已上锁确认'),
  agreePlaceBrandList: recordsAt('同意挂牌'),
  startUnlockList: recordsAt('开始解锁', isTestRunLine),
  allowUnlockList: recordsAt('可解锁确认'),
  lockingPointUnlockList: bothHalves('锁定点解锁'),
  recyclingBrandList: recordsAt('提交还牌'),
  agreeRecyclingBrandList: recordsAt('同意还牌'),
  completedList: recordsAt('已完结'),
  abnormalityList: recordsAt('异常状态'),

  electricalEnergyList: openHalves('锁定点上锁', '电能'),
  mechanicalEnergyList: openHalves('锁定点上锁', '机械能'),
  electricalEnergyUnlockList: openHalves('锁定点解锁', '电能'),
  mechanicalEnergyUnlockList: openHalves('锁定点解锁', '机械能'),

  myTasks: own('我的任务列表', '/el/energyLock/listMyTasks', recordStatusLine),
  myCreatedTasks: own('我创建的任务列表', '/el/energyLock/listMyCreatedTasks'),
  shiftChangeList: {
    title: '人员变动列表',
    scans: true,
    views: [
      {
        path: '/el/energyLock/dataBoardList',
        query: { recordStatus_in: '1,2,3,4,5,6' },
        rows: elListItem(recordStatusLine),
        open: opens('shiftChangeDetails'),
      },
    ],
  },

  trialRunApplicationList: {
    title: '申请试机列表',
    scans: true,
    views: [
      {
        path: '/el/energyLock/listApplyTestRun',
        query: withoutRun,
        rows: elListItem(),
        open: opens(runStates.申请试机.page),
      },
    ],
  },
  trialRunStartList: runsAt('试机开始'),
  trialRunConfirmList: runsAt('试机确认'),
  trialRunUnlockList: bothHalves('试机解锁'),
  trialRunCompletedList: runsAt('试机完成'),
  trialRunLockList: bothHalves('试机上锁'),
  trialRunEndList: runsAt('已完结'),
} satisfies Record<string, LockoutList>
