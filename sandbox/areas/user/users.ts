/*
 * Serves accounts and the people behind them: departments, personnel files, faces, identity cards,
 * registration and the operators' tools. Most changes are made directly on a person's row in
 * people, so other handlers see them at once. Registering by identity card needs an earlier
 * reading by ocr, which is found again by the path of its photo. An operator takes another's place
 * in two steps: switchUser issues a token, and sudoLogin spends it for a session.
 */
import { createHash, randomBytes } from 'node:crypto'
import type { Account, CardRead, Profile } from '@/areas/user/records'
import { isIdentityCode } from '@/kit/form/checks'
import { accountOf, byAccount, signIn, userInfo } from '../../core/accounts'
import { onPublic, on, reply, type Call } from '../../core/answers'
import { day } from '../../core/clock'
import { companyOf, depart, departTexts } from '../../core/departs'
import { keepFile } from '../../core/files'
import { people, person, who, type Person } from '../../core/plant'
import { postsOf } from '../../core/posts'
import { qrPicture } from '../../core/qr'
import { records, type Kept } from '../../core/records'
import { refuse } from '../../core/refusal'
import { seed } from '../../core/seeds'
import { freeNumber, resetPassword } from './credentials'

/**
 * The username that goes out is the account, which can change. The person's own username stays the
 * same, and posts are found by that one.
 */
const accountRecord = (one: Person): Account => ({
  ...userInfo(one),
  username: accountOf(one),
  orgCodeTxt: departTexts(one.orgCode),
  postName: postsOf(one.username)
    .map(({ postName }) => postName)
    .join(','),
})

// Person 1008 loses the phone, which gives syncUserToEdu somebody to refuse.
seed(() => {
  who('1030').isBlack = 1
  who('1008').phone = ''
})

on('GET /bd/userQr/createUserQrCode', ({ query, user }) => {
  if (query.id !== user.id) refuse('只能查看本人的二维码')
  return { qrCode: qrPicture(JSON.stringify({ userId: user.id })) }
})

on('GET /bd/post/queryPostCount', ({ user }) => {
  const { length } = postsOf(user.username)
  return reply(
    length ? `您当前有${length}个岗位，委托后请假期间的任务由委托人处理` : '您当前没有岗位，无需委托',
    length,
  )
})

// departments

/** Those who belong to more than one. */
const memberships: Record<string, string[]> = {
  1003: ['炼铁厂', '炼钢厂'],
  1004: ['能源动力厂', '电气车间'],
  1011: ['气体公司', '燃料公司'],
}
const tenants: Record<string, string> = { pj: '11', rw: '12' }

/**
 * Whoever is not in memberships belongs just to the department of his orgCode. For the others the
 * list does not depend on the orgCode, so they can switch back after switching.
 */
const departsOf = ({ username, orgCode }: Call['user']) => (memberships[username] ?? [departTexts(orgCode)]).map(depart)

on('GET /customSys/depart/getDepart', ({ user }) => ({ departName: departTexts(user.orgCode) }))
on('GET /sys/user/getCurrentUserDeparts', ({ user }) => ({ list: departsOf(user), orgCode: user.orgCode }))
on('PUT /sys/selectDepart', ({ body: { orgCode, username }, user }) => {
  if (username !== user.username) refuse('只能切换本人的部门')
  if (!departsOf(user).some((one) => one.orgCode === orgCode)) refuse('您不属于该部门')
  // The tenant follows the company above the chosen department; a company without an entry in
  // tenants gets '3'.
  return { userInfo: userInfo(people.edit(user.id, { orgCode, relTenantIds: tenants[companyOf(orgCode)] ?? '3' })) }
})

// personnel files

const blank: Profile = {
  home: '',
  age: 0,
  cultrue: '',
  joinTime: '',
  source: '',
  profession: '',
  educationTime: '',
  ownerUnit: '',
  workUnit: '',
}

/**
 * Kept under the person's id, not the username. The common values go over blank and the person's
 * own over those, so each row has all the fields.
 */
