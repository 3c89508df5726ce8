/*
 * Decides who may sit a course's exam, marks what is handed in and lists the attempts. Callers ask
 * `whyNoExam` first and then call `handIn`, which doesn't repeat those checks. It updates the
 * student's row with the latest result and adds a separate attempt, so earlier attempts remain
 * countable.
 */
import type { ExamRecord, TrainingCourse } from '@/areas/training/records'
import type { User } from '@/service/records'
import { on } from '../../core/answers'
import { stamp } from '../../core/clock'
import { records, type Kept } from '../../core/records'
import { enrol, studentIn } from './courses'
import { papers } from './papers'
import { hasStudied } from './study'

export const PASS_MARK = 80

interface Attempt extends ExamRecord, Kept {
  examId: string
  courseId: string
  trainingRecordId: string
  realName: string
  /** For each question, whether it was answered right. */
  marks: boolean[]
}

export const attempts = records<Attempt>({ filters: { examName: (row, text) => row.examName.includes(text) } })

/** Why somebody cannot take a course's exam now; '' if they can. */
export function whyNoExam(course: TrainingCourse, user: User): string {
  const { id, testPaperId, examStartTime, examEndTime, examNumber } = course
  const student = studentIn(id, user)
  const taken = attempts.rows.filter((one) => one.trainingRecordId === id && one.createBy === user.username)
  // The first reason that applies is the one shown, so the order of these tests matters.
  if (!testPaperId) return '该课程没有考试'
  if (!student?.signStatus && !hasStudied(course, user)) return '请先签到或学完课程'
  if (examStartTime && stamp() < examStartTime) return '考试尚未开始'
  if (examEndTime && stamp() > examEndTime) return '考试已结束'
  if (student?.passStatus === '1') return '您已通过考试'
  // With examNumber 3, a third attempt is still allowed and a fourth is not. Null or 0 sets no
  // limit.
  return examNumber && taken.length >= Number(examNumber) ? '考试次数已用完' : ''
}

/** Marks a paper, and writes the result into the student's record. */
export function handIn(course: TrainingCourse, user: User, marks: boolean[], answerTime: number): Attempt {
  // Two right out of three give 67, which fails; three give 100.
  const score = Math.round((100 * marks.filter(Boolean).length) / marks.length)
  const passed = score >= PASS_MARK
  // Enrols whoever studied without booking, so that there is a row for the result.
  Object.assign(enrol(course, user), { score, passStatus: passed ? '1' : '0', status: passed ? 1 : 0 })
  const { id: trainingRecordId, testPaperId, testPaperName, tempCourseId } = course
  const exam = { examId: testPaperId!, examName: testPaperName!, courseId: tempCourseId!, trainingRecordId }
  return attempts.add({ ...exam, realName: user.realname, marks, score, answerTime, endTime: stamp() }, user.username)
}

on('GET /api/roncoo/getExternalList', () => ({ records: papers.map(({ id, examName }) => ({ id, examName })) }))
on('GET /api/roncoo/getExamRecordList', (call) => ({
  records: attempts.find(call, ({ createBy }) => createBy === call.user.username),
}))
on('GET /api/roncoo/getMyExamRecordList', (call) =>
  attempts.page(call, ({ createBy }) => createBy === call.user.username),
)
