/*
 * Checks what `readSituation` and `readPoints` make of answers, refusals and nulls from a faked
 * `http.get`. Each test passes to `answering` only the answers it is about. Most of the rules
 * concern failure: a part that could not be read must not look like an empty one.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { http, type Query } from '@/service/http'
import type { LockoutRecord } from './records'
import { readPoints, readSituation } from './situation'

/**
 * The handler 'stored' shows in a result whether the record's own value was kept or the desk's
 * people replaced it.
 */
const record = { id: '1', operationDesk: '2号高炉', equipmentCode: '2001', currentHandler: 'stored' }

/** A back end that answers by the last word but one of an address. Undefined is a refusal. */
function answering(answers: Record<string, (query: Query) => unknown>) {
  // By default the record is found and has no points. A resource that is not listed here, such as
  // trial runs or desk people, is refused.
  const all: typeof answers = { energyLock: () => record, energyLockDtl: () => null, ...answers }
  return vi.spyOn(http, 'get').mockImplementation((async (path: string, query: Query) => {
    // '/el/energyLock/queryById' splits into '', 'el', 'energyLock' and 'queryById', so index 2 is
    // the resource.
    const result = all[path.split('/')[2]!]?.(query)
    return { success: result !== undefined, message: '服务器繁忙', result }
  }) as never)
}

afterEach(() => void vi.restoreAllMocks())

/**
 * `operatorType` makes `readSituation` ask for the desk's people. Tests that leave it out never
 * send that request, so its refusal cannot disturb them.
 */
const scope = { id: '1', operatorType: '2', readPoints }

test("the handlers are all of the record's desk, however small the server's pages are", async () => {
  const get = answering({
    // One person on each of 3 pages: all pages must be fetched, and the spaces around the names
    // trimmed, to get 'op1,op2,op3'.
    devicePlaqueRelation: ({ pageNo }) => ({ pages: 3, records: [{ operator: ` op${pageNo} ` }] }),
  })
  expect(await readSituation(scope)).toMatchObject({ record: { currentHandler: 'op1,op2,op3' }, points: [] })
  expect(get).toHaveBeenLastCalledWith(expect.anything(), expect.objectContaining({ operationDesk: '2号高炉' }))
})

test('the stored handlers stand for a desk without people, but not for one that could not be read', async () => {
  answering({ devicePlaqueRelation: () => ({ pages: 0, records: null }) })
  expect((await readSituation(scope))?.record.currentHandler).toBe('stored')
  answering({})
  await expect(readSituation(scope)).rejects.toThrow('服务器繁忙')
})

test('points that could not be read are not an empty list', async () => {
  answering({ energyLockDtl: () => undefined })
  await expect(readSituation({ id: '1', readPoints })).rejects.toThrow('服务器繁忙')
})

test('null means no points only for a kind of which the record has chosen none', async () => {
  answering({})
  // Electrical points are chosen and mechanical ones are not, so the same null answer is an error
  // for 电能 and an empty list for 机械能.
  const chosen = { ...record, electricalEnergyIds: 'E1,E2' } as LockoutRecord
  await expect(readPoints(chosen, '电能')).rejects.toThrow('获取能量点失败')
  expect(await readPoints(chosen, '机械能')).toEqual([])
})

test('what the record names is asked for beside it, and again if the record names something else by now', async () => {
  const get = answering({})
  const asked = () =>
    get.mock.calls.map(([path, query]) => [path.split('/').at(-1), query?.equipmentCode].join(' ').trim())
  const points = 'listByEquipmentAndEnergyIds'
  const reading = readSituation({ id: '1', readPoints }, record)
  // Looked at before the reading is awaited: both requests are already out, the points with the
  // code of the earlier record.
  expect(asked()).toEqual(['queryById', `${points} 2001`])
  await reading
  expect(asked()).toHaveLength(2)
  get.mockClear()
  await readSituation({ id: '1', readPoints }, { ...record, equipmentCode: '2002' })
  // The earlier record said 2002 and the fresh one says 2001, so the first answer is dropped and
  // the points are asked for again.
  expect(asked()).toEqual(['queryById', `${points} 2002`, `${points} 2001`])
})

test('trial runs that have ended are not open, whatever the back end makes of the filter', async () => {
  // The 8 is a number on purpose: statuses are compared as strings. 7 and 8 have ended, which
  // leaves '5'.
  const runs = ['7', '5', 8].map((testRunStatus, id) => ({ id, mainId: '1', testRunStatus }))
  answering({ energyLock: () => ({ ...record, isTestRun: 1 }), energyLockTestRun: () => ({ records: runs }) })
  expect(await readSituation({ id: '1', readPoints })).toMatchObject({ openRuns: [{ testRunStatus: '5' }] })
})

test('an overview shows what has come', async () => {
  // `isTestRun` has the open runs asked for, and that request is refused. The overview keeps its
  // point and tells the failure; the same reading without `isOverview` rejects.
  answering({ energyLock: () => ({ ...record, isTestRun: '1' }), energyLockDtl: () => [{ id: 'p' }] })
  const overview = { id: '1', readPoints, isOverview: true }
  expect(await readSituation(overview)).toMatchObject({ points: [{ id: 'p' }], openRuns: [], failure: '服务器繁忙' })
  await expect(readSituation({ id: '1', readPoints })).rejects.toThrow('服务器繁忙')
})

test("an address cannot pair a record with another record's trial run, or with none", async () => {
  // The run belongs to record 2 while the scope names record 1. An empty `runId` gives null before
  // anything is requested.
  answering({ energyLockTestRun: () => ({ id: '7', mainId: '2', testRunStatus: '4' }) })
  await expect(readSituation({ id: '1', runId: '7', readPoints })).rejects.toThrow('不属于')
  expect(await readSituation({ id: '1', runId: '', readPoints })).toBeNull()
})
