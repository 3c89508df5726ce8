/*
 * Keeps the training courses and the students enrolled in them, and answers the routes that list,
 * create, change, copy and delete courses. What an organiser sends passes through `columnsOf`,
 * which checks and normalises it, before `addCourse` or the update route writes it. Routes that
 * change an existing course go through `ownCourse`, so only its creator gets past. Student rows
 * point at their course by trainingRecordId, and the exam, evaluation and certificate code reads
 * these same two stores.
 */
import type { CourseToSave, TrainingCourse, TrainingStudentRecord } from '@/areas/training/records'
import { fromMilliseconds } from '@/kit/dates'
import { join } from '@/kit/texts'
import type { User } from '@/service/records'
import { on, onPublic, type Call } from '../../core/answers'
import { stamp } from '../../core/clock'
import { departTexts } from '../../core/departs'
import { dictionaries } from '../../core/dictionaries'
import { namesOf } from '../../core/plant'
import { qrPicture } from '../../core/qr'
import { records } from '../../core/records'
import { refuse } from '../../core/refusal'
import { papers } from './papers'

dictionaries({
  training_record_status: '1 待开课|2 进行中|3 已完成',
  training_type: '2 日常培训|1 三级安全教育|3 翻车机操作培训|6 领导授课|7 复工培训|10 危险作业人员培训',
  training_level: '1 公司级|2 厂级|3 车间级|4 班组级',
  training_stu_record_status: '0 未完成|1 已完成',
  training_sign_type: '1 点击签到|2 签名签到',
  common_dict: '1 是|0 否',
  sex: '1 男|2 女',
})

export const courses = records<TrainingCourse>({
  search: ['trainingTitle', 'trainingContent', 'lecturerName', 'number'],
  texts: { status: 'training_record_status', trainingType: 'training_type', trainingLevel: 'training_level' },
})

/** Whoever has booked a course, signed in to it or enrolled in it. */
export const students = records<TrainingStudentRecord>({
  texts: {
    status: 'training_stu_record_status',
    signStatus: 'common_dict',
    passStatus: 'common_dict',
    signInType: 'training_sign_type',
  },
  filters: {
    // Searches the text of the row's course, not the student's own fields, so a student row must
    // not outlive its course.
    keyWord(row, text) {
      const { trainingTitle, lecturerName } = courses.need(row.trainingRecordId)
      return `${trainingTitle} ${lecturerName ?? ''}`.includes(text)
    },
  },
})

export const studentsOf = (courseId: string) => students.rows.filter((row) => row.trainingRecordId === courseId)
export const studentIn = (courseId: string, user: User) => studentsOf(courseId).find((row) => row.userId === user.id)

/**
 * Can be called repeatedly: a user already in the course gets the existing row back, with its
 * sign-in and score untouched.
 */
export const enrol = (course: TrainingCourse, user: User) =>
  studentIn(course.id, user) ??
  students.add(
    {
      trainingRecordId: course.id,
      userId: user.id,
      userName: user.username,
      realName: user.realname,
      departName: departTexts(user.orgCode),
      status: 0,
      signStatus: 0,
      signInType: null,
      signInTime: null,
      address: null,
      signInPic: null,
      reSignFlag: null,
      score: null,
      passStatus: null,
    },
    user.username,
  )

/**
 * Times are kept as "YYYY-MM-DD hh:mm:ss", so comparing them as text compares them in time. Status
 * 3 ends a course even before its end time.
 */
export const isOver = ({ status, trainingEndTime }: TrainingCourse) => status === 3 || stamp() > trainingEndTime

const required = [
  'trainingTitle',
  'trainingContent',
  'trainingType',
  'trainingHours',
  'trainingLocation',
  'trainingStartTime',
  'trainingEndTime',
  'departName',
] as const
const optional = ['trainingLevel', 'lecturerId', 'leaders', 'testPaperId', 'testPaperName'] as const
const numbers = ['trainingHours', 'drillPepole', 'examNumber', 'signInType', 'remindSet'] as const
const times = ['signInStartTime', 'signInEndTime', 'examStartTime', 'examEndTime'] as const

/**
 * Turns milliseconds into the stored text form, lets text through only in that exact form, and
 * makes an absent or empty time null.
 */
function readTime(time?: string | number | null) {
  if (typeof time === 'number') return fromMilliseconds(time)
  if (time && !/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/.test(time)) refuse('时间格式不正确')
  return time || null
}

