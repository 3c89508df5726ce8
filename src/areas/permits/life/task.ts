import { reset } from '@/host/stack'
import { useAct } from '@/kit/action/useAct'
import { hasArrived } from '@/kit/action/resendGuard'
import { useLoaded, type Loaded } from '@/kit/record/useLoaded'
import { tip } from '@/kit/action/tip'
import { failureText, http } from '@/service/http'
import type { Completion } from '@/areas/workflow/records'
import { convertKeysToCamelCase } from '../keys'
import type { Permit } from '../records'

/** A permit as its task has it. */
export type TaskPermit = Permit & { bpmInstId?: string; bpmBizTitle?: string }

export async function getTaskPermit(taskId: string) {
  const answer = await http.get('/act/process/extActProcessNode/getProcessNodeInfo', { taskId })
  return { ...answer, result: convertKeysToCamelCase<TaskPermit>(answer.result?.records ?? {}) }
}

const reason = '同意'

/** The task of the approval that ends once the measures are confirmed. */
export function useMeasureTask(taskId: string) {
  const record: Loaded<TaskPermit> = useLoaded(() => getTaskPermit(taskId), { refusedText: '获取详情数据失败' })
  const leave = () => reset('myWaitProcess')

  /** The task has ended, whatever becomes of this. */
  async function afterwards() {
    const { id, company, bpmBizTitle: title, bpmInstId: procInstId, createBy } = record.data!
    const body = { id, company, title, destUserIds: '', procInstId, taskId, createBy, reject: false }
    try {
      tip.toast((await http.post('/activiti/act/task/afterCompleteTask', body)).message)
    } catch (failure) {
      tip.error(failureText(failure, '网络错误,请稍后重试'))
    }
  }

  async function isMine() {
    const { result } = await http.get('/act/task/getNodePositionInfo', { processInstanceId: record.data!.bpmInstId })
    return result.hisTasks.some(({ remarks }) => remarks === reason)
  }

  const completion: Completion = {
    taskId,
    reason,
    processModel: 1,
    rejectModelNode: '',
    nextnode: '',
    nextUserName: '',
    nextUserId: '',
    ccUserIds: '',
    ccUserRealNames: '',
    fileList: '[]',
  }

  const complete = useAct({
    mask: '正在提交',
    send: () => http.post('/activiti/act/task/processComplete', completion),
    doneText: '',
    next: afterwards,
    async onNoResponse() {
      const isOpen = async () => (await getTaskPermit(taskId)).success
      if (await hasArrived('措施确认', { isOpen, isMine })) void leave()
    },
    leave,
    wait: 0,
  })

  return { record, complete }
}
