import type { EntryForm } from './entry'

/** '1' the safety promise, '2' the zero-violation promise. */
export type LetterType = '1' | '2'

/** A promise letter that somebody of the plant has signed for a year. */
export interface PromiseRecord {
  id: string
  realName?: string | null
  year?: string | null
  signTime?: string | null
  /** The stored picture of the signed letter. */
  signatureImg?: string | null
}

/** The entry promise of somebody from an outside firm. */
export interface OutsourcingPromise {
  id: string
  realName: string
  /** '1' male, '2' female. */
  sex: string
  /** The mobile number. */
  userName: string
  year?: string | null
  createTime?: string | null
  /** The stored signature. */
  signature?: string | null
}

declare module '@/service/api' {
  interface Api {
    'GET /sa/safePromise/myListPage': Paged<PromiseRecord>
    'GET /sa/safePromise/myListPageViolate': Paged<PromiseRecord>
    /** The stored picture of the letter's model; empty where the fixed one serves. */
    'GET /sa/safePromise/getSignModel': string
    'POST /sa/safePromise/setSign': Write<NoFields, string>
    'POST /sa/safePromise/setViolateSign': Write<NoFields, string>
    'POST /sa/safePromise/setSign/usingOldSign': Write<NoFields>
    'POST /sa/safePromise/setViolateSign/usingOldSign': Write<NoFields>
    'POST /sa/safePromise/queryByUserId': Write<NoFields, PromiseRecord[] | null>

    'POST /sa/safePromise/customSign': Write<EntryForm>
    'GET /sa/safePromise/customSignList': Paged<OutsourcingPromise>
    'GET /sa/safePromise/queryById': OutsourcingPromise
  }
}
