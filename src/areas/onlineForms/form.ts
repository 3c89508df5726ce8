import { computed } from 'vue'
import { usePage } from '@/host/page'
import { tip } from '@/kit/action/tip'
import type { Act } from '@/kit/action/useAct'
import { prefill } from '@/kit/form/changes'
import { useForm } from '@/kit/form/useForm'
import { MISSING, useLoaded } from '@/kit/record/useLoaded'
import { refusal, type Envelope } from '@/service/api'
import { http } from '@/service/http'
import type { TaskFormContext } from '@/areas/workflow/records'
import type { OnlineRecord } from './records'
import { blankRecord, parseForm, type ParsedForm } from './schema'
import { displayedRecord, storedRecord, toInputs, toRows } from './fields'

interface FormRequest {
  /** The name of the form's table. */
  table: string
  /** The stored record; a new one where absent. */
  dataId?: string
  /** The task's node, which may show other fields than the form elsewhere. */
  taskId?: string
}

/** The record of a task. Its node may show it in the form of another table. */
export const ofTask = ({ tableName, extendUrlParams, dataId, taskDefKey }: TaskFormContext): FormRequest => ({
  table: extendUrlParams?.view || tableName,
  dataId,
  taskId: taskDefKey,
})

export interface LoadedForm extends ParsedForm {
  record: OnlineRecord
}

/** Fetches a form with the record that it shows. */
async function loadForm({ table, dataId, taskId = '' }: FormRequest): Promise<Envelope<LoadedForm>> {
  if (!table) return refusal('未指定表单')
  const schema = await http.get(`/online/cgform/api/getFormItemBytbname/${encodeURIComponent(table)}`, { taskId })
  if (!schema.success) return refusal(schema.message)
  const form = parseForm(schema.result)
  if (!form) return refusal('表单配置有误，请联系管理员')
  if (!dataId) return { ...schema, result: { ...form, record: blankRecord(form.properties) } }
  // some nodes keep the id as JSON text
  const id = encodeURIComponent(dataId.replace(/"/g, ''))
  const stored = await http.get(`/online/cgform/api/form/${form.code}/${id}`)
  if (!stored.success) return refusal(stored.message)
  if (!stored.result) return refusal(MISSING)
  return { ...stored, result: { ...form, record: storedRecord(form.properties, stored.result) } }
}

/** A stored record to read: its rows, and what stands in them. */
export const useOnlineRecord = (request: FormRequest) =>
  useLoaded(async () => {
    const answer = await loadForm(request)
    if (!answer.success) return { ...answer, result: undefined as never }
    const { properties, record } = answer.result
    return { ...answer, result: { rows: toRows(properties), of: await displayedRecord(properties, record) } }
  })

interface OnlineFormOptions extends Pick<Act<OnlineRecord>, 'doneText' | 'recheck'> {
  /** Gets the record's id. */
  saved?: (id: string) => unknown
}

/** An online form to fill in: a new record, or a stored one. */
export function useOnlineForm(request: FormRequest, { doneText = '', recheck, saved }: OnlineFormOptions) {
  const page = usePage()
  const loaded = useLoaded(() => loadForm(request), {
    onLoaded: ({ record }) => request.dataId || prefill(form.data, record),
  })
  const form = useForm<OnlineRecord, string | null>({
    start: () => ({}),
    from: loaded,
    fill: request.dataId ? ({ record }: LoadedForm) => record : undefined,
    send: (record) => {
      const path = `/online/cgform/api/form/${loaded.data!.code}` as const
      return request.dataId || record.id ? http.put(path, record) : http.post(path, { ...record, bpm_status: '1' })
    },
    doneText,
    recheck,
    next(id, record) {
      // where its start fails, the next submit changes this record and makes no second
      record.id ||= id
      // nobody can be asked any more whether to start it
      if (saved && !page.isOpen) void tip.tell('申请已存入审批草稿，流程尚未提交。')
    },
    leave: saved && ((_, record) => saved(record.id!)),
    wait: 0,
  })
  return { loaded, form, rows: computed(() => toInputs(loaded.data?.properties ?? [])) }
}
