import { decode } from '@/host/address'
import type { ReportTemplate } from '@/service/settings'
import { page, playSite } from './outside'

/** The report server's stand-in. Areas give it their templates by `playReport`. */

const FOLDER = '安全管理'
const TOKEN = 'local+report/token=='

interface Template extends ReportTemplate {
  /** The report as a page: the HTML below its heading. */
  html?: (url: URL) => string
  /** One record as an SVG picture; nothing where there is no such record. */
  image?: (mainId: string) => string | undefined
}

const templates = new Map<string, Template>()

/** Puts a template on the server, and into the client's `reportTemplates` under `name`. */
export const playReport = (name: string, template: Template) => void templates.set(name, template)

export const reportSettings = (reportUrl: string) => ({
  reportUrl,
  reportFolder: FOLDER,
  reportTemplates: Object.fromEntries([...templates].map(([name, { file, ref }]) => [name, { file, ref }])),
  fineReportToken: `${encodeURIComponent(TOKEN)}&tokenLogin=true`,
})

const pathOf = ({ file }: Template) => (file.includes('/') ? file : `${FOLDER}/${file}`)

/** The template that an address names: by a path that was encoded twice, and by its design reference. */
function templateOf(query: URLSearchParams) {
  const viewlet = query.get('viewlet') ?? ''
  if (/[^\w.~%-]/.test(viewlet)) return undefined
  const template = [...templates.values()].find((each) => pathOf(each) === decode(viewlet))
  const design = ['ref_t', 'op', 'ref_c'].map((key) => query.get(key) ?? '').join()
  return design === (template?.ref ? `design,write,${template.ref}` : ',,') ? template : undefined
}

playSite('/webroot/decision/view/report', (url, response) => {
  const query = url.searchParams
  const template = templateOf(query)
  if (query.get('format') === 'image') {
    const image = template?.image?.(query.get('mainId') ?? '')
    if (image)
      response.writeHead(200, { 'content-type': 'image/svg+xml', 'access-control-allow-origin': '*' }).end(image)
    else response.writeHead(404).end()
  } else if (query.get('ssoToken') !== TOKEN || query.get('tokenLogin') !== 'true') {
    page(response, '登录失败', '<p>单点登录令牌无效。</p>', 401)
  } else if (template?.html) {
    page(response, template.file.replace(/^.*\/|\.cpt$/g, ''), template.html(url))
  } else {
    page(response, '找不到模板文件', '<p>请检查报表地址。</p>', 404)
  }
})
