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
  upperLimit?: string | null
  lowerLimit?: string | null
  unit?: string | null
}

/** What was measured of a gas. */
export interface GasReadingRow extends Gas {
  /** "3" flammable, "1" toxic. */
  gasType?: string | null
  checked?: boolean | null
  value?: string | null
  analysisTime?: string | null
  analysisSite?: string | null
  analyzedBy?: string | null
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
  safeMeasure?: string | null
  other: number
  businessKey?: string | null
  /** 1 where the measure applies to this work, 0 where it doesn't. */
  involve: number
  scenePic?: string | string[] | null
  signPic?: string | null
  confirmUser?: string | null
}

export interface BriefingRecord {
  id: string
  mainId: string
  workType: string
  title?: string | null
  /** Who gave it. */
  realName?: string | null
  briefingText?: string | null
  scenePic?: string | string[] | null
  signPic?: string | null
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
  departCode?: string | null
  text?: string | null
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
  realName?: string | null
  /** Of `personnelTypeCode`. */
  userType: string
  userType_dictText?: string | null
  createTime?: string | null
  signPic: string
}

/** People who went into a confined space together, or came out. */
export interface PersonnelChangeEntry {
  /** 0 in, 1 out. */
  changeType: number
  changeNum: number
  /** What they took with them. */
  tool?: string | null
  createTime?: string | null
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
