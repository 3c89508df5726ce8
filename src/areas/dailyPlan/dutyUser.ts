import { ref } from 'vue'
import { tip } from '@/kit/action/tip'
import { http } from '@/service/http'
import { me } from '@/service/session'

const lastAnswers = new Map<string | undefined, boolean>()

/**
 * Whether the user has duties at plans. Their tile comes first and moves the others under the thumb, so the last answer
 * stands in until the new one has come.
 */
export function useDutyUser() {
  const userId = me()?.id
  const isDutyUser = ref(lastAnswers.get(userId) ?? false)
  function take(answer: boolean) {
    isDutyUser.value = answer
    lastAnswers.set(userId, answer)
  }
  http.get('/om/dailyPlan/validUser').then(
    ({ success, result, message }) => {
      if (!success) tip.error(message)
      take(success && !!result)
    },
    () => take(false),
  )
  return isDutyUser
}
