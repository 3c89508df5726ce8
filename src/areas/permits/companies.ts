import type { PagePath } from '@/host/pages'
import { http } from '@/service/http'
import type { ProcessType } from '@/areas/workflow/processes'
import type { Company, PermitKind } from './catalogue'
import type { Permit } from './records'

/** The event after which the lists load anew: a permit was saved. */
export const REFRESH = 'refreshListByNaviBack'

/** The fuel firm's tenant. Its special work runs in flows of its own. */
export const FUEL_TENANT = 12

/** The firm that a code stands for; nothing where there is none, or none that this kind of work has forms for. */
export function companyOf(kind: PermitKind, code?: string | null): Company | undefined {
  const company = code === 'nil' || code === 'yh' ? 'kb' : code
  return company && company in kind.formUrls ? (company as Company) : undefined
}

/** Special work, in contrast to the firms that have forms of their own. */
export const isSpecial = (company?: string | null) => company === 'tx' || company === 'zd'

type PermitToStart = Pick<Permit, 'id' | 'company' | 'tenantId'>

/** How a permit gets into the approval of its firm. One that names no firm goes with the user's own. */
export function permitProcess(kind: PermitKind, ownCompany: () => Company = () => kind.company) {
  const firm = ({ company }: PermitToStart) => companyOf(kind, company) ?? ownCompany()
  return {
    start(row) {
      const company = firm(row)
      const fuel = row.company === 'tx' && row.tenantId === FUEL_TENANT
      return {
        flowCode: (fuel && kind.flowCodes.mq) || kind.flowCodes[company]!,
        formUrl: kind.formUrls[company]!,
        formUrlMobile: `applyform/${company === 'tx' ? kind.form : kind.ticket}`,
      }
    },
    // ends the applicant's own first task
    link(flowId, row) {
      const segment = firm(row) === 'kb' || kind.name === 'gas' ? '' : `/${firm(row)}`
      return http.post(`/dw/${kind.family}/autoCompleteTask${segment}`, { flowId, id: row.id })
    },
  } satisfies ProcessType<PermitToStart>
}

/** The page on which a firm writes a permit. */
export function editorOf({ name }: PermitKind, company: Company): PagePath {
  if (isSpecial(company)) return `/subPages/specialWork/${name}${company === 'zd' ? 'Zd' : ''}AddEdit` as PagePath
  return `/subPages/dangerWorkPermit${company === 'rw' ? 'Rw' : ''}/${name}Permit` as PagePath
}

/** The page that a stored permit opens on: special work has one of its own, the firms show their editor. */
export const pageOf = (kind: PermitKind, company: Company) =>
  editorOf(kind, company).replace(/AddEdit$/, 'Detail') as PagePath

declare module '@/host/events' {
  interface AppEvents {
    [REFRESH]: []
  }
}
