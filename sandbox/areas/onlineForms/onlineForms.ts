/*
 * Defines three online forms with their fields and approval steps, gives two of them sample rows,
 * and serves the rows of any registered table. A call names the form by its id, from which the
 * table is found; reading and editing then need a record id too. Both writing routes run checkRow
 * on the body and pass it through entered before it reaches the store. An edit also depends on
 * whether the row is already in a flow.
 */
import type { FieldSchema, OnlineRecord } from '@/areas/onlineForms/records'
import { on } from '../../core/answers'
import { at, clock, day } from '../../core/clock'
import { picture } from '../../core/files'
import { applicant, isFor, startRun, tasks, type Node } from '../../core/flows'
import { idOf } from '../../core/ids'
import { refuse } from '../../core/refusal'
import { seed } from '../../core/seeds'
import { checkRow, needTable, table, tableOfForm, tables, type Table, type TableRow } from '../../core/tables'

/**
 * Numbers the choices from '1' in the order given, and rows store these numbers. The sample
 * measures '1,2,4' thus mean 停电挂牌, 能量锁定 and 专人监护; inserting a choice in the middle would change
 * what stored rows say.
 */
const pick = (...texts: string[]): FieldSchema['enum'] =>
  texts.map((text, nth) => ({ value: String(nth + 1), text, title: text }))

/**
 * Shared by the repair request and the gas licence, so a change here touches both.
 */
const director: Node<TableRow> = { key: 'depart_audit', name: '厂部审批', who: () => ['1003'] }

const forms = {
  formUrl: 'modules/bpm/task/form/OnlineFormDetail',
  formUrlMobile: 'check/onlineForm/detail',
}

/**
 * The popup field pairs orgFields with destFields by position: name goes to device_name and code
 * to device_code, which is why device_code itself is disabled. The names in orgFields must be
 * columns of the el_device report. title names the field whose text stands for the row in lists.
 */
const repair = table('dev_repair_request', {
  name: '设备检修申请',
  title: 'reason',
  required: ['device_name', 'repair_kind', 'start_day', 'leader', 'reason'],
  fields: {
    device_name: {
      view: 'popup',
      title: '检修设备',
      code: 'el_device',
      orgFields: 'name,code',
      destFields: 'device_name,device_code',
    },
    device_code: { view: 'text', title: '设备编号', ui: { widgetattrs: { disabled: 1 } } },
    repair_kind: { view: 'list', title: '检修类别', enum: pick('日常检修', '定期检修', '抢修') },
    urgent: { view: 'radio', title: '紧急程度', enum: pick('一般', '紧急') },
    start_day: { view: 'date', title: '计划日期' },
    stop_time: { view: 'datetime', title: '停机时间' },
    hours: { view: 'number', title: '预计工时', type: 'number' },
    people: { view: 'number', title: '作业人数', type: 'integer', pattern: 'z' },
    risks: { view: 'list_multi', title: '主要风险', enum: pick('高处坠落', '机械伤害', '触电', '煤气中毒', '灼烫') },
    measures: { view: 'checkbox', title: '安全措施', enum: pick('停电挂牌', '能量锁定', '气体检测', '专人监护') },
    leader: { view: 'sel_user', title: '检修负责人' },
    depart: { view: 'sel_depart', title: '检修部门' },
    maker_area: { view: 'pca', title: '厂家所在地' },
    phone: { view: 'text', title: '联系电话', pattern: '^1\\d{10}$' },
    reason: { view: 'textarea', title: '检修内容' },
    photo: { view: 'image', title: '现场照片' },
    plan: { view: 'file', title: '检修方案' },
    route: { view: 'map_line', title: '运输路线' },
    parts: { view: 'tab', title: '备件明细' },
  },
  nodes: [applicant, director],
  // With bpm_status '1' and no run started, this row shows up in the draft list of 1002. The days
  // are relative, so the planned date stays two days ahead.
  seed: () => [
    {
      id: idOf('repair 0'),
      device_name: '2号助燃风机',
      device_code: '200101',
      repair_kind: '2',
      urgent: '1',
      start_day: day(2),
      stop_time: at(2, '08:30'),
      hours: '6.5',
      people: '4',
      risks: '2,3',
      measures: '1,2,4',
      leader: '1002,1004',
      depart: '',
      maker_area: '420107',
      phone: '13800001002',
      reason: '更换2号助燃风机非驱动端轴承，并校正联轴器。',
      photo: picture('repair', '2号助燃风机'),
      plan: '',
      route: '',
      bpm_status: '1',
      createBy: '1002',
      createTime: at(-1, '15:10'),
    },
  ],
})

