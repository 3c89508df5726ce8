import type { Validation } from '@/kit/form/useForm'
import type { PickedUser } from '@/kit/pickers/people'
import { split } from '@/kit/texts'
import type { QualityCheckItem, RectificationRecord } from './records'

/** Where the pickers remember who was made responsible. */
export const RECENT = 'historyUserForQuality'

/** What the form of a rectification plan holds. */
export interface Plan {
  type: string
  problemDescription: string
  measure: string
  scenePicUrl: string
  rectifyPersonList: PickedUser[]
}

/** What a plan comes of: an item that did not conform, a record that was sent back, or neither. */
export interface Source {
  item?: QualityCheckItem
  record?: RectificationRecord
}

/** The form as it begins: blank, or with what a returned record says. */
export function planOf(record?: RectificationRecord): Plan {
  const names = record?.rectifyUserRealName?.split(',') ?? []
  return {
    type: String(record?.type ?? ''),
    problemDescription: record?.problemDescription ?? '',
    measure: record?.measure ?? '',
    scenePicUrl: record?.scenePicUrl ?? '',
    rectifyPersonList: split(record?.rectifyUserName).map(
      (username, at) => ({ username, realname: names[at] || '无' }) as PickedUser,
    ),
  }
}

export const planValidations: Validation<Plan>[] = [
  ['problemDescription', '请输入问题描述'],
  ['measure', '请输入整改措施'],
  ['scenePicUrl', '请上传现场照片'],
  ['rectifyPersonList', '请选择整改负责人'],
]

/** The record to send. One person answers for it: the first. */
export const toRecord = ({ rectifyPersonList: [first], type, ...fields }: Plan, { item, record }: Source) => ({
  ...(record ?? { checkTaskId: item?.id ?? '', checkType: item?.checkType, checkContent: item?.checkContent }),
  ...fields,
  type: type || record?.type,
  rectifyUserName: first?.username ?? '',
  terminal: 2,
})
