import { beforeEach, expect, test, vi } from 'vitest'
import { HttpFailure } from '@/service/http'
import { formPhoto, isLarge, ownSignature, shrunkName, signature, stepPhoto, upload, type UploadWay } from './upload'

const { ask } = vi.hoisted(() => ({ ask: vi.fn<(...call: unknown[]) => Promise<unknown>>() }))

vi.mock('@/platform/system', () => ({ isPhone: true }))
vi.mock('@/platform/pictures', () => ({
  measurePicture: () => undefined,
  drawableScale: () => 1,
  redrawPicture: async () => new Blob(['…'], { type: 'image/jpeg' }),
}))
vi.mock('@/service/http', async (original) => {
  const real = await original<typeof import('@/service/http')>()
  return { ...real, http: { upload: ask } }
})

const photo = new File(['…'], 'a.jpg')
const PATH = '/group1/korvane/a.jpg'

beforeEach(() => void ask.mockReset())

/** What the user reads where the upload fails, else the stored path. */
const outcome = (way: UploadWay) => upload(photo, way).catch((failure: Error) => failure.message)

test.each([
  ['a form photo', formPhoto, { message: PATH }, PATH],
  ['a form photo outside the app’s group', formPhoto, { message: '/group2/a.jpg' }, '上传失败'],
  ['a form photo without a path', formPhoto, { message: '操作成功' }, '上传失败'],
  [
    'a refused photo whose words name the group',
    formPhoto,
    { success: false, message: `${PATH} 无法保存` },
    `${PATH} 无法保存`,
  ],
  ['a step photo of any group', stepPhoto, { message: '/group2/a.jpg' }, '/group2/a.jpg'],
  ['a step photo refused without words', stepPhoto, { success: false, message: '' }, '上传失败'],
  ['a signature', signature, { message: '操作成功', result: PATH }, PATH],
  ['a signature without a path', ownSignature, { message: '操作成功', result: null }, '签名上传失败'],
])('%s', async (_, way, answer, expected) => {
  ask.mockResolvedValue({ success: true, code: 200, ...answer })
  expect(await outcome(way)).toBe(expected)
})

test.each([
  ['no answer to a form photo', formPhoto, new HttpFailure(), '失败,请检查网络'],
  ['no answer to a step photo', stepPhoto, new HttpFailure(), '网络错误,请稍后重试'],
  ['a server that fails without words', formPhoto, new HttpFailure(502, true), '上传失败'],
  ['a server that says why', formPhoto, new HttpFailure(500, true, '文件过大'), '文件过大'],
])('%s', async (_, way, failure, expected) => {
  ask.mockRejectedValue(failure)
  expect(await outcome(way)).toBe(expected)
})

test('only the user’s own uploads tell the tenant', async () => {
  ask.mockResolvedValue({ success: true, message: PATH, result: PATH })
  for (const way of [formPhoto, stepPhoto, signature, ownSignature]) await upload(photo, way)
  expect(ask.mock.calls.map(([path, , { tenant = true }]: any) => [path, tenant])).toEqual([
    ['/sys/upload/upload', true],
    ['/sys/common/upload', false],
    ['/sa/signatureRecord/uploadSignatureTemp', false],
    ['/sa/signatureRecord/uploadSignature', true],
  ])
})

test.each([formPhoto, stepPhoto])('an iPhone’s photo goes to $to as JPEG', async (way) => {
  ask.mockResolvedValue({ success: true, message: PATH })
  await upload(new File(['…'], 'IMG_1.HEIC', { type: 'image/heic' }), way)
  expect(ask.mock.calls[0]![1]).toMatchObject({ name: 'IMG_12222.jpg', type: 'image/jpeg' })
})

test('a photo counts as large above 900 kB', () => {
  expect([921_600, 921_601].map((size) => isLarge({ size }))).toEqual([false, true])
})

test.each([
  ['IMG_1.jpg', 'IMG_12222.jpg'],
  ['a.JPG', 'a2222.JPG'],
  ['a.png', 'a2222.png'],
  ['a.jpeg', 'a.jpeg'],
])('%s is sent smaller as %s', (name, expected) => expect(shrunkName(name)).toBe(expected))
