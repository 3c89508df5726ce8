import type { Certificate } from '@/areas/persons/records'
import { certificateState } from '@/areas/persons/states'
import type { Validation } from '@/kit/form/useForm'
import type { Option, Row } from '@/kit/types'
import { sameCode } from '@/kit/texts'
import type { CertTypeNode } from './records'

/** In the order in which the server's tree has them. */
export const categories: Option[] = [
  ['1', '特种作业'],
  ['2', '特种设备作业'],
  ['3', '安全管理'],
  ['4', '其他'],
]

/** What a stored certificate is called: only the first two categories have a name of their own there. */
export const categoryName = (type?: string) =>
  categories.slice(0, 2).find(([one]) => sameCode(one, type))?.[1] ?? '其他'

/** What a stored certificate is for. */
export const filedKindRows: Row<Certificate>[] = [
  ['证件类型:', 'type', categoryName],
  ['作业种类:', 'workType'],
  ['作业项目:', 'workItem'],
]

/** Those for special equipment have a second number. */
export const isForEquipment = ({ type }: { type?: string }) => sameCode(type, 2)

/** What the holder enters. */
export type EnteredCertificate = Omit<Certificate, 'id' | 'status'>

type Kind = Pick<Certificate, 'type' | 'workType' | 'workItem'>

const branchOf = (tree: CertTypeNode[], { type }: Pick<Kind, 'type'>) => tree[Number(type) - 1]?.child ?? []
const names = (nodes?: CertTypeNode[] | null) => (nodes ?? []).map(({ typeName }) => typeName)

export const workTypes = (tree: CertTypeNode[], kind: Pick<Kind, 'type'>) => names(branchOf(tree, kind))
export const workItems = (tree: CertTypeNode[], kind: Omit<Kind, 'workItem'>) =>
  names(branchOf(tree, kind).find(({ typeName }) => typeName === kind.workType)?.child)

/** What is selected before the user chooses: the first work type and its first item, '' where there is none. */
export function defaultKind(tree: CertTypeNode[], type: string, workType = workTypes(tree, { type })[0] ?? ''): Kind {
  return { type, workType, workItem: workItems(tree, { type, workType })[0] ?? '' }
}

export const newCertificate = (userRealName = ''): EnteredCertificate => ({
  ...defaultKind([], '1'),
  userRealName,
  idNumber: '',
  licenseDate: '',
  expirationDate: '',
  firstDate: '',
  reviewDate: '',
  frontPic: '',
  backPic: '',
})

/** The form of a renewal: its next review is entered anew. The server also gets the names of category and state. */
export function renewalOf(stored: Certificate & { statusName?: string | null }) {
  const statusText = certificateState(stored)?.text ?? ''
  return {
    ...stored,
    statusName: stored.statusName ?? statusText,
    typeName: categoryName(stored.type),
    statusText,
    firstDate: stored.firstDate || stored.licenseDate,
    reviewDate: '',
  }
}

export const renewValidations: Validation<EnteredCertificate>[] = [
  ['frontPic', '请上传证件正面/正页'],
  ['userRealName', '请输入姓名'],
  ['idNumber', '请输入证件编号'],
  ['licenseDate', '请选择有效开始日期'],
  ['expirationDate', '请选择有效截止日期'],
  ['firstDate', '请选择初领日期'],
  ['reviewDate', '请选择下次复审/换证日期'],
]

export const addValidations: Validation<EnteredCertificate>[] = [
  [(form) => !isForEquipment(form) || form.certNumber, '请输入证书编号', 'certNumber'],
  ['type', '请选择证件类型'],
  ['workType', '请选择作业种类'],
  ['workItem', '请选择作业项目'],
  ...renewValidations,
]
