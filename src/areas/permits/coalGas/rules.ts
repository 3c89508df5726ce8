import { split } from '@/kit/texts'
import { isUnlinked } from '@/areas/workflow/processes'
import { convertKeysToCamelCase } from '../keys'
import { bpmStatusCode } from '../specialWorkCodes'
import type { GasPermit } from './records'

export const hasSheet = ({ gasClean }: Pick<GasPermit, 'gasClean'>) => Number(gasClean) === 1

export const isProcessCompleted = ({ bpmStatus }: Partial<GasPermit>) => Number(bpmStatus) === bpmStatusCode.已完成

/** The only approval of coal-gas work is that of special work: another firm's permit does not belong in it. */
export function mayStart({ id = '', bpmStatus, company }: Partial<GasPermit>): boolean {
  const status = Number(bpmStatus)
  const isOpen = status === bpmStatusCode.待提交 || (status === bpmStatusCode.处理中 && isUnlinked({ id }))
  return isOpen && (!company || company === 'tx')
}

/** The work is approved and has its operators: now the sheet takes what was done and measured. */
export const isGasEdit = (permit: Partial<GasPermit>) =>
  !!permit.id && isProcessCompleted(permit) && !!permit.gasOperator?.trim()

export const isOperator = ({ gasOperator }: Partial<GasPermit>, username = '') => split(gasOperator).includes(username)

/** Where a task's row may hold a field under yet another name. */
const otherNames = {
  guardian: ['guard_person'],
  worker: ['worker_name'],
  belongDepart: ['involveDept', 'involve_dept', 'belongDepart_dictText'],
  relevanceNumber: ['relevanceNumber_dictText'],
}

/** The permit as far as its task knows it. A field counts before its column, unless it is empty. */
export function mapFieldsFromBackend(vars?: object | null): GasPermit {
  const filled = Object.fromEntries(Object.entries(vars ?? {}).filter(([, value]) => value))
  const permit = { ...convertKeysToCamelCase<Record<string, unknown>>(filled), ...filled }
  for (const [field, names] of Object.entries(otherNames))
    permit[field] ||= names.map((name) => filled[name]).find(Boolean)
  return permit as GasPermit
}
