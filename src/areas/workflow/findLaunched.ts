import { http, resultOf } from '@/service/http'
import type { LaunchedProcess } from './records'

const pageSize = 100

/** The first of the processes that the user has started that passes a test. Throws if the list does not load. */
export async function findLaunched(isWanted: (process: LaunchedProcess) => boolean) {
  for (let pageNo = 1; ; pageNo++) {
    const query = { procDefKey: '', dayNumber: '', procDefName: '', bmpStatus: '0', pageNo, pageSize }
    const listed = await resultOf(http.get('/activity/queryApplyProcessList', query))
    const found = listed?.records?.find(isWanted)
    if (found || pageNo >= (listed?.pages ?? 0)) return found
  }
}

/** The process of a record that is under way. */
export const openProcessOf = async (id: string) =>
  (await findLaunched(({ businessKey, endTime }) => businessKey === id && !endTime))?.processInstanceId

/** Whether a process that the user withdrew or voided has ended that way; undefined if the list cannot tell. */
export async function hasEndedAs(id: string | null | undefined, word: '撤回' | '作废') {
  const process = await findLaunched(({ processInstanceId }) => processInstanceId === id)
  if (process && !process.endTime) return false
  return process?.bmpStatus?.includes(word) || undefined
}
