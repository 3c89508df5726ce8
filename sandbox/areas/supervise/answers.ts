/*
 * Answers the requests about supervision records. Reading is done here, by joining names, shares
 * and history to the stored row; writing is left to `./life`, which receives the caller's account
 * and checks the rights. After a review this code also sends word: to the reporter when the record
 * was refused, and about the new hidden trouble once the chief has passed it.
 */
import { DRAFT, REFUSED, type AssessedPerson } from '@/areas/supervise/records'
import { on, reply } from '../../core/answers'
import { textOf } from '../../core/dictionaries'
import { drafts } from '../../core/drafts'
import { runs, tasksOf, type Action } from '../../core/flows'
import { sendNotice } from '../../core/notices'
import { namesOf } from '../../core/plant'
import { cut } from '../../core/records'
import { refuse } from '../../core/refusal'
import { inform } from '../hidden/answers'
import { departOfPerson } from '../hidden/life'
import { audit, remove, saveDraft, submit, supervisions, troubleOf, withdraw } from './life'

const path = '/pm/majorHiddenTrouble'

on(`GET ${path}/queryList`, (call) => {
  const { username } = call.user
  // a draft is nobody else's business
  const seen = supervisions.find(call, (row) => row.reviewStatus !== DRAFT || row.createBy === username)
  return cut(seen, call, (row) => ({
    ...supervisions.show(row),
    mySelfFlag: row.createBy === username,
    startUserName: namesOf(row.createBy ?? ''),
  }))
})

const asked = (id = '') => supervisions.need(id)

on(`GET ${path}/queryById`, ({ query }) => supervisions.show(asked(query.id)))
on(`GET ${path}/queryRelevanceUnitsByMainId`, ({ query }) => asked(query.id).relevanceUnits)
on(`GET ${path}/queryRelevanceCheckListByMainId`, ({ query }) =>
  asked(query.id).relevanceCheckListList.map((check) => {
    const realname = namesOf(check.portalCheckPerson)
    const isBlackText = textOf('common_type_black', check.isBlack)
    // `check` comes last, so a value stored in it wins over the one worked out here.
    return Object.assign({ realname, isBlackText, portalCheckPersonName_dictText: realname }, check)
  }),
)

/** People share what their department is assessed with. */
on(`GET ${path}/listRelevanceCheckListByMainId`, (call) => {
  const row = asked(call.query.tpmMajorHiddenTroubleId)
  const assessed = [row, ...row.relevanceCheckListList].flatMap(({ portalCheckPerson, checkMoney }) => {
    const accounts = (portalCheckPerson ?? '').split(',').filter(Boolean)
    // Rounded to cents: 300 for two is 150 each, 100 for three is 33.33 each. With no accounts the
    // division means nothing, but then no entry is made either.
    const share = Math.round((Number(checkMoney) * 100) / accounts.length) / 100
    return accounts.map((one): AssessedPerson => ({
      realname: namesOf(one),
      post: departOfPerson(one),
      checkMoney: share,
    }))
  })
  return cut(assessed, call)
})

on(`GET ${path}/queryHtInfoByMainId`, ({ query }) => troubleOf(asked(query.id)) ?? refuse('该记录没有关联的隐患'))

const results: Partial<Record<Action, string>> = { next: '通过', reject: '驳回' }

/** Every review that a record was in: why it came back is still read once it was taken back and sent again. */
on(`GET ${path}/getProcessHis`, ({ query }) => {
  const { id } = asked(query.id)
  const all = runs.rows.filter(({ record }) => record === id).reverse()
  // `every` is true for an empty list, so the length keeps a draft that was never sent from
  // counting as completed. Tasks without a `by` are left out of the list, and a withdrawal has no
  // result.
  return {
    ifCompleted: all.length > 0 && all.every(({ state }) => state !== 'open'),
    list: all
      .flatMap(tasksOf)
      .filter(({ by }) => by)
      .map(({ name, by, endTime, action, remark }) => ({
        taskName: action === 'withdraw' ? '撤回' : name,
        operatorUserName: namesOf(by),
        operatorTime: endTime,
        handleResult: results[action] ?? null,
        handleRemarks: remark || null,
      })),
  }
})

on(`POST ${path}/save`, ({ body, user }) => {
  // The empty id makes this a new record even if the form carries one.
  submit({ ...body, id: '' }, user.username)
  return null
})
on(`POST ${path}/edit`, ({ body, user }) => {
  // Looked up first, because `submit` would take a missing id for a new record.
  submit({ ...body, id: asked(body.id).id }, user.username)
  return null
})
on(`POST ${path}/saveDraft`, ({ body, user }) => {
  saveDraft(body, user.username)
  return null
})
on(`POST ${path}/copy`, ({ body, user }) => {
  // `saveDraft` keeps form fields only, so the number, status and process of the source are not
  // copied.
  saveDraft({ ...asked(body.id), id: '' }, user.username)
  return null
})
on(`PUT ${path}/callBackProcess`, ({ body, user }) => {
  withdraw(body.id, user.username)
  return null
})
on(`DELETE ${path}/delete`, ({ query, user }) => {
  remove(query.id ?? '', user.username)
  return null
})

on(`POST ${path}/audit`, ({ body, user }) => {
  const { row, node } = audit(body, user.username)
  // `audit` has already changed the row, so this is the status after the verdict. Anything else at
  // the chief is an approval, which has just made the trouble that `troubleOf` finds.
  if (row.reviewStatus === REFUSED) {
    const msgAbstract = `${row.hiddenTroubleDescription}：${body.reviewOpinion}`
    sendNotice({ titile: '巡查督导审核未通过', msgAbstract }, [row.createBy!])
  } else if (node === 'chief') inform(troubleOf(row)!, user.username)
  return reply(body.approve === '1' ? '审核成功' : '已驳回', null)
})

drafts((username) =>
  supervisions.rows
    .filter((row) => row.reviewStatus === DRAFT && row.createBy === username)
    .map(({ id, hiddenTroubleDescription: htDescribe, createTime }) => ({ id, type: 'pm', htDescribe, createTime })),
)
