import type { Permit } from '../records'
import type { workflowNodeCode } from '../specialWorkCodes'

export type NodeCode = (typeof workflowNodeCode)[keyof typeof workflowNodeCode]

export interface FlowStep {
  nodeCode: NodeCode
  nodeName: string
}

/** How far a permit is: 1 for each step that is done. The first step is called `applyFor` here. */
export interface NodeStateRecord extends Partial<Record<Exclude<NodeCode, 'apply'> | 'applyFor', 1 | null>> {
  currentNode?: NodeCode
}

/** A gas of the plant's reference lists. */
export interface Gas {
  id: string
  gasName: string
  upperLimit: string
  lowerLimit: string
  unit: string
}

/** What was measured of a gas. */
export interface GasReadingRow extends Gas {
  /** "3" flammable, "1" toxic. */
  gasType?: string
  checked?: boolean
  value?: string
  analysisTime?: string
  analysisSite?: string
  analyzedBy?: string
}

export interface GasAnalysis {
  analysisPlace: string
  analysisTime: string
  analysisBy: string
  oxygenValue: string
}

/** An analysis as it is entered. In a permit that is still being written, `mainId` and `workType` are empty. */
export interface GasAnalysisEntry extends GasAnalysis {
  mainId: string
  workType: string
  tdwFlammableGasList: GasReadingRow[]
  tdwToxicGasList: GasReadingRow[]
  /** Both lists in one, once it is handed on. */
  gasList?: GasReadingRow[]
}

export interface GasAnalysisRecord extends GasAnalysis {
  id: string
  mainId: string
}

/** A measure that somebody has signed for. */
export interface MeasureConfirmItem {
  serial: number
  measure: string
  safeMeasure?: string
  other: number
  businessKey?: string
  /** 1 where the measure applies to this work, 0 where it doesn't. */
  involve: number
  scenePic: string | string[]
  signPic: string
  confirmUser?: string
}

export interface BriefingRecord {
  id: string
  mainId: string
  workType: string
  title?: string
  /** Who gave it. */
  realName: string
  briefingText: string
  scenePic: string | string[]
  signPic: string
}

export interface BriefingAcceptRecord {
  id: string
  tdwSafetyBriefingRecordId: string
  mainId: string
  workType: string
  signPic: string
}

/** A briefing that a department keeps for a kind of work. */
export interface BriefingText {
  id: string
  riskType: string
  departCode: string
  text: string
}

/** One that the user keeps for himself. */
export interface BriefingTemplate {
  id: string
  workType: string
  content: string
}

export interface DutySignInRecord {
  id: string
  mainId: string
  realName: string
  /** Of `personnelTypeCode`. */
  userType: string
  userType_dictText?: string
  createTime?: string
  signPic: string
}

/** People who went into a confined space together, or came out. */
export interface PersonnelChangeEntry {
  /** 0 in, 1 out. */
  changeType: number
  changeNum: number
  /** What they took with them. */
  tool: string
  createTime?: string
  createBy?: string | null
  /** How many were inside afterwards. */
  currentCount: number
}

export interface CompletionCheckItem {
  serial: number
  projectText: string
  executeFlag: number
  /** 1 for the one that is written by hand. */
  other: number
  mainId: string
  workType: string
}

/** The permit that a step on the site belongs to. */
export interface OfPermit {
  mainId: string
  workType: string
}

export interface AcceptanceRequest extends Record<
  'acceptUserSign' | 'acceptanceTime' | 'acceptOpinion' | 'acceptDescription',
  string
> {
  id: string
  workType: string
  /** Of hot work alone. */
  list?: CompletionCheckItem[]
}

declare module '@/service/api' {
  interface Api {
    'GET /dw/workflowConfig/getFlowConfig': FlowStep[]
    [states: `GET /dw/statusRecord/getByMainId/${string}`]: NodeStateRecord | null
    'POST /dw/dangerousWork/getTicketInfoById': Write<{ id: string; workType: string }, Permit>

    'GET /dw/tdwFlammableGas/list': Paged<Gas>
    'GET /dw/tdwToxicGas/list': Paged<Gas>
    'GET /dw/gasAnalysisRecord/list': Paged<GasAnalysisRecord> | GasAnalysisRecord[]
    'GET /dw/gasAnalysisRecord/listGasAnalysisRecordDtlByMainId': GasReadingRow[]
    /** The latest analysis of a permit; without one, nothing but an empty `gasList`. */
    'POST /dw/gasAnalysisRecord/getGasAnalysisDetail': Write<
      { mainId: string },
      Partial<GasAnalysis> & { gasList: GasReadingRow[] }
    >
    'POST /dw/gasAnalysisRecord/confirmGasAnalysis': Write<GasAnalysisEntry[]>

    'GET /dw/measureConfirmList/list': Paged<MeasureConfirmItem>
    'POST /dw/measureConfirmList/confirmMeasure': Write<OfPermit & { confirmList: MeasureConfirmItem[] }>

    'GET /dw/safetyBriefingRecord/list': Paged<BriefingRecord>
    'POST /dw/safetyBriefingRecord/addBriefingRecord': Write<
      OfPermit & Pick<BriefingRecord, 'briefingText' | 'scenePic' | 'signPic'>
    >
    'GET /dw/acceptBriefingRecord/list': Paged<BriefingAcceptRecord>
    'POST /dw/acceptBriefingRecord/confirmBriefingRecord': Write<Omit<BriefingAcceptRecord, 'id'>>
    'GET /dw/tdwSafetyDisclosure/queryList': Paged<WithDictText<BriefingText>>
    'GET /dw/safetyBriefingTemplate/queryList': Paged<WithDictText<BriefingTemplate>>
    'POST /dw/safetyBriefingTemplate/add': Write<Omit<BriefingTemplate, 'id'>>
    'PUT /dw/safetyBriefingTemplate/edit': Write<BriefingTemplate>
    'DELETE /dw/safetyBriefingTemplate/delete': null

    'GET /dw/executionSignIn/list': Paged<DutySignInRecord>
    'POST /dw/executionSignIn/confirm': Write<Pick<DutySignInRecord, 'mainId' | 'userType' | 'signPic'>>
    'GET /dw/personnelChange/listByMainId': { currentCount: number; list: PersonnelChangeEntry[] }
    'POST /dw/personnelChange/change': Write<
      Pick<PersonnelChangeEntry, 'changeType' | 'changeNum' | 'tool'> & { mainId: string }
    >
    'POST /dw/stopResumeRecord/stop': Write<{ mainId: string; workType?: string | null }>
    /** Refuses with the code 101 while gas has to be measured first. */
    'POST /dw/stopResumeRecord/resume': Write<{ mainId: string; workType?: string | null }>
    'POST /dw/dangerousWork/acceptance': Write<AcceptanceRequest>
  }
}
