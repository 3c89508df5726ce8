import type { PurgeRecordRow } from './coalGas/records'
import type { GasReadingRow } from './life/records'
import type { Family } from './catalogue'

/** A safety measure, as a list offers it and a permit stores it. */
export interface MeasureEntry {
  /** Unique in its list, but not always one more than the one before. */
  serial: number
  measure: string
  /** 1 for the one that is written by hand. */
  other: number
  /** The risk that it answers. */
  safeMeasure?: string | null
  /** The permit that stores it. */
  businessKey?: string | null
  checked?: boolean | null
}

/** What permits say in words, as far as their kind and their firm have it. Lists in one text are joined by ",". */
export type Field =
  | 'licenseNo'
  | 'applyDate'
  | 'applyPerson'
  | 'applyPersonName'
  | 'applyDepart'
  | 'applyDepartName'
  | 'applyUnit'
  | 'workPlace'
  | 'workContent'
  | 'workDetail'
  | 'workLevel'
  | 'workDepart'
  | 'workUnit'
  | 'termVaildStart'
  | 'termVaildEnd'
  | 'startDate'
  | 'endDate'
  | 'approveTime'
  | 'validEndTime'
  | 'relevanceNumber'
  | 'involve'
  | 'involveWork'
  | 'riskIdent'
  | 'result'
  | 'analyzeRes'
  | 'relEquipmentId'
  | 'relEquipmentName'
  | 'otherMeasure'
  // the acceptance of the finished work
  | 'acceptUserSign'
  | 'acceptanceTime'
  | 'acceptOpinion'
  | 'acceptDescription'
  // people: an account has its name beside it, all others are typed
  | 'workDepartHead'
  | 'workDepartHeadName'
  | 'measureVerifier'
  | 'measureVerifierName'
  | 'belongClassPerson'
  | 'belongClassPersonName'
  | 'guardian'
  | 'guardianName'
  | 'guardPerson'
  | 'workerIn'
  | 'workerInName'
  // stored paths
  | 'file'
  | 'measureFile'
  | 'qrCode'
  | 'acceptQrCode'
  // hot work
  | 'firePlace'
  | 'fireWay'
  | 'personCertificate'
  | `${'analysisTime' | 'gasName' | 'analysisResult' | 'analysisPerson'}${1 | 2 | 3}`
  | 'analyzeTime'
  | 'mainGas'
  | 'gasConcentration'
  | 'analyzer'
  // height
  | 'workHeight'
  | 'dangerHighLevel'
  | 'observerInName'
  | 'workBlameName'
  // confined space
  | 'limitSpaceName'
  | 'mediumName'
  | `${'ref' | 'real'}${'ToxicGasName' | 'CombustibleGas' | 'OxygenContent'}`
  | 'sampleTime'
  | 'analyzeLocation'
  // lifting
  | 'liftPlace'
  | 'liftContent'
  | 'slingName'
  | 'weight'
  | 'liftWorkerInName'
  | 'commandUserName'
  | 'contractCode'
  // electricity; the firms keep its measure by hand in `other`
  | 'inAndPower'
  | 'workVol'
  | 'equipAndPower'
  | 'electricUser'
  | 'workerInCertNo'
  | 'guardianCertNo'
  | 'other'
  // blind plates: `workType` says whether one is put in or taken out
  | 'workType'
  | 'equipName'
  | 'medium'
  | 'temperature'
  | 'press'
  | 'material'
  | 'model'
  | 'diskNo'
  // road blocking
  | 'involveDeparts'
  | 'blockingReason'
  // coal gas
  | 'worker'
  | 'workerName'
  | 'belongDepart'
  | 'gasOperator'

/** A permit to work, of any kind and any firm. */
export interface Permit extends Partial<Record<Field, string | null>> {
  id: string
  createBy?: string | null
  createTime?: string | null
  /** Of `workTypeCode`. */
  dwWorkType?: string | null
  /** A `Company`, or "yh", which is read as "kb". */
  company?: string | null
  tenantId?: number | null
  /** Of `bpmStatusCode`. */
  bpmStatus?: string | null
  flowId?: string | null
  /** 1 where the approval passes over the confirmation of the measures. */
  skipProcess?: number | null
  /** Of special work: 0 正常, 1 停工, 2 已完成. */
  constructionStatus?: number | null
  workflowVersion?: string | null
}

/** A permit as it is saved. A ticket sends the same with the names of its columns, and some kinds add lists. */
export interface SavedPermit extends Partial<Permit> {
  measures: MeasureEntry[]
  gasList?: GasReadingRow[]
  appendixList?: PurgeRecordRow[]
}

declare module '@/service/api' {
  interface Api
    extends
      Record<`GET /dw/${Family}/${'getList' | 'list'}`, Paged<Permit>>,
      Record<`GET /dw/${Family}/${'queryById' | 'getInfoById'}`, Permit>,
      Record<`POST /dw/${Family}/addRecord`, Write<SavedPermit, { mainId: string }>>,
      Record<`POST /dw/${Family}/editRecord`, Write<SavedPermit>>,
      Record<`GET /dw/${Family}/updteBpmStatus`, null> {
    [init: `GET /dw/${string}/get${string}Init`]: { applyDepart: string; licenseNo: string }
    [first: `POST /dw/${string}/autoCompleteTask${string}`]: Write<{ flowId: string; id: string }>
    [company: `GET /customSys/depart/getCompanyCode/${string}`]: string
    'GET /dw/measureList/getMeasureList': MeasureEntry[]
    'POST /dw/dangerousWork/voidedTicket': Write<{ mainId: string; workType?: string | null }>
    /** Of all kinds; here `workType` is a permit's `dwWorkType`. */
    'GET /dw/common/getList': Paged<Permit>
    'GET /dw/tdwMonitorEquipment/queryList': Paged<{
      id: string
      equipmentName: string
      manufacturer: string
      placeName: string
      equipmentCode?: string | null
      areaName?: string | null
    }>
  }
}
