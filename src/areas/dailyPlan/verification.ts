import { readJson } from '@/host/address'
import type { Arrival } from '@/kit/action/useAct'
import { tip } from '@/kit/action/tip'
import { failureText, http, resultOf } from '@/service/http'
import { me } from '@/service/session'
import { holdsCertificate } from './certificates'
import type { CheckedSignIn, PlanPersonCheck, PlanSignRecord } from './records'
import { areMeasuresWaiting } from './signing'

const isSet = (flag: PlanPersonCheck['dangerWork']) => !!flag && flag !== '0'

/** What the checker has to agree to, in this order, before somebody is signed in. */
export const questionsAbout = (person: PlanPersonCheck): string[] => [
  ...(isSet(person.signUserFlag) ? [] : ['非计划内用户,请确认是否继续签到?']),
  ...(isSet(person.dangerWork) && !holdsCertificate(person) ? ['该用户没有相关特种作业证,是否确认签到?'] : []),
]

export const signInOf = (mainPlanId: string, person: PlanPersonCheck): CheckedSignIn => ({
  mainPlanId,
  signUserId: person.id,
  dangerWork: isSet(person.dangerWork) ? 1 : 0,
  noCert: holdsCertificate(person) ? 0 : 1,
  certStatus: person.certStatus,
  userType: 2,
})

/** How many of a person's sign-ins the user has confirmed. The back end may name a checker by name or by account. */
export function countConfirmations(signed: PlanSignRecord[], { username }: PlanPersonCheck): number {
  const checker = new Set([me()?.username, me()?.realname])
  return signed.filter(({ signUser, confirmUser }) => signUser === username && confirmUser && checker.has(confirmUser))
    .length
}

/**
 * Only a new confirmation by the user is evidence: the person may have signed in alone, or before another checker.
 * `countBefore` is absent if the list had not loaded.
 */
export function findConfirmation(signed: PlanSignRecord[], person: PlanPersonCheck, countBefore?: number): Arrival {
  if (!signed.some(({ signUser }) => signUser === person.username)) return false
  return (countBefore !== undefined && countConfirmations(signed, person) > countBefore) || undefined
}

/** Returns the account behind a scanned personal code. Where there is none, the user has been told why. */
export async function accountOfCode(text: string): Promise<string | void> {
  const code = readJson<{ userId?: string | number } | null>(text)
  if (code === undefined) return tip.error('无法识别二维码')
  if (!code?.userId) return tip.error('请出示个人码')
  try {
    const { success, result } = await http.get('/sys/user/queryById', { id: code.userId })
    return (success && result?.username) || tip.error(success ? '无账号信息' : '获取失败!')
  } catch (failure) {
    return tip.error(failureText(failure, '网络错误!'))
  }
}

/** Returns what the plan knows of an account. Where nobody can be verified, the user has been told why. */
export async function lookUpPerson(mainId: string, userName: string): Promise<PlanPersonCheck | void> {
  try {
    if (await areMeasuresWaiting(mainId)) return tip.toast('请先确认管控措施')
  } catch (failure) {
    return tip.error(failureText(failure, '网络错误!'))
  }
  if (!userName) return tip.toast('请输入用户账号')
  try {
    const person = await resultOf(http.get('/om/dailyPlan/queryUserInfoByUserName', { mainId, userName }))
    return person ?? tip.error('无账号信息')
  } catch (failure) {
    return tip.error(failureText(failure, '系统异常'))
  }
}
