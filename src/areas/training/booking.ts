import { useAct, type Act } from '@/kit/action/useAct'
import { http, resultOf } from '@/service/http'

export const askBooked = (trainingRecordId: string) =>
  http.get('/st/trainingStuRecord/validAppoRecord', { trainingRecordId })

interface Booking extends Pick<Act<unknown>, 'needs' | 'next' | 'leave'> {
  /** Whether the page shows the course as booked; if so, the act cancels. */
  isBooked?: () => boolean
}

/** Books a course. The same request cancels a booking, so one without an answer is looked up and never just repeated. */
export const useBooking = (trainingRecordId: string, { isBooked = () => false, ...act }: Booking) =>
  useAct<unknown>({
    ...act,
    async send() {
      const answer = await http.post('/st/trainingStuRecord/addAppoRecord', { trainingRecordId })
      if (!answer.success) return answer
      const message = answer.result ?? ''
      return { ...answer, message, success: !message.includes('预约失败') }
    },
    hasArrived: async () => !!(await resultOf(askBooked(trainingRecordId))) !== isBooked(),
    offlineText: '网络错误,请重新操作',
  })
