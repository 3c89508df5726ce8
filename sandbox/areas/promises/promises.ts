/*
 * Keeps two sorts of signed promises: letters, which users sign under their account, and entries,
 * which are handed in under a phone number. Letters have type '1' or '2', and the same handlers
 * are registered once for each. Both ways of signing a letter end in promise, which takes the year
 * from the clock, and hasPromised compares that year with the present one.
 */
import type { OutsourcingPromise, PromiseRecord } from '@/areas/promises/records'
import type { User } from '@/service/records'
import { onPublic, on, reply, type Call } from '../../core/answers'
import { at, clock, day, stamp } from '../../core/clock'
import { keepFile } from '../../core/files'
import { signLetter } from '../../core/letters'
import { who } from '../../core/plant'
import { records } from '../../core/records'
import { refuse } from '../../core/refusal'
import { seed } from '../../core/seeds'
import { signatureOf, seedSignature } from '../../core/signatures'

interface Letter extends PromiseRecord {
  type: '1' | '2'
  userId: string
  createBy: string
  /** The signature below it. The next letter can be signed with it too. */
  drawing: string
}

const letters = records<Letter>({})
const entries = records<OutsourcingPromise>({})

/**
 * Adds a letter without looking for an earlier one, so signing twice in a year gives two rows.
 * Year and time come from the clock as it stands, which lets the seed write letters of past years.
 */
const promise = (user: User, type: Letter['type'], drawing: string) =>
  letters.add(
    {
      type,
      userId: user.id,
      realName: user.realname,
      year: stamp().slice(0, 4),
      signTime: stamp(),
      signatureImg: signLetter(type, drawing, day()),
      drawing,
    },
    user.username,
  )

/** Whether somebody has signed this year's letter. */
export const hasPromised = (userId: string, type: Letter['type']) =>
  letters.rows.some((row) => row.userId === userId && row.type === type && row.year === stamp().slice(0, 4))

seed(() => {
  for (const [username, years] of Object.entries({ 1001: 6, 1003: 2, 1004: 1, 1006: 1 })) {
    // Goes from the oldest letters to the newest. For '1003' with 2 years the days are -733, -368
    // and -3, three rounds of two letters. In the first three days of January the newest pair
    // still belongs to the old year, and hasPromised answers no.
    for (let ago = years; ago >= 0; ago--) {
      clock.during(at(-365 * ago - 3, '08:20'), () => {
        promise(who(username), '1', seedSignature(username))
        promise(who(username), '2', seedSignature(username))
      })
    }
  }
})

const mine = (type: Letter['type']) => (call: Call) =>
  letters.page(call, (row) => row.type === type && row.userId === call.user.id)

on('GET /sa/safePromise/myListPage', mine('1'))
on('GET /sa/safePromise/myListPageViolate', mine('2'))
on('GET /sa/safePromise/getSignModel', () => '')

const sign =
  (type: Letter['type']) =>
  async ({ file, user }: Call) => {
    if (!file) refuse('请先签名')
    // The picture is stored before the letter is added, so a failure in storing it leaves no
    // letter behind.
    promise(user, type, await keepFile(file))
    return '签署成功'
  }

const signAgain =
  (type: Letter['type']) =>
  ({ user }: Call) => {
    // A letter of either type will do, as the search looks at the user alone. Its drawing is the
    // fallback when signatureOf has nothing; with neither, the request is refused.
    const last = letters.rows.find(({ userId }) => userId === user.id)?.drawing
    promise(user, type, signatureOf(user.id) ?? last ?? refuse('未找到旧签名'))
    return reply('签署成功', null)
  }

on('POST /sa/safePromise/setSign', sign('1'))
on('POST /sa/safePromise/setViolateSign', sign('2'))
on('POST /sa/safePromise/setSign/usingOldSign', signAgain('1'))
on('POST /sa/safePromise/setViolateSign/usingOldSign', signAgain('2'))
onPublic('POST /sa/safePromise/queryByUserId', ({ query }) =>
  letters.rows.filter(({ userId, type }) => userId === query.userId && type === '1'),
)

onPublic('POST /sa/safePromise/customSign', ({ body }) => {
  const { realName, sex, userName, file } = body
  // userName has to be a mobile number: 11 digits, a 1 and then 3 to 9, so 12345678901 fails at
  // its second digit. A missing number is tested as the text 'undefined' and fails too.
  if (!realName || !/^1[3-9]\d{9}$/.test(userName)) refuse('个人信息不完整')
  if (!String(file).startsWith('/group1/korvane/')) refuse('签名无效，请重新签名')
  entries.add({ realName, sex, userName, signature: file, year: stamp().slice(0, 4) }, userName)
  return null
})
// a phone number opens its own promises, none opens nobody's
onPublic('GET /sa/safePromise/customSignList', (call) =>
  entries.page(call, ({ userName }) => userName === call.query.userName),
)
onPublic('GET /sa/safePromise/queryById', ({ query }) => entries.need(query.id ?? ''))
