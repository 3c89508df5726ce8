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
  signStatus_dictText?: string
  passStatus_dictText?: string
  score?: number | null
}

/** What allows a person to do special work. */
export interface Certificate {
  id: string
  /** 1 special work, 2 special equipment, 3 safety management, 4 others */
  type: string
  workType: string
  workItem: string
  /** The holder's name, as it is printed. */
  userRealName: string
  idNumber: string
  /** The second number of those for special equipment. */
  certNumber?: string
  /** The first and the last day on which it is valid. */
  licenseDate: string
  expirationDate: string
  firstDate: string
  reviewDate: string
  /** 1 valid, 2 expired, 3 to be renewed, 0 under review, -1 refused */
  status: number | string
  /** Why it was refused. */
  reason?: string
  frontPic: string
  backPic: string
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
    'POST /customSys/user/id2Info': Write<
      { id: string; realname: string; username: string; identifyCode: string },
      { records: TrainingTaken[] }
    >
    'GET /ce/specialOperationCert/listByOneUserId': Certificate[]
    'GET /om/contract/listUserProject': { records: ProjectJoined[] }
    'GET /sys/userInfo/getUserTrainingRecordPage': Paged<TrainingTaken>
    'GET /sys/userInfo/getLicensePage': Paged<Certificate & { statusName?: string }>
    'GET /sys/userInfo/getProjectPage': Paged<ProjectJoined>
  }
}
