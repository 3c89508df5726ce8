import { encode } from '@/host/address'
import { settings } from './settings'

/** A report's address, or in words for the user which settings it lacks. Both fit `OutsidePage`. */
export type ReportSource = { src: string; problem?: undefined } | { src?: undefined; problem: string }

/** The server decodes a template's path twice, and wants every sign but "-", "_", "." and "~" encoded. */
const encodePath = (path: string) =>
  encode(encode(path).replace(/[!'()*]/g, (sign) => `%${sign.charCodeAt(0).toString(16).toUpperCase()}`))

function sourceOf(name: string, needsRef: boolean, ending: string, alsoNeeded: Record<string, unknown> = {}) {
  const { reportUrl = '', reportFolder, reportTemplates } = settings
  const { file, ref } = reportTemplates?.[name] ?? {}
  const hasFolder = !!file?.includes('/')
  const needed = {
    reportUrl,
    reportFolder: hasFolder || reportFolder,
    [`reportTemplates.${name}.file`]: file,
    [`reportTemplates.${name}.ref`]: !needsRef || ref,
    ...alsoNeeded,
  }
  const missing = Object.entries(needed).flatMap(([key, value]) => (value ? [] : key))
  if (missing.length) return { problem: `报表服务未配置，请联系管理员（缺少 ${missing.join('、')}）` }
  const path = encodePath(hasFolder ? file! : `${reportFolder}/${file}`)
  const design = needsRef ? `&ref_t=design&op=write&ref_c=${ref}` : ''
  return { src: `${reportUrl.replace(/\/+$/, '')}/webroot/decision/view/report?viewlet=${path}${design}${ending}` }
}

/** A report as a page. It is signed in to by the report server's own token, never by the session's. */
export function reportPage(template: string): ReportSource {
  const { fineReportToken } = settings
  return sourceOf(template, true, `&ssoToken=${fineReportToken}`, { fineReportToken })
}

/** One record drawn as a picture, without any token. `withRef`: the template is one with a design reference. */
export const reportImage = (template: string, mainId: string, { withRef = false } = {}): ReportSource =>
  sourceOf(template, withRef, `&mainId=${encode(mainId)}&format=image`)
