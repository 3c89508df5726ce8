import { drawableScale, measurePicture, redrawPicture } from '@/platform/pictures'
import { isPhone } from '@/platform/system'
import type { Address, Envelope } from '@/service/api'
import { failureText, http, HttpFailure } from '@/service/http'

/** How a kind of file is uploaded, and where the answer holds its stored path. */
export interface UploadWay {
  to: Address<'POST'>
  fields?: Record<string, string>
  /** Large photos are made smaller first, on phones. */
  shrink?: boolean
  /** Whether the tenant header is sent. */
  tenant?: boolean
  path: 'message' | 'result'
  /** Only paths on the app's own part of the file server count. */
  ownGroup?: boolean
  /** Shown for a refusal without a message, and when no answer came. */
  refusedText: string
  offlineText: string
}

const offlineText = '网络错误,请稍后重试'

/** Photos of most forms. */
export const formPhoto: UploadWay = {
  to: '/sys/upload/upload',
  shrink: true,
  path: 'message',
  ownGroup: true,
  refusedText: '上传失败',
  offlineText: '失败,请检查网络',
}

/** Photos of the steps of locking, isolation and special work. */
export const stepPhoto: UploadWay = {
  to: '/sys/common/upload',
  tenant: false,
  path: 'message',
  refusedText: '上传失败',
  offlineText,
}

/** A signature for the record in hand. */
export const signature: UploadWay = {
  to: '/sa/signatureRecord/uploadSignatureTemp',
  tenant: false,
  path: 'result',
  refusedText: '签名上传失败',
  offlineText,
}

/** The signature that the back end keeps as the user's own. */
export const ownSignature: UploadWay = {
  to: '/sa/signatureRecord/uploadSignature',
  path: 'result',
  refusedText: '签名上传失败',
  offlineText,
}

/** The stored path in an answer; undefined if it holds none. */
export function storedPath(way: UploadWay, answer: Envelope): string | undefined {
  const path = answer[way.path]
  if (!answer.success || typeof path !== 'string' || !path) return undefined
  return !way.ownGroup || path.includes('/group1/korvane') ? path : undefined
}

const isAnswered = (failure: unknown) => failure instanceof HttpFailure && failure.answered

/** Sends a file and returns its stored path, or fails with words for the user. */
export async function upload(file: File, way: UploadWay = formPhoto): Promise<string> {
  const { fields, tenant, refusedText } = way
  const content = way.shrink || isHeic(file) ? await shrink(file) : file
  const answer = await http
    .upload(way.to, content, { fields, tenant })
    .catch(
      (failure: unknown): Error => new Error(failureText(failure, isAnswered(failure) ? refusedText : way.offlineText)),
    )
  if (answer instanceof Error) throw answer
  const path = storedPath(way, answer)
  if (!path) throw new Error((!answer.success && answer.message) || refusedText)
  return path
}

const LARGE = 900 * 1024

export const isLarge = ({ size }: { size: number }) => size > LARGE

/** An iPhone keeps its photos in a format that hardly anything else can show. */
const isHeic = ({ type }: File) => /^image\/hei[cf]/.test(type)

/** The shrunk picture stands beside the picked one: "a.JPG" becomes "a2222.JPG". */
export const shrunkName = (name: string) =>
  ['.png', '.PNG', '.jpg', '.JPG'].reduce(
    (made, ending) => made.replace(ending, `2222${ending}`),
    name.replace(/\.hei[cf]$/i, '.jpg'),
  )

let turn: Promise<unknown> = Promise.resolve()

/**
 * On phones, a large photo at half its width and height, and an iPhone's as JPEG. One after the other: four open at once
 * are too much for a cheap phone. What cannot be read is sent as it is.
 */
export function shrink(photo: File): Promise<File> {
  const large = isLarge(photo)
  if (!isPhone || !(large || isHeic(photo))) return Promise.resolve(photo)
  const shrunk = turn.then(async () => {
    try {
      const type = photo.type === 'image/png' ? photo.type : 'image/jpeg'
      const scale = large ? 0.5 : drawableScale(await measurePicture(photo))
      const small = await redrawPicture(photo, { scale, type, quality: 0.6 })
      return new File([small], shrunkName(photo.name), { type: small.type })
    } catch {
      return photo
    }
  })
  turn = shrunk
  return shrunk
}

/** What differs from one photo field to the next. */
export interface PhotosOptions {
  /** How many can be picked at a time. */
  per?: number
  /** How many there can be. A pick that goes beyond is refused as a whole. */
  most?: number
  /** No more are offered once so many are there. */
  until?: number
  /** One photo, which the next one replaces. */
  single?: boolean
  cameraOnly?: boolean
  /** Heavier files are refused: bytes. */
  heaviest?: number
  /** New photos stand before the others. */
  newest?: boolean
  /** Asks before it removes a photo, in words of its own where they are given. */
  asks?: boolean | string
  by?: UploadWay
  /** Draws something on a photo before it is sent. */
  mark?: (photo: File) => Promise<File>
}
