import { usePage } from '@/host/page'
import { tip } from '@/kit/action/tip'
import { useAct, type Arrival } from '@/kit/action/useAct'
import type { Action } from '@/kit/types'
import { asWrite, http, resultOf } from '@/service/http'
import type { Code, DailyPlan } from './records'

/** What both lists with a forecast status always send. */
export const forecastQuery = { status: '', daySelect: 1, typeSelect: '' }

/** The two forecasts, each with the statuses of a plan that has it. */
const forecasts = [
  { text: '明日预报', path: '/om/dailyPlan/generateForcastByMainId', statuses: ['1', '2'] },
  { text: '临时开工', path: '/om/dailyPlan/generateForcastByMainIdTemp', statuses: ['1', '3'] },
] as const

/** Searches a list for the plans with a work content, whatever page and filters the screen shows. */
export async function findPlans(path: `/om/dailyPlan/${'list' | 'myPlanListCanForecast'}`, keyWord?: string | null) {
  const found = await resultOf(http.get(path, { ...forecastQuery, keyWord, pageNo: 1, pageSize: 100 }))
  return found?.records ?? []
}

/** A status that the plan had before is no evidence of this forecast. */
export function findForecast(statuses: readonly string[], statusBefore: Code, after?: DailyPlan): Arrival {
  if (!after || statuses.includes(String(statusBefore))) return undefined
  return statuses.includes(String(after.status))
}

/** The menu of a plan in the forecast list. */
export function useForecastMenu(reload: () => unknown): Action<DailyPlan>[] {
  const page = usePage()
  return forecasts.map(({ text, path, statuses }) => {
    const { run } = useAct<DailyPlan>({
      send: ({ id }) => asWrite(http.get(path, { mainId: id })),
      remember: ({ status }) => status ?? null,
      async hasArrived(plan, statusBefore: Code) {
        const plans = await findPlans('/om/dailyPlan/myPlanListCanForecast', plan.workItem)
        return findForecast(
          statuses,
          statusBefore,
          plans.find(({ id }) => id === plan.id),
        )
      },
      doneText: '',
      async next() {
        await tip.confirm('预报成功', { page })
        await reload()
      },
    })
    return [text, run]
  })
}
