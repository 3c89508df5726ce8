import { encode, readJson } from '@/host/address'
import { uploadName } from '@/platform/files'
import { ACCESS_TOKEN, store, USER_INFO } from '@/platform/store'
import type { Address, Answer, BodyOf, Envelope } from './api'
import { settings } from './settings'

/** null leaves a key out; '', false and 0 are sent. */
export type Query = Record<string, string | number | boolean | null | undefined>

/** No answer, or one that is not 200. */
export class HttpFailure extends Error {
  constructor(
    /** The status in the answer's body; undefined if no answer came. */
    readonly status?: number,
    /** Whether the back end's answer came: without one, the request may still have been carried out. */
    readonly answered = false,
    message = '',
    /** The phone was offline, so that the request never left it. */
    readonly unsent = false,
  ) {
    super(message)
  }
}

/** A failure with words for the user. It counts as answered, so no act takes it for a write that may have arrived. */
export const failureWith = (message: string) => new HttpFailure(undefined, true, message)

/** Whether a failed call may have been carried out all the same. */
export const isNoResponse = (failure: unknown) => failure instanceof HttpFailure && !failure.answered && !failure.unsent

/** The words of a failed call for the user, or the given text where it has none. */
export const failureText = (failure: unknown, fallback: string) =>
  (failure instanceof HttpFailure && failure.answered && failure.message) || fallback

/** The result of a call that has to succeed. A refusal is thrown like any other failure, with its message. */
export async function resultOf<T>(call: Promise<Envelope<T>>): Promise<T> {
  const { success, result, message } = await call
  if (!success) throw failureWith(message || '获取数据失败')
  return result
}

/** How the app reacts to answers that concern all of it, not only the caller. Set once at start. */
export const reactions = {
  /** A refusal that the user is told about in any case. */
  refused(_message: string) {},
  /** The session has ended on the server. */
  expired() {},
  /** Somebody else has signed in, in another tab of this browser. */
  replaced() {},
}

/**
 * The user of this tab, and a number that changes when they leave. Work begun under one number must not go on under
 * another.
 */
export const sessionEpoch = { person: undefined as string | undefined, number: 0 }

/** Tabs share the device's store, and with it the session. */
export const isReplaced = () =>
  sessionEpoch.person !== undefined && sessionEpoch.person !== (store.get<{ id?: string }>(USER_INFO)?.id ?? '')

/** Returns a function that tells whether the session is still the one of this moment. */
export function captureSession(): () => boolean {
  const { number } = sessionEpoch
  return () => number === sessionEpoch.number && !isReplaced()
}

/** Puts an address together: one "/" between base and path, an address of its own unchanged. */
export function toUrl(path: string, query: Query = {}): string {
  const url = /^([a-z][a-z\d+.-]*:)?\/\//i.test(path) ? path : `${settings.apiUrl}/${path.replace(/^\/+/, '')}`
  const pairs = Object.entries(query)
    .filter(([, value]) => value !== null && value !== undefined)
    .map(([key, value]) => `${encodeURIComponent(key)}=${encode(String(value))}`)
  return pairs.length ? url + (url.includes('?') ? '&' : '?') + pairs.join('&') : url
}

/** Whether an address lies in the back end, read as the browser reads it. Nobody else learns the session's token. */
export function isBackEnd(url: string): boolean {
  try {
    return `${new URL(url, location.href)}/`.startsWith(String(new URL(`${settings.apiUrl}/`, location.href)))
  } catch {
    return false // no address at all
  }
}

/** The headers that identify the user. */
function sessionHeaders(url: string, tenant = true): Record<string, string> {
  if (!isBackEnd(url)) return {}
  const headers: Record<string, string> = { 'X-Access-Token': store.get(ACCESS_TOKEN) ?? '' }
  if (tenant) headers.tenant_id = String(store.get<{ relTenantIds?: string }>(USER_INFO)?.relTenantIds ?? '')
  return headers
}

async function send(url: string, options: RequestInit, timeout: number): Promise<{ status: number; body: Blob }> {
  if (isReplaced()) {
    reactions.replaced()
    throw new HttpFailure(undefined, false, '', true)
  }
  const isSameSession = captureSession()
  const offline = !navigator.onLine
  const control = new AbortController()
  const timer = setTimeout(() => control.abort(), timeout)
  // in the app on a phone, requests don't hear the signal themselves
  const timedOut = new Promise<never>((_, fail) => control.signal.addEventListener('abort', fail))
  const answered = async () => {
    // encoded here, since an iPhone's own requests don't do it as a browser does
    const answer = await fetch(new URL(url, location.href).href, { ...options, signal: control.signal })
    // the body counts too: a connection may break in the middle of it
    return { status: answer.status, body: await answer.blob() }
  }
  try {
    const answer = await Promise.race([answered(), timedOut])
    // the next step of a submit would go out in the next person's name
    if (options.method && options.method !== 'GET' && !isSameSession()) throw new Error('Its sender has left')
    return answer
  } catch {
    throw new HttpFailure(undefined, false, '', offline)
  } finally {
    clearTimeout(timer)
  }
}

