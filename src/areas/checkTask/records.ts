/** Something that has to be checked once in a period, and what came of it. */
export interface CheckTask {
  id: string
  status: string
  checkItem: string
  checkStandard: string
  period: string
  /** It falls due once in so many periods. */
  frequency: number
  startDate: string
  endDate: string
  taskHour: string
  taskSource: string
  firstHiddenTroubleType: string
  secondHiddenTroubleType: string
  hiddenTroubleLevel: string
  /** What it looks like when it is out of control. */
  outControlSituation: string
  checkRealName?: string
  checkTime?: string
}

declare module '@/service/api' {
  interface Api {
    'GET /dc/checkTask/getOneById': Shown<CheckTask>
  }
}
