import { isGoodPassword } from '@/areas/user/passwords'
import { checkPassword, endSession, signIn, userInfo } from '../../core/accounts'
import { onPublic, on, reply } from '../../core/answers'
import { items } from '../../core/dictionaries'
import { keepFile } from '../../core/files'
import { people, who } from '../../core/plant'
import { refuse } from '../../core/refusal'

/** Authorisation codes as the outside login pages hand them out: one for each account. */
export const codeOf = (username: string) => `code-${username}`

function byCode(code: string) {
  const person = people.rows.find(({ username }) => codeOf(username) === code)
  // a refused login keeps the code 200, so that the client reads the message
  return person ? signIn(person) : refuse('该用户不存在，请注册', 200)
}

onPublic('POST /customSys/user/mLogin', ({ body }) => signIn(checkPassword(body.username, body.password)))
onPublic('GET /customSys/user/qwlogin/*', ({ rest }) => byCode(rest))
onPublic('GET /dingtalk/auth', ({ query }) => byCode(query.authCode ?? ''))
onPublic('POST /dingtalkCall/ddLogin', ({ body }) => byCode(body.ddCode))
onPublic('POST /sys/logout', ({ body }) => {
  endSession(String(body))
  return null
})

on('GET /sys/user/saveClientId', () => null)

on('POST /customSys/passwordCheck/passwordValid', ({ user }) => {
  const { password, username } = who(user.username)
  // until he changes it, 1008 counts as having the password that the plant once gave everybody
  const strong = password === undefined ? username !== '1008' : isGoodPassword(password)
  return { success: strong, message: strong ? '' : '密码强度不足' }
})

onPublic('GET /sys/dict/getDictItems/*', ({ rest }) => items(rest))
onPublic('GET /customSys/dict/getDictItems/*', ({ rest }) => items(rest))
on('GET /bd/config/getConfigValue', ({ query }) => ({ location_set: '0' })[query.configKey ?? ''] ?? '')
on('GET /customSys/user/getPermisList', ({ user }) => who(user.username).perms.map((perms) => ({ perms })))
onPublic('GET /sys/user/queryById', ({ query }) => userInfo(people.need(query.id ?? '')))

onPublic('POST /sys/upload/upload', async ({ file }) => reply(await keepFile(file), ''))
onPublic('POST /sys/common/upload', async ({ file }) => reply(await keepFile(file), ''))
