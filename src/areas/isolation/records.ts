import type { WithDictText } from '@/service/api'

/** Text columns, any of which a record may lack. */
type Texts<Field extends string> = { [F in Field]?: string | null }

/** How the columns of a signed step begin. */
export type FieldPrefix =
  | 'taskStartConfirm'
  | 'lock'
  | `${'operator' | 'supervisor' | 'allowPower'}Confirm`
  | 'unlock'
  | 'accept'
export type OpinionField = `${'operator' | 'supervisor' | 'allowPower' | 'accept'}Opinion`
export type PhotoField = `${'lock' | 'unlock' | 'accept'}Photo`

/** What a step sends: "…User" is the account, "…UserName" the name. */
export interface SignedStep extends Texts<
  `${FieldPrefix}${'Time' | 'User' | 'UserName' | 'Sign'}` | OpinionField | PhotoField
> {
  id: string
  /** `energyStatusCode` */
  recordStatus?: string | null
}

/** The isolation of one maintenance task. Lists also tell four columns of that task. */
export interface IsolationRecord
  extends
    SignedStep,
    Texts<'maintenanceTaskId' | 'equipment'>,
    Texts<'checkContent' | 'taskStatus' | 'areaName' | 'projectManager'> {
  /** The names of the devices that were switched off, joined by ",". */
  operationDesk?: string | null
  /** Ids, joined by ",". */
  safetyMeasures?: string | null
  createTime?: string
}

/** What creates a task. */
export interface NewTask {
  taskTime: string
  checkContent: string
  equipmentId: string
  equipmentName: string
  equipmentCode: string
  areaName: string
  /** The reason for the maintenance. */
  checkType: string
  planHours: string
  planStartTime: string
  planEndTime: string
  /** The workshop that does the work, and the one where it is done. */
  constructionDepart: string
  projectDepart: string
  /** `professionalTypeList` */
  professionalType: string
  projectManager: string
  guardian: string
  /** `dangerousWorkTypeList` */
  riskType: string
  remarks: string
}

/** A planned repair of one piece of equipment. */
export interface MaintenanceTask extends Texts<
  keyof NewTask | 'taskStatus' | 'actualStartTime' | 'actualEndTime' | 'qrCode'
> {
  id: string
  createBy?: string
}

export interface EquipmentRecord extends Texts<
  `equipment${'Code' | 'Name' | 'Status' | 'Type'}` | 'areaCode' | 'areaName' | 'qrCode' | 'remarks'
> {
  id: string
}

declare module '@/service/api' {
  interface Api {
    'GET /el/energyIsolation/queryById': IsolationRecord
    'GET /el/energyIsolation/list': Paged<WithDictText<IsolationRecord>>
    'GET /el/energyIsolation/listItem': Paged<IsolationRecord>
    'GET /el/energyIsolation/mobile/queryList': Paged<IsolationRecord>
    'PUT /el/energyIsolation/edit': Write<SignedStep>
    'POST /el/energyIsolation/accept': Write<SignedStep>

    'GET /el/maintenanceTask/queryById': MaintenanceTask
    'GET /el/maintenanceTask/list': Paged<MaintenanceTask>
    'GET /el/maintenanceTask/mobile/queryList': Paged<MaintenanceTask>
    'POST /el/maintenanceTask/add': Write<NewTask>

    'GET /el/equipmentInfo/list': Paged<EquipmentRecord>
    'GET /el/equipmentInfo/queryById': EquipmentRecord
    'GET /el/equipment/mobile/detail': EquipmentRecord
  }
}
