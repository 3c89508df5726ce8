import type { TileIcon } from '@/kit/page/tileIcon'
import type { Query } from '@/service/http'
import { recordStatusCode, testRunStatusCode } from '../codes'
import { withoutRun } from '../lists/lists'
import type { BoardCounter } from '../records'
import { directionText, kinds, pointSteps, recordStates, runStates, type PointStepName, type State } from '../states'

/** A state on the data board: its counter, and the list that shows what it counts. */
export interface BoardTile {
  text: string
  icon: TileIcon
  counter: BoardCounter
  path: '/el/energyLock/dataBoardList' | '/el/energyLockTestRun/dataBoardList'
  query: Query
}

/** The tiles of the two kinds, which follow that of their step. */
const halfCounters: Record<PointStepName, [electrical: BoardCounter, mechanical: BoardCounter]> = {
  锁定点上锁: ['electricEnergyLock', 'mechanicalEnergyLock'],
  锁定点解锁: ['electricEnergyUnlock', 'mechanicalEnergyUnlock'],
  试机解锁: ['testRunElectricEnergyUnlock', 'testRunMechanicalEnergyUnlock'],
  试机上锁: ['testRunElectricEnergyLock', 'testRunMechanicalEnergyLock'],
}

function halvesOf(step: PointStepName, { path, query }: BoardTile): BoardTile[] {
  return (['电能', '机械能'] as const).map((kind, at) => ({
    text: kind + directionText[pointSteps[step].direction],
    icon: kinds[kind].icon,
    counter: halfCounters[step][at]!,
    path,
    query: { ...query, energyLock_in: kinds[kind].energyLocks.join(',') },
  }))
}

function boardOf(path: BoardTile['path'], key: string, codes: Record<string, string>, states: Record<string, State>) {
  const tiles = Object.entries(states).flatMap(([text, { icon, counter }]): BoardTile[] => {
    if (!counter) return []
    // what waits for an application is a record, and no trial run yet
    if (text === '申请试机') return [{ text, icon, counter, path: '/el/energyLock/dataBoardList', query: withoutRun }]
    const tile: BoardTile = { text, icon, counter, path, query: { [key]: codes[text] } }
    return text in pointSteps ? [tile].concat(halvesOf(text as PointStepName, tile)) : [tile]
  })
  return { path, key, tiles }
}

/** The board's two modes: the list of all, the key of its status filter, and its tiles. */
export const boards = {
  挂牌: boardOf('/el/energyLock/dataBoardList', 'recordStatus_in', recordStatusCode, recordStates),
  试机: boardOf('/el/energyLockTestRun/dataBoardList', 'testRunStatus_in', testRunStatusCode, runStates),
}
