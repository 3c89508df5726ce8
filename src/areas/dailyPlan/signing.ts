import { open } from '@/host/stack'
import type { Arrival } from '@/kit/action/useAct'
import { formPhoto, type UploadWay } from '@/kit/media/upload'
import { store } from '@/platform/store'
import { http, resultOf } from '@/service/http'
import type { Role, SignFields } from './records'

const ROLE = 'dailyPlanUserType'

/** The role is asked for once, and holds for every plan until the user signs out. */
export const storedRole = () => ([1, 2] as const).find((role) => role === Number(store.get(ROLE)))
export const storeRole = (role: Role) => store.set(ROLE, role)

export const photoWays: Record<Role, UploadWay> = {
  1: { ...formPhoto, refusedText: '请重新上传' },
  2: { ...formPhoto, to: '/om/dailyPlanSignConfirm/upload', path: 'result', refusedText: '上传返回异常' },
}

/** The fields go beside the address, so that no link can skip the photo or the measures. */
export const openPad = (pad: 'dailyPlanWritten' | 'writtenBegin', fields: SignFields) =>
  open(pad, { mainId: fields.mainId }, fields)

export const askOwnSignIn = (mainId: string) => http.get('/om/dailyPlanSignConfirm/queryDetailByMainId', { mainId })

export const askSignedToday = (mainPlanId: string) =>
  http.get('/om/dailyPlanSignConfirm/getTodaySignEdUserList', { mainPlanId })

export const areMeasuresWaiting = (mainId: string) =>
  resultOf(http.get('/om/dailyPlanMeasureList/checkConfirmMeasure', { mainId }))

/** What a signature without an answer is recognised by. */
export type SentPhotos = Pick<SignFields, 'mainId' | 'headPic'>

/** The paths of the photos tell this sign-in from one that a checker made meanwhile. After either, no second one goes. */
export async function hasSignInArrived({ mainId, headPic }: SentPhotos): Promise<Arrival> {
  const own = await resultOf(askOwnSignIn(mainId))
  if (!own) return false
  return own.headPic === headPic || { refused: '今日已签到' }
}

/** The paths of the photos tell this start from a colleague's. */
export async function hasStartArrived({ mainId, headPic }: SentPhotos): Promise<Arrival> {
  if (await areMeasuresWaiting(mainId)) return false
  const signed = await resultOf(askSignedToday(mainId))
  return signed?.some((one) => one.headPic === headPic) || undefined
}
