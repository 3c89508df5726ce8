import { checkPassword, decrypt, endSession, signIn, userInfo } from '../core/accounts'
import { free, on, say } from '../core/answers'
import { items } from '../core/dictionaries'
import { keepFile } from '../core/files'
import { people, who } from '../core/plant'
import { refuse } from '../core/refusal'

/** Authorisation codes as the outside login pages hand them out: one for each account. */
export const codeOf = (username: string) => `code-${username}`

function byCode(code: string) {
  const person = people.rows.find(({ username }) => codeOf(username) === code)
  // a refused login keeps the code 200, so that the client reads the message
  return person ? signIn(person) : refuse('该用户不存在，请注册', 200)
}

free('POST /customSys/user/mLogin', ({ body }) => signIn(checkPassword(body.username, body.password)))
free('GET /customSys/user/qwlogin/*', ({ rest }) => byCode(rest))
free('GET /dingtalk/auth', ({ query }) => byCode(query.authCode ?? ''))
free('POST /dingtalkCall/ddLogin', ({ body }) => byCode(body.ddCode))
free('POST /sys/logout', ({ body }) => {
  endSession(String(body))
  return null
})

/** One-time tokens by which the administrator takes another person's place. */
export const sudoTokens = new Map<string, string>()

free('GET /customSys/user/sudoLogin', ({ query }) => {
  const username = sudoTokens.get(query.sudoToken ?? '')
  if (!username || username !== query.username) refuse('切换凭证已失效')
  sudoTokens.delete(query.sudoToken!)
  return signIn(who(username))
})

on('GET /sys/user/saveClientId', () => null)

on('POST /customSys/passwordCheck/passwordValid', ({ body, user }) => {
  const typed = decrypt(String(body[0]))
  // 1008 keeps the password that the plant once gave everybody
  const strong = user.username !== '1008' && (typed === '' || /(?=.*[a-z])(?=.*[A-Z])(?=.*\d)(?=.*\W).{8}/.test(typed))
  return { success: strong, message: strong ? '' : '密码强度不足' }
})

free('GET /sys/dict/getDictItems/*', ({ rest }) => items(rest))
free('GET /customSys/dict/getDictItems/*', ({ rest }) => items(rest))
on('GET /bd/config/getConfigValue', ({ query }) => ({ location_set: '0' })[query.configKey ?? ''] ?? '')
on('GET /customSys/user/getPermisList', ({ user }) => who(user.username).perms.map((perms) => ({ perms })))
free('GET /sys/user/queryById', ({ query }) => userInfo(people.need(query.id ?? '')))

free('POST /sys/upload/upload', async ({ file }) => say(await keepFile(file), ''))
free('POST /sys/common/upload', async ({ file }) => say(await keepFile(file), ''))
