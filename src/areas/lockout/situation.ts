import { useLoaded, useLoadedAfter, MISSING, type Loaded } from '@/kit/record/useLoaded'
import { join } from '@/kit/texts'
import { failureWith, http, resultOf } from '@/service/http'
import { asAnswer, readWhole } from '@/service/paging'
import { me } from '@/service/session'
import { lockPointTypeCode } from './codes'
import type { Member } from './crew'
import type { LockoutRecord, LockPoint, RecordOrRun, TrialRunRecord } from './records'
import { kinds, type KindName } from './states'

/** All that a rule depends on, read in one go. If any part of it fails, there is no situation. */
export interface Situation {
  user: Member
  record: RecordOrRun
  run?: RecordOrRun
  /** The record has a later trial run, which is still open. */
  hasLaterRun?: boolean
  points: LockPoint[]
}

/** What a page is about. Only ids come from its address: desk and equipment are the record's own. */
export interface Scope {
  id: string
  /** The trial run, on the pages of one. */
  runId?: string
  /** The desk's people of this type take the place of the stored handlers, if the desk has any. */
  operatorType?: string
  readPoints: (record: LockoutRecord) => Promise<LockPoint[]>
}

/** A record's points, of one kind or of both. */
export async function readPoints(record: LockoutRecord, kind?: KindName): Promise<LockPoint[]> {
  const query = { id: record.id, equipmentCode: record.equipmentCode, energyType: kind && lockPointTypeCode[kind] }
  const points = await resultOf(http.get('/el/energyLockDtl/listByEquipmentAndEnergyIds', query))
  if (Array.isArray(points)) return points
  // taken for an empty list, a null would let the unlocking end with padlocks still on the machine
  if (kind && record[kinds[kind].chosenIds]) throw failureWith('获取能量点失败')
  return []
}

/** The same for the lock pages, which ask only once points of their kind have been chosen. */
export const readChosenPoints = async (record: LockoutRecord, kind: KindName) =>
  record[kinds[kind].chosenIds] ? readPoints(record, kind) : []

export async function readRun(runId: string, recordId: string): Promise<TrialRunRecord> {
  const run = await resultOf(http.get('/el/energyLockTestRun/queryById', { id: runId }))
  if (!run) throw failureWith(MISSING)
  if (String(run.mainId) !== recordId) throw failureWith('该试机记录不属于此工单')
  return run
}

/** The trial runs of a record that have not ended. An application that has arrived twice makes two. */
export async function readOpenRuns(mainId: string): Promise<TrialRunRecord[]> {
  const runs = await readWhole((paging) =>
    http.get('/el/energyLockTestRun/queryList', { mainId, testRunStatus_in: '2,3,4,5,6', ...paging }),
  )
  return runs.filter((run) => String(run.mainId) === mainId)
}

async function readHandlers({ operationDesk }: LockoutRecord, operatorType?: string) {
  // without a desk the back end would answer the people of every desk
  if (!operatorType || !operationDesk) return undefined
  const staff = await readWhole((paging) =>
    http.get('/el/devicePlaqueRelation/list', { operationDesk, operatorType, ...paging }),
  )
  if (!staff.length) return undefined
  return {
    currentHandler: join(staff.map(({ operator }) => operator?.trim())),
    currentHandlerName: join(staff.map(({ operatorName }) => operatorName?.trim())),
  }
}

export async function readSituation(scope: Scope): Promise<Situation | null> {
  const { id, runId, operatorType } = scope
  const record = id && runId !== '' ? await resultOf(http.get('/el/energyLock/queryById', { id })) : null
  if (!record) return null
  const [run, openRuns, points, handlers] = await Promise.all([
    runId ? readRun(runId, id) : undefined,
    runId ? readOpenRuns(id) : [],
    scope.readPoints(record),
    readHandlers(record, operatorType),
  ])
  const { username = '', realname = '' } = me() ?? {}
  return {
    user: { username, realname },
    record: { ...record, ...handlers },
    run: run && { ...run, ...handlers },
    hasLaterRun: openRuns.some((one) => one.id !== runId && (one.createTime ?? '') > (run?.createTime ?? '')),
    points,
  }
}

export const useSituation = (scope: Scope) => useLoaded(() => asAnswer(readSituation(scope)), { reload: 'show' })

/** The record's maintenance order. No rule depends on it, so its failure costs only its tab. */
export const useOrder = (situation: Loaded<Situation>) =>
  useLoadedAfter(
    situation,
    ({ record: { telMaintenanceTaskId: orderNo } }) =>
      orderNo && http.get('/el/maintenanceOrder/queryByOrderNo', { orderNo }),
  )

/** The trial run laid over its record. */
export const mergeDetailData = ({ record, run }: Pick<Situation, 'record' | 'run'>): RecordOrRun => ({
  ...record,
  ...run,
})
