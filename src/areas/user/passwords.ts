import type { Validation } from '@/kit/form/useForm'

/** 8 to 16 ASCII characters except space, "\" and "|": at least a letter, a digit and one that is neither. */
export const isGoodPassword = (text: string) => /^(?=.*[a-z])(?=.*\d)(?=.*[^a-z\d])[!-[\]-{}~]{8,16}$/i.test(text)

export const RULE_HINT = '8-16位由数字、大小写字母和特殊字符组成'
export const RULE_BROKEN = '密码由8-16位数字、大小写字母和特殊字符组成'

export interface PasswordChange {
  oldpassword: string
  password: string
  confirmpassword: string
}

export const changeValidations: Validation<PasswordChange>[] = [
  ['oldpassword', '请输入原密码'],
  ['password', '请输入新密码'],
  ['confirmpassword', '请输入确认密码'],
  [({ password }) => isGoodPassword(password), RULE_BROKEN, 'password'],
  [({ password, confirmpassword }) => password === confirmpassword, '两次密码不一致', 'confirmpassword'],
]
