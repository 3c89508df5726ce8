import type { Certificate } from '@/areas/persons/records'
import type { WithDictText } from '@/service/api'
import type { User } from '@/service/records'

/** What the personnel files keep of a person beside the account. */
export interface Profile {
  /** The native place. */
  home: string
  age: number | string
  /** The education. */
  cultrue: string
  /** Since when the person works; of a related party, when it came to the plant. */
  joinTime: string
  /** The unit or school that the person came from. */
  source: string
  profession: string
  /** The day of the safety education. */
  educationTime: string
  /** The unit that the person works for. */
  ownerUnit: string
  /** The firm of a related party. */
  workUnit: string
}

/** A person with the names of department and posts. */
export interface Account extends User {
  orgCodeTxt: string
  postName: string
}

/** A category of certificates, a work type in it, or a work item of that. */
export interface CertTypeNode {
  typeName: string
  child?: CertTypeNode[] | null
}

/** A document that somebody keeps with the account. */
export interface UserAdditionalFile {
  id: string
  fileType: string
  description: string
  filePath: string
}

/** What was read off an identity card, and where its photo is stored. */
export interface CardRead {
  name: string
  idCard: string
  savePath: string
}

declare module '@/service/api' {
  interface Api {
    'GET /customSys/depart/getDepart': { departName: string }
    'GET /sys/user/getCurrentUserDeparts': { list: { departName: string; orgCode: string }[]; orgCode: string }
    'PUT /sys/selectDepart': { userInfo?: User }
    'POST /customSys/user/switchUser': { sudoToken: string }
    'GET /bd/userQr/createUserQrCode': { qrCode: string }
    /** Its message says what the user would hand over. */
    'GET /bd/post/queryPostCount': number

    /** These two send a code to a phone, and answer words for the user. All four end in the key of that request. */
    [mine: `POST /customSys/user/getMyPhone/${string}`]: string
    [anybodys: `POST /customSys/user/getUserPhone/${string}`]: string
    [check: `POST /customSys/user/checkCode/${string}`]: null
    [reset: `POST /customSys/user/passwordChange/${string}`]: null
    'PUT /customSys/user/updateAccount': null
    'PUT /customSys/passwordCheck/updatePassword': null

    'GET /sys/userInfo/getUserInfoById': Account & Profile
    'POST /om/user/userNameEdit': null
    'POST /customSys/user/ocr': CardRead | null
    'POST /customSys/user/identifyCardRegister': null
    'POST /customSys/user/register': null

    'GET /ce/specialOperationCert/listByUserId': Certificate[]
    'GET /ce/specialOperationCertType/queryList': CertTypeNode[]
    /** With an `id` it is a renewal. */
    'POST /ce/specialOperationCert/addCert': null
    'DELETE /ce/specialOperationCert/delete': null

    'GET /bd/userAdditionalFiles/listUserAdditionalFiles': Paged<WithDictText<UserAdditionalFile>>
    'POST /bd/userAdditionalFiles/saveMyFile': null

    'GET /customSys/user/getUserInfo': Account
    'POST /customSys/user/changePassword': null
    'POST /customSys/user/syncUserToEdu': null
  }
}
