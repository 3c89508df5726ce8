/*
 * Loads a plan or its measures by the plan's id.
 */
import { useLoaded } from '@/kit/record/useLoaded'
import { http } from '@/service/http'

export const usePlan = (mainId: string) => useLoaded(() => http.get('/om/dailyPlan/queryDetailByMainId', { mainId }))

export const useMeasures = (mainId: string) =>
  useLoaded(async () => {
    const answer = await http.get('/om/dailyPlanMeasureList/queryMeasureListByMainId', { mainId })
    // A null result becomes an empty list; the answer's other fields stay.
    return { ...answer, result: answer.result ?? [] }
  })
