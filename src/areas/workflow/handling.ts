/*
 * Holds the state and the actions of one approval task for the component that shows it. On
 * creation it loads the nodes to go back to, the phrases and the reminder to choose next people,
 * and looks for a signature. Submitting runs the form's validations, then `send` passes the
 * decision to `useCompletion`, which can also find out whether an unanswered request arrived.
 * Handing the task to somebody else is a separate act that skips those validations but shares the
 * form's data.
 */
import { computed, ref, shallowRef } from 'vue'
import { usePage } from '@/host/page'
import { open } from '@/host/stack'
import { useAct } from '@/kit/action/useAct'
import { useForm } from '@/kit/form/useForm'
import { useLoaded } from '@/kit/record/useLoaded'
import { accountsOf, type PeopleQuery, type PickedUser } from '@/kit/pickers/people'
import { RECENT_PEOPLE, setLocalHistory } from '@/kit/pickers/recent'
import { join } from '@/kit/texts'
import { tip } from '@/kit/action/tip'
import type { Envelope } from '@/service/api'
import { failureText, http } from '@/service/http'
import { isEntrustedTo, useCompletion } from './completion'
import {
  isSigned,
  isViolation,
  needsGasAnalysis,
  needsNoNextPeople,
  needsTwoPeople,
  reminderFor,
  serverReminder,
} from './nextPeople'
import { phrasesFor } from './phrases'
import type { ProcessModel, TaskFormContext } from './records'

/** What an approver says of a task, and whom it goes to. */
export interface Opinion {
  reason: string
  /**
   * 1 sends the task onward; any other value needs a `rejectModelNode`, and 3 also skips the gas
   * analysis.
   */
  processModel: ProcessModel
  /** The key of the node that it goes back to. */
  rejectModelNode: string
  next: PickedUser[]
  /**
   * The entrusting act reads the first entry and ignores the rest.
   */
  entrusted: PickedUser[]
}

export interface TaskHandleProps {
  taskId: string
  processName: string
  formData: TaskFormContext
}

