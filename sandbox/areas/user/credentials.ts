/*
 * Changes passwords and phone numbers, and has a phone vouch for its owner by a code of six
 * digits. sendCode stores a code and writes the message, and useCode later checks and spends it,
 * before the handler changes the person. The last part of the address serves as the key that ties
 * a code to the purpose it was ordered for. Other areas use freeNumber and resetPassword for the
 * people they create.
 */
import { randomInt } from 'node:crypto'
import { isGoodPassword, RULE_BROKEN } from '@/areas/user/passwords'
import { isMobile } from '@/kit/form/checks'
import { accountOf, byAccount, decrypt, hasPassword, initialPasswords } from '../../core/accounts'
import { onPublic, on, reply } from '../../core/answers'
import { now } from '../../core/clock'
import { people, who, type Person } from '../../core/plant'
import { records, type Kept } from '../../core/records'
import { refuse } from '../../core/refusal'
import { escape, page, playServer } from '../../outside'

/** What people sign in with: their passwords, and the phones that vouch for them. */

const messages = records<Kept & { phone: string; words: string }>({})
/**
 * smsTo takes the first match for the latest message, so it counts on add putting new rows in
 * front.
 */
const sendSms = (phone: string, words: string) => messages.add({ phone, words }, '')

/** The last message that a phone got. */
export const smsTo = (phone: string) => messages.rows.find((one) => one.phone === phone)?.words

// there are no real phones: the messages are shown here
playServer('/sms', (_url, response) => {
  // An account name that a user has chosen can end up in words, so both parts are escaped before
  // they go into the page.
  const lines = messages.rows.map(({ phone, words }) => `<p>${escape(phone)}：${escape(words)}</p>`)
  page(response, '短信', lines.join('') || '暂无短信')
})

const codes = records<Kept & { phone: string; key: string; code: string; sent: number; tries: number }>({})
const MINUTE = 60_000

function sendCode(phone: string, key: string) {
  // A phone has one code at a time, whatever the key: a new order voids the earlier code, even one
  // meant for something else. After 59 seconds an order is still refused, after 60 it passes.
  const last = codes.rows.find((one) => one.phone === phone)
  if (last && now().getTime() - last.sent < MINUTE) refuse('验证码已发送，请稍后再试')
  if (last) codes.remove(last.id)
  // The upper bound is exclusive, so the numbers run from 0 to 999999; 42 becomes '000042'.
  const code = String(randomInt(1_000_000)).padStart(6, '0')
  codes.add({ phone, key, code, sent: now().getTime(), tries: 0 }, '')
  sendSms(phone, `验证码 ${code}，5分钟内有效`)
  return '验证码已发送，演示短信见 /outside/sms'
}

/** A code is valid once, for five minutes and five tries. Where a key is given, it must be that of the request. */
function useCode({ phone, captcha }: { phone?: string; captcha?: string }, key?: string) {
  // A wrong key finds no code at all and therefore costs no try.
  const sent = codes.rows.find((one) => one.phone === phone && (key === undefined || one.key === key))
  if (!sent) refuse('请先获取验证码')
  // The try is counted before the code is compared, so the sixth fails even with the right code.
  if (now().getTime() - sent.sent > 5 * MINUTE || ++sent.tries > 5) refuse('验证码已失效，请重新获取')
  if (sent.code !== captcha) refuse('验证码错误')
  codes.remove(sent.id)
}

/** A number that somebody may take: a phone resets the password, so no two people share one. */
export function freeNumber(phone: string, of?: Person): string {
  if (!isMobile(phone)) refuse('请输入正确的手机号')
  // The person in question is left out, so that one's own number can be confirmed again. Accounts
  // are compared too, since a party's account is a phone number.
  if (people.rows.some((one) => one !== of && [one.phone, accountOf(one)].includes(phone))) refuse('该手机号已被使用')
  return phone
}

function goodPassword(secret: string) {
  const password = decrypt(secret)
  return isGoodPassword(password) ? password : refuse(RULE_BROKEN)
}

/** Gives somebody the initial password, and tells it to the person's phone. */
export function resetPassword(person: Person) {
  // Takes effect at once and asks for no code, so callers must have settled beforehand that the
  // reset is due.
  person.password = initialPasswords[person.userType === '2' ? 'partyInitialPassword' : 'staffInitialPassword']
  sendSms(person.phone ?? '', `账号 ${accountOf(person)} 的初始密码为 ${person.password}`)
}

on('POST /customSys/user/getMyPhone/*', ({ body, rest, user }) =>
  sendCode(freeNumber(body.phone, who(user.username)), rest),
)

on('POST /customSys/user/checkCode/*', ({ body, rest, user }) => {
  const person = who(user.username)
  // Checked again, as somebody may have taken the number since the code was sent, and before
  // useCode, so that a refused number does not spend the code.
  const phone = freeNumber(body.phone, person)
  useCode(body, rest)
  person.phone = phone
  return reply('认证成功', null)
})

on('PUT /customSys/user/updateAccount', ({ body, user }) => {
  const person = who(user.username)
  const party = person.userType === '2'
  if (byAccount(body.account) !== person && !(party && body.account === person.phone)) refuse('只能修改本人的账号')
  const phone = freeNumber(body.phone, person)
  // No key is given, so a code ordered for this phone under any key will do.
  useCode(body)
  person.phone = phone
  // A party signs in with the phone number, so the account moves along with it; staff keep theirs.
  if (party) person.account = phone
  return null
})

/**
 * Some people have no phone; without the first condition an empty number in the request could
 * match one of them.
 */
const byPhone = (phone: string) => people.rows.find((one) => phone && one.phone === phone) ?? refuse('该手机号未注册')

onPublic('POST /customSys/user/getUserPhone/*', ({ body, rest }) => sendCode(byPhone(body.phone).phone!, rest))

onPublic('POST /customSys/user/passwordChange/*', ({ body, rest }) => {
  const person = byPhone(body.phone)
  // Comes before useCode, so that a password against the rules does not cost the code.
  const password = goodPassword(body.password)
  useCode(body, rest)
  person.password = password
  return reply('密码重置成功', null)
})

on('PUT /customSys/passwordCheck/updatePassword', ({ body, user }) => {
  const person = who(user.username)
  if (body.username !== person.username) refuse('只能修改本人的密码')
  if (!hasPassword(person, body.oldpassword)) refuse('旧密码输入错误')
  if (hasPassword(person, body.password)) refuse('新密码不能与原密码相同')
  if (decrypt(body.password) !== decrypt(body.confirmpassword)) refuse('两次密码不一致')
  person.password = goodPassword(body.password)
  return null
})
