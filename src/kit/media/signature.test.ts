/*
 * Runs `useSignature` together with the real upload code, while HTTP, tips and platform are
 * mocked. Each request is answered from `answers` under the last segment of its address and leaves
 * that segment in `sent`, so a test steers the back end by setting an answer and afterwards reads
 * which requests went out, in order. Toasts gather in `told`. `getLastSignatureUrl` is not reset
 * between tests, so a test that gets as far as asking for it sets it first.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { useSignature } from './signature'

/**
 * Vitest moves `vi.mock` above the imports, so whatever the factories use has to be hoisted as
 * well.
 */
const { answers, sent, told } = vi.hoisted(() => ({
  answers: {} as Record<string, object>,
  sent: [] as string[],
  told: [] as string[],
}))

vi.mock('@/platform/system', () => ({ isPhone: false }))
vi.mock('@/host/page', () => ({}))
vi.mock('@/kit/action/tip', () => ({
  tip: { toast: (text: string) => told.push(text), busy: (_: string, work: Promise<unknown>) => work },
}))
// Spreads the real module so that `HttpFailure`, `asWrite` and `failureText` keep working; `http`
// alone is swapped.
vi.mock('@/service/http', async (original) => {
  const answer = async (path: string) => {
    sent.push(path.split('/').pop()!)
    return answers[path.split('/').pop()!]
  }
  return { ...(await original<object>()), http: { upload: answer, get: answer } }
})

const image = new File(['…'], 'signature.png')
const saved = (result: string | null) => ({ success: true, message: '', result })

beforeEach(() => {
  // Emptied in place, since the mocks push into these same arrays.
  sent.length = told.length = 0
  answers.uploadSignatureTemp = saved('/drawn.png')
  answers.uploadSignature = saved('/mine.png')
})

test.each([
  [
    'his first drawing becomes his own',
    true,
    '无上次签名',
    ['uploadSignatureTemp', 'getLastSignatureUrl', 'uploadSignature'],
  ],
  ['an empty answer means none, too', true, null, ['uploadSignatureTemp', 'getLastSignatureUrl', 'uploadSignature']],
  ['a signature that he has is never replaced', true, '/mine.png', ['uploadSignatureTemp', 'getLastSignatureUrl']],
  ['nobody signs for the owner of the phone', false, '无上次签名', ['uploadSignatureTemp']],
])('%s', async (_, own, last, expected) => {
  answers.getLastSignatureUrl = saved(last)
  const signed = vi.fn<(path: string) => void>()
  expect(await useSignature({ own, signed }).take(image)).toBe(true)
  expect(signed).toHaveBeenCalledWith('/drawn.png')
  // `take` resolves without waiting for `keepFirst`, so the later requests may still be on their
  // way here.
  await vi.waitFor(() => expect(sent).toEqual(expected))
})

test('a refused drawing stays for another try', async () => {
  answers.uploadSignatureTemp = { success: false, message: '' }
  const signed = vi.fn<(path: string) => void>()
  expect(await useSignature({ own: true, signed }).take(image)).toBe(false)
  expect([signed.mock.calls, told, sent]).toEqual([[], ['签名上传失败'], ['uploadSignatureTemp']])
  answers.uploadSignatureTemp = saved('/drawn.png')
  expect(await useSignature({ signed: () => false }).take(image)).toBe(false)
})

test('signs with the own signature, or opens the pad where there is none', async () => {
  const signed = vi.fn<(path: string) => void>()
  const signing = useSignature({ signed })
  answers.getLastSignatureUrl = saved('/mine.png')
  await signing.useMine()
  expect([signed.mock.calls, signing.visible, sent]).toEqual([[['/mine.png']], false, ['getLastSignatureUrl']])
  answers.getLastSignatureUrl = saved('无上次签名')
  await signing.useMine()
  expect(signing.visible).toBe(true)
})

test('a signature that was taken is not told as failed because it could not be kept for next time', async () => {
  answers.getLastSignatureUrl = saved(null)
  answers.uploadSignature = { success: false, message: '' }
  await useSignature({ own: true, signed() {} }).take(image)
  await vi.waitFor(() => expect(sent).toContain('uploadSignature'))
  // A timer fires after the pending promise callbacks, so a toast from `keepFirst` would be in
  // `told` by now.
  await new Promise((resolve) => setTimeout(resolve))
  expect(told).toEqual([])
})
