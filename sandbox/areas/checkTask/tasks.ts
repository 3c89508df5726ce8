/*
 * Serves the caller's current tasks as lists and counts, confirms them, and reckons screening
 * rates by unit. Lists and counts both start from own, so they apply the same conditions, with
 * periodic and duty tasks kept apart by a flag. Both confirming routes hand over to confirm in
 * plan.ts. The statistics skip own and read the whole table, whoever asks.
 */
import { isChecked, isPending } from '@/areas/checkTask/rules'
import { on, type Call } from '../../core/answers'
import { departOf, departs } from '../../core/departs'
import { cut } from '../../core/records'
import { confirm, isCurrent, isFor, pendingFirst, postOf, tasks, type Task } from './plan'

/** What the caller's posts have to check in the periods that run now. */
const own = (call: Call, duty: boolean) =>
  pendingFirst(tasks.find(call, (task) => !!task.duty === duty && isCurrent(task) && isFor(task, call.user.username)))

/**
 * Counts the rows it is given, so a search in the call narrows both numbers.
 */
const count = (rows: Task[]) => ({ waitCheckNum: rows.filter(isPending).length, checkTotalNum: rows.length })

on('GET /dc/checkTask/queryPageList', (call) => cut(own(call, false), call, tasks.show))
on('GET /dc/checkTask/queryDutyPageList', (call) => cut(own(call, true), call, tasks.show))
on('GET /dc/checkTask/getCheckTaskWaitNum', (call) => count(own(call, false)))
on('GET /dc/checkTask/getDutyTaskWaitNum', (call) => count(own(call, true)))
on('GET /dc/checkTask/getOneById', ({ query }) => tasks.show(tasks.need(query.id ?? '')))

// the tasks come as a screen showed them, words in place of codes: only their ids count
on('POST /dc/checkTask/check', ({ body, user }) => {
  // An empty body gives an empty list, which confirm refuses.
  const ids = body.map(({ id }) => id)
  confirm(ids, user.username)
  return null
})

on('POST /dc/checkTask/checkTask', ({ body: { id, location, scenePic }, user }) => {
  confirm([id], user.username, { location, scenePic })
  return null
})

on('GET /dc/hiddenCheckStatistics/queryPageList', (call) => {
  // A task counts if its period overlaps the asked span, even by one day. Without an endDate no
  // start is small enough, so nothing is counted; without a startDate the span is open backwards.
  const { startDate = '', endDate = '', orgId = '', period, keyWord = '', notInValidDate } = call.query
  const counted = tasks.rows.filter(
    (task) =>
      task.startDate.slice(0, 10) <= endDate &&
      task.endDate >= startDate &&
      (!period || task.period === period) &&
      // what can still be done in time need not count against anybody
      !(notInValidDate === 'true' && isCurrent(task)),
  )
  const rates = departs
    .filter(({ orgCode, departName }) => orgCode.startsWith(departOf(orgId)) && departName.includes(keyWord))
    .flatMap(({ orgCode, departName: unit }) => {
      // Codes are matched by prefix, so a task counts for its own unit and again for each listed
      // unit above it. The rows must not be added up to a total.
      const all = counted.filter((task) => postOf(task).orgCode.startsWith(orgCode))
      // A unit without tasks gives no row, which also keeps the division below from dividing by
      // zero.
      if (!all.length) return []
      const completedAmount = all.filter(isChecked).length
      // Two of three tasks done gives 66.7%.
      const screeningRate = `${((completedAmount / all.length) * 100).toFixed(1)}%`
      return [{ startDate, endDate, unit, taskTotal: all.length, completedAmount, screeningRate }]
    })
  // Only the rows of the page are answered, without the total.
  return cut(rates, call).records
})
