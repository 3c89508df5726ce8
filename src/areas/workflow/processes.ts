import type { Tone } from '@/kit/types'
import { store } from '@/platform/store'
import type { Envelope } from '@/service/api'
import { failureText, http, HttpFailure, isNoResponse, resultOf } from '@/service/http'
import { isMine } from '@/service/session'
import { findLaunched, openProcessOf } from './findLaunched'
import type { ProcessStartRequest } from './records'

/** The states of an approval by `bpmStatus`: 待提交, 审批中, 已完成, 已作废. */
export const approvalTones: Record<string, Tone> = { 1: 'act', 2: 'due', 3: 'done', 4: 'danger' }

/** What a list has to know of a record to offer its approval. */
export interface ApprovalRow {
  id: string
  createBy?: string | null
  /** 1 待提交, 2 审批中, 3 已完成, 4 已作废; as a text or a number. */
  bpmStatus?: string | number | null
  flowId?: string | null
}

/** Whether the user can take a record out of its approval: "取回流程" in its list. */
export const canWithdraw = (row: ApprovalRow) => row.bpmStatus == 2 && isMine(row)

/** How records of a kind start their process. */
export interface ProcessType<T> {
  /** The flow and its forms; a function where they depend on the record. */
  start: Omit<ProcessStartRequest, 'id'> | ((row: T) => Omit<ProcessStartRequest, 'id'>)
  /** The table where the record keeps its new process, or what else follows a start. */
  link: string | ((process: string, row: T) => Promise<Envelope>)
}

/**
 * Processes that have started but are not linked to their record, by its id. '' stands for a start without an answer,
 * which may have made one.
 */
const UNLINKED_KEY = 'looseProcesses'
const unlinked = () => store.get<Record<string, string>>(UNLINKED_KEY) ?? {}
const keep = (id: string, process: string) => store.set(UNLINKED_KEY, { ...unlinked(), [id]: process })

/** Records that were started since the app opened: a list may still show them as not started. */
const started = new Set<string>()

export function forgetUnlinked(id: string) {
  const { [id]: _, ...others } = unlinked()
  store.set(UNLINKED_KEY, others)
  started.delete(id)
}

/** Whether a record's process has started, or may have, and is not linked to it yet. */
export const isUnlinked = ({ id }: { id: string }) => id in unlinked()

/** How far a start came that did not succeed: no process, perhaps one, or one that is not linked to its record. */
export type StartState = 'unstarted' | 'unknown' | 'unlinked'

const failed = (state: StartState, message: string): Envelope => ({ success: false, message, code: 500, result: state })

const offlineText = '网络错误,请稍后重试'
const UNKNOWN = '网络中断，不能确定流程是否已发起，请恢复网络后再次点击“发起流程”。'
const UNLINKED = '流程已发起，但未能关联到单据，请再次点击“发起流程”。'

/** Whether a process has gone past its first task. */
async function hasMovedOn(processInstanceId: string) {
  const steps = (await resultOf(http.get('/activiti/act/task/processHistoryList', { processInstanceId })))?.records
  return !!steps && steps.length > 1 && steps.some(({ endTime }) => endTime)
}

/** Returns the id of the new process, or why there is none. */
async function begin(request: ProcessStartRequest): Promise<string | Envelope> {
  const { id } = request
  const wasUncertain = isUnlinked(request)
  keep(id, '')
  try {
    const answer = await http.post('/act/process/extActProcess/startMutilProcess', request)
    if (answer.success && answer.result) return answer.result
    if (answer.success) throw new HttpFailure() // it has started, but does not say what
    if (!wasUncertain) forgetUnlinked(id)
    return { ...answer, result: 'unstarted' }
  } catch (failure) {
    if (isNoResponse(failure)) return (await openProcessOf(id)) ?? failed('unstarted', offlineText)
    if (!wasUncertain) forgetUnlinked(id)
    return failed('unstarted', failureText(failure, offlineText))
  }
}

/** `again` says that the link may have been sent before. */
async function linkProcess<T extends { id: string }>(
  { link }: ProcessType<T>,
  row: T,
  process: string,
  again: boolean,
) {
  if (typeof link === 'string')
    return http.get('/activity/updateProcInsId', { tableName: link, mainId: row.id, procInsId: process })
  // such a link ends the first task, and a second one could end the next
  const done: Envelope = { success: true, message: '提交成功', code: 200, result: null }
  if (again && (await hasMovedOn(process))) return done
  return link(process, row).catch(async (failure: unknown) => {
    if (isNoResponse(failure) && (await hasMovedOn(process))) return done
    throw failure
  })
}

async function run<T extends { id: string }>(type: ProcessType<T>, row: T): Promise<Envelope> {
  const { id } = row
  let former: string | undefined = unlinked()[id]
  if (former) {
    const own = await findLaunched(({ processInstanceId }) => processInstanceId === former)
    if (own?.endTime) {
      forgetUnlinked(id)
      return failed('unstarted', '上次发起的流程已经结束，请查看单据状态')
    }
  } else if (isUnlinked(row) || started.has(id)) former = await openProcessOf(id)

  const request = typeof type.start === 'function' ? type.start(row) : type.start
  const process = former || (await begin({ ...request, id }))
  if (typeof process !== 'string') return process
  keep(id, process)
  const linked = await linkProcess(type, row, process, !!former)
  if (!linked.success) return failed('unlinked', UNLINKED + (linked.message ?? ''))
  forgetUnlinked(id)
  started.add(id)
  return linked
}

const underWay = new Map<string, Promise<Envelope>>()

/**
 * Starts a record's process and links the two. However often it is called, and whatever answer is lost, it makes
 * one process: a later call goes on with that one. It never throws; without success its `result` is a `StartState`.
 * An act that calls it needs no resend warning.
 */
export function startProcess<T extends { id: string }>(type: ProcessType<T>, row: T): Promise<Envelope> {
  const { id } = row
  const starting =
    underWay.get(id) ??
    run(type, row)
      .catch(() => (unlinked()[id] ? failed('unlinked', UNLINKED) : failed('unknown', UNKNOWN)))
      .finally(() => underWay.delete(id))
  underWay.set(id, starting)
  return starting
}
