import { code, text } from '@/kit/controls'
import type { Control, Input } from '@/kit/form/useForm'
import { tip } from '@/kit/action/tip'
import { failureText, http } from '@/service/http'
import type { PhoneAndCode } from './records'

/** A password field stands below its label: its hint, the password rule, takes the whole line. */
export const passwordInput = <F>(hint: string): Control<F> => text({ hint, kind: 'password', tall: true })

/** A form with a phone number and the code that was sent to it. */
export interface CodeForm {
  phone: string
  captcha: string
  /** The key of the latest request for a code. It stays with the input: the app may be closed while the SMS is read. */
  currdatetime: string
}

export const blankCodeForm = (): CodeForm => ({ phone: '', captcha: '', currdatetime: '' })

export const phoneAndCode = ({ phone, captcha }: CodeForm) => ({ phone, captcha })

/** The row of the code, with its button: for the user's own phone, or for that of a user who cannot sign in. */
export function codeRow<F extends CodeForm>(
  way: 'getMyPhone' | 'getUserPhone',
  body: (form: F) => PhoneAndCode = phoneAndCode,
): Input<F> {
  async function getCaptcha(form: F) {
    form.currdatetime = String(Date.now())
    try {
      const { success, result, message } = await http.post(`/customSys/user/${way}/${form.currdatetime}`, body(form))
      tip.toast(success ? result : message || '操作失败')
      return success
    } catch (failure) {
      tip.error(failureText(failure, '网络错误,请稍后重试'))
      return false
    }
  }
  return ['验证码', 'captcha', code({ hint: '6位验证码', ask: getCaptcha })]
}
