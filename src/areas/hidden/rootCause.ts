import type { RootCause } from './records'

/** The causes and measures that tenant 11 writes to a hidden trouble: each with its label and what is asked for. */
export const causes: [field: keyof RootCause, label: string, hint: string][] = [
  ['troubleReason', '隐患直接原因分析：', '请输入隐患直接原因'],
  ['troubleReason2', '隐患根本原因分析：', '请输入根本原因'],
  ['ycOperation', '隐患纠正措施：', '请输入纠正措施'],
  ['ycOperation2', '隐患预防措施：', '请输入预防措施'],
]

/** Whether somebody belongs to a tenant. The server sends tenants as text, as a number or as a list of either. */
export function isOfTenant(tenant: string, ids: unknown): boolean {
  const all = Array.isArray(ids)
    ? ids
    : String(ids ?? '')
        .replace(/[[\]]/g, '')
        .split(',')
  return all.some((id) => String(id).trim() === tenant)
}
