import { usePage } from '@/host/page'
import { hasArrived } from '@/kit/action/resendGuard'
import { useLoaded } from '@/kit/record/useLoaded'
import type { Envelope } from '@/service/api'
import { http } from '@/service/http'
import { me } from '@/service/session'
import type { History } from './history'

interface OwnTask {
  /** What the messages call its end. */
  what: string
  taskId: string
  history: () => Promise<Envelope<History>>
  complete: () => void
}

/** A task that ends at an address of its own: its node, and how its form is left, with an answer or without. */
export function useOwnTask({ what, taskId, history, complete }: OwnTask) {
  const page = usePage()
  const askTask = () => http.get('/act/task/getProcessTaskTransInfo', { taskId })

  async function onNoResponse() {
    const arrived = await hasArrived(what, {
      isOpen: async () => (await askTask()).success,
      isMine: async () => (await history()).result.list.pop()?.operatorUserName === me()?.realname,
    })
    if (arrived) page.later(0, complete)
  }

  return { task: useLoaded(askTask), ending: { onNoResponse, leave: complete, wait: 0 } }
}
