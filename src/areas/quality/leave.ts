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

/** The message for the first field that is missing. The days come before the reason. */
export function firstMissing({ days: [first, last], descri }: Leave): string | undefined {
  if (!first || !last) return '申请时段未填写'
  return descri ? undefined : '请假事由未填写'
}

export const leaveValidations: Validation<Leave>[] = [
  (leave) => {
    const missing = firstMissing(leave)
    if (missing) void tip.confirm(missing)
    return !missing
  },
]

export const leaveQuery = ({ days: [startDate, endDate], descri }: Leave) => ({ startDate, endDate, descri })

/** Shows the answer in a dialog, so that the user reads it whether granted or refused. No message repeats it. */
export function showAnswer(answer: Envelope, onClosed?: () => void): Envelope {
  void tip.confirm(answer.message || (answer.success ? '提交成功' : '操作失败')).then(onClosed)
  return { ...answer, message: '' }
}

/** The dialog tells the outcome. The form itself has a message only for a missing answer. */
export const leaveMessages = {
  doneText: '',
  refusedText: '',
  resendWarning: { text: '网络中断，申请可能已经提交，请先查看请假记录' },
}

declare module '@/service/api' {
  interface Api {
    /** Leave from checks. Like the next one, it creates the leave, and its message is what to show. */
    'GET /qu/checkTask/applyVacation': null
    /** Leave from work: `post` stands in, `acceptPerson` has to agree. */
    'GET /qu/applyVacation/applyVacation': null
    'GET /qu/applyVacation/myList': Paged<LeaveRecord>
  }
}
