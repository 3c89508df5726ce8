/** A training that a person took part in. */
export interface TrainingTaken {
  id: string
  trainingTitle: string
  /** Whether the exam is done, in words. */
  trainingStuRecordStatus: string
  lecturerName: string | null
  trainingStartTime: string
  trainingEndTime: string
  trainingType_dictText: string
  trainingLevel_dictText: string
}

/** What allows a person to do special work. */
export interface Certificate {
  id: string
  workItem: string
  /** 1 valid, 2 expired, 3 to be renewed, 0 under review, -1 refused */
  status: number | string
  frontPic: string
}

/** A project that a person works in, with the levels of its safety training: "是", "否", or booked. */
export interface ProjectJoined {
  id: string
  projectName: string
  contractName: string
  contractCode: string
  ownerUnitNameTxt: string
  companyFlag: string
  factoryFlag: string
  classFlag: string
}

declare module '@/service/api' {
  interface Api {
    'POST /customSys/user/id2Info': { records: TrainingTaken[] }
    'GET /ce/specialOperationCert/listByOneUserId': Certificate[]
    'GET /om/contract/listUserProject': { records: ProjectJoined[] }
  }
}
