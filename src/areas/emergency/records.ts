type Text = string | null

/** An item of emergency supplies. The server has more columns; a count sends them back as they came. */
export interface SuppliesRecord {
  id: string
  /** The owning department's id. */
  belongsOrgCode?: Text
  belongOrgName?: Text
  /** The workshop's id. */
  belongsOrgDetail?: Text
  belongOrgDetailName?: Text
  storageLocationo?: Text
  /** The category's name. */
  suppliseTypeId?: Text
  suppliseName?: Text
  suppliseCount?: Text
  countUnit?: Text
  specificationModel?: Text
  directorName?: Text
  validDate?: Text
  /** "01": it waits for a check. */
  status?: Text
  suppliesStoreType?: Text
  suppliesStoreTypeDict?: Text
}

/** A place or an area where supplies are stored. */
export interface StoragePlace {
  placeFullname?: Text
  placeNumber?: Text
}

export interface EmergencyPlan {
  id: string
  planNumber?: Text
  planName?: Text
  planType?: Text
  level?: Text
  /** The plan's attribute. */
  planDetail?: Text
  belongOrg?: Text
  belongClass?: Text
  controller?: Text
  /** When it was last revised. */
  fixDate?: Text
  examine?: Text
  declarer?: Text
  remarks?: Text
}

export interface DrillPlan {
  id: string
  drillPlanName?: Text
  drillYear?: Text
  status?: Text
  drillPlanLevel?: Text
  drillPlanLevelText?: Text
  drillWay?: Text
  /** The unit that holds the drill. */
  drillPlanUnit?: Text
  drillPlanUnitText?: Text
  drillPlanUnitCode?: Text
  /** The second-level unit that it belongs to. */
  drillPlanFactory?: Text
  drillPlanFactoryText?: Text
  /** The emergency plan that it follows, and who manages that. */
  planName?: Text
  planNumber?: Text
  planUnit?: Text
  planUnitText?: Text
  planClass?: Text
  planClassText?: Text
  planPerson?: Text
  drillPerson?: Text
  organizer?: Text
  /** When and where it is planned. */
  drillPlanStartDate?: Text
  drillPlace?: Text
  /** When and where it took place. */
  drillTimeAc?: Text
  drillPlaceAc?: Text
  examine?: Text
  baseType?: Text
  createByName?: Text
  remarks?: Text
  /** The stored picture of the code that participants scan. */
  signInQr?: Text
}

export interface DrillSignIn {
  signInPic?: Text
  signInTime?: Text
}

export interface Organization {
  id: string
  emOrgName?: Text
  emTeamName?: Text
  createRealName?: Text
  createTime?: Text
  /** Stored paths joined by ",". */
  emOrgFile?: Text
  emTeamFile?: Text
}

/** A change to a drill that somebody has to agree to. */
export interface OperationRequest {
  id: string
  operationDesc?: Text
  operationParam?: Text
  acceptFlag?: Text
  tableName?: Text
  reason?: Text
}

declare module '@/service/api' {
  interface Api {
    'GET /em/supplies/listForApp': Paged<WithDictText<SuppliesRecord>>
    'GET /em/supplies/getOneById': SuppliesRecord
    'PUT /em/supplies/edit': Write<SuppliesRecord>
    'GET /bd/suppliseType//listType': string[]
    'GET /bd/place/queryById': StoragePlace | null
    'GET /bd/place/getEmList': SuppliesRecord[] | null
    /** An area, although the address says supplies. */
    'GET /em/supplies/queryById': StoragePlace | null
    'GET /em/supplies/getEmList': SuppliesRecord[] | null

    'GET /em/plan/listApp': Paged<WithDictText<EmergencyPlan>>
    'GET /em/plan/getOneById': Paged<WithDictText<EmergencyPlan>>

    'GET /em/drillPlan/listWithOption': Paged<WithDictText<DrillPlan>>
    'GET /em/drillPlan/getOneById': Paged<WithDictText<DrillPlan>>
    'GET /em/drillPlan/validSignIn': DrillSignIn | null
    'POST /em/drillPlan/signIn': Write<{ drillPlanId: string; signInPic: string }>

    'GET /em/organization/list': Paged<Organization>

    'GET /bd/operationAccept/list': Paged<WithDictText<OperationRequest>>
    'PUT /bd/operationAccept/acceptEdit': Write<OperationRequest>
    'PUT /bd/operationAccept/applyCancel': Write<OperationRequest>
  }
}
