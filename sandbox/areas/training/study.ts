/*
 * Lets guests without an account join a course, and keeps how far people have got with its
 * materials. One request turns a guest into a person with an initial password, a place in the
 * course and a session. hasStudied reads the entries that saveOrUpdate writes, matching them by
 * course, username and file path.
 */
import type { CourseMaterialEntry, TrainingCourse } from '@/areas/training/records'
import { isIdentityCode, isMobile } from '@/kit/form/checks'
import { split } from '@/kit/texts'
import type { User } from '@/service/records'
import { byAccount, signIn } from '../../core/accounts'
import { onPublic, reply } from '../../core/answers'
import { people, person } from '../../core/plant'
import { records, type Kept } from '../../core/records'
import { refuse } from '../../core/refusal'
import { resetPassword } from '../user/credentials'
import { courses, enrol } from './courses'

const progress = records<CourseMaterialEntry & Kept>({})

/** Whether a course has materials, and somebody has finished them all. */
export const hasStudied = ({ id, trainingFile }: TrainingCourse, user: User) =>
  !!trainingFile &&
  split(trainingFile).every((path) =>
    progress.rows.some(
      (row) => row.courseId === id && row.username === user.username && row.url === path && row.status,
    ),
  )

onPublic('POST /customSys/user/addNewGameUser', ({ body, visitor }) => {
  const course = courses.need(body.trainingRecordId)
  const { username, realname, sex, phone, identifyCode, userTypeDetail } = body
  // Somebody signed in under this very name is enrolled here and then still gets the answer below
  // that the user exists, since no new person is made for him.
  if (visitor?.username === username) enrol(course, visitor)
  // The name is looked for among accounts, usernames and phones, as a person can be known by a
  // different one in each.
  const isKnown = byAccount(username) || people.rows.some((one) => [one.username, one.phone].includes(username))
  if (isKnown) return reply('用户已存在', null)

  if (!realname || !isMobile(phone) || !isIdentityCode(identifyCode)) refuse('个人信息不完整')
  if (people.rows.some((one) => one.identifyCode === identifyCode)) refuse('该身份证号已被使用')
  // The userType of '2' also makes resetPassword choose the initial password for parties instead
  // of the one for staff.
  const details = { sex, phone, identifyCode, userTypeDetail, userType: '2', identifyAvatar: '', perms: [] }
  const guest = person(username, realname, '相关方', details)
  people.rows.push(guest)
  resetPassword(guest)
  enrol(course, guest)
  return signIn(guest)
})

onPublic('GET /st/tstCourseVideoRecording/allList', (call) => progress.list(call))

// an entry without an id makes a new record, whatever is there already
onPublic('POST /st/tstCourseVideoRecording/saveOrUpdate', ({ body: { id, ...entry } }) => {
  // Comes before both ways of writing, so that no entry is kept for a course that cannot be found.
  courses.need(entry.courseId)
  if (id) progress.edit(id, entry)
  else progress.add(entry, entry.username)
  return null
})
