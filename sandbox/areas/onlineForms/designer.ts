/*
 * Plays the form designer: it draws the forms listed in designed, keeps what is entered in them,
 * and starts their approval flows. An entry is saved first, and its id then goes either into a
 * draft or straight into a run; a draft can be started later and is then removed. The draft list
 * at the end joins these drafts with unsent rows of the online forms, which live in other tables.
 */
import type { ApprovalDraft, DesignerStart, DesignFormFlow } from '@/areas/onlineForms/records'
import { findSession } from '../../core/accounts'
import { onPublic, on, FileReply } from '../../core/answers'
import { designerPage, type DesignerField } from '../../core/designerPage'
import { applicant, flow, flowByCode, startRun, type Flowing } from '../../core/flows'
import { idOf } from '../../core/ids'
import { cut, records } from '../../core/records'
import { refuse } from '../../core/refusal'
import { needTable, tables } from '../../core/tables'

/** What was entered in a form of the designer. */
interface Data extends Flowing {
  desformCode: string
  /**
   * An object as JSON text, keyed by the first element of each entry in the form's fields.
   */
  desformDataJson: string
}

interface Draft extends DesignerStart {
  id: string
  createBy?: string
  createTime?: string
}

const data = records<Data>({})
const drafts = records<Draft>({})

/**
 * The two omitted properties are filled in when the list of flows is answered: the id from the
 * form's code, titleExp as an empty text.
 */
interface Designed extends Omit<DesignFormFlow, 'id' | 'titleExp'> {
  desformName: string
  fields: DesignerField[]
  /** The online form that keeps the values as well. */
  onlineForm?: string
}

/**
 * A field is its key, its label and, where needed, either a list of choices or 'long'. The order
 * matters, since titleOf takes the first field as the title of an entry.
 */
const designed: Designed[] = [
  {
    desformCode: 'safety_advice',
    desformName: '安全合理化建议',
    procName: '合理化建议审批',
    procType: 'business',
    fields: [
      ['title', '建议主题'],
      ['place', '涉及区域', ['炼铁厂', '炼钢厂', '能源动力厂']],
      ['content', '建议内容', 'long'],
    ],
  },
  {
    desformCode: 'gear_return',
    desformName: '劳保退换',
    procName: '劳保退换审批',
    procType: 'business',
    onlineForm: 'dev_gear_request',
    fields: [
      ['amount', '退换数量'],
      ['remark', '退换原因', 'long'],
    ],
  },
  {
    desformCode: 'car_pass',
    desformName: '厂内车辆通行证',
    procName: '车辆通行审批',
    procType: 'oa',
    fields: [
      ['plate', '车牌号'],
      ['gate', '进出大门', ['1号门', '3号门']],
      ['reason', '事由', 'long'],
    ],
  },
]

/**
 * The code under which the loop below registers a flow and start finds it again; both must go
 * through here.
 */
const codeOf = (desformCode: string) => `desform_${desformCode}`

// One flow for each form, while the entries of all forms share the one store data.
for (const { desformCode, desformName, procName, fields } of designed) {
  flow<Data>({
    code: codeOf(desformCode),
    name: `${procName}流程`,
    table: desformCode,
    of: data,
    nodes: [applicant, { key: 'depart_audit', name: '厂部审批', who: () => ['1003'] }],
    title: () => desformName,
    // The arrow puts off the use of titleOf, a const declared further down; calling it while this
    // loop runs would throw.
    about: (row) => titleOf(row, fields),
  })
}

/**
 * Takes the key of the first field only. For gear_return that is amount, so an entry of
 * {"amount":3,"remark":"x"} has the title "3"; a missing value gives an empty text.
 */
const titleOf = ({ desformDataJson }: Data, [[first]]: DesignerField[]) =>
  String(JSON.parse(desformDataJson)[first] ?? '')

const needDesigned = (code: string): Designed =>
  designed.find(({ desformCode }) => desformCode === code) ?? refuse('表单不存在')

on('GET /act/process/extActDesignFlowData/getDesFormFlows', () =>
  designed.map(({ desformCode, desformName, procName, procType }) => ({
    id: idOf(`design ${desformCode}`),
    desformCode,
    desformName,
    procName,
    procType,
    titleExp: '',
  })),
)

/* The designer's own pages. They carry the token in their address. */