/**
 * Parses an answer. A gateway's error page or a cut-off body says nothing of what the back end did, and counts as no
 * answer.
 */
async function read({ status, body }: { status: number; body: Blob }) {
  const content = readJson<any>(await body.text())
  const readable = !!content && typeof content === 'object'
  const isClientError = status >= 400 && status < 500
  if (readable ? status !== 200 && [502, 504].includes(content.status) : !isClientError) throw new HttpFailure()
  return readable ? content : undefined
}

const watchers = new Set<(answer: Promise<Envelope<unknown>>) => void>()

/** Is told of each write as it leaves, so that none is repeated unasked. Returns the function that stops watching. */
export function watchWrites(watcher: (answer: Promise<Envelope<unknown>>) => void) {
  watchers.add(watcher)
  return () => void watchers.delete(watcher)
}

/** Marks a request as a write. POST, PUT and DELETE are marked already; an upload or a GET that writes is wrapped in this. */
export function asWrite<T>(answer: Promise<Envelope<T>>) {
  for (const watcher of watchers) watcher(answer)
  return answer
}

async function request<T>(method: string, path: string, query?: Query, body?: unknown): Promise<Envelope<T>> {
  const url = toUrl(path, query)
  const headers = sessionHeaders(url)
  if (body !== undefined) headers['Content-Type'] = typeof body === 'string' ? 'text/plain' : 'application/json'
  const answer = await send(
    url,
    { method, headers, body: body === undefined || typeof body === 'string' ? body : JSON.stringify(body) },
    30_000,
  )
  const content = await read(answer)
  if (answer.status === 200 && content) return content
  const wordless = (content?.status ?? answer.status) === 403 && !content?.message
  throw handleRefusal(path, headers['X-Access-Token'] ?? '', wordless ? { status: 403, message: '拒绝访问' } : content)
}

const ENDED = 'Token失效，请重新登录'

/** Replaces the back end's technical message for an expired session by the app's own. */
const userText = (message: string | undefined, token?: string) => (token && message === ENDED ? '登录已过期' : message)

/** An answer to a request of an earlier session does not end the present one. */
const reportEnded = (token = '') => token === (store.get(ACCESS_TOKEN) ?? '') && reactions.expired()

/** Reacts to a refusal by the status in its body. Refusals that are silent here are left to the caller. */
function handleRefusal(path: string, token: string, body?: { status?: number; message?: string }): HttpFailure {
  const { status, message = '' } = body ?? {}
  // only the first three segments are logged: later ones may hold a secret
  console.warn('Refused:', path.match(/^(\/\w+){1,3}/)?.[0], status ?? '')
  if (status === 403) reactions.refused('拒绝访问')
  else if (status === 500) {
    if ((!token || message === ENDED) && path !== '/sys/logout') reportEnded(token)
  } else if (![404, 401].includes(status ?? 0) && message) reactions.refused(message)
  return new HttpFailure(status, true, userText(message, token))
}

/**
 * The one way to the back end. A call resolves for HTTP status 200, whatever the envelope says, and rejects otherwise.
 */
export const http = {
  get: <P extends Address<'GET'>>(path: P, query?: Query) => request<Answer<`GET ${P}`>>('GET', path, query),
  post: <P extends Address<'POST'>>(path: P, body?: BodyOf<`POST ${P}`>, query?: Query) =>
    asWrite(request<Answer<`POST ${P}`>>('POST', path, query, body ?? {})),
  put: <P extends Address<'PUT'>>(path: P, body?: BodyOf<`PUT ${P}`>) =>
    asWrite(request<Answer<`PUT ${P}`>>('PUT', path, undefined, body ?? {})),
  delete: <P extends Address<'DELETE'>>(path: P, query?: Query) =>
    asWrite(request<Answer<`DELETE ${P}`>>('DELETE', path, query)),

  /** Sends a file with plain fields beside it. Refusals are left to the caller, except that the session has ended. */
  async upload<P extends Address<'POST'>>(
    path: P,
    file: File,
    { fields, tenant = true }: { fields?: BodyOf<`POST ${P}`>; tenant?: boolean } = {},
  ): Promise<Envelope<Answer<`POST ${P}`>>> {
    const url = toUrl(path)
    const body = new FormData()
    for (const [key, value] of Object.entries(fields ?? {})) body.append(key, String(value))
    body.append('file', file, uploadName(file.name))
    const headers = sessionHeaders(url, tenant)
    const answer = await send(url, { method: 'POST', headers, body }, 600_000)
    const content = await read(answer)
    if (answer.status === 200 && content) return content
    if (content?.message === ENDED) reportEnded(headers['X-Access-Token'])
    throw new HttpFailure(content?.status ?? answer.status, true, userText(content?.message, headers['X-Access-Token']))
  },

  /** Fetches a file, from wherever it lies. */
  async download(address: string): Promise<Blob> {
    const url = toUrl(address)
    const answer = await send(url, { headers: sessionHeaders(url) }, 200_000)
    if (answer.status !== 200) throw new HttpFailure(answer.status, true)
    return answer.body
  },
}
