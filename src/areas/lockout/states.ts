import type { RouteName } from '@/host/pages'
import type { TileIcon } from '@/kit/page/tileIcon'
import { labelOf, sameCode } from '@/kit/texts'
import { energyLockedCode, isTestRunCode, lockPointTypeCode, personTypeCode, recordStatusCode } from './codes'
import type { testRunStatusCode } from './codes'
import type { BoardCounter, Job, LockoutRecord, Mark } from './records'

/** Who acts in a state, in the words that the hub writes under its tile. */
export type Role = '作业负责人' | '操作工' | '电工' | '电工/操作工' | '作业人'

export interface State {
  /** Nobody acts in a state without one. */
  role?: Role
  icon: TileIcon
  list: RouteName
  /** Where a row or a scanned code in this state leads. */
  page: RouteName
  counter?: BoardCounter
  /** For a state that one tap ends: its button, and where the back end notes who tapped. */
  step?: [button: string, mark: Mark]
}

const state = (
  role: Role | undefined,
  icon: TileIcon,
  list: RouteName,
  page: RouteName,
  counter?: BoardCounter,
  step?: State['step'],
): State => ({ role, icon, list, page, counter, step })

export type RecordState = keyof typeof recordStatusCode
export type RunState = keyof typeof testRunStatusCode

/** The twelve states of a record, in their order. */
// prettier-ignore
export const recordStates: Record<RecordState, State> = {
  检修任务: state('作业负责人', 'form', 'maintenanceTaskList', 'maintenanceTaskDetails'),
  允许上锁确认: state('操作工', 'duty', 'allowLockedList', 'allowLockedDetails', 'lockAllowConfirm', ['允许上锁', 'allowUpLock']),
  锁定点上锁: state('电工/操作工', 'lock', 'lockingPointLockedList', 'lockingPointLockedList', 'lockPointLock'),
  已上锁确认: state('作业负责人', 'check', 'lockConfirmationList', 'lockConfirmationDetails', 'lockedConfirm', ['已上锁确认', 'checkLocked']),
  同意挂牌: state('操作工', 'card', 'agreePlaceBrandList', 'agreePlaceBrandDetails', 'tagApprove', ['同意挂牌', 'agreeListing']),
  开始解锁: state('作业人', 'team', 'startUnlockList', 'startUnlockDetails', 'unlockStart', ['开始解锁', 'startUnlock']),
  可解锁确认: state('作业负责人', 'check', 'allowUnlockList', 'allowUnlockDetails', 'unlockAllowConfirm', ['可解锁确认', 'allowUnlock']),
  锁定点解锁: state('电工/操作工', 'unlock', 'lockingPointUnlockList', 'lockingPointUnlockList', 'lockPointUnlock'),
  提交还牌: state('作业负责人', 'flow', 'recyclingBrandList', 'recyclingBrandDetails', 'returnTagSubmit', ['提交还牌', 'submitBackCard']),
  同意还牌: state('操作工', 'card', 'agreeRecyclingBrandList', 'agreeRecyclingBrandDetails', 'returnTagApprove', ['同意还牌', 'agreeBackCard']),
  已完结: state(undefined, 'done', 'completedList', 'completedDetails', 'completed'),
  异常状态: state(undefined, 'report', 'abnormalityList', 'abnormalityDetails', 'abnormalStatus'),
}

/** The states of a trial run, which takes place while its record stands at 开始解锁. */
// prettier-ignore
export const runStates: Record<RunState, State> = {
  申请试机: state('作业负责人', 'form', 'trialRunApplicationList', 'trialRunApplicationDetails', 'testRunApply', ['申请试机', 'testRunApplication']),
  试机开始: state('作业人', 'team', 'trialRunStartList', 'trialRunStartDetails', 'testRunStart', ['试机开始', 'testRunStartUnlock']),
  试机确认: state('作业负责人', 'check', 'trialRunConfirmList', 'trialRunConfirmDetails', 'testRunConfirm', ['试机确认', 'testRunAllowUnlock']),
  试机解锁: state('电工/操作工', 'unlock', 'trialRunUnlockList', 'trialRunUnlockList', 'testRunUnlock'),
  试机完成: state('作业负责人', 'gauge', 'trialRunCompletedList', 'trialRunCompletedDetails', 'testRunFinish', ['试机完成', 'testRunCompleted']),
  试机上锁: state('电工/操作工', 'lock', 'trialRunLockList', 'trialRunLockList', 'testRunLock'),
  已完结: state(undefined, 'done', 'trialRunEndList', 'trialRunEndDetails', 'testRunDone'),
  异常状态: state(undefined, 'report', 'trialRunEndList', 'trialRunEndDetails', 'testRunAbnormal'),
}

