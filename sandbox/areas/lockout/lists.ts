/*
 * Answers the read requests for lock-out records, trial runs, maintenance orders and logs, and
 * counts the records behind the hub's and the board's numbers. A counter is worked out by running
 * its query against the same stores that the list requests page through, so number and list share
 * one way of filtering. No count is kept: it reflects the rows as they stand when it is asked for.
 */
import type { BoardCounter, Mark } from '@/areas/lockout/records'
import { split } from '@/kit/texts'
import { Call, on } from '../../core/answers'
import { cut } from '../../core/records'
import { refuse } from '../../core/refusal'
import { crewLog, lockouts, operationLog, orders, runs, userLog, type Lockout, type Run } from './store'

/**
 * What each counter counts, as the query of its list. The hub's lists of one kind hide the records whose half is done,
 * so its badges leave those out too.
 */
const filters: Record<BoardCounter, [query: string, doneHalf?: Mark]> = {
  lockAllowConfirm: ['recordStatus=2'],
  lockPointLock: ['recordStatus=3'],
  electricEnergyLock: ['recordStatus=3&energyLock_in=2,3', 'lockingPointLockedElectrician'],
  mechanicalEnergyLock: ['recordStatus=3&energyLock_in=1,3', 'lockingPointLockedOperator'],
  lockedConfirm: ['recordStatus=4'],
  tagApprove: ['recordStatus=5'],
  unlockStart: ['recordStatus=6'],
  unlockAllowConfirm: ['recordStatus=7'],
  lockPointUnlock: ['recordStatus=8'],
  electricEnergyUnlock: ['recordStatus=8&energyLock_in=2,3', 'lockingPointUnlockElectrician'],
  mechanicalEnergyUnlock: ['recordStatus=8&energyLock_in=1,3', 'lockingPointUnlockOperator'],
  returnTagSubmit: ['recordStatus=9'],
  returnTagApprove: ['recordStatus=10'],
  completed: ['recordStatus=11'],
  abnormalStatus: ['recordStatus=12'],
  testRunApply: ['recordStatus=6&isTestRun=0'],
  testRunStart: ['testRunStatus=2'],
  testRunConfirm: ['testRunStatus=3'],
  testRunUnlock: ['testRunStatus=4'],
  testRunElectricEnergyUnlock: ['testRunStatus=4&energyLock_in=2,3'],
  testRunMechanicalEnergyUnlock: ['testRunStatus=4&energyLock_in=1,3'],
  testRunFinish: ['testRunStatus=5'],
  testRunLock: ['testRunStatus=6'],
  testRunElectricEnergyLock: ['testRunStatus=6&energyLock_in=2,3'],
  testRunMechanicalEnergyLock: ['testRunStatus=6&energyLock_in=1,3'],
  testRunDone: ['testRunStatus=7'],
  testRunAbnormal: ['testRunStatus=8'],
}

function counters(call: Call, { hidesDone }: { hidesDone: boolean }) {
  const counted = Object.entries(filters).map(([counter, [filter, doneHalf]]) => {
    // The counter's own keys are spread last and win over the caller's, while the rest, such as
    // operationDesk, still goes along with the query.
    const query = { ...call.query, ...Object.fromEntries(new URLSearchParams(filter)) }
    const asked = new Call('GET', call.path, '', query, undefined, undefined, call.token)
    // The query decides the store, not the counter's name: testRunStart asks for testRunStatus=2
    // and looks through the runs, while testRunApply asks for recordStatus=6 and looks through the
    // lock-outs.
    const found: Partial<Lockout & Run>[] = (filter.startsWith('testRun') ? runs : lockouts).find(asked)
    // With hidesDone, a record in status 8 with energyLock 3 whose
    // lockingPointUnlockElectricianUser is filled drops out of electricEnergyUnlock but stays in
    // mechanicalEnergyUnlock until the operator's half is done too.
    return [counter, found.filter((row) => !(hidesDone && doneHalf && row[`${doneHalf}User`])).length]
  })
  return Object.fromEntries(counted) as Record<BoardCounter, number>
}

/**
 * currentHandler can name several users at once, and the record waits for any of them.
 */
const waitsFor = (call: Call) => (record: Lockout) => split(record.currentHandler).includes(call.user.username)

// myTasks uses the same predicate as listMyTasks, so that the badge and the list cannot drift
// apart.
on('GET /el/energyLock/statusStatistics', (call) => ({
  ...counters(call, { hidesDone: true }),
  myTasks: lockouts.find(call, waitsFor(call)).length,
}))
on('GET /el/energyLock/dashboardStatistics', (call) => counters(call, { hidesDone: false }))

on('GET /el/energyLock/queryById', ({ query }) => lockouts.show(lockouts.need(query.id ?? '')))
// These paths share one answer; what sets their lists apart is the query that the caller sends.
for (const list of ['queryList', 'listItem', 'listApplyTestRun', 'dataBoardList'] as const) {
  on(`GET /el/energyLock/${list}`, (call) => lockouts.page(call))
}
on('GET /el/energyLock/listMyTasks', (call) => lockouts.page(call, waitsFor(call)))
on('GET /el/energyLock/listMyCreatedTasks', (call) =>
  lockouts.page(call, ({ createBy }) => createBy === call.user.username),
)

on('GET /el/energyLockTestRun/queryById', ({ query }) => runs.show(runs.need(query.id ?? '')))
on('GET /el/energyLockTestRun/queryList', (call) => runs.page(call))
on('GET /el/energyLockTestRun/dataBoardList', (call) => runs.page(call))

on('GET /el/maintenanceOrder/list', (call) => orders.page(call))
on('GET /el/maintenanceOrder/queryByOrderNo', ({ query }) =>
  orders.show(orders.rows.find(({ orderNo }) => orderNo === query.orderNo) ?? refuse('检修工单不存在')),
)

// the logs read from the first step to the last
on('GET /el/lockUserRecord/list', (call) => cut(userLog.list(call).reverse(), call))
// Reversed before it is cut, as turning the rows afterwards would only reorder them within one
// page.
on('GET /el/energyLockOperation/list', (call) => cut(operationLog.list(call).reverse(), call))
on('GET /el/personChangeRecord/list', (call) => cut(crewLog.list(call).reverse(), call))
