import type { EnteredCertificate } from './certificates'
import type { blankIdCard, firstKind } from './identity'
import type { PasswordChange } from './passwords'
import type { ProfileForm } from './profile'
import type { Certificate } from '@/areas/persons/records'
import type { WithDictText } from '@/service/api'
import type { User } from '@/service/records'

/** What the personnel files keep of a person beside the account. */
export interface Profile {
  /** The native place. */
  home?: string | null
  age?: number | string | null
  /** The education. */
  cultrue?: string | null
  /** Since when the person works; of a related party, when it came to the plant. */
  joinTime?: string | null
  /** The unit or school that the person came from. */
  source?: string | null
  profession?: string | null
  /** The day of the safety education. */
  educationTime?: string | null
  /** The unit that the person works for. */
  ownerUnit?: string | null
  /** The firm of a related party. */
  workUnit?: string | null
}

/** A person with the names of department and posts. */
export interface Account extends User {
  orgCodeTxt?: string | null
  postName?: string | null
}

/** A category of certificates, a work type in it, or a work item of that. */
export interface CertTypeNode {
  typeName: string
  child?: CertTypeNode[] | null
}

/** A document that somebody keeps with the account. */
export interface UserAdditionalFile {
  id: string
  fileType?: string | null
  description?: string | null
  filePath?: string | null
}

/** What was read off an identity card, and where its photo is stored. */
export interface CardRead {
  name?: string | null
  idCard?: string | null
  savePath?: string | null
}

/** A phone, and the code that came to it. */
export interface PhoneAndCode {
  phone: string
  captcha: string
}

/** An identity card, filed as a certificate of the first kind. */
export type CardRegistration = ReturnType<typeof blankIdCard> & ReturnType<typeof firstKind>

declare module '@/service/api' {
  interface Api {
    'GET /customSys/depart/getDepart': { departName: string }
    'GET /sys/user/getCurrentUserDeparts': {
      list?: { departName?: string | null; orgCode: string }[] | null
      orgCode?: string | null
    }
    'PUT /sys/selectDepart': Write<{ orgCode: string; username?: string }, { userInfo?: User }>
    'POST /customSys/user/switchUser': Write<{ username: string }, { sudoToken: string }>
    'GET /bd/userQr/createUserQrCode': { qrCode: string }
    /** Its message says what the user would hand over. */
    'GET /bd/post/queryPostCount': number

    /** These two send a code to a phone, and answer words for the user. All four end in the key of that request. */
    [mine: `POST /customSys/user/getMyPhone/${string}`]: Write<PhoneAndCode & { account: string }, string>
    [anybodys: `POST /customSys/user/getUserPhone/${string}`]: Write<PhoneAndCode, string>
    [check: `POST /customSys/user/checkCode/${string}`]: Write<PhoneAndCode>
    [reset: `POST /customSys/user/passwordChange/${string}`]: Write<PhoneAndCode & { password: string }>
    'PUT /customSys/user/updateAccount': Write<PhoneAndCode & { account: string }>
    'PUT /customSys/passwordCheck/updatePassword': Write<PasswordChange & { username?: string }>

    'GET /sys/userInfo/getUserInfoById': Account & Profile
    'POST /om/user/userNameEdit': Write<ProfileForm & { id?: string }>
    'POST /customSys/user/ocr': Write<{ type: '1' }, CardRead | null>
    'POST /customSys/user/identifyCardRegister': Write<CardRegistration & { savePath: string }>
    'POST /customSys/user/register': Write<CardRegistration & { realname?: string }>

    'GET /ce/specialOperationCert/listByUserId': Certificate[]
    'GET /ce/specialOperationCertType/queryList': CertTypeNode[]
    /** With an `id` it is a renewal. */
    'POST /ce/specialOperationCert/addCert': Write<EnteredCertificate & { id?: string }>
    'DELETE /ce/specialOperationCert/delete': null

    'GET /bd/userAdditionalFiles/listUserAdditionalFiles': Paged<WithDictText<UserAdditionalFile>>
    'POST /bd/userAdditionalFiles/saveMyFile': Write<Omit<UserAdditionalFile, 'id'> & { id?: string }>

    'GET /customSys/user/getUserInfo': Account
    'POST /customSys/user/changePassword': Write<{ id: string }>
    'POST /customSys/user/syncUserToEdu': Write<{ id: string }>
  }
}
