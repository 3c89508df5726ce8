import { parseDate } from '@/kit/dates'
import type { StudentCourseFlags, TrainingCourse } from './records'

export const mayBook = (flags: StudentCourseFlags) => flags.canAppointFlag === true && flags.appointFlag === false
export const mayEvaluate = (flags: StudentCourseFlags) => flags.canEffectFlag === true && flags.effectFlag === false

/** What the trainee's page of a course shows and offers. The back end decides every window; the phone's clock has no say. */
export function offersOf(flags: StudentCourseFlags, course: Pick<TrainingCourse, 'signInType' | 'examStartTime'>) {
  const over = flags.courseEndFlag === true
  const signed = flags.signedFlag === true
  const unsigned = flags.signedFlag === false
  return {
    ended: over && flags.courseOverTime === false,
    timeUp: over && flags.courseOverTime === true,
    makeUp: over && flags.canReSignFlag === true,
    evaluate: over && mayEvaluate(flags),
    evaluation: over && flags.effectFlag === true,
    book: !over && mayBook(flags),
    booked: !over && flags.appointFlag === true && unsigned,
    signIn: !over && flags.canSignFlag === true && unsigned,
    signed: !over && signed,
    signAgain: !over && signed && course.signInType === 2,
    examNote: !over && signed && flags.canExamFlag === false && !!course.examStartTime,
    exam: flags.canExamFlag === true,
    files: signed,
  }
}

export const BOOKING_NOTE = '注：添加课程后成为该课程学员,可进入[我的预约]查看'

export type SignInWindow = 'early' | 'open' | 'past'

/** Where a moment lies in a course's sign-in window, both ends included. A course without a window never opens. */
export function signInWindow(
  course: Pick<TrainingCourse, 'signInStartTime' | 'signInEndTime'>,
  now: Date,
): SignInWindow {
  const { signInStartTime, signInEndTime } = course
  if (!signInStartTime || now < parseDate(signInStartTime)) return 'early'
  return signInEndTime && now > parseDate(signInEndTime) ? 'past' : 'open'
}

/** "2026-3-5 09:07 星期四" */
export const clockText = (now: Date) =>
  `${now.getFullYear()}-${now.getMonth() + 1}-${now.getDate()} ${now.toTimeString().slice(0, 5)} 星期${'日一二三四五六'[now.getDay()]}`
