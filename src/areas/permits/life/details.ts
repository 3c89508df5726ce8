import { computed, reactive, ref, toRef, watch } from 'vue'
import { onAppEvent, usePage } from '@/host/page'
import type { Route } from '@/host/pages'
import { open } from '@/host/stack'
import { useAct } from '@/kit/action/useAct'
import { useLoadedAfter } from '@/kit/record/useLoaded'
import { useSignature } from '@/kit/media/signature'
import { tip } from '@/kit/action/tip'
import { keepNote } from '@/kit/form/unsent'
import { useLoaded } from '@/kit/record/useLoaded'
import { http, resultOf } from '@/service/http'
import { isMine } from '@/service/session'
import type { Company, PermitKind } from '../catalogue'
import { editorOf } from '../companies'
import type { Permit } from '../records'
import { tabCode } from '../specialWorkCodes'
import { reviewSteps, rolesToAsk, type PermitSituation, type RoleOption, type StepButton } from './rules'
import { ALL, SHOW_TAB } from './steps'

/** A permit of special work as its page has it: how far it is, the user's role on the site, and the ways to its steps. */
export function useDetails(kind: PermitKind, company: Company) {
  const id = usePage().requiredId()

  async function askPermit() {
    const answer = await http.get(`/dw/${kind.family}/queryById`, { id })
    // its form, its steps and its acts go by the kind, which the page knows where the record lacks it
    if (answer.result) answer.result.dwWorkType ||= kind.code
    return answer
  }

  let hasStates = false
  async function askStates() {
    const answer = await http.get(`/dw/statusRecord/getByMainId/${encodeURIComponent(id)}`)
    // a new permit has no states yet; steps that were done cannot become undone
    const isLost = hasStates && answer.success && !answer.result
    hasStates ||= !!answer.result
    return isLost ? { ...answer, success: false, message: '获取作业状态失败' } : answer
  }

  const loaded = useLoaded(askPermit, { reload: 'show', refusedText: '获取详情数据失败' })
  const states = useLoadedAfter(loaded, askStates, { nullable: true })
  const flow = useLoadedAfter(loaded, ({ dwWorkType, workflowVersion }) =>
    http.get('/dw/workflowConfig/getFlowConfig', { workType: dwWorkType, version: workflowVersion }),
  )
  const steps = computed(() => reviewSteps(flow.data ?? [], states.data ?? {}))
  /** What the steps and the buttons depend on, if it failed to load. */
  const failed = computed(() => (loaded.ready ? [states, flow].find(({ failure }) => failure) : undefined))
  const statesAreStale = computed(() => states.stale)
  /** Whether steps are offered: without its states a finished permit would seem to be under way. */
  const offersSteps = computed(() => (states.ready || !!states.failure) && !states.stale && !loaded.stale)

  const unsentRole = reactive({ personnelType: '' })
  keepNote(unsentRole)
  const personnelType = toRef(unsentRole, 'personnelType')
  const situation = computed((): PermitSituation => {
    const permit = loaded.data ?? { id }
    return { permit, nodeInfo: states.data ?? {}, personnelType: personnelType.value, isApplicant: isMine(permit) }
  })

  // asked once: the role holds for as long as the page is open, over a reload too
  const roles = ref<RoleOption[]>([])
  watch(
    () => !!states.data,
    () => (roles.value = personnelType.value ? [] : rolesToAsk(situation.value)),
    { once: true },
  )

  const active = ref<number>(tabCode.基本信息)
  onAppEvent(SHOW_TAB, (tab: number) => company !== 'zd' && (active.value = tab))

  const signIns = ref(0)
  const signIn = useAct<string>({
    send: (signPic) => http.post('/dw/executionSignIn/confirm', { mainId: id, userType: personnelType.value, signPic }),
    // each try uploads the drawing anew, so its path tells this sign-in from any other
    remember: (signPic) => signPic,
    async hasArrived(_, sent) {
      const listed = await resultOf(http.get('/dw/executionSignIn/list', { mainId: id, ...ALL }))
      return !!listed?.records?.some(({ signPic }) => signPic === sent)
    },
    next() {
      signIns.value++
      void loaded.reload() // the last sign-in ends hot work
    },
  })
  const signing = useSignature({ signed: signIn.run })

  const toPage = (page: Route) => open(page, { id, workType: kind.code })
  /** Once a permit was handed in, what has been approved is locked. */
  const toEditWork = (disabled?: true) => open(editorOf(kind, company), { id, workType: kind.code, disabled })

  async function toSafetyBriefing(permit: Permit) {
    const improves =
      kind.name === 'electric' &&
      !permit.workerInCertNo &&
      (await tip.confirm('未填写作业人证号，是否去完善信息？', { title: '提示信息', yes: '去完善' }))
    if (improves) void toEditWork(true)
    else if (improves === false) void toPage('safetyBriefing')
  }

  const openStep: Record<StepButton, (permit: Permit) => unknown> = {
    履职签到: signing.open,
    气体分析: () => toPage('analyze'),
    安全交底: toSafetyBriefing,
    措施确认: () => toPage('measureConfirm'),
    完工验收: () => toPage('completionAcceptance'),
  }

  return {
    id,
    loaded,
    steps,
    failed,
    statesAreStale,
    offersSteps,
    personnelType,
    roles,
    situation,
    active,
    signIns,
    signing,
    openStep,
    toEditWork,
  }
}
