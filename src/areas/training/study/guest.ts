/*
 * Builds the registration for a course from either of two sources, a guest's typed form or a known
 * user's record, and holds the rules for what the guest types. Both builders put the course's id
 * into trainingRecordId as well as courseId.
 */
import { isIdentityCode, isMobile } from '@/kit/form/checks'
import type { Validation } from '@/kit/form/useForm'
import type { User } from '@/service/records'
import type { Registration } from '../records'

/** What a guest types. The phone number becomes the account. */
export type Guest = Pick<Registration, 'username' | 'realname' | 'sex' | 'identifyCode'>

/**
 * Presence is listed before format, so an empty field has its own message ahead of the one for a
 * malformed number.
 */
export const validations: Validation<Guest>[] = [
  ['username', '请输入账号'],
  ['realname', '请输入姓名'],
  ['sex', '请选择性别'],
  ['identifyCode', '请输入身份证号'],
  [({ username }) => isMobile(username), '请输入正确的手机号', 'username'],
  [({ identifyCode }) => isIdentityCode(identifyCode), '请输入正确的身份证号', 'identifyCode'],
]

export const guestRegistration = (guest: Guest, courseId: string): Registration => ({
  ...guest,
  phone: guest.username,
  tenantId: '',
  userTypeDetail: '其他',
  trainingRecordId: courseId,
  courseId,
})

/**
 * Null or undefined optional fields become '', while the account, name and tenants pass as they
 * are.
 */
export const userRegistration = (user: User, courseId: string): Registration => ({
  username: user.username,
  realname: user.realname,
  sex: user.sex ?? '',
  identifyCode: user.identifyCode ?? '',
  phone: user.phone ?? '',
  tenantId: user.relTenantIds,
  userTypeDetail: user.userTypeDetail ?? '',
  trainingRecordId: courseId,
  courseId,
})
