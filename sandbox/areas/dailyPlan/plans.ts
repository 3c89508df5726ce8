import type { Forecast, MeasureGroup, NewPlan } from '@/areas/dailyPlan/records'
import { fromMilliseconds } from '@/kit/dates'
import { split } from '@/kit/texts'
import { day } from '../../core/clock'
import { departTexts } from '../../core/departs'
import { dictionaries } from '../../core/dictionaries'
import { applicant, flow, startRun, type Flowing } from '../../core/flows'
import { namesOf, who } from '../../core/plant'
import { records, type Kept } from '../../core/records'
import { refuse } from '../../core/refusal'
import { measuresFor } from './measures'

/** Plans, and their forecasts for single days, each with an approval of its own. */

dictionaries({ daily_plan_level: '1 车间级|2 厂级|3 公司级' })

export interface Plan extends Kept, Omit<NewPlan, 'planDate' | 'planEndDate'> {
  dailyPlanNumber: string
  planDate: string
  planEndDate: string
  contractName: string | null
  /** The codes of its permits' work types, joined by ",". */
  workType: string
  planLevel: string
  factory: string
  workshop: string
  measures: MeasureGroup[]
}

export const plans = records<Plan>({ search: ['workProject', 'workItem', 'factory', 'workshop'] })

/** The workers whom the contractor has registered. */
const WORKERS = ['1007', '1023', '1026']

export const dutyStaffOf = ({ responsibility, safeAdmin }: Plan) => split(`${responsibility},${safeAdmin}`)

/** Everybody who is expected to sign in. */
export const crewOf = (plan: Plan) => [
  ...new Set([
    ...dutyStaffOf(plan),
    ...(plan.isOm ? [...split(`${plan.omRespon},${plan.omObserver}`), ...WORKERS] : []),
  ]),
]

export const takesPart = (plan: Plan, username: string) => plan.createBy === username || crewOf(plan).includes(username)

export const hasEnded = ({ planEndDate }: Plan) => planEndDate < day()

/** What a plan takes from its contract and its permits. */
interface Related {
  contractName: string | null
  workTypes: string[]
}

export function addPlan(sent: NewPlan, { contractName, workTypes }: Related, by: string): Plan {
  const { orgCode } = who(split(sent.responsibility)[0]!)
  const isDangerous = sent.isDanger === '1'
  return plans.add(
    {
      ...sent,
      dailyPlanNumber: `JH${day().replaceAll('-', '')}${String(plans.rows.length + 1).padStart(3, '0')}`,
      planDate: fromMilliseconds(sent.planDate),
      planEndDate: fromMilliseconds(sent.planEndDate),
      contractName,
      workType: workTypes.join(),
      planLevel: !isDangerous ? '1' : workTypes.length > 1 ? '3' : '2',
      factory: departTexts(orgCode.slice(0, 9)),
      workshop: departTexts(orgCode),
      measures: isDangerous ? measuresFor(workTypes) : [],
    },
    by,
  )
}

interface KeptForecast extends Flowing {
  plan: string
  /** The plan's number, under the name that the list of launched runs reads. */
  hiddenTroubleNumber: string
  day: string
  kind: '明日预报' | '临时开工'
}

const forecasts = records<KeptForecast>({})

/** The days for which a plan's forecast is approved. */
export const approvedDays = ({ id }: Plan) =>
  forecasts.rows.filter(({ plan, bpmStatus }) => plan === id && bpmStatus === '3').map((one) => one.day)

/** A withdrawn forecast does not count. */
const isForecastFor = ({ id }: Plan, date: string) =>
  forecasts.rows.some((one) => one.plan === id && one.day === date && ['2', '3'].includes(one.bpmStatus ?? ''))

/** 0 none, 1 today and tomorrow, 2 tomorrow, 3 today. */
export function forecastStatus(plan: Plan) {
  const tomorrow = isForecastFor(plan, day(1))
  if (isForecastFor(plan, day())) return tomorrow ? 1 : 3
  return tomorrow ? 2 : 0
}

function forApprovers(forecast: KeptForecast): Forecast {
  const plan = plans.need(forecast.plan)
  return {
    project_name: plan.workProject || null,
    work_item: plan.workItem,
    plan_level: plan.planLevel,
    work_type: plan.workType || null,
    forecast_date: `${forecast.day} 00:00:00`,
    FACTORY: plan.factory,
    SAFE_ADMIN: namesOf(plan.safeAdmin),
    Responsibility_Name: namesOf(plan.responsibility),
    Observer: (plan.isOm && plan.omObserverName) || null,
    Responsibility_Om_Name: (plan.isOm && plan.omResponName) || null,
  }
}

const approval = flow<KeptForecast>({
  key: 'om_daily_plan_accept',
  name: '相关方每日计划审批流程',
  table: 'om_daily_plan_forecast',
  of: forecasts,
  form: 'applyform/dailyPlanForecast',
  nodes: [applicant, { key: 'factory_accept', name: '厂部审批', who: () => ['1003'] }],
  title: (one) => `相关方每日计划审批（${one.kind} ${one.day}）`,
  about: (one) => `${plans.need(one.plan).workItem}（${one.kind}）`,
  status: (_, { state }) => ({ open: '整改中', done: '已验收', withdrawn: '已撤回', void: '已作废' })[state],
  data: forApprovers,
})

/** Forecasts a plan for today (0) or tomorrow (1), and returns the approval that this starts. */
export function forecast(plan: Plan, days: 0 | 1, by: string) {
  const [date, named] = [day(days), days ? '明日' : '今日']
  if (!takesPart(plan, by)) refuse('您不是该计划的相关人员')
  if (date < plan.planDate.slice(0, 10) || date > plan.planEndDate.slice(0, 10)) refuse(`${named}不在计划时间内`)
  if (isForecastFor(plan, date)) refuse(`${named}已预报，请勿重复预报`)
  const { id } = forecasts.add(
    { plan: plan.id, hiddenTroubleNumber: plan.dailyPlanNumber, day: date, kind: days ? '明日预报' : '临时开工' },
    by,
  )
  return startRun(approval, id, by)
}
