/*
 * Books places in courses, signs students in and tells a user where he stands in one course.
 * Handlers look up the course and the user's own record in it, then weigh the course times against
 * the clock. Both sign-in addresses run checkSignIn before signIn, and must, since signIn changes
 * the record without checking anything. Lists and counts read the same student records, joined
 * with their course by studentRow.
 */
import type { StudentCourseFlags, StudentRow, TrainingCourse, TrainingStudentRecord } from '@/areas/training/records'
import type { User } from '@/service/records'
import { on, type Call } from '../../core/answers'
import { at, now, stamp } from '../../core/clock'
import { keepFile } from '../../core/files'
import { cut, records, type Kept } from '../../core/records'
import { refuse } from '../../core/refusal'
import { hasPromised } from '../promises/promises'
import { courses, enrol, isOver, studentIn, students, studentsOf } from './courses'
import { canEvaluate, hasEvaluated } from './evaluations'
import { whyNoExam } from './exams'

/** A student as lists show one: with what belongs to the course. */
export function studentRow(student: TrainingStudentRecord): StudentRow {
  const course = courses.show(courses.need(student.trainingRecordId))
  // The course's status goes out as trainingRecordStatus, because the spread has already put the
  // student's own status under the plain name and must not be overwritten.
  return {
    ...students.show(student),
    trainingTitle: course.trainingTitle,
    lecturerName: course.lecturerName,
    trainingStartTime: course.trainingStartTime,
    trainingEndTime: course.trainingEndTime,
    trainingType: course.trainingType,
    trainingType_dictText: course.trainingType_dictText,
    trainingLevel: course.trainingLevel,
    trainingLevel_dictText: course.trainingLevel_dictText,
    trainingRecordStatus: course.status,
    trainingRecordStatus_dictText: course.status_dictText,
  }
}

/**
 * A course without its own sign-in end takes sign-ins until it ends. canSign and canMakeUp share
 * this limit, so that making up begins just after the regular time stops.
 */
const signInEnd = (course: TrainingCourse) => course.signInEndTime ?? course.trainingEndTime

/**
 * Both ends count: a sign-in at the very stamp of the start or of the end still passes. Stamps and
 * course times must share a form that sorts by time, as they are compared directly.
 */
const canSign = (course: TrainingCourse) =>
  !isOver(course) && stamp() >= (course.signInStartTime ?? course.trainingStartTime) && stamp() <= signInEnd(course)

/** Whoever had booked can make up for a missed sign-in, for a week after the course. */
const canMakeUp = (course: TrainingCourse, student?: TrainingStudentRecord) =>
  student?.signStatus === 0 && (isOver(course) || stamp() > signInEnd(course)) && course.trainingEndTime > at(-7)

function flagsOf(id: string | undefined, user: User): StudentCourseFlags {
  const course = courses.need(id ?? '')
  const student = studentIn(course.id, user)
  // userCertFlag runs the other way round from the rest: 1 means that the user has no face picture
  // yet. courseOverTime marks a course that is over while its status is not 3. canReSignFlag stays
  // false for somebody who never booked, since canMakeUp needs a record with signStatus 0.
  return {
    userCertFlag: user.identifyAvatar ? 0 : 1,
    courseEndFlag: isOver(course),
    courseOverTime: isOver(course) && course.status !== 3,
    canAppointFlag: !isOver(course),
    appointFlag: !!student,
    canSignFlag: canSign(course),
    signedFlag: student?.signStatus === 1,
    canReSignFlag: canMakeUp(course, student),
    canExamFlag: !whyNoExam(course, user),
    examEdFlag: typeof student?.score === 'number',
    canEffectFlag: canEvaluate(course, user),
    effectFlag: hasEvaluated(course, user),
    trainingStuRecord: student ?? null,
  }
}

on('GET /st/trainingStuRecord/validUserForTraining', ({ query, user }) => flagsOf(query.id, user))
on('GET /st/trainingStuRecord/validUserForExam', ({ query, user }) => flagsOf(query.trainingRecordId, user))
on('GET /st/trainingStuRecord/validAppoRecord', ({ query, user }) => !!studentIn(query.trainingRecordId ?? '', user))
on('GET /st/trainingStuRecord/validSignIn', ({ query, user }) => {
  const student = studentIn(query.trainingRecordId ?? '', user)
  return student?.signStatus === 1 ? student : null
})

// one address books and cancels, and tells of a booking that failed in a successful answer
on('POST /st/trainingStuRecord/addAppoRecord', ({ body, user }) => {
  const course = courses.need(body.trainingRecordId)
  const student = studentIn(course.id, user)
  if (student) {
    // A booking can be withdrawn only while nothing has come of it. The score is compared with
    // null, because a score of 0 also means that the student took part.
    if (student.signStatus || student.score !== null) refuse('已参加培训，不能取消预约')
    students.remove(student.id)
    return '取消预约成功'
  }
  // Reached only without a booking, so the end of a course stops new bookings but not
  // cancellations.
  if (isOver(course)) return '预约失败，课程已结束'
  // Without a drillPepole there is no limit. With 20, the booking that finds 19 students goes
  // through and the one that finds 20 is turned away, so the count has to come before enrol.
  if (course.drillPepole && studentsOf(course.id).length >= Number(course.drillPepole)) return '预约失败，预约人数已满'
  enrol(course, user)
  return '预约成功'
})

