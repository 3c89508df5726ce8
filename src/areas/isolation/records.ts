/** The isolation of one maintenance task. */
export interface IsolationRecord {
  id: string
  /** `energyStatusCode` */
  recordStatus?: string | null
}

declare module '@/service/api' {
  interface Api {
    'GET /el/energyIsolation/list': Paged<IsolationRecord>
    'GET /el/equipment/mobile/detail': { id: string }
  }
}
