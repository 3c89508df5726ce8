declare global {
  interface Window {
    /** What index.html has asked for; undefined if no answer came. */
    settings: Promise<Response | undefined>
  }
}

export interface ReportTemplate {
  /** A file in `reportFolder`, or a path that names a folder of its own. */
  file: string
  /** The design reference, where the template has one. */
  ref?: string
}

/** What a deployment decides. Nothing of it is built in: it stands in settings.json beside the app. */
export interface Settings {
  /** The back end's address, without a "/" at its end. */
  apiUrl: string
  /** Where stored files are read; always follows from `apiUrl`. */
  staticDomainURL: string
  /** The e-learning site; ends in "#". */
  roncooUrl: string
  /** The file server: app packages and videos. */
  fileUrl: string
  /** The report server: scheme, host and port. */
  reportUrl?: string
  /** The folder of its templates. */
  reportFolder?: string
  /** Its templates, by the names under which pages ask for them. */
  reportTemplates?: Record<string, ReportTemplate | undefined>
  /** Signs people in to the report server; ends in "&tokenLogin=true". */
  fineReportToken: string
  tiandituUrl: string
  tiandituKey: string
  /** 16 characters each, the same as the back end's. */
  encryptKey: string
  encryptIv: string
  dingtalkOauthUrl: string
  dingtalkClientId: string
  dingtalkCorpId: string
  /** Where the pages run in a browser. */
  webAppUrl: string
  iamResetUrl: string
  privacyPolicyUrl: string
  filePreviewUrl: string
  /** Whom to call about the app. */
  contacts?: { role: string; phone: string; name: string }[]
  /** The picture on a person's public page. */
  userDetailPictureUrl?: string
  /** What a password is reset to, for the operators to pass on. */
  staffInitialPassword?: string
  partyInitialPassword?: string
  /** The one account that may copy users to the training system. */
  trainingSyncOperator?: string
  /** The operation desks that the lock-out hub offers, as the back end names them. */
  operationDesks?: string[]
  /** The desk that a new lock-out record belongs to. */
  defaultOperationDesk?: string
  /** The areas by which isolations, maintenance tasks and equipment can be filtered, as the back end names them. */
  isolationAreas?: string[]
}

export const settings = {} as Settings

/** Without these nobody can sign in. */
const needed = ['apiUrl', 'encryptKey', 'encryptIv'] as const

/** Reads the settings, or says in words for the person who set the app up what is wrong with them. */
export async function loadSettings(): Promise<void> {
  const answer = await window.settings
  if (!answer) throw new Error('网络请求失败，请稍后重试')
  const read: Partial<Settings> | undefined = answer.ok ? await answer.json().catch(() => undefined) : undefined
  if (!read) throw new Error('settings.json 缺失或格式错误')
  const missing = needed.filter((key) => typeof read[key] !== 'string' || !read[key])
  if (missing.length) throw new Error(`settings.json 缺少: ${missing.join(', ')}`)
  Object.assign(settings, read)
  settings.apiUrl = settings.apiUrl.replace(/\/+$/, '')
  settings.staticDomainURL = `${settings.apiUrl}/sys/common/static`
}

/**
 * Whether a web address lies on one of the plant's own servers, read as the browser reads it. Such an address may be
 * shown; that is no reason to give it the session's token.
 */
export function isOwnServer(address: string): boolean {
  if (!/^https?:\/\//i.test(address)) return false
  const originOf = (url: string) => new URL(url, location.href).origin
  const { apiUrl, fileUrl, filePreviewUrl, webAppUrl, reportUrl, roncooUrl } = settings
  const servers = [apiUrl, fileUrl, filePreviewUrl, webAppUrl, reportUrl, roncooUrl]
  try {
    return servers.some((own) => own && originOf(own) === originOf(address))
  } catch {
    return false // no address at all
  }
}
