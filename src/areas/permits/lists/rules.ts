import { codes } from '@/kit/record/formats'
import type { Row } from '@/kit/types'
import { isMine } from '@/service/session'
import type { PermitKind, PermitKindName } from '../catalogue'
import type { Permit } from '../records'
import { headingRows } from '../shown'
import { bpmStatusCode } from '../specialWorkCodes'

/** Only its writer changes a permit, and not once it is approved. */
export const isReadOnly = (permit: Permit) => !isMine(permit) || Number(permit.bpmStatus) === bpmStatusCode.已完成

/** Special work can be voided by its writer until the work is done. */
export const isInvalid = (permit: Permit) =>
  permit.company === 'tx' &&
  isMine(permit) &&
  Number(permit.bpmStatus) !== bpmStatusCode.已作废 &&
  Number(permit.constructionStatus) !== 2

const line = { lines: 1 } as const

const overrides: Partial<Record<PermitKindName, { label?: string; rows: Row<Permit>[] }>> = {
  blind: {
    label: '设备名称：',
    rows: [
      ['申请编号：', 'licenseNo', line],
      ['申请单位：', 'applyDepartName', line],
      ['申请人员：', 'applyPerson', line],
      ['作业类型：', 'workType', codes({ 0: '堵盲板', 1: '抽盲板' })],
    ],
  },
  block: {
    label: '断路原因：',
    rows: [
      ['作业票编号：', 'licenseNo', line],
      ['申请单位：', 'applyDepart', line],
      ['作业单位：', 'workUnit', line],
    ],
  },
}

/** A permit's card in the list of its kind. */
export function cardOf(kind: PermitKind): Row<Permit>[] {
  const { label, rows } = overrides[kind.name] ?? {
    rows: [
      ['申请编号：', 'licenseNo', line],
      ['申请单位：', kind.fields.unit, line],
      ['申请人员：', kind.fields.applicant, line],
    ],
  }
  return [...headingRows(kind, label), ...rows]
}
