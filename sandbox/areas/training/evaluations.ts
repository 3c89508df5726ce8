/*
 * Lets a student rate a course once, on four fixed questions, after it is over. The saved ratings
 * are found again by course and username, which is also how a second evaluation is recognised.
 */
import type { EvaluationItem, TrainingCourse } from '@/areas/training/records'
import type { User } from '@/service/records'
import { on } from '../../core/answers'
import { idOf } from '../../core/ids'
import { records, type Kept } from '../../core/records'
import { refuse } from '../../core/refusal'
import { courses, isOver, studentIn } from './courses'

/**
 * The id is derived from the first text of the pair, so rewording that text gives the question
 * another id.
 */
export const questions = [
  ['课程内容', '内容是否贴合本岗位的实际风险'],
  ['授课水平', '讲解是否清楚，能否回答现场的问题'],
  ['组织安排', '时间、场地和资料是否合适'],
  ['培训收获', '所学内容能否用于今后的作业'],
].map(([project = '', content], at) => ({ id: idOf(`question ${project}`), project, content, sort: at + 1 }))

export const evaluations = records<Kept & { trainingRecordId: string; effectRecord: EvaluationItem[] }>({})

const evaluationOf = (courseId: string | undefined, { username }: User) =>
  evaluations.rows.find((row) => row.trainingRecordId === courseId && row.createBy === username)

export const hasEvaluated = (course: TrainingCourse, user: User) => !!evaluationOf(course.id, user)
/**
 * Having studied online is not enough here: the student must have signed in.
 */
export const canEvaluate = (course: TrainingCourse, user: User) =>
  isOver(course) && studentIn(course.id, user)?.signStatus === 1

on('GET /st/tariningEffectConfig/getEffectConfigList', () => questions)
on(
  'GET /st/tariningEffectRecord/getEffectRecord',
  ({ query, user }) => evaluationOf(query.trainingRecordId, user)?.effectRecord ?? [],
)
on('POST /st/tariningEffectRecord/save', ({ body, user }) => {
  const course = courses.need(body.trainingRecordId)
  if (!canEvaluate(course, user)) refuse('参加培训且课程结束后才能评估')
  if (hasEvaluated(course, user)) refuse('您已评估过该课程')
  // Ratings are the whole numbers 1 to 4; one bad rating refuses the evaluation before anything is
  // stored.
  if (body.effectRecord.some(({ rating }) => ![1, 2, 3, 4].includes(rating))) refuse('评分不正确')
  evaluations.add(body, user.username)
  return null
})
