/*
 * Offers four lists as reports and answers for their columns, search fields and rows. Each report
 * gives its rows through a function that is called on every data request, so devices and people
 * are read as they are then. The data route filters these rows by the report's own search fields
 * and lets cut take the asked page.
 */
import { on } from '../../core/answers'
import { equipmentList, people, placePath } from '../../core/plant'
import { cut } from '../../core/records'
import { needReport, reports } from '../../core/reports'

/**
 * The order is code, name, type, as the destructuring in the report relies on.
 */
const projects = [
  ['P2026-014', '2号高炉热风炉大修', '检修'],
  ['P2026-021', '煤气除尘系统改造', '技改'],
  ['P2026-033', '1号变电所增容', '技改'],
  ['P2026-047', '转炉炉前平台护栏更新', '维修'],
  ['P2026-052', '氧气球罐定期检验', '检验'],
  ['P2026-058', '原料皮带机防护罩加装', '维修'],
] as const

/**
 * The third text repeats a project's name from above by hand, so a renamed project must be changed
 * here as well.
 */
const contracts = [
  ['HT-2026-108', '2号高炉检修总包合同', '2号高炉热风炉大修'],
  ['HT-2026-115', '除尘器布袋更换合同', '煤气除尘系统改造'],
  ['HT-2026-131', '变电所电缆敷设合同', '1号变电所增容'],
] as const

reports({
  tbd_sap_ps001: {
    name: '项目列表',
    columns: { project_name: '项目名称', project_code: '项目编号', project_type: '项目类型' },
    search: { project_name: '项目名称', project_code: '项目编号' },
    // Repeats the six projects in four stages, which makes 24 rows, enough to try paging. All
    // first stages come first: P2026-014-1 keeps the plain name, and P2026-014-2 is called
    // 2号高炉热风炉大修（2期）.
    rows: () =>
      Array.from({ length: 4 }, (_, stage) =>
        projects.map(([code, name, type]) => ({
          id: `${code}-${stage + 1}`,
          project_code: `${code}-${stage + 1}`,
          project_name: stage ? `${name}（${stage + 1}期）` : name,
          project_type: type,
        })),
      ).flat(),
  },
  contract_list: {
    name: '合同列表',
    columns: { contract_code: '合同编号', contract_name: '合同名称', project_name: '项目名称' },
    search: { contract_code: '合同编号', contract_name: '合同名称' },
    rows: () =>
      contracts.map(([contract_code, contract_name, project_name]) => ({
        id: contract_code,
        contract_code,
        contract_name,
        project_name,
      })),
  },
  el_device: {
    name: '设备列表',
    columns: { name: '设备名称', code: '设备编号', place: '所在场所' },
    search: { name: '设备名称' },
    // The device popup of the repair request copies name and code from these rows, so both keys
    // must stay.
    rows: () =>
      equipmentList.map(({ equipmentName, equipmentCode, place }) => ({
        name: equipmentName,
        code: equipmentCode,
        place: placePath(place),
      })),
  },
  tom_user: {
    name: '相关方人员',
    columns: { realname: '姓名', username: '账号', phone: '电话' },
    search: { realname: '姓名', phone: '电话' },
    // Compares the whole text of relTenantIds, so a person with several tenants in it would not
    // match one of them. Without self_tenant the tenant is '3'.
    rows: ({ query }) =>
      people.rows
        .filter(({ userType, relTenantIds }) => userType === '2' && relTenantIds === (query.self_tenant ?? '3'))
        .map(({ id, realname, username, phone = '' }) => ({ id, realname, username, phone })),
  },
})

on('GET /online/cgreport/api/getRpColumns/*', ({ rest }) => {
  const { name, columns } = needReport(rest)
  return {
    columns: Object.entries(columns).map(([dataIndex, title]) => ({ dataIndex, title })),
    cgRpConfigId: rest,
    cgRpConfigName: name,
  }
})
on('GET /online/cgreport/api/getQueryInfo/*', ({ rest }) =>
  Object.entries(needReport(rest).search).map(([field, label]) => ({ field, label })),
)
on('GET /online/cgreport/api/getData/*', (call) => {
  const { search, rows } = needReport(call.rest)
  // Asterisks are dropped and the rest is looked for anywhere in the value: '*风机*' finds each name
  // containing 风机. A field that is not asked for becomes an empty text, which every value
  // includes. Other query parameters do not filter here.
  const asked = Object.keys(search).map((field) => [field, (call.query[field] ?? '').replaceAll('*', '')] as const)
  // The filter comes before cut, so pages are counted over the matches and not over the whole
  // list.
  return cut(
    rows(call).filter((row) => asked.every(([field, text]) => String(row[field] ?? '').includes(text))),
    call,
  )
})
