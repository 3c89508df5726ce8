/*
 * Answers the routes about hidden troubles. Lists and single records are read from troubles; steps
 * of the process go to the functions of ./life, and inform then sends a notice to whoever is
 * concerned next. Withdrawing ends the run here, and deleting is open to drafts alone. Own drafts
 * are also handed to the shared draft box, from which the two draft routes read.
 */
import type { RelevanceCheck, Track } from '@/areas/hidden/records'
import { onPublic, on } from '../../core/answers'
import { day } from '../../core/clock'
import { departs } from '../../core/departs'
import { textOf } from '../../core/dictionaries'
import { drafts, draftsOf } from '../../core/drafts'
import { endRun, openTasks, runs, tasksOf, type Run } from '../../core/flows'
import { sendNotice } from '../../core/notices'
import { namesOf } from '../../core/plant'
import { cut } from '../../core/records'
import { refuse } from '../../core/refusal'
import {
  specialChecks,
  type Trouble,
  has,
  isDraft,
  isListed,
  departOfPerson,
  runOf,
  handlersOf,
  troubles,
  reportQuickly,
  saveDraft,
  report,
  rectify,
  accept,
  move,
  dismiss,
} from './life'

const path = '/dc/hiddenTroubleManageInf'

on(`GET ${path}/getInfoById`, ({ query }) => troubles.show(troubles.need(query.id ?? '')))
on(`GET ${path}/getListForAppOnPage`, (call) => troubles.page(call, isListed))
on(`GET ${path}/myHiddenTroubleList`, (call) => {
  const { username } = call.user
  // Joins three fields into one list of accounts. An empty rectifier leaves an empty entry, as in
  // '1002,1005,,1001', which matches no account name.
  const isMine = (row: Trouble) =>
    row.createBy === username || has(`${row.rectifyPersonId},${row.rectifier},${row.accepters}`, username)
  return troubles.page(call, (row) => isListed(row) && isMine(row))
})

on(`GET ${path}/exportCountForApp`, (call) => {
  const found = troubles.find(call, isListed)
  return departs
    .map(({ id, departName }) => {
      // Counts a trouble for its own department only, not for those above it, so no trouble is
      // counted twice. Departments without any are dropped below.
      const own = found.filter(({ hiddenTroubleOrgId }) => hiddenTroubleOrgId === id)
      return { departName, createSum: own.length, rectifySum: own.filter((row) => row.rectifyStatus === '02').length }
    })
    .filter(({ createSum }) => createSum)
})

/** What happened to a hidden trouble; with what is still to be done now, if asked for. */
function track(row: Trouble, run: Run | undefined, pending = false): Track {
  // by may name several accounts, as in '1002,1005': all are shown, but the department is that of
  // the first. When no name is found, as for a stranger's report, the typed name is used.
  const step = (titleName: string, by: string, endDate: string, comment: string | null) => ({
    titleName,
    assignee: namesOf(by) || (row.checkPersonName ?? ''),
    userDepartName: departOfPerson(by.split(',')[0]!),
    endDate,
    hiddenTroubleDescribe: row.hiddenTroubleDescribe,
    comment,
  })
  // Actions that are not listed here show the name of their node.
  const titles = { entrust: '流转', void: '作废', withdraw: '撤回' } as Record<string, string>
  // a draft is in no flow
  if (!run) return { ifCompleted: false, list: [step('提报', row.createBy ?? '', row.createTime, null)] }
  // Every state but open counts as completed, also void and withdrawn. A finished task needs
  // somebody who did it, except the start, which a stranger may have made; unfinished ones appear
  // only when pending is set.
  return {
    ifCompleted: run.state !== 'open',
    list: tasksOf(run)
      .filter(({ by, endTime, action }) => (endTime ? by || action === 'start' : pending))
      .map(({ name, action, by, holder, people: group, endTime, remark }) =>
        step(titles[action] ?? name, by || holder || group.join(','), endTime, remark || null),
      ),
  }
}

on(`GET ${path}/getTrackList`, ({ query }) => {
  const row = troubles.need(query.id ?? '')
  return track(row, runOf(row))
})
// Takes the run that was asked for, which need not be the one the record points to now, and
// includes its open tasks.
on(`GET ${path}/getTrackHisByFlowId`, ({ query }) => {
  const run = runs.need(query.flowId ?? '')
  return track(troubles.need(run.record), run, true)
})

