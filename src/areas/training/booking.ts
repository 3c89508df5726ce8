import { useAct, type Act } from '@/kit/action/useAct'
import { http, resultOf } from '@/service/http'

/** Whether the user has booked a course. Null is no booking. */
export async function askBooked(trainingRecordId: string) {
  const answer = await http.get('/st/trainingStuRecord/validAppoRecord', { trainingRecordId })
  return { ...answer, result: !!answer.result }
}

interface Booking extends Pick<Act<unknown>, 'needs' | 'next' | 'leave'> {
  /** Whether the page shows the course as booked; if so, the act cancels. */
  isBooked?: () => boolean
}

/**
 * Books a course. The same request cancels a booking, so the booking is looked up before it leaves: the page may be old,
 * or an earlier try may have arrived without an answer.
 */
export function useBooking(trainingRecordId: string, { isBooked = () => false, ...act }: Booking) {
  const isDone = async () => (await resultOf(askBooked(trainingRecordId))) !== isBooked()
  return useAct<unknown>({
    ...act,
    async send() {
      if (await isDone()) {
        return { success: true, code: 200, result: '', message: isBooked() ? '该预约已取消' : '您已预约该课程' }
      }
      const answer = await http.post('/st/trainingStuRecord/addAppoRecord', { trainingRecordId })
      if (!answer.success) return answer
      const message = answer.result ?? ''
      return { ...answer, message, success: !message.includes('预约失败') }
    },
    hasArrived: isDone,
    offlineText: '网络错误,请重新操作',
  })
}
