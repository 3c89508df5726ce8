import type { WithDictText } from '@/service/api'

/** Text columns, any of which a record may lack. */
type Texts<Field extends string> = { [F in Field]?: string | null }

/** A step that is noted as "…User", a display name, and "…Time". It is done once the name is there. */
export type RecordMark =
  | 'allowUpLock'
  | `lockingPoint${'Locked' | 'Unlock'}${'Operator' | 'Electrician'}`
  | 'checkLocked'
  | 'agreeListing'
  | 'startUnlock'
  | 'allowUnlock'
  | 'submitBackCard'
  | 'agreeBackCard'

export type RunMark =
  | 'testRunApplication'
  | 'testRunStartUnlock'
  | 'testRunAllowUnlock'
  | `testRun${'Locked' | 'Unlock'}${'Operator' | 'Electrician'}`
  | 'testRunCompleted'

export type Mark = RecordMark | RunMark

type Marks<M extends Mark> = Texts<`${M}${'User' | 'Time'}`>

/** What a record and its trial run both tell. Lists of people are joined by ",", accounts and names in the same order. */
export interface Job
  extends
    Texts<'equipment' | 'equipmentCode' | 'operationDesk' | 'energyLock'>,
    Texts<`${'workManage' | 'workUser' | 'currentHandler'}${'' | 'Name'}`> {
  id: string
  createTime?: string
}

/** One machine, locked out for one maintenance order. */
export interface LockoutRecord
  extends Job, Marks<RecordMark>, Texts<'number' | 'qrCode' | 'recordStatus' | 'isTestRun'> {
  /** The `orderNo` of its order. */
  telMaintenanceTaskId?: string | null
  /** Says which points have to be locked. */
  safetyCard?: string | null
  /** Empty until points of that kind are chosen. */
  mechanicalEnergyIds?: string | null
  electricalEnergyIds?: string | null
}

export interface TrialRunRecord extends Job, Marks<RunMark> {
  /** The id of its record. */
  mainId?: string | null
  testRunStatus?: string | null
  testRunStatus_dictText?: string | null
}

/** A record, a trial run, or the run laid over its record: what lists and forms show. */
export type RecordOrRun = LockoutRecord & TrialRunRecord

/** A place where a machine's energy can be locked. */
export type EnergyPoint = Texts<'energyId' | 'energyName'> & { id?: string }

export type Direction = 'lock' | 'unlock'

export type PadlockFields = Texts<'deviceId' | 'bluetoothName' | 'bluetoothMac' | 'bluetoothStatus'>

/** Who locked or unlocked a point and when, with photos and signature. */
export type Proof = Texts<`${Direction}${'Time' | 'Photo' | 'Sign' | 'User' | 'UserName'}`>

/** An energy point that was chosen for a record. */
export interface LockPoint extends EnergyPoint, PadlockFields, Proof, Texts<'energyType' | 'lockStatus'> {
  id: string
  /** How many other records hold this point locked. */
  relTaskNumber?: number | null
}

export type ChosenPoint = EnergyPoint & Pick<LockPoint, 'energyType' | 'lockStatus' | 'relTaskNumber'>

export interface MaintenanceOrder
  extends
    Texts<'orderNo' | 'maintenanceStatus' | 'deviceCode' | 'deviceName' | 'safetyTag' | 'projectCategory'>,
    Texts<'repairCategory' | 'repairReason' | 'repairItemName' | 'workContent' | 'constructionCategory'>,
    Texts<'teamLeader' | 'suggestedTeamCode' | 'suggestedTeamName' | 'actualTeamName' | 'dangerCategory'>,
    Texts<'repairLevel' | 'safetyRisk' | 'safetyMeasures' | 'expectedFinishDate' | 'actualStartDate'>,
    Texts<'actualFinishDate' | 'cycleUnit' | 'acceptanceStandard' | 'itemCategory' | 'orderAuditStatus'>,
    Texts<'performanceAuditStatus' | 'planName' | 'creatorDept' | 'creatorName' | 'unitName' | 'repairStandardCode'> {
  id: string
  createTime?: string
}

/** What opens a record. */
export interface NewLockout {
  telMaintenanceTaskId: string
  operationDesk: string
  safetyCard?: string
  equipment: string
  equipmentCode: string
  energyLock: string
  workManage: string
  workManageName: string
  workUser: string
  workUserName: string
  /** A record that is opened from a maintenance task names its operator and brings its points along. */
  operator?: string
  operatorName?: string
  energyLockDtlList?: { energyType?: string; equipmentName?: string; energyName: string }[]
}

/** An operator or an electrician of a desk. */
export type DeskOperator = Texts<'operator' | 'operatorName'>

/** Who acted at which step. */
export type LockUserRecord = WithDictText<
  Texts<'recordStatus' | 'testRunStatus' | 'operateUserName' | 'operateUserType' | 'operateTime' | 'operateUserSign'>
>