on('GET /dc/relevanceCheck/queryRelevanceByMainId', (call) => {
  const { relevanceCheckListList } = troubles.need(call.query.mainTroubleId ?? '')
  // The entries get their ids from their position, '1' for the first.
  const checks = (relevanceCheckListList ?? []).map((check, nth): RelevanceCheck & { isBlack_dictText: string } => ({
    id: String(nth + 1),
    relevanceDepartName: check.relevanceCheckDepartName,
    checkMoney: check.checkMoney,
    checkScore: check.checkScore,
    portalCheckPerson: check.portalCheckPerson,
    realname: namesOf(check.portalCheckPerson),
    isBlack: check.isBlack,
    isBlack_dictText: textOf('common_type_black', check.isBlack),
  }))
  return cut(checks, call)
})
on('GET /bd/specialCheckType/list', (call) => specialChecks.page(call))

/**
 * Each key is the end of a route. The functions share one shape, body and username in, changed
 * record out, which lets the loop below treat them alike.
 */
const changes = {
  manageInfoAdd: report,
  saveDraft,
  handlerRectification: rectify,
  taskMove: move,
  taskAcceptance: accept,
  invalidProcess: dismiss,
}
for (const [name, change] of Object.entries(changes)) {
  on(`POST ${path}/${name as keyof typeof changes}`, ({ body, user }) => {
    // The change comes first: a refusal leaves no notice behind, and inform sees the task that the
    // step has opened.
    inform(change(body as never, user.username), user.username)
    return null
  })
}

/** Tells those who have to go on with it, or, at its end, those who had to do with it. */
export function inform(row: Trouble, by: string) {
  const run = runOf(row)
  if (!run) return
  const [task] = openTasks(run)
  const titile = task ? `隐患待处理：${task.name}` : run.state === 'void' ? '隐患已作废' : '隐患已验收'
  // When 1002 rectifies a report of 1001, the acceptance is open and 1001 is told. When 1001 then
  // accepts, no task is left, and of finder and rectifier only 1002 remains, since the one who
  // acted is taken out.
  const recipients = task ? handlersOf(row).split(',') : [row.createBy ?? '', row.rectifier]
  const others = recipients.filter((username) => username && username !== by)
  const { id: busId, hiddenTroubleDescribe: msgAbstract } = row
  if (others.length) sendNotice({ titile, msgAbstract, busType: 'hiddenTrouble', busId }, others)
}

onPublic(`POST ${path}/simpleAdd`, ({ body, visitor }) => {
  // An empty account stands for a stranger; inform then leaves nobody out as the actor.
  const by = visitor?.username ?? ''
  inform(reportQuickly(body, by), by)
  return null
})

on(`POST ${path}/copy`, ({ body, user }) => {
  // Without the id, saveDraft makes a new record. It takes report fields only, so the number, the
  // statuses and the run of the original do not come along; the deadline becomes seven days from
  // now.
  const { id: _id, ...copied } = troubles.need(body.id)
  saveDraft({ ...copied, userNames: copied.rectifyPersonId, rectifyDate: day(7) }, user.username)
  return null
})

on(`PUT ${path}/callBackProcess`, ({ body, user }) => {
  const row = troubles.rows.find(({ hiddenTroubleNumber }) => hiddenTroubleNumber === body.hiddenTroubleNumber)
  const run = row && runOf(row)
  // Drafts have an empty number, so an empty one in the body could match one of them and is
  // refused by itself.
  if (!body.hiddenTroubleNumber || run?.state !== 'open') refuse('该隐患没有进行中的流程')
  if (run.starter !== user.username) refuse('只能撤回自己提报的隐患')
  endRun(run, 'withdrawn', user.username)
  return null
})

on(`PUT ${path}/edit`, ({ body }) => {
  // Picks out the four fields about causes, so that nothing else in the body can reach the record.
  const { id, troubleReason, troubleReason2, ycOperation, ycOperation2 } = body
  troubles.edit(id, { troubleReason, troubleReason2, ycOperation, ycOperation2 })
  return '隐患原因更新成功'
})

on(`DELETE ${path}/delete`, ({ query, user }) => {
  if (!isDraft(troubles.need(query.id ?? ''))) refuse('只能删除草稿')
  troubles.removeOwn(query.id!, user.username)
  return null
})

drafts((username) =>
  troubles.rows
    .filter((row) => isDraft(row) && row.createBy === username)
    .map(({ id, hiddenTroubleDescribe: htDescribe, createTime }) => ({ id, type: 'dc', htDescribe, createTime })),
)

on('GET /pm/majorHiddenTrouble/myDraftCount', ({ user }) => draftsOf(user.username).length)
on('GET /pm/majorHiddenTrouble/getDraftList', (call) => {
  // The page may send the word between asterisks, which are removed. An empty word matches every
  // draft.
  const keyWord = (call.query.keyWord ?? '').replaceAll('*', '')
  return cut(
    draftsOf(call.user.username).filter(({ htDescribe }) => (htDescribe ?? '').includes(keyWord)),
    call,
  )
})
