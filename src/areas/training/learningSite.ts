import { encode } from '@/host/address'
import { open } from '@/host/stack'
import { settings } from '@/service/settings'
import type { TrainingCourse } from './records'

const START = '/pages/index/index'

const openSite = (path: string, page?: string) => open('onlineTraining', { url: settings.roncooUrl + path, page })

export const openExam = ({ testPaperId, tempPeriodId }: TrainingCourse) =>
  openSite(START, `/pages/exam/startExam?src=korvane&examType=2&id=${testPaperId ?? ''}&periodId=${tempPeriodId ?? ''}`)

export const openExamRecords = () => openSite(START, '/package/account/exam/record')

export const openExplanation = (recordId: string) => openSite(`/pages/exam/explain?recordId=${recordId}`)

/**
 * The address that the frame shows, or why there is none. The session's token is added only here, so that it stands in
 * no address of the app, and only for the site's own entries.
 */
export function siteSource({ url, page }: { url?: string; page?: string }, token: string, tenant: string) {
  const site = settings.roncooUrl
  if (!site) return { problem: '在线培训未配置，请联系管理员（缺少 roncooUrl）' }
  const signIn = `?token=${token}&src=korvane`
  if (!url) return { src: `${site}${signIn}&orgNo=${tenant}` }
  if (!url.startsWith(`${site}/`)) return { problem: '该地址不属于本系统，无法打开' }
  return { src: url + (url === site + START ? signIn : '') + (page ? `&page=${encode(page)}` : '') }
}
