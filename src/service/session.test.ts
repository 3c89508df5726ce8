/*
 * Drives logins, logouts and the taking of an authorisation code against a stubbed fetch, and
 * checks what the device's store, the session in memory and the address hold afterwards. Each test
 * starts with person 1001 signed in under the token "old".
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { admits, START } from '@/host/guard'
import { ACCESS_TOKEN, store, USER_INFO, WEAK_PASSWORD } from '@/platform/store'
import { http } from './http'
import type { User } from './records'
import { keepSession, Logout, mLogin, resumeSession, session, takeCode, urlCode } from './session'
import { settings } from './settings'

const fetched = vi.fn<typeof fetch>()
const user = (id: string) => ({ id, username: id, realname: id }) as User

const answerWith = (body: unknown) => fetched.mockResolvedValue(new Response(JSON.stringify(body)))

beforeEach(() => {
  localStorage.clear()
  vi.stubGlobal('fetch', fetched)
  settings.apiUrl = 'https://plant.example'
  store.set(ACCESS_TOKEN, 'old')
  store.set(USER_INFO, user('1001'))
  for (const key of ['commonList', 'loginUserInfo', 'launchFlag']) store.set(key, 'kept')
  // Has to follow the filling of the store: it takes the epoch's person from there. A person left
  // over from an earlier test would make send refuse every request.
  resumeSession()
})

const signIn = () => mLogin({ username: 'x', password: 'y' })

test('a login as the same person keeps the menus, as another it drops what was theirs', async () => {
  // The code is text here; enter compares it loosely, so "200" passes like 200.
  answerWith({ success: true, code: '200', result: { token: 'new', userInfo: user('1001') } })
  await signIn()
  expect([store.get(ACCESS_TOKEN), store.get('commonList')]).toEqual(['new', 'kept'])

  answerWith({ success: true, code: 200, result: { token: 'newer', userInfo: user('1002') } })
  await signIn()
  expect(session.user?.id).toBe('1002')
  // The first key is a menu, the second a personal one; "launchFlag" is on neither list and stays
  // with the device.
  expect([store.get('commonList'), store.get('loginUserInfo'), store.get('launchFlag')]).toEqual([
    undefined,
    undefined,
    'kept',
  ])
})

test.each([
  { success: false, code: 500, message: '密码错误' },
  { success: false, code: 200, message: 'iamRest' },
  { success: true, code: 200, result: { userInfo: user('1002') } },
])('an answer without a token leaves the session alone: %j', async (answer) => {
  answerWith(answer)
  await signIn()
  expect([store.get(ACCESS_TOKEN), store.get<User>(USER_INFO)?.id]).toEqual(['old', '1001'])
})

test('one person’s weak password does not lock out the guest who registers next on that phone', async () => {
  store.set(WEAK_PASSWORD, true)
  expect(admits(START)).toBe(false)
  answerWith({ success: true })
  await Logout()
  // The mark of a weak password goes here, in keepSession, whoever signs in.
  keepSession({ token: 'guest', userInfo: user('2001') })
  expect(admits(START)).toBe(true)
})

test('a logout tells the server the real token and ends here even when nobody answers', async () => {
  fetched.mockRejectedValue(new TypeError('network'))
  await Logout()
  // Logout removes the stored token before it sends, so the header is empty and the old token
  // travels as the body.
  expect(fetched.mock.lastCall![1]).toMatchObject({ body: 'old', headers: { 'X-Access-Token': '' } })
  // The user's record stays, so that the next login can tell whether the same person is back.
  expect([store.get(ACCESS_TOKEN), store.get('commonList'), store.get<User>(USER_INFO)?.id]).toEqual([
    undefined,
    undefined,
    '1001',
  ])
})

test('a submit of two steps does not take the second in the name of whoever has signed in meanwhile', async () => {
  let arrive!: (answer: Response) => void
  fetched.mockReturnValueOnce(new Promise((resolve) => (arrive = resolve)))
  // The upload calls fetch before it returns, so it takes the pending answer and the login gets
  // the next one. That login raises the epoch's number, and send then rejects the late answer to
  // the upload.
  const first = http.upload('/sys/upload/upload', new File(['…'], 'a.png'))
  answerWith({ success: true, code: 200, result: { token: 'new', userInfo: user('1002') } })
  await signIn()
  arrive(new Response(JSON.stringify({ success: true, message: '/a.png' })))
  await expect(first).rejects.toMatchObject({ answered: false })
})

test('a tab that has not heard yet of a sign-in in another sends nothing', async () => {
  // Calls recorded by earlier tests would otherwise still be there.
  fetched.mockClear()
  // The store changes without resumeSession, as when another tab writes it, so the epoch still
  // names 1001.
  store.set(USER_INFO, user('1002'))
  await expect(http.post('/sys/logout')).rejects.toMatchObject({ unsent: true })
  expect(fetched).not.toHaveBeenCalled()
})

test.each([
  ['/?code=a%2B1&state=app#/pages/x?code=7&text=a%20b', 'a+1', 'dingtalk', '/#/pages/x?code=7&text=a%20b'],
  ['/?a=1&code=c#/', 'c', 'wecom', '/?a=1#/'],
  ['/#/pages/login/login?code=c&state=x', 'c', 'wecom', '/#/pages/login/login'],
  ['/#/pages/x?code=7', '', '', '/#/pages/x?code=7'],
])('of %s, the code "%s" is taken', (address, code, from, left) => {
  // The code outlives a row, and takeCode leaves it untouched where it finds none, as in the last
  // row.
  Object.assign(urlCode, { code: '', from: '' })
  history.replaceState(null, '', address)
  takeCode()
  expect(urlCode).toEqual({ code, from })
  // A code in the query wins, and the hash then stays as it was, its own code included. Inside the
  // hash a code is taken on the start or login page, but not on "/pages/x".
  expect(location.pathname + location.search + location.hash).toBe(left)
})
