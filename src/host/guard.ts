import { ACCESS_TOKEN, store, WEAK_PASSWORD } from '@/platform/store'

export const START = '/pages/index/index'
export const LOGIN = '/pages/login/login'

/** Pages that open without a session: each entry admits every path that begins with it. */
export const loginWhitelist = [
  LOGIN,
  '/pages/login/dingtalkAuth',
  '/pages/user/forget',
  '/pages/user/register',
  '/pages/user/userDetail',
  '/pages/training/userQrScan',
  '/pages/training/courseVideo',
  '/pages/training/checkUserRecord',
  '/pages/checkTask/hiddenTroubleReport',
  '/pages/checkTask/scanCodeMajorHazard',
  '/pages/checkTask/majorHazardRecordList',
  '/pages/supervise/violateReportQrCode',
  '/pages/hiddentrouble/scanPlaceQr',
  '/pages/signature/outsourcing',
  '/pages/signature/outsourcingList',
  '/pages/signature/outsourcingDetail',
  // a code fills in the password
  '/pages/component/qv-scancode',
]

export const isPublic = (address: string) => loginWhitelist.some((start) => address.split('?')[0]!.startsWith(start))

/** A session with a weak password is good for changing it and for nothing else, after a restart too. */
const sessionAdmits = (address: string) =>
  !!store.get(ACCESS_TOKEN) && (!store.get(WEAK_PASSWORD) || address.split('?')[0] === '/pages/user/passwordEdit')

export const admits = (address: string) => sessionAdmits(address) || isPublic(address)

/**
 * Runs before a page opens and returns the address to open: the sign-in page, or the address made unique by a random
 * number.
 */
export function guard(address: string): string {
  if (!admits(address)) return LOGIN
  return store.get(ACCESS_TOKEN) ? `${address}${address.includes('?') ? '&' : '?'}${Math.random()}` : address
}