/** What was locked and unlocked. */
export type OperationRecord = WithDictText<Proof & Texts<'energyType' | 'processType'>>

export type PersonChangeRecord = Texts<
  'mainId' | 'personType' | 'recordStatus' | 'changeReason' | `${'original' | 'add' | 'new'}Person${'' | 'Name'}`
> & { createTime?: string }

/** What both the hub and the data board count. */
export type StepCounter =
  | 'lockAllowConfirm'
  | `lockPoint${'Lock' | 'Unlock'}`
  | `${'electric' | 'mechanical'}Energy${'Lock' | 'Unlock'}`
  | 'lockedConfirm'
  | 'tagApprove'
  | 'unlockStart'
  | 'unlockAllowConfirm'
  | `returnTag${'Submit' | 'Approve'}`
  | `testRun${'Apply' | 'Start' | 'Confirm' | 'Unlock' | 'Finish' | 'Lock'}`

export type HubCounter = StepCounter | 'myTasks'

export type BoardCounter =
  | StepCounter
  | 'completed'
  | 'abnormalStatus'
  | `testRun${'Electric' | 'Mechanical'}Energy${'Lock' | 'Unlock'}`
  | `testRun${'Done' | 'Abnormal'}`

export type Counts<Counter extends string> = { [C in Counter]?: number | null }

/** The end of one kind's part in locking or unlocking. */
interface PointStepRequest {
  mainId: string
  overhaulType: string
  operationList: LockPoint[]
}

interface TrialPointStepRequest {
  mainId: string
  testRunId: string
  processType: '2'
  lockPointType: string
  energyList: LockPoint[]
}

declare module '@/service/api' {
  interface Api {
    'GET /el/energyLock/queryById': LockoutRecord | null
    'GET /el/energyLock/queryList': Paged<LockoutRecord>
    'GET /el/energyLock/listItem': Paged<LockoutRecord>
    'GET /el/energyLock/listMyTasks': Paged<LockoutRecord>
    'GET /el/energyLock/listMyCreatedTasks': Paged<LockoutRecord>
    'GET /el/energyLock/listApplyTestRun': Paged<LockoutRecord>
    'GET /el/energyLock/dataBoardList': Paged<LockoutRecord>
    'GET /el/energyLock/statusStatistics': Counts<HubCounter> | null
    'GET /el/energyLock/dashboardStatistics': Counts<BoardCounter> | null
    'POST /el/energyLock/addRecord': Write<NewLockout, { data?: LockoutRecord | null } | null>
    'POST /el/energyLock/updateStatus': Write<LockoutRecord & { overhaulType?: string }>
    'POST /el/energyLock/reject': Write<{ id: string; username: string; realname: string }>

    'GET /el/energyLockDtl/listByEquipmentAndEnergyIds': LockPoint[] | null
    'GET /el/energyLockDtl/list': Paged<LockPoint>
    'POST /el/energyLockDtl/addEnergyPointList': Write<ChosenPoint[]>
    'POST /el/energyLockDtl/listingLock': Write<LockPoint>
    'POST /el/energyLockDtl/listingUnlock': Write<LockPoint>
    'POST /el/energyLockDtl/trialLock': Write<LockPoint>
    'POST /el/energyLockDtl/trialUnlock': Write<LockPoint>
    'POST /el/energyLockDtl/edit': Write<LockPoint>
    'POST /el/energyLockOperation/addRecord': Write<PointStepRequest>
    'POST /el/energyLockOperation/addUnlockRecord': Write<PointStepRequest>

    'GET /el/energyLockOperation/list': Paged<OperationRecord>
    'GET /el/lockUserRecord/list': Paged<LockUserRecord>
    'GET /el/personChangeRecord/list': Paged<PersonChangeRecord>
    'POST /el/personChangeRecord/addRecord': Write<PersonChangeRecord>

    'GET /el/devicePlaqueRelation/list': Paged<DeskOperator>
    'GET /el/devicePlaqueRelation/getOperatorPermis': { electric?: boolean | null; mechanical?: boolean | null } | null
    'GET /el/maintenanceOrder/list': Paged<WithDictText<MaintenanceOrder>>
    'GET /el/maintenanceOrder/queryByOrderNo': MaintenanceOrder | null
    'GET /el/mechanicalEnergy/list': Paged<EnergyPoint>
    'GET /el/electricalEnergy/list': Paged<EnergyPoint>

    'GET /el/energyLockTestRun/queryById': TrialRunRecord | null
    'GET /el/energyLockTestRun/queryList': Paged<TrialRunRecord>
    'GET /el/energyLockTestRun/dataBoardList': Paged<TrialRunRecord>
    'POST /el/energyLockTestRun/addRecord': Write<{ id: string }>
    'POST /el/energyLockTestRun/updateStatus': Write<{ id: string }>
    'POST /el/energyLockTestRun/trialLock': Write<TrialPointStepRequest>
    'POST /el/energyLockTestRun/trialUnlock': Write<TrialPointStepRequest>
  }
}
