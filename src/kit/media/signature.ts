import { reactive } from 'vue'
import type { Address, BodyOf } from '@/service/api'
import { asWrite, failureText, http, HttpFailure } from '@/service/http'
import { useAct, type Act } from '@/kit/action/useAct'
import { tip } from '@/kit/action/tip'
import { ownSignature, signature, upload, type UploadWay } from './upload'

const offlineText = '网络错误,请稍后重试'

/** The user's own signature as the back end keeps it; undefined if there is none yet. Fails with words for the user. */
export async function getLastSignature(): Promise<string | undefined> {
  const answer = await askLastSignature().catch(
    (failure: unknown): Error => new Error(failureText(failure, offlineText)),
  )
  if (answer instanceof Error) throw answer
  if (!answer.success) throw new Error(answer.message || '获取签名失败')
  return answer.result || undefined
}

/** The same as the back end answers it: '' where there is none. */
export async function askLastSignature() {
  const answer = await http.get('/sa/signatureRecord/getLastSignatureUrl')
  return { ...answer, result: answer.result === '无上次签名' ? '' : (answer.result ?? '') }
}

interface SignatureOf {
  /** Is given the stored path. If it returns false, the drawing stays for another try. */
  signed: (path: string) => unknown
  /** The user signs for himself: his first drawing becomes his own signature. */
  own?: boolean
  /** Told before the pad opens for somebody who asked for his own signature and has none. */
  noOwnText?: string
  by?: UploadWay
}

/** Takes a picture of a drawing and returns whether it was accepted; until then the drawing stays. */
export type Take = (image: File) => Promise<boolean>

export interface Signing {
  /** Whether the pad is shown. */
  visible: boolean
  open(): void
  close(): void
  /** Signs with the user's own signature, or lets him draw where he has none. */
  useMine(): Promise<void>
  take: Take
}

/** Lets the user sign by hand, on a `SignaturePad` that the page shows, or with the signature he has drawn before. */
export function useSignature({ signed, own = false, noOwnText, by = signature }: SignatureOf): Signing {
  const tell = (failure: unknown) => tip.toast((failure as Error).message)

  const signing: Signing = reactive({
    visible: false,
    open: () => void (signing.visible = true),
    close: () => void (signing.visible = false),
    async useMine() {
      try {
        const path = await tip.busy('加载中...', getLastSignature())
        if (path) return void (await signed(path))
        if (noOwnText) tip.toast(noOwnText)
        signing.open()
      } catch (failure) {
        tell(failure)
      }
    },
    async take(image: File) {
      try {
        if ((await signed(await upload(image, by))) === false) return false
      } catch (failure) {
        tell(failure)
        return false
      }
      if (own) void keepFirst(image).catch(tell)
      return true
    },
  })
  return signing
}

/** A signature that the user has already is never replaced. */
async function keepFirst(image: File) {
  if (await getLastSignature()) return
  // a refusal is not told: the signature that was asked for has been taken, and the user would sign again
  await http.upload(ownSignature.to, image).catch((failure: unknown) => {
    if (!(failure instanceof HttpFailure && failure.answered)) throw new Error(offlineText)
  })
}

interface SignedAct<P extends Address<'POST'>> extends Pick<Act<File>, 'hasArrived' | 'remember' | 'keptAs'> {
  to: P
  /** Fields that are sent with the drawing. */
  fields?: BodyOf<`POST ${P}`>
  offlineText?: string
  /** Deals with a refusal itself, by its words, where it returns true. */
  onRefusal?: (message: string) => boolean
  leave: () => unknown
}

/** An act that is done by signing for it: the drawing goes to an address of the act's own. For a `SignaturePage`. */
export function useSignedAct<P extends Address<'POST'>>({
  to,
  fields,
  offlineText: words = '失败,请检查网络',
  onRefusal,
  ...act
}: SignedAct<P>): Take {
  return useAct<File>({
    async send(image) {
      const answer = await asWrite(http.upload(to, image, { fields }))
      // `code` says that it is signed, as a number or as text, and `result` holds the words for it
      const success = String(answer.code) === '200'
      const message = success ? String(answer.result ?? '') : answer.message
      return { ...answer, success, message: !success && onRefusal?.(message) ? '' : message }
    },
    refusedText: onRefusal && '',
    offlineText: words,
    wait: 0,
    ...act,
  }).run
}