const profiles = records<Kept & Profile>({
  seed: () =>
    Object.entries<Partial<Profile>>({
      1001: { cultrue: '本科', joinTime: '2008-07-01', source: '江城科技大学', profession: '安全工程' },
      1002: { cultrue: '大专', joinTime: '2005-08-15', source: '冶金职业学院', profession: '炼铁工' },
      1005: { cultrue: '中专', joinTime: '2012-03-05', source: '钢铁技工学校', profession: '热风炉工' },
      1007: { cultrue: '高中', joinTime: day(-60), workUnit: '宏达检修工程公司', profession: '焊工' },
    }).map(([username, own]) =>
      Object.assign(
        { ...blank, id: who(username).id, home: '湖北武汉', age: 41, educationTime: day(-55), ownerUnit: '炼铁厂' },
        own,
      ),
    ),
})

/** Anybody may see who somebody is; the personnel file is the owner's. */
onPublic('GET /sys/userInfo/getUserInfoById', ({ query: { userId = '' }, visitor }) => ({
  ...blank,
  ...(visitor?.id === userId && profiles.get(userId)),
  ...accountRecord(people.get(userId) ?? refuse('用户不存在')),
}))

/** The number of an identity card that is nobody else's. */
function freeCard(code: string | null | undefined, of?: Person): string {
  // One's own number passes before its form is looked at, so sending it back unchanged is no
  // reason for a refusal.
  if (code && code === of?.identifyCode) return code
  if (!code || !isIdentityCode(code)) refuse('请输入正确的身份证号')
  if (people.rows.some((one) => one.identifyCode === code)) refuse('该身份证号已被使用')
  return code
}

on('POST /om/user/userNameEdit', ({ body, user }) => {
  if (body.id !== user.id) refuse('只能修改本人的信息')
  const me = who(user.username)
  // An empty name means that the account stays as it is.
  const account = String(body.username ?? '').trim() || accountOf(me)
  if ((byAccount(account) ?? me) !== me) refuse('该账号已存在')
  const identifyCode = body.identifyCode ? freeCard(body.identifyCode, me) : me.identifyCode

  // Has to be worked out before the assignment, after which accountOf would already give the new
  // name.
  const renamed = account !== accountOf(me)
  Object.assign(me, { account, identifyCode, sex: String(body.sex ?? '') })
  // The seeds give only a few people a file; the others get an empty one here, so that edit finds
  // a row.
  if (!profiles.get(me.id)) profiles.rows.push({ ...blank, id: me.id })
  // Goes by the fields of blank, so nothing else from the request gets into the file. A field that
  // is not sent is emptied, not kept.
  profiles.edit(
    me.id,
    Object.fromEntries(Object.entries(blank).map(([key, none]) => [key, body[key as keyof Profile] ?? none])),
  )
  // Comes after the assignment, because the message to the phone names the account.
  if (renamed) resetPassword(me)
  return reply(renamed ? '修改成功，密码已重置为初始密码' : '修改成功', null)
})

// faces and identity cards

/** A photo with anything in it is a face here. */
on('POST /customSys/user/firstIdentify', async ({ file, user }) => {
  if (!file?.size) return reply('操作成功', { message: '未检测到人脸，请重新拍摄' }, 500)
  const imageUrl = await keepFile(file)
  who(user.username).identifyAvatar = imageUrl
  return { message: '认证成功', imageUrl }
})

const cardsRead = records<Kept & CardRead>({})

/** Nothing is read here: a user's card is his own, a stranger's that of a made-up man, with a number for each photo. */
onPublic('POST /customSys/user/ocr', async ({ file, visitor }) => {
  if (!file?.size || !file.type.startsWith('image/')) refuse('未识别到身份证，请重新拍摄')
  // The same photo gives the same number. The first two bytes make a value from 0 to 65535, of
  // which the last four digits are used: 65535 gives 5535, and 12 gives 0012.
  const hash = createHash('sha256').update(new Uint8Array(await file.arrayBuffer()))
  const read = {
    name: visitor?.realname ?? '杨帆',
    idCard: visitor?.identifyCode ?? `42010619900315${String(hash.digest().readUInt16BE() % 10_000).padStart(4, '0')}`,
    savePath: await keepFile(file),
  }
  // Keeps the reading with its path, by which cardAt looks it up for the requests that follow.
  cardsRead.add(read, '')
  return read
})

