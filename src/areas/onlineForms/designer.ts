import type { Envelope } from '@/service/api'
import { http } from '@/service/http'
import { settings } from '@/service/settings'
import type { OnlineRecord } from './records'

/** A designer form may name any address of its own, which then takes a record as an online form does. */
type AnyForm = `/online/cgform/api/crazyForm/${string}`

/** What was entered in the form designer's page, when the user saves. */
export interface DesignerSavePayload {
  json: Record<string, unknown>
  /** An online form that keeps the values as well, and its record. */
  onlineForm?: string
  onlineDataId?: string
  formConfig?: { customRequestURL?: { url?: string }[] }
}

export interface DesignedRecord {
  desformCode: string
  /** The stored record; '' for a new one. */
  dataId: string
}

/** The designer's page for a form. It takes the session's token from its address. */
export function designerAddress({ desformCode, dataId }: DesignedRecord, messageId: string, token: string): string {
  const path = [dataId ? 'edit' : 'add', desformCode, dataId].filter(Boolean).map(encodeURIComponent).join('/')
  return `${settings.apiUrl}/desform/${path}?messageId=${messageId}&token=${token}&innerRequest=false&disableScroll=false`
}

/** Values of an online form are columns: what is more than text or a number goes as its JSON. */
export const toColumns = (json: Record<string, unknown>) =>
  Object.fromEntries(
    Object.entries(json).map(([key, value]) => [key, typeof value === 'object' ? JSON.stringify(value) : value]),
  )

/**
 * Stores what was entered in the designer's page: first in its online form, if it has one, then as the form's own data,
 * and last at the address that the form may name. The first refusal ends it. Returns the data's id.
 */
export async function saveAllData(
  { json, onlineForm, onlineDataId, formConfig }: DesignerSavePayload,
  { desformCode, dataId }: DesignedRecord,
): Promise<Envelope<string>> {
  // whatever the address, a save answers the data's id
  const send = (path: string, body: OnlineRecord) =>
    dataId ? http.put(path as AnyForm, body) : http.post(path as AnyForm, body)
  const body = {
    desformCode,
    desformDataJson: JSON.stringify(json),
    ...(dataId && { id: dataId }),
    ...(onlineForm && { onlineFormCode: onlineForm }),
  }
  if (onlineForm) {
    const copied = await send(`/online/cgform/api/crazyForm/${onlineForm}`, toColumns({ ...json, id: onlineDataId }))
    if (!copied.success) return copied
  }
  const saved = await (dataId
    ? http.put('/desform/data/edit', { ...body, id: dataId })
    : http.post('/desform/data/add', body))
  const url = formConfig?.customRequestURL?.[0]?.url
  return saved.success && url ? send(url, { ...body, dataId: saved.result }) : saved
}
