import { shallowRef } from 'vue'
import { text } from '@/kit/controls'
import type { Input } from '@/kit/form/useForm'
import { useLoaded } from '@/kit/record/useLoaded'
import { recognise } from '@/kit/media/photos'
import { tip } from '@/kit/action/tip'
import { http } from '@/service/http'
import { firstKind, takenFrom } from './identity'

/** What both forms that read an identity card do with its photo, and what they send. */
export function useIdCard(photoField: 'savePath' | 'frontPic') {
  const photo = shallowRef<File>()
  /** Whether a photo was read. The answer need not say where it was stored. */
  const isRead = shallowRef(false)
  const types = useLoaded(() => http.get('/ce/specialOperationCertType/queryList'))

  async function read(form: object) {
    const { answer } =
      (await recognise('/customSys/user/ocr', { fields: { type: '1' }, picked: (file) => (photo.value = file) })) ?? {}
    if (answer?.code === 200 && answer.result) {
      Object.assign(form, takenFrom(answer.result, photoField))
      isRead.value = true
    } else if (answer) tip.alert((answer.code !== 200 && answer.message) || '识别失败，请重新拍摄', 2000)
  }

  return { photo, isRead, read, body: <F extends object>(form: F) => ({ ...form, ...firstKind(types.data) }) }
}

/** The name is always the card's; its number can be corrected by who registers. */
export const cardRows = <F extends { name: string; idCard: string }>(corrected = false): Input<F>[] => [
  ['证件姓名:', 'name', text({ star: true, hint: '请输入证件姓名', most: 200, locked: true })],
  [
    '证件编号:',
    'idCard',
    text({ star: true, tall: true, hint: '请输入证件编号', most: 200, locked: () => !corrected }),
  ],
]
