/*
 * Tests that accounts, certificates and files yield only to their owners or to operators, and that
 * certificates and codes run out in time. Requests go through ask under a username, and a refused
 * one answers with the words of its refusal, so expectations compare texts. Each test starts from
 * the state that reset restores, and sets the clock itself where time matters.
 */
import { beforeEach, expect, test } from 'vitest'
import { encrypt } from '@/service/encrypt'
import { settings } from '@/service/settings'
import { ask } from '../../ask'
import { secrets } from '../../core/accounts'
import { clock } from '../../core/clock'
import { depart } from '../../core/departs'
import { idOf } from '../../core/ids'
import { reset, who } from '../../index'
import { smsTo } from './credentials'

// Gives the client's encrypt the secrets of the sandbox, so that decrypt can read the password
// sent further down.
Object.assign(settings, secrets)
beforeEach(reset)

const other = who('1007')
const cert = '/ce/specialOperationCert'
const files = '/bd/userAdditionalFiles'
/**
 * The seeds give 1007 a single certificate, so the first in the list is the one meant.
 */
const certificateOf = async (username: string) => (await ask(username, `GET ${cert}/listByUserId`))[0]

// User 1001 asks for what belongs to 1007, except in the row with his own username, where the
// department is the foreign part. Each row ends with a fragment of the expected refusal, not the
// whole sentence.
test.each([
  ['POST /customSys/user/switchUser', { username: '1007' }, '没有权限'],
  ['GET /customSys/user/getUserInfo', { username: '1007' }, '没有权限'],
  ['POST /customSys/user/changePassword', { id: other.id }, '没有权限'],
  ['POST /customSys/user/syncUserToEdu', { id: other.id }, '没有权限'],
  ['PUT /customSys/user/updateAccount', { account: '1007', phone: '13900000001' }, '本人'],
  ['PUT /customSys/passwordCheck/updatePassword', { username: '1007' }, '本人'],
  ['POST /om/user/userNameEdit', { id: other.id }, '本人'],
  ['PUT /sys/selectDepart', { username: '1007', orgCode: other.orgCode }, '本人'],
  ['PUT /sys/selectDepart', { username: '1001', orgCode: depart('Brantor集团').orgCode }, '不属于'],
  ['GET /bd/userQr/createUserQrCode', { id: other.id }, '本人'],
  [`GET ${files}/listUserAdditionalFiles`, { mainId: other.id }, '本人'],
  ['POST /customSys/user/getMyPhone/1', { phone: other.phone }, '已被使用'],
])("%s is refused for what is somebody else's", async (line, values, words) => {
  expect(await ask('1001', line, values)).toContain(words)
})

test('certificates and files are changed by their owner alone, who cannot declare one valid', async () => {
  // Fetched whole and sent back as it is, so the request that is accepted below carries a status
  // of 1. The steps depend on their order: once that update has set the status to 0, the owner's
  // delete would no longer be refused.
  const valid = await certificateOf('1007')
  expect(await ask('1001', `POST ${cert}/addCert`, valid)).toBe('只能更新自己的证件')
  expect(await ask('1001', `DELETE ${cert}/delete`, valid)).toBe('只能删除自己的数据')
  expect(await ask('1007', `DELETE ${cert}/delete`, valid)).toBe('有效的证件不能删除')
  expect(await ask('1007', `POST ${cert}/addCert`, { ...valid, id: undefined })).toBe('相同作业证不支持多次提交')
  await ask('1007', `POST ${cert}/addCert`, valid)
  expect([valid.status, (await certificateOf('1007')).status]).toEqual([1, 0])

  // idOf gives the same id for the same words, which is how the seeded file is found without
  // listing it.
  const file = { id: idOf('file 体检报告 of 1007'), fileType: '1', description: '改', filePath: valid.frontPic }
  expect(await ask('1001', `POST ${files}/saveMyFile`, file)).toBe('只能修改自己的文件')
})

test('a personnel file is read by its owner alone', async () => {
  const seenBy = (username: string) => ask(username, 'GET /sys/userInfo/getUserInfoById', { userId: other.id })
  expect(await seenBy('1007')).toMatchObject({ realname: '何志强', home: '湖北武汉' })
  expect(await seenBy('1001')).toMatchObject({ realname: '何志强', home: '' })
})

test('a certificate expires with its last day', async () => {
  const { expirationDate } = await certificateOf('1007')
  clock.set(new Date(`${expirationDate}T23:00`))
  expect((await certificateOf('1007')).status).toBe(1)
  // 7,200,000 milliseconds are two hours, so the clock goes from 23:00 on the last day to 1:00 on
  // the next.
  clock.set(new Date(new Date(`${expirationDate}T23:00`).getTime() + 7_200_000))
  expect((await certificateOf('1007')).status).toBe(2)
})

test('a code is valid once, with its own key, for five minutes and five tries', async () => {
  const { phone = '' } = other
  // Minutes count from the real time, not from where the sandbox's clock stands. The second code
  // is ordered at minute 2, past the wait of one minute, and tried at minute 8, six minutes later.
  const order = async (minutes: number) => {
    clock.set(new Date(Date.now() + minutes * 60_000))
    await ask('1001', 'POST /customSys/user/getUserPhone/77', { phone })
    return smsTo(phone!)!.match(/\d{6}/)![0]
  }
  const change = (captcha: string, key = '77') =>
    ask('1001', `POST /customSys/user/passwordChange/${key}`, { phone, captcha, password: encrypt('abcd123!') })

  const first = await order(0)
  // The wrong key comes first to show that it costs no try: five wrong codes still get their own
  // answer afterwards, and the sixth attempt fails although its code is right.
  expect(await change(first, '78')).toBe('请先获取验证码')
  for (let tries = 0; tries < 5; tries++) expect(await change('wrong')).toBe('验证码错误')
  expect(await change(first)).toContain('已失效')

  const second = await order(2)
  clock.set(new Date(Date.now() + 8 * 60_000))
  expect(await change(second)).toContain('已失效')

  const third = await order(10)
  expect(await change(third)).toMatchObject({ message: '密码重置成功' })
  // The same code again finds nothing, because the successful change has removed it.
  expect(await change(third)).toBe('请先获取验证码')
})

test("a switch token is worth nothing outside the administrator's session", async () => {
  // The token is bound to the administrator's session, so 1001 is refused even with the right
  // token and username.
  const { sudoToken } = await ask('admin', 'POST /customSys/user/switchUser', { username: '1003' })
  expect(await ask('1001', 'GET /customSys/user/sudoLogin', { sudoToken, username: '1003' })).toBe('切换凭证已失效')
})