/**
 * The rows have no fields of their own: hasShownFace needs just the user and the time that add
 * puts on them.
 */
const faceChecks = records<Kept>({})

/** No face is compared here: any picture passes for a user whose face is on record. */
on('POST /customSys/user/validUserface', ({ file, user }) => {
  if (!user.identifyAvatar) refuse('请先完成人脸认证')
  if (!file?.size || !file.type.startsWith('image/')) refuse('未检测到人脸，请重新拍摄')
  faceChecks.add({}, user.username)
  return null
})

/**
 * Looks back 30 minutes: at 10:00 a check made at 9:30 still counts, one made at 9:29 does not. A
 * check is not used up, so it can serve several sign-ins within that time.
 */
function hasShownFace({ username }: User) {
  const since = stamp(new Date(now().getTime() - 30 * 60_000))
  return faceChecks.rows.some(({ createBy, createTime }) => createBy === username && createTime! >= since)
}

/** Refuses a first sign-in that is out of turn. */
function checkSignIn(course: TrainingCourse, user: User, address: string, reSignFlag: number) {
  const student = studentIn(course.id, user)
  // A record with signStatus 0 is a mere booking and goes on to the checks of time and place.
  if (student?.signStatus) refuse('您已签到，请勿重复签到')
  // The flag picks the rule. Without it the sign-in window has to be open, but no booking is
  // needed, as signIn enrols whoever comes. With it there must be a booking, and the time of
  // making up must have begun and not run out.
  if (reSignFlag ? !canMakeUp(course, student) : !canSign(course))
    refuse(reSignFlag ? '当前不能补签' : '不在签到时间内')
  if (course.locationFlag === 1 && !address) refuse('请开启定位后签到')
}

/**
 * Changes in place the record that enrol returns. A course with a test paper leaves status at 0
 * after the sign-in; without one the sign-in alone sets 1, which stat counts as finished. The
 * values in how come last and win over those set here.
 */
export const signIn = (course: TrainingCourse, user: User, how: Partial<TrainingStudentRecord>) =>
  Object.assign(enrol(course, user), {
    status: course.testPaperId ? 0 : 1,
    signStatus: 1,
    signInType: course.signInType,
    signInTime: stamp(),
    ...how,
  })

on('POST /st/trainingStuRecord/signIn', ({ body: { trainingRecordId, address, reSignFlag }, user }) => {
  const course = courses.need(trainingRecordId)
  // Type 1 is the only one that gets by without a signature; the others need the picture that
  // setSign takes.
  if (course.signInType !== 1) refuse('该课程需要签名签到')
  checkSignIn(course, user, address, reSignFlag)
  signIn(course, user, { address: address || null, reSignFlag })
  return reSignFlag ? '补签成功' : '签到成功'
})

on('POST /st/trainingStuRecord/setSign', async ({ body: { trainingRecordId, address, ...body }, file, user }) => {
  const course = courses.need(trainingRecordId)
  if (!file?.size) refuse('请先签名')
  const student = studentIn(course.id, user)
  // Whoever has signed in already only replaces the picture: time, address and type stay as they
  // were. This must come before checkSignIn, which would refuse a second sign-in.
  if (student?.signStatus) {
    student.signInPic = await keepFile(file)
    return '签名已更新'
  }
  // As text, '0' would be truthy and count as making up. As a number, both '0' and a missing flag
  // (NaN) lead to the regular window.
  const reSignFlag = Number(body.reSignFlag)
  checkSignIn(course, user, address, reSignFlag)
  if (course.signCertFlag === 1 && !hasShownFace(user)) refuse('请先进行人脸认证')
  if (!hasPromised(user.id, '2')) refuse('未签署零违章承诺书')
  // The picture is kept after the last refusal, so a refused sign-in leaves no file behind.
  signIn(course, user, { address: address || null, reSignFlag, signInPic: await keepFile(file) })
  return reSignFlag ? '补签成功' : '签到成功'
})

const listed = (call: Call, where?: (row: TrainingStudentRecord) => boolean) =>
  cut(students.find(call, where), call, studentRow)
const mine = (call: Call) => listed(call, ({ userId }) => userId === call.user.id)

on('GET /st/trainingStuRecord/myRecordList', mine)
on('GET /st/trainingStuRecord/myTraingRecordList', mine)
on('GET /st/trainingStuRecord/getList', (call) => listed(call))
on('GET /st/trainingStuRecord/stat', ({ query }) => {
  const all = studentsOf(query.trainingRecordId ?? '')
  const finished = all.filter(({ status }) => status === 1).length
  const passed = all.filter(({ passStatus }) => passStatus === '1').length
  // finished and unfinished add up to allPeople, and passed is null instead of 0 when nobody has
  // passed. Ten students, seven of them with status 1 and none passed, give 10, 7, 3 and null.
  return { allPeople: all.length, finished, unfinished: all.length - finished, passed: passed || null }
})
