/*
 * Handles requests to change a drill, which take effect when an approver agrees. A request carries
 * the drill's id and the fields to change; both decisions go through decide, and agreeing then
 * writes those fields into the drills store.
 */
import type { DrillPlan, OperationRequest } from '@/areas/emergency/records'
import { on, reply, type Call } from '../../core/answers'
import { at, day } from '../../core/clock'
import { dictionaries } from '../../core/dictionaries'
import { idOf } from '../../core/ids'
import { records, type Kept } from '../../core/records'
import { refuse } from '../../core/refusal'
import { drillId, drills } from './drills'

dictionaries({ accept_flag: '0 待审核|1 已同意|2 已驳回' })

const approvers = new Set(['1001', '1003', 'admin'])

interface Request extends OperationRequest, Kept {
  dataId: string
  /** What changes in the drill once it is agreed to. */
  change: Partial<DrillPlan>
}

/**
 * drill is a position in the seeded drills, and they must exist by now because the description
 * reads the drill's name. Request 2 is already agreed to, and its drill is seeded with the new
 * person in charge.
 */
function request(nth: number, drill: number, acceptFlag: string, operationParam: string, change: Request['change']) {
  return {
    id: idOf(`operation ${nth}`),
    operationDesc: `修改演练：${drills.need(drillId(drill)).drillPlanName}`,
    operationParam,
    acceptFlag,
    tableName: '应急演练',
    reason: null,
    dataId: drillId(drill),
    change,
    createBy: '1004',
    createTime: at(-1 - 4 * nth, '15:00'),
  }
}

const requests = records<Request>({
  texts: { acceptFlag: 'accept_flag' },
  // Blanks the raw change in listed rows; the stored one stays, as acceptEdit needs it.
  add: () => ({ change: undefined }),
  seed: () => [
    request(0, 1, '0', `计划演练日期由 ${day(9)} 改为 ${day(16)}。原定当日变电所全停检修，值班人员无法参加。`, {
      drillPlanStartDate: day(16),
    }),
    request(1, 2, '0', '实际演练地点由“转炉炉前平台”改为“转炉主控室”。', { drillPlaceAc: '转炉主控室' }),
    request(2, 3, '1', '演练负责人由“王磊”改为“张敏”。', { drillPerson: '张敏' }),
  ],
})

function decide({ body, user }: Call<OperationRequest>, acceptFlag: string) {
  if (!approvers.has(user.username)) refuse('您没有审批权限')
  // A request is decided once, so an agreed change cannot be written again over later edits.
  if (requests.need(body.id).acceptFlag !== '0') refuse('该申请已审批，请勿重复操作')
  return requests.edit(body.id, { acceptFlag, reason: body.reason ?? null })
}

on('GET /bd/operationAccept/list', (call) => requests.page(call))
on('PUT /bd/operationAccept/acceptEdit', (call) => {
  const { dataId, change } = decide(call, '1')
  drills.edit(dataId, change)
  return reply('审批通过', null)
})
on('PUT /bd/operationAccept/applyCancel', (call) => {
  decide(call, '2')
  return reply('驳回成功', null)
})
