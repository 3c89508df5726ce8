/*
 * Checks how a stored person becomes the profile form, and which rows that form shows to each
 * tenant and user type.
 */
import { expect, test } from 'vitest'
import { today } from '@/kit/dates'
import type { Input } from '@/kit/form/useForm'
import { blankProfile, profileOf, profileRows, type ProfileForm } from './profile'

// The empty `joinTime` falls back to today, '2' becomes the number 2, and `phone` is dropped
// because the blank form has no such key.
test('a stored person fills the form, but for the account, whose change would reset the password', () => {
  const form = profileOf({ username: '1004', sex: '2', home: '武汉', joinTime: '', phone: '13800001004' })
  expect(form).toEqual({ ...blankProfile(), username: null, sex: 2, home: '武汉', joinTime: today() })
})

test.each([
  ['3', '1', '工作时间: 单位院校: 工种专业: 分配单位: 教育时间:'],
  ['3', '2', '进厂时间: 施工单位: 工种名称: 业主单位: 教育时间:'],
  ['3', undefined, '工作时间: 工种专业: 分配单位: 教育时间:'],
  ['3,11', '1', ''],
])('tenant %s asks user type %s for: %s', (tenant, userType, labels) => {
  const rows = (profileRows(tenant, userType) as Input<ProfileForm>[][]).flat()
  const shown = rows.filter(([, , { show }]) => show?.(blankProfile()) ?? true).map(([label]) => label.trim())
  // Skips the three account rows and age, home and education. Another tenant has just the account
  // rows, so nothing is left.
  expect(shown.slice(6).join(' ')).toBe(labels)
})