const cardAt = (path: string) =>
  cardsRead.rows.find(({ savePath }) => savePath === path) ?? refuse('请先上传身份证正面')

on('POST /customSys/user/identifyCardRegister', ({ body, user }) => {
  // Name and number are taken from the stored reading; the request brings only the path of the
  // photo.
  const { name, idCard } = cardAt(body.savePath)
  const me = who(user.username)
  if (name !== me.realname) refuse('证件姓名与本人不一致')
  me.identifyCode = freeCard(idCard, me)
  return null
})

onPublic('POST /customSys/user/register', ({ body }) => {
  const phone = freeNumber(body.phone)
  if (!body.realname || cardAt(body.frontPic).name !== body.realname) refuse('真实姓名与证件姓名不一致')
  // somebody who has moved on to another number is still known by the first
  if (people.rows.some(({ username }) => username === phone)) refuse('该手机号已被使用')
  // The first phone becomes the username and remains so when updateAccount later changes phone and
  // account, hence the check above. freeCard can still refuse at this point, before anybody is
  // added.
  const party = person(phone, body.realname, '相关方', {
    phone,
    identifyCode: freeCard(body.idCard),
    identifyAvatar: '',
    userType: '2',
    userTypeDetail: '相关方人员',
  })
  people.rows.push(party)
  resetPassword(party)
  return null
})

// the operators

function operator({ user }: Call) {
  if (!who(user.username).perms.includes('switch:user')) refuse('没有权限，请联系管理员')
}

on('GET /customSys/user/getUserInfo', (call) => {
  operator(call)
  const [username, realname] = [call.query.username?.trim(), call.query.realname?.trim()]
  // A condition left empty lets everybody through, so a search without account and name fails with
  // more than one match, as does a name that two people share.
  const [found, another] = people.rows.filter(
    (one) => (!username || accountOf(one) === username) && (!realname || one.realname === realname),
  )
  if (another) refuse('找到多个用户，请输入账号')
  return accountRecord(found ?? refuse('用户不存在'))
})

on('POST /customSys/user/changePassword', (call) => {
  operator(call)
  resetPassword(people.need(call.body.id))
  return null
})

/** The training system here knows the plant's people as they are: only who cannot go there is refused. */
on('POST /customSys/user/syncUserToEdu', (call) => {
  operator(call)
  if (!people.need(call.body.id).phone) refuse('该用户没有手机号，无法同步')
  return null
})

/** One-time tokens by which an operator takes another person's place, from the session that asked for them. */
const switches = records<Kept & { sudoToken: string; session: string; person: Person }>({})

// An unknown account is refused while the entry is being put together, so no token is kept for it.
on('POST /customSys/user/switchUser', (call) => {
  operator(call)
  const sudoToken = randomBytes(24).toString('base64')
  switches.add(
    { sudoToken, session: call.token, person: byAccount(call.body.username) ?? refuse('目标用户不存在') },
    '',
  )
  return { sudoToken }
})

onPublic('GET /customSys/user/sudoLogin', ({ query, token, visitor }) => {
  // The token must come from the session that asked for it, and the check below wants the account
  // of the person it was made for. A failed attempt leaves the token in place.
  const asked = switches.rows.find(({ sudoToken, session }) => sudoToken === query.sudoToken && session === token)
  if (!asked || !visitor || accountOf(asked.person) !== query.username) refuse('切换凭证已失效')
  // Removed before the sign-in, so that the token works once.
  switches.remove(asked.id)
  return signIn(asked.person)
})
