import { shallowRef } from 'vue'
import { text } from '@/kit/controls'
import type { Input } from '@/kit/form/useForm'
import { useLoaded } from '@/kit/record/useLoaded'
import { recognise } from '@/kit/media/photos'
import { tip } from '@/kit/action/tip'
import { http } from '@/service/http'
import { fieldsFrom, firstKind } from './identity'

/** Shared by both forms with an identity card: reads its photo into the form, and makes the body to send. */
export function useIdCard(photoField: 'savePath' | 'frontPic') {
  const photo = shallowRef<File>()
  /** Whether a photo was read. The answer need not say where it was stored. */
  const isRead = shallowRef(false)
  const types = useLoaded(() => http.get('/ce/specialOperationCertType/queryList'))

  async function read(form: object) {
    const { answer } =
      (await recognise('/customSys/user/ocr', { fields: { type: '1' }, picked: (file) => (photo.value = file) })) ?? {}
    if (answer?.code === 200 && answer.result) {
      Object.assign(form, fieldsFrom(answer.result, photoField))
      isRead.value = true
    } else if (answer) tip.alert((answer.code !== 200 && answer.message) || '识别失败，请重新拍摄', 2000)
  }

  return { photo, isRead, read, body: <F extends object>(form: F) => ({ ...form, ...firstKind(types.data) }) }
}

/** The name stays as it was read; somebody who registers can correct the number. */
export const cardRows = <F extends { name: string; idCard: string }>(canCorrect = false): Input<F>[] => [
  ['证件姓名:', 'name', text({ star: true, hint: '请输入证件姓名', most: 200, locked: true })],
  [
    '证件编号:',
    'idCard',
    text({ star: true, tall: true, hint: '请输入证件编号', most: 200, locked: () => !canCorrect }),
  ],
]
