import { reactive } from 'vue'
import { LOGIN } from '@/host/guard'
import { submitting } from '@/host/setAside'
import { ACCESS_TOKEN, store, USER_INFO, WEAK_PASSWORD } from '@/platform/store'
import { DRAFTS, SET_ASIDE, unsent } from '@/platform/unsent'
import { unsentFiles } from '@/platform/unsentFiles'
import type { Envelope } from './api'
import { http, sessionEpoch } from './http'
import type { Login, User } from './records'

/** The session in memory, for what the screens show of it. Requests read the device's store. */
export const session = reactive({
  token: '',
  user: undefined as User | undefined,
})

/** Fills the session from what the device kept: at start, and whenever that has changed. */
export function resumeSession() {
  session.token = store.get(ACCESS_TOKEN) ?? ''
  session.user = store.get<User>(USER_INFO)
  const person = session.user?.id ?? ''
  if (sessionEpoch.person !== person) sessionEpoch.number++
  sessionEpoch.person = person
  unsent.clearUnlessFrom(person)
}

/** The person who uses the app now. */
export const me = (): User | undefined => store.get<User>(USER_INFO)

/** Whether a record belongs to the person who uses the app. */
export const isMine = (record: { createBy?: string | null }) => !!record.createBy && record.createBy === me()?.username

/** The device store's keys of the home menus. */
export const menuKeys = ['commonList', 'doubleControlList', 'safeTrainingList', 'otherList', 'omList']
const personalKeys = ['loginUserInfo', 'dw_addPermissionType', 'dailyPlanUserType', 'analyzeDataObj', 'underWay']

const PREFERENCES = 'habitKeys'
const preferenceKeys = () => store.get<string[]>(PREFERENCES) ?? []

/** Saves a user's preference. It survives an expired session, and is removed at a sign-out. */
export function savePreference(key: string, value: unknown) {
  store.set(PREFERENCES, Array.from(new Set([...preferenceKeys(), key])))
  store.set(key, value)
}

/** Drops the home menus, so that the next home page fetches them again. */
export const removeCommonStorage = () => menuKeys.forEach(store.remove)

function forgetPerson({ returns = false } = {}) {
  removeCommonStorage()
  personalKeys.forEach(store.remove)
  unsent.clear()
  if (returns) return
  for (const key of [...preferenceKeys(), PREFERENCES, SET_ASIDE, DRAFTS]) store.remove(key)
  unsentFiles.clear()
}

/** Stores a session. What the device kept of another person goes. */
export function keepSession({ token, userInfo }: Login) {
  if (me()?.id !== userInfo.id) forgetPerson()
  store.remove(WEAK_PASSWORD)
  // in this order: another tab must not find the new token beside the former person
  store.set(USER_INFO, userInfo)
  store.set(ACCESS_TOKEN, token)
  resumeSession()
}

/** Every login ends here. An answer without a token, whatever else it says, leaves the stored session alone. */
async function enter(call: Promise<Envelope<Login>>): Promise<Envelope<Login>> {
  const answer = await call
  if (answer.code == 200 && answer.result?.token) keepSession(answer.result)
  return answer
}

export const mLogin = (who: { username: string; password: string }) => enter(http.post('/customSys/user/mLogin', who))
export const qwlogin = (code: string) => enter(http.get(`/customSys/user/qwlogin/${encodeURIComponent(code)}`))
export const sudoLogin = (who: { sudoToken: string; username?: string }) =>
  enter(http.get('/customSys/user/sudoLogin', who))
export const DingtalkLogin = (ddCode: string) => enter(http.post('/dingtalkCall/ddLogin', { ddCode }))
export const DingtalkAuthLogin = (authCode: string) => enter(http.get('/dingtalk/auth', { authCode }))

/**
 * Ends the session here first, then tells the back end, whose answer changes nothing any more. For a user
 * who `returns`, the input that was set aside stays.
 */
export async function Logout({ expired = false, returns = expired }: { expired?: boolean; returns?: boolean } = {}) {
  // after a sign-out, the authorisation code must not sign the user in again
  if (!expired) urlCode.code = ''
  const token = store.get(ACCESS_TOKEN) ?? ''
  store.remove(ACCESS_TOKEN)
  session.token = ''
  sessionEpoch.number++
  submitting.clear() // what was under way has ended with the session
  forgetPerson({ returns })
  await http.post('/sys/logout', token).catch(() => undefined)
}

/** Drops the administrator's user record before a switch to another user. The login page still needs the token. */
export function handOver() {
  store.remove(USER_INFO)
  resumeSession()
  session.token = ''
}

/** An authorisation code that the web address carried when the app opened. */
export const urlCode = { code: '', from: '' as '' | 'dingtalk' | 'wecom' }

/** Takes the code out of the address, so that it is used once and stands in no history. */
export function takeCode() {
  const { pathname, search, hash } = location
  const [page = '', asked] = hash.split('?')
  const before = new URLSearchParams(search)
  // a page that is opened by its address may have a code of its own
  const inside = new URLSearchParams(['#', '#/', `#${LOGIN}`].includes(page) ? asked : '')
  const query = before.has('code') ? before : inside
  const code = query.get('code')
  if (!code) return
  urlCode.code = code
  urlCode.from = query.get('state') === 'app' ? 'dingtalk' : 'wecom'
  query.delete('code')
  query.delete('state')
  const rest = String(query) && `?${query}`
  history.replaceState(history.state, '', pathname + (query === before ? rest + hash : search + page + rest))
}