/** The handling of a task: its checks in their order, and its ways on, back and to somebody else. */
export function useHandling({ taskId, processName, formData }: TaskHandleProps, complete: () => void) {
  const page = usePage()
  const { vars, permissionList } = formData

  const transfer = useLoaded(() => http.get('/act/task/getProcessTaskTransInfo', { taskId }))
  // Empty until `transfer` has loaded. Nodes are compared by name, so every earlier node named
  // like the current task is left out.
  const targets = computed(() =>
    (transfer.data?.histListNode ?? []).filter(({ NAME_ }) => NAME_ !== transfer.data!.taskName),
  )

  const phrases = shallowRef<string[]>([])
  const loadPhrases = async () => (phrases.value = await phrasesFor(isViolation(processName, vars)))
  void loadPhrases()

  /** Asks the approver to choose the next people; undefined if there are none to choose. */
  const reminder = ref(reminderFor(vars))
  // Replaces the local reminder only if the task has a permission list, the first answer succeeds
  // with a falsy result and the rules load. In every other case the local one stays.
  async function askServer() {
    if (!permissionList?.length) return
    const last = await tip.busy('正在加载', http.get(`/activiti/act/task/iz-next-end/${formData.taskId}`))
    if (!last.success || last.result) return
    const rules = await http.get('/activiti/act/task/get-rule-name', {
      formCode: vars.BPM_FORM_KEY,
      nodeCode: vars.BPM_TASK_KEY,
    })
    if (rules.success) reminder.value = serverReminder(rules.result, vars) ?? reminder.value
  }
  askServer().catch(() => undefined) // the reminder by the phone's own rules stays

  const choosesNext = ({ processModel, reason }: Opinion) =>
    processModel === 1 && !!reminder.value && !needsNoNextPeople(reason)

  // Runs once on opening, as an early warning, and again as a validation. A failed check blocks
  // the submission just as a missing signature does.
  async function hasSignature(): Promise<boolean> {
    if (!isSigned(vars)) return true
    try {
      const { success, result } = await http.get('/sa/signatureRecord/getCurrentUserSignature')
      if (success && result) return true
      if (!success) tip.toast('检查电子签名失败')
      else if (await tip.confirm('您尚未录入电子签名，请先录入电子签名再继续', { page })) void open('signature')
    } catch (failure) {
      tip.error(failureText(failure, '网络错误,请稍后重试'))
    }
    return false
  }
  void hasSignature()

  // A request that fails counts as not passed, so the task cannot be submitted without an answer
  // from the server.
  async function hasGasAnalysis({ processModel }: Opinion): Promise<boolean> {
    if (!needsGasAnalysis(vars) || processModel === 3) return true
    try {
      const { success, message } = await http.get('/dw/dangerousWork/gasAnalysisTimeCheck', { mainId: formData.dataId })
      if (!success) tip.toast(message || '气体分析校验失败，请重新进行气体分析')
      return success
    } catch {
      tip.error('气体分析校验过程中发生错误，请重试')
      return false
    }
  }

  const completion = useCompletion(taskId, () => formData.procInsId)

  // `[reminder.value!, 'next']` is built only when `choosesNext` holds, which implies a reminder.
  // The two-person rule accepts 0 or 2 people: one or three are refused, while an empty choice is
  // left to the reminder rule before it.
  const form = useForm<Opinion>({
    start: () => ({ reason: '', processModel: 1, rejectModelNode: '', next: [], entrusted: [] }),
    validations: [
      ['reason', '请填写处理意见'],
      [
        ({ processModel, rejectModelNode }) => processModel === 1 || rejectModelNode,
        '请选择驳回节点',
        'rejectModelNode',
      ],
      (of) => !choosesNext(of) || !!of.next.length || [reminder.value!, 'next'],
      hasGasAnalysis,
      hasSignature,
      [
        ({ next }) => !needsTwoPeople(vars) || [0, 2].includes(next.length),
        '请选中安全科和设备科人员(两位用户)审批',
        'next',
      ],
    ],
    ask: '确认提交审批吗?',
    recheck: hasGasAnalysis, // it runs out after a while
    mask: '提交中...',
    refusedText: '提交失败',
    send,
    hasArrived: completion.hasArrived,
    leave: complete,
    wait: 0,
  })

  async function send({ reason, processModel, rejectModelNode, next }: Opinion): Promise<Envelope> {
    const nextUserId = accountsOf(next)
    // Stored before the request, so the chosen people are remembered even if sending fails.
    setLocalHistory(RECENT_PEOPLE, nextUserId)
    const decision = {
      reason,
      processModel,
      rejectModelNode,
      nextUserName: join(next.map(({ realname }) => realname)),
      nextUserId,
      ...(needsTwoPeople(vars) && { params: { securityDepartUser: nextUserId || null } }),
    }
    const { id, dw_work_type: workType, company, bpm_biz_title: title, create_by: createBy } = vars
    // Without a company no permit is passed, and then `useCompletion` sends no notice after the
    // task.
    const answer = await completion.send(decision, company ? { id, workType, company, title, createBy } : undefined)
    // the engine's own words for a next node without people
    const lacksPeople = answer.message?.includes("Cannot set variables because execution '769629' is suspended")
    // Only the message changes; `success` stays as the server gave it.
    return lacksPeople ? { ...answer, message: '请选择操作人员' } : answer
  }

  // Somebody must be chosen before this act runs, since both callbacks read the first entry
  // unchecked. The server gets the account name, but the task history lists holders by real name,
  // so that is what `remember` keeps for `hasArrived`.
  const entrust = useAct({
    mask: '加载中',
    send: () => http.put('/act/task/taskEntrust', { taskId, taskAssignee: form.data.entrusted[0]!.username }),
    remember: () => form.data.entrusted[0]!.realname,
    hasArrived: (_, realname) => isEntrustedTo(formData.procInsId, realname),
    next: () => form.clear(),
    leave: complete,
    wait: 0,
  })

  /** Whom the picker offers: where permits are approved, those who may take the next node. */
  const query = (userType: 0 | 1): PeopleQuery => ({
    userType,
    historyType: RECENT_PEOPLE,
    ...(['tx', 'pj', 'zd'].includes(vars.company ?? '') && {
      optionType: '06',
      bpmTaskKey: vars.BPM_TASK_KEY,
      isAllUser: 1,
    }),
  })

  return { form, transfer, targets, phrases, loadPhrases, reminder, choosesNext, entrust, query }
}
