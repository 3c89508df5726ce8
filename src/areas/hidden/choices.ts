import { pickFromReport } from '@/areas/onlineForms/report'
import { tip } from '@/kit/action/tip'
import type { Option } from '@/kit/types'
import { http } from '@/service/http'

/** The special checks that are under way. */
export async function getSpecialCheckType(): Promise<Option[]> {
  const refuse = () => tip.error('获取属性失败!')
  const { success, result } = await http
    .get('/bd/specialCheckType/list', { pageNo: 1, pageSize: 1000, status: 2 })
    .catch((failure: unknown) => {
      refuse()
      throw failure
    })
  if (!success) refuse()
  return (result?.records ?? []).map(({ id, taskName }) => [id, taskName])
}

/** Lets the user choose the project that something belongs to. */
export const openPopupSelect = () =>
  pickFromReport(
    'tbd_sap_ps001',
    { projectName: 'project_name', projectSapId: 'id' },
    { show: 'project_name,project_code,project_type', search: 'project_name,project_code' },
  )