/** The columns that an organiser writes, as the database keeps them. */
function columnsOf(body: CourseToSave) {
  // Any falsy value counts as absent, so zero training hours are refused as well.
  if (required.some((field) => !body[field])) refuse('课程信息不完整')
  // Only an earlier end is refused; a course may end at the moment it starts.
  if (readTime(body.trainingEndTime)! < readTime(body.trainingStartTime)!) refuse('结束时间不能早于开始时间')
  if (body.testPaperId && !papers.some(({ id }) => id === body.testPaperId)) refuse('试卷不存在')
  // Later pairs overwrite earlier ones: trainingHours is in both lists and so ends up a number,
  // "2" becoming 2. For the numeric fields an empty string gives null while 0 stays 0. A given
  // lecturer name wins over the one looked up by id.
  return Object.fromEntries([
    ...[...required, ...optional].map((field) => [field, body[field] || null]),
    ...numbers.map((field) => [field, (body[field] ?? '') === '' ? null : Number(body[field])]),
    ...times.map((field) => [field, readTime(body[field])]),
    ['lecturerName', body.lecturerName || namesOf(body.lecturerId ?? '') || null],
  ]) as Partial<TrainingCourse>
}

/** Keeps a new course. `more` holds what only the office's desktop can set. */
export function addCourse(body: CourseToSave, by: string, more: Partial<TrainingCourse> = {}): TrainingCourse {
  // Read before the course is added, because the new row has no number to slice yet. The count
  // runs on across years: after a number ending in 0007 comes 0008, and the first course gets
  // 0001.
  const last = Math.max(0, ...courses.rows.map(({ number }) => Number(number.slice(-4))))
  const usual = { trainingForm: '现场授课', signCertFlag: 1, locationFlag: 0, trainingFile: null, scenePic: null }
  const course = courses.add({ ...usual, ...columnsOf(body) } as TrainingCourse, by)
  // `more` comes last, so it can replace the status, the number and even the id.
  Object.assign(course, { status: 1, number: `PX${stamp().slice(0, 4)}${String(last + 1).padStart(4, '0')}` }, more)
  // Built after `more` is applied, so that these ids follow an id set by the caller.
  return Object.assign(course, { tempCourseId: `c${course.id}`, tempPeriodId: `p${course.id}` })
}

function ownCourse(id: string | undefined, { user }: Call) {
  const course = courses.need(id ?? '')
  return course.createBy === user.username ? course : refuse('只能操作自己创建的课程')
}

/**
 * The booking count and the QR code are worked out at each request and not stored on the course.
 */
const whole = ({ query: { id = '' } }: Call): TrainingCourse => ({
  ...courses.need(id),
  appointmentNumber: studentsOf(id).length,
  qrCode: qrPicture(JSON.stringify({ type: 'unified', key: id })),
})

on('GET /st/trainingRecord/queryById', whole)
onPublic('GET /st/trainingRecord/getByIdNoAuth', whole)
on('GET /st/trainingRecord/queryListForApp', (call) => courses.page(call, (one) => one.status === 1 && !isOver(one)))
on('GET /st/trainingRecord/myCouseRecordForApp', (call) =>
  courses.page(call, ({ createBy }) => createBy === call.user.username),
)

on('POST /st/trainingRecord/addRecord', ({ body, user }) => {
  addCourse(body, user.username)
  return null
})

on('POST /st/trainingRecord/updateRecord', (call) => {
  // Both calls run before anything is assigned, so a refused body leaves the course as it was. An
  // optional field left out of the body is written as null.
  Object.assign(ownCourse(call.body.id, call), columnsOf(call.body))
  return null
})

on('POST /st/trainingRecord/updateStatus', (call) => {
  if (![1, 2, 3].includes(call.body.status)) refuse('课程状态不正确')
  ownCourse(call.body.id, call).status = call.body.status
  return null
})

on('POST /st/trainingRecord/copy', (call) => {
  const course = ownCourse(call.body.id, call)
  const { trainingForm, signCertFlag, locationFlag, trainingFile } = course
  // The whole course serves as the body, but `columnsOf` picks out only the organiser's fields.
  // The copy therefore gets its own number, status 1, no scene pictures and no students.
  addCourse(course, call.user.username, { trainingForm, signCertFlag, locationFlag, trainingFile })
  return null
})

on('POST /st/trainingRecord/uploadPic', (call) => {
  const course = ownCourse(call.body.id, call)
  course.scenePic = join([course.scenePic ?? '', call.body.scenePic || refuse('请上传现场照片')])
  return '上传成功'
})

on('DELETE /st/trainingRecord/delete', (call) => {
  const { id } = ownCourse(call.query.id, call)
  // People who only booked don't block deletion. A score of 0 does, hence the comparison with
  // null.
  if (studentsOf(id).some(({ signStatus, score }) => signStatus || score !== null)) refuse('已有学员参加培训，不能删除')
  // The bookings go first, since the student search looks up each row's course. `studentsOf`
  // returns a new array, so removing rows doesn't disturb the loop.
  for (const student of studentsOf(id)) students.remove(student.id)
  courses.remove(id)
  return null
})
