/*
 * Connects the requests about quality checks and rectifications with the functions of life, which
 * make the changes. Reading is answered here from the assignments, the check items, the
 * rectifications and the tasks of a run. Writing hands on what was sent together with the caller's
 * account, so that life can decide whether this person may do it.
 */
import { on, reply } from '../../core/answers'
import { tasksOf } from '../../core/flows'
import { namesOf } from '../../core/plant'
import { refuse } from '../../core/refusal'
import { abolish, accept, checkItems, evaluate, rectifications, rectify, reject, runOf, schedule, submit } from './life'
import { assignments } from './seed'

on('GET /qu/userAuditLevel/queryList', ({ user }) =>
  assignments.filter(({ by }) => by === user.username).map(({ of }) => Object.assign({ realName: user.realname }, of)),
)

on('GET /qu/checkTask/getTaskList', (call) =>
  checkItems
    .find(call, ({ createBy }) => createBy === call.user.username)
    .sort((one, other) => one.id.localeCompare(other.id))
    // a line without a number only heads those below it
    .map((item) => (item.serialNumber ? item : { checkContent: item.checkContent })),
)

on('POST /qu/checkTask/checkTask', ({ body, user }) => {
  // Only the number 1 may be entered this way; an item with another result is reported with a
  // plan, through submission below.
  if (body.evaluation !== 1) refuse('不符合项请填写整改计划')
  evaluate(body.id, 1, user.username)
  return null
})

const path = '/qu/rectificationRecord'

on(`GET ${path}/getList`, (call) => rectifications.page(call))
on(`GET ${path}/getInfoById`, ({ query }) => rectifications.need(query.id ?? ''))

on(`GET ${path}/getProcess`, ({ query }) => {
  const run = runOf(rectifications.need(query.id ?? ''))
  // Tasks that nobody has dealt with have no by and are left out, so the list is a history.
  // ifCompleted is true in whatever state but 'open'.
  return {
    ifCompleted: run.state !== 'open',
    list: tasksOf(run)
      .filter(({ by }) => by)
      .map(({ name, action, by, endTime, remark }) => ({
        taskName: action === 'void' ? '废除' : name,
        operatorUserName: namesOf(by),
        operatorTime: endTime,
        handleRemarks: remark || null,
      })),
  }
})

/**
 * The last part of each address, with its function and the message for success. The functions all
 * take the body and an account, which lets one loop register them.
 */
const changes = {
  submission: [submit, '提交成功'],
  handlerCompletionTime: [schedule, '计划完成时间已提交'],
  handleRectifySubmission: [rectify, '整改记录已提交'],
  handleReject: [reject, '已驳回到提报人'],
  handleAbolish: [abolish, '流程已废除'],
  taskAcceptance: [accept, '验收结论已提交'],
} as const
for (const [name, [change, done]] of Object.entries(changes)) {
  on(`POST ${path}/${name as keyof typeof changes}`, ({ body, user }) => {
    // A refusal in here ends the request before reply, so the message of success is sent only
    // after the change was made.
    change(body, user.username)
    return reply(done, null)
  })
}
