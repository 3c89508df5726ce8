/*
 * Checks that the numbers shown on the hub and the data board agree with the lists behind them. It
 * asks for the counters and then for the rows with the same query and desk, so a filter changed on
 * one side only shows up as a difference in length.
 */
import { expect, test } from 'vitest'
import { boards } from '@/areas/lockout/hub/dataBoardTiles'
import { hubSections } from '@/areas/lockout/hub/tiles'
import { lists, type LockoutList } from '@/areas/lockout/lists/lists'
import { ask } from '../../ask'
import { lockouts } from './store'

const rowsOf = async (path: string, query: object) =>
  (await ask('1002', `GET ${path}`, { ...query, pageSize: '100' })).records

// a record whose electrical half is done stays on the board, and leaves the hub's list of that kind
lockouts.rows.find(({ recordStatus }) => recordStatus === '8')!.lockingPointUnlockElectricianUser = '吴敏'

test.for(['', '2号高炉', '转炉炉前'])('each counter is the length of its list at desk "%s"', async (operationDesk) => {
  const board = await ask('1002', 'GET /el/energyLock/dashboardStatistics', { operationDesk })
  for (const { counter, path, query } of [...boards.挂牌.tiles, ...boards.试机.tiles]) {
    expect(await rowsOf(path, { ...query, operationDesk }), counter).toHaveLength(board[counter])
    // Without a desk every board counter needs a seeded row, or two zeros would agree and prove
    // nothing.
    if (!operationDesk) expect(board[counter], `a seed for ${counter}`).toBeGreaterThan(0)
  }

  const counts = await ask('1002', 'GET /el/energyLock/statusStatistics', { operationDesk })
  const tiles = hubSections(counts, { electric: true, mechanical: true }).flatMap(([, section]) => section)
  for (const { title, open, count, hint } of tiles) {
    const list = (lists as Record<string, LockoutList>)[String(open)]
    if (!list || !(hint || open === 'myTasks')) continue
    // A record can come back from more than one view, so ids are gathered in a set and it counts
    // once.
    const shown = new Set()
    for (const { path, query, only = () => true } of list.views) {
      for (const row of await rowsOf(path, { ...query, operationDesk })) if (only(row)) shown.add(row.id)
    }
    expect(shown.size, title).toBe(count)
  }
})
