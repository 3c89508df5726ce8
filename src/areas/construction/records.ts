type Text = string | null
type Flag = number | string | null

/** The safety education of a construction job, which each worker signs off. */
export interface Briefing {
  workContent?: Text
  workLocation?: Text
  constructionUnit?: Text
  safetyEducationLeader?: Text
  /** HTML. */
  safetyContent?: Text
}

export interface BriefingSignOff {
  recipientName: string
  recipientSex: string | number
  /** The code of the signer's department. */
  recipientUnit: string
  safetyId: string
  signatureFileUrl: string
}

/** What both applications of an outside firm have. An attachment is stored paths joined by ",". */
interface Application {
  id: string
  number?: Text
  applyDate?: Text
  /** The number of the form in the plant's management system. */
  gbh?: Text
  /** The firm. */
  applyDepart?: Text
  projectName?: Text
  projectDepartName?: Text
  projectLocation?: Text
  contractNumber?: Text
  specialCondition?: Flag
  startDate?: Text
  endDate?: Text
  serviceDescription?: Text
  remarks?: Text
  attachmentBidNotice?: Text
  attachmentUrl?: Text
}

/** A firm's application for the permit to build on the plant. */
export interface PermitApplication extends Application {
  /** 0 first issue, 1 renewal. */
  applyType?: Flag
  contactPerson?: Text
  contactPhone?: Text
  projectManager?: Text
  projectManagerPhone?: Text
  urgentFlag?: Flag
  approverDept?: Text
  attachmentQualification?: Text
  attachmentSafetyOrg?: Text
  attachmentPersonnel?: Text
  attachmentCertSocial?: Text
  attachmentInsurance?: Text
}

/** The entry of a firm with a permit to the site of one project. */
export interface EntryRecord extends Application {
  safetyPermitNumber?: Text
  subcontractorFlag?: Flag
  urgentEntryFlag?: Flag
  supervisorDepartName?: Text
  supervisorOfficer?: Text
  supervisorMinister?: Text
  needMotorDeptApproval?: Flag
  motorDeptApprover?: Text
  safetyDeptApprover?: Text
  factoryLeader?: Text
  relevanceFlow?: Text
  attachmentSafetyDisclosure?: Text
  attachmentSafetyMeasures?: Text
  attachmentSafetyAgreement?: Text
  attachmentDutyProof?: Text
}

declare module '@/service/api' {
  interface Api {
    'GET /SafetyEducation/tcoSafetyEducation/getSafetyEducationDetail': Briefing | null
    'POST /SafetyEducation/tcoSafetyEducation/saveSignature': Write<BriefingSignOff>

    'GET /dw/constructionSafetyPermitApply/queryById': PermitApplication
    'GET /dw/constructionSafetyEntryApproval/queryById': EntryRecord
    /** Where the stamped document lies: a picture, whatever the address says. */
    'GET /dw/constructionSafetyPermitApply/getStampedPdfUrl': string | null
    'GET /dw/constructionSafetyEntryApproval/getStampedPdfUrl': string | null
  }
}