const gearRequest = table('dev_gear_request', {
  name: '劳保用品申领',
  title: 'remark',
  required: ['gear', 'amount'],
  fields: {
    gear: { view: 'list', title: '用品名称', type: 'number', enum: pick('安全帽', '防护手套', '防尘口罩', '安全带') },
    amount: { view: 'number', title: '申领数量', type: 'integer', pattern: 'z' },
    remark: { view: 'textarea', title: '申领说明' },
    given: { view: 'number', title: '实发数量', type: 'integer', pattern: 'z' },
  },
  // whoever hands the gear out enters how much there was
  nodes: [
    applicant,
    { key: 'store_audit', name: '仓库发放', who: () => ['1001', '1003'], form: 'check/onlineForm/flowedit' },
  ],
})

// Not kept in a constant, since nothing here starts its flow; the routes reach it through the
// table registry.
table('dev_tdw_gas_license', {
  name: '煤气作业许可证',
  title: 'work_content',
  required: ['work_content', 'work_place'],
  fields: {
    work_place: { view: 'text', title: '作业地点' },
    work_content: { view: 'textarea', title: '作业内容' },
    start_time: { view: 'datetime', title: '开始时间' },
    end_time: { view: 'datetime', title: '结束时间' },
    guardian: { view: 'sel_user', title: '监护人' },
  },
  nodes: [applicant, director],
})

seed(() => {
  // Builds on the seeded draft and replaces device and reason, so the rows of the table must be
  // there before this runs.
  const running = {
    ...repair.rows.need(idOf('repair 0')),
    device_name: '除尘风机',
    device_code: '200102',
    reason: '除尘风机叶轮找平衡。',
  }
  clock.during(at(-2, '10:20'), () => startRun(repair.flow, repair.rows.add(running, '1002').id, '1002', forms))
  // Row and run are both made inside the same moment, forty days back, so that neither carries
  // today's date.
  clock.during(at(-40, '09:00'), () => {
    const { id } = gearRequest.rows.add({ gear: 1, amount: 4, remark: '新进班组的四人各一顶。' }, '1022')
    startRun(gearRequest.flow, id, '1022', forms)
  })
})

// The keys of the registry are table names, and they are what getFormItemBytbname takes.
on('GET /joa/designform/designFormCommuse/queryOnlineFormList', () =>
  [...tables].map(([desformCode, { name }]) => ({ desformCode, desformName: name })),
)
on('GET /online/cgform/api/getFormItemBytbname/*', ({ rest }) => needTable(rest).form)

/** A form's id, and a record's behind it. */
function addressed(rest: string): { of: Table; id: string } {
  // Splits 'form/record' at the slash; a path with the form alone gives an empty record id, which
  // is enough for adding.
  const [form = '', id = ''] = rest.split('/')
  return { of: tableOfForm(form), id }
}

/** What a client may set: everything but what the server itself keeps of a record. */
function entered({
  id: _id,
  createBy: _by,
  createTime: _at,
  flowId: _run,
  bpmStatus: _state,
  ...values
}: OnlineRecord) {
  // Whatever is not named above passes through, so a new field that the server keeps for itself
  // must be added to that list.
  return values
}

on('GET /online/cgform/api/form/*', ({ rest }) => {
  const { of, id } = addressed(rest)
  return of.rows.need(id)
})
on('POST /online/cgform/api/form/*', ({ rest, body, user }) => {
  const { of } = addressed(rest)
  // Runs before the row is added, so a body that it refuses leaves nothing in the table.
  checkRow(of, body)
  return of.rows.add(entered(body), user.username).id
})
on('PUT /online/cgform/api/form/*', ({ rest, body, user }) => {
  const { of } = addressed(rest)
  const row = of.rows.need(String(body.id))
  // Once a row has a flowId, its creator has no right to edit by that alone: one of the run's
  // tasks must be for the caller. This lets the store enter the issued amount in a gear request
  // made by somebody else. Before that, only the creator may edit.
  const mayEdit = row.flowId
    ? tasks.rows.some((task) => task.run === row.flowId && isFor(task, user.username))
    : row.createBy === user.username
  if (!mayEdit) refuse('该数据已在流程中，不能修改')
  checkRow(of, body, row.id)
  // The stored bpm_status comes after the spread and so wins over one sent in the body; entered
  // does not strip that spelling.
  of.rows.edit(row.id, { ...entered(body), bpm_status: row.bpm_status })
  return null
})
