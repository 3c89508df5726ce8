/** A tile of the home menu, as the server gives it. */
export interface MenuItem {
  title: string
  /** An image address. */
  icon?: string | null
  /** The route name that it opens; none for what the app does not have. */
  page?: string | null
}

declare module '@/service/api' {
  interface Api {
    'GET /appHomeMenu/queryAppMenuList': MenuItem[]
    'GET /bd/announcement/getContent': string[]

    'GET /sys/annountCement/listByUser': { anntMsgTotal: number; sysMsgTotal: number }
    'GET /activity/myWaitProcessCount': number
  }
}