for (const mode of ['add', 'edit', 'detail'] as const) {
  onPublic(`GET /desform/${mode}/*`, ({ rest, query }) => {
    const [code = '', id = ''] = rest.split('/')
    const sheet = (text: string) => new FileReply('text/html; charset=utf-8', text)
    // The route is public, so the token in the query is checked here, before any form or entry is
    // looked up. The failures here come back as a small page, as the answer is shown as HTML.
    if (!findSession(query.token ?? '')) return sheet('<p>登录已过期</p>')
    const form = designed.find(({ desformCode }) => desformCode === code)
    if (!form) return sheet('<p>表单不存在</p>')
    // Without an id behind the code, as when adding, the form starts with no values.
    const values = id ? JSON.parse(data.need(id).desformDataJson) : {}
    const { desformName: name, fields, onlineForm } = form
    return sheet(designerPage({ mode, name, fields, onlineForm, values }))
  })
}

on('POST /desform/data/add', ({ body: { desformCode, desformDataJson }, user }) => {
  needDesigned(desformCode)
  // The id returned here is what the draft and start routes expect as desformDataId.
  return data.add({ desformCode, desformDataJson }, user.username).id
})
on('PUT /desform/data/edit', ({ body: { id, desformDataJson }, user }) => {
  if (data.need(id).createBy !== user.username) refuse('只能修改自己的数据')
  // Only the values are replaced; the entry stays with the form it was made for.
  return data.edit(id, { desformDataJson }).id
})
on('GET /desform/data/queryById', ({ query }) => data.need(query.id ?? ''))

// the designer names the record in the online form, which keeps a copy and has no process of its own
on('POST /online/cgform/api/crazyForm/*', ({ rest, body, user }) => {
  const row = needTable(rest).rows.add(body, user.username)
  // Puts the id from the body in place of the one the row had, because the PUT below looks the row
  // up by that id.
  return (row.id = String(body.id))
})
on('PUT /online/cgform/api/crazyForm/*', ({ rest, body }) => needTable(rest).rows.edit(String(body.id), body).id)

/* Drafts and starts. */

const start = (desformCode: string, dataId: string, username: string) =>
  startRun(flowByCode(codeOf(desformCode)), dataId, username, {
    formUrlMobile: `{{DOMAIN_URL}}/desform/detail/${desformCode}/${dataId}?token={{TOKEN}}`,
  }).id

on('POST /act/process/extActDesignFlowData/add', ({ body, user }) => {
  // Refuses a draft without an entry behind it. The draft list needs the entry for the title, so
  // one such draft would make the whole list fail.
  data.need(body.desformDataId)
  drafts.add(body as DesignerStart, user.username)
  return null
})
on('POST /act/process/extActDesignFlowData/saveAndStartDesFormMutilProcess', ({ body, user }) => {
  start(body.desformCode, body.desformDataId, user.username)
  return null
})
on('POST /act/process/extActProcess/startDesFormMutilProcess', ({ body, user }) => {
  const draft = drafts.need(body.id)
  if (draft.createBy !== user.username) refuse('只能提交自己的草稿')
  const run = start(draft.desformCode, draft.desformDataId, user.username)
  // Removed only after the run has started, so a failed start leaves the draft in place.
  drafts.remove(draft.id)
  return run
})

on('GET /joa/app/draftList', (call) => {
  const { username } = call.user
  // Among the online forms a draft is simply a row with bpm_status '1' created by the caller.
  // These get formType '1' and are found by formTableName and dataId; designer drafts get '2' and
  // carry designId, which the start route takes as its id.
  const online = [...tables].flatMap(([formTableName, { name, title, rows }]) =>
    rows.rows
      .filter(({ bpm_status, createBy }) => bpm_status === '1' && createBy === username)
      .map((row): ApprovalDraft => ({
        tableTxt: name,
        title: String(row[title] ?? ''),
        createTime: row.createTime,
        formType: '1',
        tableCode: '',
        designId: '',
        formTableName,
        dataId: row.id,
      })),
  )
  const designs = drafts.rows
    .filter(({ createBy }) => createBy === username)
    .map((draft): ApprovalDraft => ({
      tableTxt: draft.desformName,
      title: titleOf(data.need(draft.desformDataId), needDesigned(draft.desformCode).fields),
      createTime: draft.createTime,
      formType: '2',
      tableCode: draft.desformCode,
      designId: draft.id,
      formTableName: '',
      dataId: draft.desformDataId,
    }))
  // Newest first, by comparing the times as text.
  const all = [...online, ...designs].sort((one, other) =>
    String(other.createTime).localeCompare(String(one.createTime)),
  )
  // Gives the bare rows of the asked page, without what else cut returns.
  return cut(all, call).records
})
