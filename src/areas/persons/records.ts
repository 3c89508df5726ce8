/** A training that a person took part in. */
export interface TrainingTaken {
  /** The id of the person's record of the course. */
  id: string
  userId: string
  trainingType?: string | null
  passStatus?: string | number | null
  trainingTitle?: string | null
  /** Whether the exam is done, in words. */
  trainingStuRecordStatus?: string | null
  lecturerName?: string | null
  trainingStartTime?: string | null
  trainingEndTime?: string | null
  trainingType_dictText?: string | null
  trainingLevel_dictText?: string | null
  signStatus_dictText?: string | null
  passStatus_dictText?: string | null
  score?: number | null
}

/** What allows a person to do special work. */
export interface Certificate {
  id: string
  /** 1 special work, 2 special equipment, 3 safety management, 4 others */
  type: string
  workType?: string | null
  workItem?: string | null
  /** The holder's name, as it is printed. */
  userRealName?: string | null
  idNumber?: string | null
  /** The second number of those for special equipment. */
  certNumber?: string | null
  /** The first and the last day on which it is valid. */
  licenseDate?: string | null
  expirationDate?: string | null
  firstDate?: string | null
  reviewDate?: string | null
  /** 1 valid, 2 expired, 3 to be renewed, 0 under review, -1 refused */
  status: number | string
  /** Why it was refused. */
  reason?: string | null
  frontPic?: string | null
  backPic?: string | null
}

/** A project that a person works in, with the levels of its safety training: "是", "否", or booked. */
export interface ProjectJoined {
  id: string
  projectName?: string | null
  contractName?: string | null
  contractCode?: string | null
  ownerUnitNameTxt?: string | null
  companyFlag?: string | null
  factoryFlag?: string | null
  classFlag?: string | null
}

/** What a person is looked for by. The account is a staff number or a phone number. */
export type PersonTerms = Record<'realname' | 'username' | 'identifyCode', string>

export interface PersonQuery extends PersonTerms {
  id: string
  pageNo?: number
  pageSize?: number
}

declare module '@/service/api' {
  interface Api {
    'POST /customSys/user/id2Info': Write<PersonQuery, Paged<TrainingTaken>>
    'POST /customSys/user/name2Info': Write<PersonQuery, Paged<TrainingTaken>>
    'POST /customSys/user/face2Info': Write<{ type: string }, Paged<TrainingTaken>>
    'GET /ce/specialOperationCert/listByOneUserId': Certificate[]
    'GET /om/contract/listUserProject': Paged<ProjectJoined>
    'GET /sys/userInfo/getUserTrainingRecordPage': Paged<TrainingTaken>
    'GET /sys/userInfo/getLicensePage': Paged<Certificate & { statusName?: string }>
    'GET /sys/userInfo/getProjectPage': Paged<ProjectJoined>
  }
}
