import { span, text } from '@/kit/controls'
import type { Validation, Input } from '@/kit/form/useForm'
import { tip } from '@/kit/action/tip'
import type { Envelope } from '@/service/api'

/** What every form for a leave holds. */
export interface Leave {
  descri: string
  /** The first and the last day; empty where nothing is chosen. */
  days: string[]
}

/** A leave as the back end keeps it. */
export interface LeaveRecord {
  id: string
  descri?: string | null
  startDate?: string | null
  endDate?: string | null
  /** Where it waits in a task: that, and the record that the task is about. */
  taskId?: string | null
  businessKey?: string | null
}

export const blankLeave = (): Leave => ({ descri: '', days: [] })

/** `changed` runs when other days were chosen. */
export const leaveRows = <F extends Leave>(changed?: (form: F) => void): Input<F>[] => [
  ['请假缘由：', 'descri', text({ star: true, hint: '请输入请假缘由' })],
  ['请假日期：', 'days', span({ star: true, changed })],
]

/** What a leave lacks first: its days come before its reason. */
export function lackOf({ days: [first, last], descri }: Leave): string | undefined {
  if (!first || !last) return '申请时段未填写'
  return descri ? undefined : '请假事由未填写'
}

export const leaveValidations: Validation<Leave>[] = [
  (leave) => {
    const lack = lackOf(leave)
    if (lack) void tip.confirm(lack)
    return !lack
  },
]

export const leaveQuery = ({ days: [startDate, endDate], descri }: Leave) => ({ startDate, endDate, descri })

/** Granted or refused, the answer has to be read: it stands in a dialog, and no message repeats it. */
export function toBeRead(answer: Envelope, read?: () => void): Envelope {
  void tip.confirm(answer.message || (answer.success ? '提交成功' : '操作失败')).then(read)
  return { ...answer, message: '' }
}

/** Beside that dialog, a form only speaks where no answer came. */
export const leaveMessages = {
  doneText: '',
  refusedText: '',
  resendWarning: { text: '网络中断，申请可能已经提交，请先查看请假记录' },
}

declare module '@/service/api' {
  interface Api {
    /** Off check duty. Like the next one, it creates the leave, and answers the words to show. */
    'GET /qu/checkTask/applyVacation': null
    /** Off work: with `post`, who stands in, and `acceptPerson`, who has to agree. */
    'GET /qu/applyVacation/applyVacation': null
    'GET /qu/applyVacation/myList': Paged<LeaveRecord>
  }
}
