/*
 * Exercises toUrl, the calls of http and the handling of refusals against a stubbed fetch. Before
 * each test the shared settings, two of the reactions and a stored session are put in place; a
 * test then sets what fetch answers, makes a call, and checks its outcome or what the mocks
 * recorded. The session's epoch is not set here, so send takes nobody for replaced and lets the
 * requests through.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ACCESS_TOKEN, store, USER_INFO } from '@/platform/store'
import { http, HttpFailure, isNoResponse, reactions, toUrl } from './http'
import { settings } from './settings'

// Other exports of the module stay real. The platform is fixed because the upload test below
// expects a file name in Android's form.
vi.mock('@/platform/system', async (original) => ({ ...(await original<object>()), platform: 'android' }))

const refused = vi.fn()
const expired = vi.fn()
const fetched = vi.fn<typeof fetch>()

beforeEach(() => {
  vi.stubGlobal('fetch', fetched)
  vi.spyOn(console, 'warn').mockImplementation(() => undefined)
  Object.assign(settings, { apiUrl: 'https://plant.example/api' })
  Object.assign(reactions, { refused, expired })
  store.set(ACCESS_TOKEN, 'secret')
  store.set(USER_INFO, { relTenantIds: '3' })
})

afterEach(() => {
  // Recorded calls go, but an answer given to fetch stays, so each test that sends has to set its
  // own.
  vi.clearAllMocks()
  localStorage.clear()
})

const answerWith = (status: number, body: unknown) =>
  fetched.mockResolvedValue(new Response(typeof body === 'string' ? body : JSON.stringify(body), { status }))

test.each([
  ['/dc/x', 'https://plant.example/api/dc/x'],
  ['bd/suppliseType//listType', 'https://plant.example/api/bd/suppliseType//listType'],
  ['https://other.example/x', 'https://other.example/x'],
])('the address of %s', (path, url) => {
  // Leading slashes of the path are dropped before it is joined to the base, while a double slash
  // further inside stays.
  expect(toUrl(path)).toBe(url)
})

test('a query sends false, 0 and the empty text, and leaves out null', () => {
  // The path has a "?" already, so the pairs follow with "&".
  expect(toUrl('/x?a=1', { b: '', c: 0, d: false, e: null, f: '你&' })).toBe(
    'https://plant.example/api/x?a=1&b=&c=0&d=false&f=%E4%BD%A0%26',
  )
})

test('only the back end learns whose session it is', async () => {
  for (const url of [
    'https://plant.example/api/file',
    'https://plant.example/apis/x',
    'https://files.example/x',
    '/../other/x',
    '/%2e%2e/other/x',
  ]) {
    // A body can be read once, and send reads it, so each round needs a new Response.
    answerWith(200, 'content')
    await http.download(url)
  }
  const tokens = fetched.mock.calls.map(([, options]) => new Headers(options?.headers).get('X-Access-Token'))
  expect(tokens).toEqual(['secret', null, null, null, null])
})

test('HTTP 200 answers whatever the envelope says', async () => {
  answerWith(200, { success: false, message: '不行' })
  await expect(http.get('/sys/user/queryById')).resolves.toMatchObject({ success: false, message: '不行' })
  expect(refused).not.toHaveBeenCalled()
})

const lost = 'Token失效，请重新登录'

test.each([
  ['forbidden', 'secret', { status: 403, message: 'x' }, '拒绝访问', false],
  ['the session has ended', 'secret', { status: 500, message: lost }, undefined, true],
  ['no session at all', '', { status: 500, message: 'x' }, undefined, true],
  ['the server failed', 'secret', { status: 500, message: 'x' }, undefined, false],
  ['not found', 'secret', { status: 404, message: 'x' }, undefined, false],
  ['anything else', 'secret', { message: '参数错误' }, '参数错误', false],
])('a refusal: %s', async (_case, token, body, notice, ends) => {
  if (token) store.set(ACCESS_TOKEN, token)
  else store.remove(ACCESS_TOKEN)
  // HTTP 502 with a readable body still counts as an answer, as long as the body's own status is
  // neither 502 nor 504. The reaction then follows the body's status.
  answerWith(502, body)
  await expect(http.get('/sys/user/queryById')).rejects.toMatchObject({ answered: true })
  expect(refused.mock.calls).toEqual(notice ? [[notice]] : [])
  expect(expired).toHaveBeenCalledTimes(ends ? 1 : 0)
})

test('whoever asked tells of an ended session as the app does', async () => {
  store.set(ACCESS_TOKEN, 'secret')
  answerWith(500, { status: 500, message: lost })
  await expect(http.get('/sys/user/queryById')).rejects.toThrow('登录已过期')
})

test('an answer to an earlier session, or to the logout, ends no session', async () => {
  fetched.mockImplementation(async () => {
    // The token changes while the request is under way: it left with "secret", the store now holds
    // "next", and reportEnded finds them different. The logout after it is sent with "next" and
    // would match, so there it is the path that keeps the session from being reported.
    store.set(ACCESS_TOKEN, 'next')
    return new Response(JSON.stringify({ status: 500, message: lost }), { status: 500 })
  })
  await expect(http.get('/sys/user/queryById')).rejects.toThrow()
  await expect(http.post('/sys/logout', 'secret')).rejects.toThrow()
  expect(expired).not.toHaveBeenCalled()
})

test.each([
  [502, '<html>Bad Gateway</html>', true],
  [504, { status: 504 }, true],
  [200, '{"success":tr', true],
  [200, '"ok"', true],
  [413, '<html>Too large</html>', false],
])('after HTTP %i with %j the request may have been carried out: %s', async (status, body, uncertain) => {
  answerWith(status, body)
  // The catch turns the failure into a boolean. A 413 without a readable body is a client error
  // and counts as answered; the other rows end in a failure without an answer.
  expect(await http.post('/sys/logout').catch(isNoResponse)).toBe(uncertain)
  expect(refused).not.toHaveBeenCalled()
})

test('an iPhone, which encodes no address itself, gets it encoded, and once', async () => {
  answerWith(200, 'content')
  await http.download('/group1/1号 高炉%23.png')
  // The encoding happens in send, through the URL parser, which leaves an existing "%23" alone.
  // Encoding the path as plain text would make "%2523" of it.
  expect(fetched).toHaveBeenCalledWith(
    'https://plant.example/api/group1/1%E5%8F%B7%20%E9%AB%98%E7%82%89%23.png',
    expect.anything(),
  )
})

test('Android sends the name of a file whole, though only the low byte of each character', async () => {
  answerWith(200, {})
  await http.upload('/sys/upload/upload', new File(['…'], '上岗证.jpg'))
  const { name } = (fetched.mock.calls[0]![1]!.body as FormData).get('file') as File
  // The array keeps the low eight bits of each character, as the phone does. These bytes must be
  // the name in UTF-8: "上" has to arrive as E4 B8 8A.
  const sent = Uint8Array.from(name, (character) => character.charCodeAt(0))
  expect(new TextDecoder().decode(sent)).toBe('上岗证.jpg')
})

test('an upload that finds the session ended says so, or its form could never be sent', async () => {
  answerWith(500, { status: 500, message: lost })
  await expect(http.upload('/sys/upload/upload', new File(['…'], 'a.png'))).rejects.toThrow('登录已过期')
  // An upload does not pass through handleRefusal, so it has to report the ended session by
  // itself.
  expect(expired).toHaveBeenCalledOnce()
})

test('no answer is told apart from a refusal', async () => {
  fetched.mockRejectedValue(new TypeError('network'))
  const failure = await http.get('/sys/user/queryById').catch((error: HttpFailure) => error)
  expect(failure).toMatchObject({ answered: false, message: '' })
  expect(refused).not.toHaveBeenCalled()
})
