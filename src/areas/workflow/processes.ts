import type { Tone } from '@/kit/types'
import { store } from '@/platform/store'
import type { Envelope } from '@/service/api'
import { http } from '@/service/http'
import type { ProcessStartRequest } from './records'

/** The states of an approval by `bpmStatus`: 待提交, 审批中, 已完成, 已作废. */
export const approvalTones: Record<string, Tone> = { 1: 'act', 2: 'due', 3: 'done', 4: 'danger' }

/** What the lists know of a record's process. */
export interface Started {
  id: string
  createBy?: string
  /** 1 待提交, 2 审批中, 3 已完成, 4 已作废; as a text or a number. */
  bpmStatus?: string | number
  flowId?: string
}

/** How records of a kind are put into their process. */
export interface ProcessType<T> {
  /** The flow and its forms; a function where they depend on the record. */
  start: Omit<ProcessStartRequest, 'id'> | ((row: T) => Omit<ProcessStartRequest, 'id'>)
  /** The table where the record keeps its new process, or what else follows a start. */
  link: string | ((process: string, row: T) => Promise<Envelope>)
}

/** Processes that started but never got tied to their record, by its id. */
const LOOSE = 'looseProcesses'
const loose = () => store.get<Record<string, string>>(LOOSE) ?? {}
const keep = (id: string, process: string) => store.set(LOOSE, { ...loose(), [id]: process })
export function forgetLoose(id: string) {
  const { [id]: _, ...others } = loose()
  store.set(LOOSE, others)
}

/** Whether a record's process has started and waits to be tied to it. */
export const isLoose = ({ id }: { id: string }) => id in loose()

/**
 * Starts a record's process and ties the two together. Where the second step fails, the process is remembered: the next
 * start ties that one, and does not make another.
 */
export async function startProcess<T extends { id: string }>(
  { start, link }: ProcessType<T>,
  row: T,
): Promise<Envelope> {
  const before = loose()[row.id]
  let process = before
  if (!process) {
    const request = typeof start === 'function' ? start(row) : start
    const started = await http.post('/act/process/extActProcess/startMutilProcess', { ...request, id: row.id })
    if (!started.success) return started
    process = started.result
    keep(row.id, process)
  }
  const linking =
    typeof link === 'string'
      ? http.get('/activity/updateProcInsId', { tableName: link, mainId: row.id, procInsId: process })
      : link(process, row)
  const linked = await linking.catch(() => undefined)
  // a process that is refused a second time is none to hold on to
  if (linked?.success || (linked && before)) forgetLoose(row.id)
  if (linked?.success) return linked
  const message = `流程已发起，但未能关联到单据，请再次点击“发起流程”。${linked?.message ?? ''}`
  return { success: false, message, code: 500, result: null }
}
