/** A person's record as the login answers it. Whatever else the server sends is kept with it. */
export interface User {
  id: string
  username: string
  realname: string
  avatar?: string | null
  /** The photo by which the server knows the face. */
  identifyAvatar?: string | null
  /** The tenants that the person belongs to. */
  relTenantIds: string
  /** The department's code: those below it begin with it. */
  orgCode: string
  sex?: string | null
  phone?: string | null
  identifyCode?: string | null
  userType?: string | null
  userTypeDetail?: string | null
  /** 1 for people who may not enter. */
  isBlack?: string | number | null
}

export interface Login {
  token: string
  userInfo: User
}

/** An item of a server dictionary. */
export interface DictOption {
  value: string
  text: string
  title: string
  /** Some dictionaries have it in place of `text`. */
  label?: string | null
}

declare module './api' {
  interface Api {
    'POST /customSys/user/mLogin': Write<{ username: string; password: string }, Login>
    [wecom: `GET /customSys/user/qwlogin/${string}`]: Login
    'GET /customSys/user/sudoLogin': Login
    'POST /dingtalkCall/ddLogin': Write<{ ddCode: string }, Login>
    'GET /dingtalk/auth': Login
    'POST /sys/logout': Write<string>
    'GET /sys/user/saveClientId': null
    'POST /customSys/passwordCheck/passwordValid': Write<[password: string], { success: boolean; message?: string }>
    'GET /dingtalkCall/getSignatureInfo': { corpId: string; timeStamp: string; nonceStr: string; signature: string }

    [items: `GET /sys/dict/getDictItems/${string}`]: DictOption[]
    [choice: `GET /customSys/dict/getDictItems/${string}`]: DictOption[]
    'GET /bd/config/getConfigValue': string
    'GET /customSys/user/getPermisList': { perms: string }[]
    'GET /sys/user/queryById': User

    'POST /sys/upload/upload': Write<NoFields, string>
    'POST /sys/common/upload': Write<NoFields, string>

    'POST /sa/signatureRecord/uploadSignatureTemp': Write<NoFields, string>
    'POST /sa/signatureRecord/uploadSignature': Write<NoFields, string>
    /** The path of the user's own signature, or words that say there is none. */
    'GET /sa/signatureRecord/getLastSignatureUrl': string
    'GET /sa/signatureRecord/getCurrentUserSignature': boolean
  }
}