/** The page of a record's status; undefined for a status that we don't know. */
export function pageOf(recordStatus: unknown): RouteName | undefined {
  const label = labelOf(recordStatusCode, recordStatus)
  return label && recordStates[label].page
}

/** Whether a trial run of the record is open. */
export const isInTrial = ({ isTestRun }: LockoutRecord) => sameCode(isTestRun, isTestRunCode.是)

export type KindName = keyof typeof lockPointTypeCode

/** The two kinds of energy. Each is locked and unlocked by its own people, as one half of the step. */
export const kinds = {
  机械能: {
    role: '操作工',
    operatorType: personTypeCode.操作工,
    icon: 'device',
    /** The records that have points of this kind. */
    energyLocks: [energyLockedCode.机械能, energyLockedCode['电+机械']],
    catalogue: '/el/mechanicalEnergy/list',
    chosenIds: 'mechanicalEnergyIds',
  },
  电能: {
    role: '电工',
    operatorType: personTypeCode.电工,
    icon: 'bolt',
    energyLocks: [energyLockedCode.电能, energyLockedCode['电+机械']],
    catalogue: '/el/electricalEnergy/list',
    chosenIds: 'electricalEnergyIds',
  },
} as const

export const kindNames = Object.keys(kinds) as KindName[]

export const kindsOf = ({ energyLock }: Job) =>
  kindNames.filter((kind) => kinds[kind].energyLocks.some((code) => sameCode(code, energyLock)))

/** The four states in which points are locked or unlocked: for each kind its page, and where its half is noted. */
export const pointSteps = {
  锁定点上锁: {
    direction: 'lock',
    isTrial: false,
    shortName: '锁定上锁',
    onePoint: '/el/energyLockDtl/listingLock',
    finish: '/el/energyLockOperation/addRecord',
    finishText: '锁定点确认已上锁',
    机械能: { page: 'mechanicalEnergyDetail', mark: 'lockingPointLockedOperator' },
    电能: { page: 'electricalEnergyDetail', mark: 'lockingPointLockedElectrician' },
  },
  锁定点解锁: {
    direction: 'unlock',
    isTrial: false,
    shortName: '锁定解锁',
    onePoint: '/el/energyLockDtl/listingUnlock',
    finish: '/el/energyLockOperation/addUnlockRecord',
    finishText: '锁定点确认已解锁',
    机械能: { page: 'mechanicalEnergyUnlockDetails', mark: 'lockingPointUnlockOperator' },
    电能: { page: 'electricalEnergyUnlockDetails', mark: 'lockingPointUnlockElectrician' },
  },
  试机解锁: {
    direction: 'unlock',
    isTrial: true,
    shortName: '试机解锁',
    onePoint: '/el/energyLockDtl/trialUnlock',
    finish: '/el/energyLockTestRun/trialUnlock',
    finishText: '试机已解锁确认',
    机械能: { page: 'trialRunUnlockMechanicalDetails', mark: 'testRunUnlockOperator' },
    电能: { page: 'trialRunUnlockElectricalDetails', mark: 'testRunUnlockElectrician' },
  },
  试机上锁: {
    direction: 'lock',
    isTrial: true,
    shortName: '试机上锁',
    onePoint: '/el/energyLockDtl/trialLock',
    finish: '/el/energyLockTestRun/trialLock',
    finishText: '试机已上锁确认',
    机械能: { page: 'trialRunLockMechanicalDetails', mark: 'testRunLockedOperator' },
    电能: { page: 'trialRunLockElectricalDetails', mark: 'testRunLockedElectrician' },
  },
} as const

export type PointStepName = keyof typeof pointSteps

export const directionText = { lock: '上锁', unlock: '解锁' } as const
