import { usePage } from '@/host/page'
import { replace } from '@/host/stack'
import { useAct } from '@/kit/action/useAct'
import type { PagedList } from '@/kit/list/usePagedList'
import { tip } from '@/kit/action/tip'
import type { Action } from '@/kit/types'
import { http } from '@/service/http'
import { isMine } from '@/service/session'
import { hasEndedAs } from './findLaunched'
import { canWithdraw, forgetUnlinked, isUnlinked, startProcess, type ApprovalRow, type ProcessType } from './processes'
import { iframeHeight } from './routing'

interface ProcessMenu<T> extends ProcessType<T> {
  /** The mask of a start. */
  mask?: string
  /** A request that follows a withdrawal. Its message is shown if it succeeds. */
  withdrawn?: (process: string) => Promise<{ success: boolean; message: string }>
}

/** The long-press menu of lists whose records go through an approval. A list adds entries of its own behind these. */
export function processMenu<T extends ApprovalRow>(type: ProcessMenu<T>, list: PagedList<any>): Action<T>[] {
  const page = usePage()

  const start = useAct<T>({
    mask: type.mask ?? '流程提交中',
    send: (row) => startProcess(type, row),
    next: list.restart,
    resendWarning: false,
    refusals: {
      // the process may have started all the same: the list shows it
      other({ message }) {
        tip.toast(message || '操作失败')
        void list.reload()
      },
    },
  })

  const view = useAct<T>({
    send: ({ flowId }) => http.get('/activity/getProcessInfoByFlowId', { flowId }),
    doneText: '',
    next: ({ taskId, processInstanceId, processInstanceName }) =>
      page.isOnTop &&
      replace('commonTaskDetail', {
        iframeHeight: iframeHeight(),
        taskId,
        instanceId: processInstanceId,
        processName: processInstanceName,
        viewMode: true,
        fromPage: page.name,
      }),
  })

  const withdraw = useAct<T>({
    mask: '流程取回',
    send: ({ flowId }) => http.put('/activiti/act/task/callBackProcess', { processInstanceId: flowId }),
    hasArrived: ({ flowId }) => hasEndedAs(flowId, '撤回'),
    async next(_, { id, flowId }) {
      forgetUnlinked(id)
      void list.restart()
      const followed = await type.withdrawn?.(flowId!).catch(() => undefined)
      if (followed?.success) tip.success(followed.message)
    },
  })

  return [
    ['发起流程', start.run, (row) => (row.bpmStatus == 1 || (row.bpmStatus == 2 && isUnlinked(row))) && isMine(row)],
    ['查看流程', view.run, (row) => row.bpmStatus == 2],
    ['取回流程', withdraw.run, canWithdraw],
  ]
}
