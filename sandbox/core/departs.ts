import { idOf } from './ids'

export interface Depart {
  id: string
  orgCode: string
  departName: string
}

const departNames: Record<string, string> = {
  A01: 'Brantor集团',
  A01A01: '钢铁公司',
  A01A01A01: '安全环保部',
  A01A01A02: '炼铁厂',
  A01A01A02A01: '高炉车间',
  A01A01A02A02: '原料车间',
  A01A01A03: '人力资源部',
  A01A01A05: '炼钢厂',
  A01A01A05A01: '转炉车间',
  A01A01A06: '检修公司',
  A01A01A06A01: '钳工班',
  A01A01A17: '能源动力厂',
  A01A01A17A01: '电气车间',
  A01A01A90: '相关方',
  A01A02: '气体公司',
  A01A03: '燃料公司',
  A01A04: '工贸公司',
}

export const departs: Depart[] = Object.entries(departNames).map(([orgCode, departName]) => ({
  id: idOf(orgCode),
  orgCode,
  departName,
}))

/** A department by its name, for seeds. */
export function depart(name: string): Depart {
  const found = departs.find(({ departName }) => departName === name)
  if (!found) throw new Error(`No department "${name}"`)
  return found
}

/** The code of a department that is named by its id, or by the code itself. */
export const departOf = (idOrCode: string) => departs.find(({ id }) => id === idOrCode)?.orgCode ?? idOrCode

/** What the permits call a company, by the codes of its departments. */
const companies: Record<string, string> = { A01A01: 'tx', A01A02: 'pj', A01A03: 'rw', A01A04: 'zd' }
export const companyOf = (orgCode: string) => companies[orgCode.slice(0, 6)] ?? 'nil'

/** The names of several departments, in the order of their ids. */
export const departTexts = (ids?: string | null) =>
  (ids ?? '')
    .split(',')
    .map((one) => departs.find(({ id, orgCode }) => id === one || orgCode === one)?.departName ?? '')
    .join(',')
