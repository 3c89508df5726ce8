import { useLoaded, useLoadedAfter, MISSING, type Loaded } from '@/kit/record/useLoaded'
import { join } from '@/kit/texts'
import { failureText, failureWith, http, resultOf } from '@/service/http'
import { asAnswer, readWhole } from '@/service/paging'
import { me } from '@/service/session'
import { lockPointTypeCode, testRunStatusCode } from './codes'
import type { Member } from './crew'
import type { LockoutRecord, LockPoint, RecordOrRun, TrialRunRecord } from './records'
import { isInTrial, kinds, type KindName } from './states'

/** All that a rule depends on, read in one go. If any part of it fails, there is no situation. */
export interface Situation {
  user: Member
  record: RecordOrRun
  run?: RecordOrRun
  /** The record's trial runs that have not ended. They are only read while it is in one, or for the page of one. */
  openRuns?: TrialRunRecord[]
  points: LockPoint[]
  /** Why the points or the open runs are missing. Only an overview goes on without them. */
  failure?: string
}

/** What a page is about. Only ids come from its address: desk and equipment are the record's own. */
export interface Scope {
  id: string
  /** The trial run, on the pages of one. */
  runId?: string
  /** The desk's people of this type take the place of the stored handlers, if the desk has any. */
  operatorType?: string
  readPoints: (record: LockoutRecord) => Promise<LockPoint[]>
  /** Nothing is done from here, so what has come is shown without the rest. */
  isOverview?: boolean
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

const ended = new Set<string>([testRunStatusCode.已完结, testRunStatusCode.异常状态])

/**
 * The trial runs of a record that have not ended. An application that has arrived twice makes two. A back end may not
 * know the list's filters, so they are applied here too.
 */
async function readOpenRuns(mainId: string): Promise<TrialRunRecord[]> {
  const runs = await readWhole((paging) =>
    http.get('/el/energyLockTestRun/queryList', { mainId, testRunStatus_in: '2,3,4,5,6', ...paging }),
  )
  return runs.filter((run) => String(run.mainId) === mainId && !ended.has(String(run.testRunStatus)))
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

/** What has to be asked with the record's own values. */
async function readRest({ id, runId, operatorType, readPoints, isOverview }: Scope, record: LockoutRecord) {
  let failure: string | undefined
  const orNone = <T>(reading: Promise<T[]>) =>
    reading.catch((cause: unknown): T[] => {
      if (!isOverview) throw cause
      failure = failureText(cause, '网络错误,请稍后重试')
      return []
    })
  const [points, openRuns, handlers] = await Promise.all([
    orNone(readPoints(record)),
    runId || isInTrial(record) ? orNone(readOpenRuns(id)) : [],
    readHandlers(record, operatorType),
  ])
  return { points, openRuns, failure, handlers }
}

/** All of a record that `readRest` depends on. */
const valuesOf = ({
  equipmentCode,
  operationDesk,
  isTestRun,
  mechanicalEnergyIds,
  electricalEnergyIds,
}: LockoutRecord) => JSON.stringify([equipmentCode, operationDesk, isTestRun, mechanicalEnergyIds, electricalEnergyIds])

/** Starts a request whose failure counts only where its answer is used. */
function ahead<T>(reading: Promise<T>) {
  reading.catch(() => undefined)
  return reading
}

/**
 * `before` is the record as it was last read. Its values have hardly ever changed since, so all is asked side by side;
 * if they have, what depends on them is asked again.
 */
export async function readSituation(scope: Scope, before?: LockoutRecord): Promise<Situation | null> {
  const { id, runId } = scope
  if (!id || runId === '') return null
  const reading = ahead(resultOf(http.get('/el/energyLock/queryById', { id })))
  const readingRun = runId && ahead(readRun(runId, id))
  const guessed = before && ahead(readRest(scope, before))
  const record = await reading
  if (!record) return null
  const isSame = before && valuesOf(before) === valuesOf(record)
  const [run, { handlers, ...rest }] = await Promise.all([readingRun, isSame ? guessed! : readRest(scope, record)])
  const { username = '', realname = '' } = me() ?? {}
  return {
    user: { username, realname },
    record: { ...record, ...handlers },
    run: run ? { ...run, ...handlers } : undefined,
    ...rest,
  }
}

export function useSituation(scope: Scope) {
  let before: LockoutRecord | undefined
  async function read() {
    const now = await readSituation(scope, before)
    before = now?.record
    return now
  }
  return useLoaded(() => asAnswer(read()), { reload: 'show' })
}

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
