import { minute, photos, signature } from '@/kit/controls'
import type { Input, Validation } from '@/kit/form/useForm'
import { stepPhoto } from '@/kit/media/upload'
import type { Direction } from '../records'
import { directionText } from '../states'
import type { Evidence } from './moves'

/** What both sheets of a point ask for: each row with its check. */
export function evidenceRows(direction: Direction, mark?: (photo: File) => Promise<File>) {
  const word = directionText[direction]
  const entry = (row: Input<Evidence>, missing: string) => ({ row, check: [row[1], missing] as Validation<Evidence> })
  return {
    time: entry([`${word}时间`, 'time', minute({ star: true })], `请选择${word}时间`),
    photos: entry([`${word}照片`, 'photos', photos({ star: true, most: 4, by: stepPhoto, mark })], `请上传${word}照片`),
    sign: entry(['电子签名', 'sign', signature({ star: true, own: true })], '请完成电子签名'),
  }
}

/** How a point's request differs from a step's: the server's own words tell its success. */
export const pointTexts = { mask: '上传中...', doneText: undefined, refusedText: '提交失败' }
