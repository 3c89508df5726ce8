import type { IncomingMessage, ServerResponse } from 'node:http'
import { Readable } from 'node:stream'
import { decode } from '@/host/address'
import { Call, find, NoSession, Reply, FileReply } from './answers'
import { readFile } from './files'
import { withNulls } from './nulls'
import { Refusal } from './refusal'

/** Where the back end's addresses begin. */
export const ROOT = '/korvane'

/** What a test can inject into the next answers of an address, such as 'POST /dc/…'. */
export type Fault =
  /** The request never arrives, and no answer comes. */
  | 'lost'
  /** It happened, but the answer is lost on its way. */
  | 'noResponse'
  /** It happened, but a gateway answers with a page of its own. */
  | 'gateway'
  /** It happened, but only half of the answer's JSON comes. */
  | 'garbled'
  /** It arrives twice, as when a browser or phone repeats it by itself; the client gets the second answer. */
  | 'twice'
  /** HTTP 500 with words for the user. */
  | 'failed'
  /** The answer waits until `release` is called. */
  | 'held'

const faults = new Map<string, { fault: Fault; times: number }>()
let held: (() => void)[] = []

export const injectFault = (line: string, fault: Fault, times = 1) => faults.set(line, { fault, times })
export function release() {
  // a request that is still on its way waits no more either
  for (const [line, { fault }] of faults) if (fault === 'held') faults.delete(line)
  for (const go of held) go()
  held = []
}

type Change = (result: any, path: string) => unknown
let change: Change | undefined

/** For tests: from now on every result that is no refusal leaves as this function makes it. */
export const changeResults = (to?: Change) => void (change = to)

export function clearFaults() {
  faults.clear()
  changeResults()
  release()
}

/** Addresses that were asked for and that nobody answers: always a mistake. */
export const unknown: string[] = []

function faultFor(line: string): Fault | undefined {
  const entry = faults.get(line)
  if (!entry) return undefined
  if (--entry.times <= 0) faults.delete(line)
  return entry.fault
}

async function readCall(request: IncomingMessage, url: URL, rest: string): Promise<Call> {
  const query: Record<string, string> = {}
  for (const [key, value] of url.searchParams) query[key] = value // the last of a repeated key wins
  const token = String(request.headers['x-access-token'] ?? '')
  const type = request.headers['content-type'] ?? ''
  const path = url.pathname.slice(ROOT.length)
  if (type.startsWith('multipart/')) {
    const body = Readable.toWeb(request) as ReadableStream
    const form = await new Request(url, {
      method: 'POST',
      headers: { 'content-type': type },
      body,
      duplex: 'half',
    } as RequestInit).formData()
    const { file, ...fields } = Object.fromEntries(form)
    return new Call(request.method!, path, rest, query, fields, file instanceof File ? file : undefined, token)
  }
  const chunks: Buffer[] = []
  for await (const chunk of request) chunks.push(chunk as Buffer)
  const text = Buffer.concat(chunks).toString()
  let body: unknown = text
  if (type.includes('json')) body = JSON.parse(text)
  return new Call(request.method!, path, rest, query, body, undefined, token)
}

function send(response: ServerResponse, status: number, body: unknown) {
  response.writeHead(status, { 'content-type': 'application/json; charset=utf-8', 'cache-control': 'no-store' })
  response.end(JSON.stringify(body))
}

/**
 * Loses the connection once the answer has begun: where none has, browsers send the request again by themselves.
 */
function breakOff(response: ServerResponse) {
  response.writeHead(200, { 'content-length': 1 }).flushHeaders()
  response.socket!.destroySoon()
}

async function work(entry: { handler: (call: Call) => unknown; isPublic: boolean }, call: Call) {
  if (!entry.isPublic) void call.user
  const answered = await entry.handler(call)
  if (answered instanceof FileReply) return answered
  const { message, result, code } =
    answered instanceof Reply ? answered : { message: '操作成功', result: answered, code: 200 }
  const sent = withNulls(result)
  return { success: true, message, code, result: change ? change(sent, call.path) : sent }
}

/** Answers a call to the back end, the way the real one does: 200 whatever its envelope says, but for lost sessions. */
export async function answer(request: IncomingMessage, response: ServerResponse, url: URL): Promise<void> {
  const path = decode(url.pathname.slice(ROOT.length))
  response.setHeader('access-control-allow-origin', '*')
  response.setHeader('access-control-allow-headers', '*')
  response.setHeader('access-control-allow-methods', '*')
  if (request.method === 'OPTIONS') return void response.writeHead(204).end()

  if (path.startsWith('/sys/common/static')) return sendFile(response, path.slice('/sys/common/static'.length))

  const found = find(request.method!, path)
  if (!found) {
    const line = `${request.method} ${path}`
    unknown.push(line)
    console.error('Nobody answers', line)
    return send(response, 404, { status: 404 })
  }
  const fault = faultFor(`${request.method} ${path}`)
  // read to its end first: closing over an unread upload resets the connection, and the browser sends it again
  if (fault === 'lost') return void request.resume().once('end', () => breakOff(response))
  if (fault === 'failed') return send(response, 500, { status: 500, message: '服务器繁忙，请稍后再试' })
  if (fault === 'held') await new Promise<void>((go) => held.push(go))

  try {
    const call = await readCall(request, url, found.rest)
    if (fault === 'twice') await work(found.entry, call.copy()).catch(() => undefined)
    const body = await work(found.entry, call)
    if (fault === 'noResponse') return breakOff(response)
    if (fault === 'gateway') return void response.writeHead(502).end('<html><h1>502 Bad Gateway</h1></html>')
    if (fault === 'garbled') return void response.writeHead(200).end(JSON.stringify(body).slice(0, 20))
    if (body instanceof FileReply) response.writeHead(200, { 'content-type': body.type }).end(body.content)
    else send(response, 200, body)
  } catch (error) {
    if (error instanceof NoSession) return send(response, 500, { status: 500, message: 'Token失效，请重新登录' })
    if (error instanceof Refusal) {
      return send(response, 200, { success: false, message: error.message, code: error.code, result: null })
    }
    console.error(request.method, path, error)
    send(response, 500, { status: 500, message: '服务器内部错误' })
  }
}

export function sendFile(response: ServerResponse, path: string) {
  const file = readFile(path)
  if (!file) return void response.writeHead(404).end()
  const headers = {
    'content-type': file.type || 'application/octet-stream',
    // an uploaded page must not run as one of ours
    'content-security-policy': 'sandbox',
    'accept-ranges': 'bytes',
  }
  // a player can only seek in a video whose server answers ranges
  const size = file.bytes.length
  const [, from, to] = response.req.headers.range?.match(/^bytes=(\d*)-(\d*)$/) ?? []
  if (!from && !to) return void response.writeHead(200, headers).end(file.bytes)
  const first = from ? Number(from) : Math.max(0, size - Number(to))
  const last = from && to ? Math.min(Number(to), size - 1) : size - 1
  if (first > last) return void response.writeHead(416, { 'content-range': `bytes */${size}` }).end()
  const range = { 'content-range': `bytes ${first}-${last}/${size}`, 'content-length': last - first + 1 }
  response.writeHead(206, { ...headers, ...range }).end(file.bytes.subarray(first, last + 1))
}
