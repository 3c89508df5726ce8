/** A tile of the home menu, as the server gives it. */
export interface MenuItem {
  title: string
  /** An image address. */
  icon: string
  /** The route name that it opens; '' for what the app does not have. */
  page: string
}

declare module '@/service/api' {
  interface Api {
    'GET /appHomeMenu/queryAppMenuList': MenuItem[]
    'GET /bd/announcement/getContent': string[]

    'GET /sys/annountCement/listByUser': { anntMsgTotal: number; sysMsgTotal: number }
    'GET /activity/myWaitProcessCount': number
  }
}
