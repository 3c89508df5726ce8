import { isIdentityCode, isMobile } from '@/kit/form/checks'
import type { Validation } from '@/kit/form/useForm'
import type { OutsourcingPromise } from './records'

/** What somebody from outside fills in before entering the plant. */
export interface EntryForm extends Pick<OutsourcingPromise, 'realName' | 'sex' | 'userName'> {
  identifyCode: string
  /** Always '3': the promise of people from outside. */
  signType: string
  /** The stored signature. */
  file: string
}

export const template = '/group1/korvane/temp/外委人员临时进厂承诺书模板.jpg'

export const newEntry = (): EntryForm => ({
  realName: '',
  sex: '1',
  userName: '',
  identifyCode: '',
  signType: '3',
  file: '',
})

export const validations: Validation<EntryForm>[] = [
  ['realName', '请输入姓名'],
  ['sex', '请选择性别'],
  ['userName', '请输入手机号'],
  ['signType', '请选择签署类型'],
  ['identifyCode', '请输入身份证号'],
  [({ userName }) => isMobile(userName), '请输入正确的手机号'],
  [({ identifyCode }) => isIdentityCode(identifyCode), '请输入正确的身份证号'],
]
