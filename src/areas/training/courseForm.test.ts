/*
 * Checks the course form's rules without rendering it: which fault is reported first for a changed
 * course, and what is sent after the sign-in window is reset. Both tests start from one valid
 * course.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { shown } from '@/kit/action/tip'
import { firstFailing } from '@/kit/form/useForm'
import { courseToSave, resetSignIn, validations, type CourseForm } from './courseForm'
import type { TrainingCourse } from './records'

afterEach(() => vi.unstubAllEnvs())

/**
 * Type '2' needs neither leaders nor a paper, so the unchanged course passes every check.
 */
const course = {
  trainingTitle: '动火',
  trainingContent: '分级',
  trainingStartTime: '2026-03-05 00:30:00',
  trainingEndTime: '2026-03-05 02:00:00',
  trainingHours: 2,
  trainingLocation: '教室',
  departName: '安全环保部',
  trainingType: '2',
  trainingLevel: '3',
} as TrainingCourse

test.each<[CourseForm, string | undefined]>([
  [{}, undefined],
  [{ trainingType: '6', leaders: null }, '请输入参与领导'],
  [{ trainingType: '6', leaders: '无' }, undefined],
  [{ trainingType: '10' }, '请选择试卷'],
  [{ trainingType: '7', departName: '' }, '请输入培训单位'],
  [{ trainingType: '1', testPaperId: '5' }, undefined],
  [{ trainingType: undefined }, '请选择培训类型'],
])('%o: %s', async (change, fault) => {
  // The notice is shared state: uncleared, a passing case would still see the previous fault.
  shown.notice = undefined
  await firstFailing(validations, { ...course, ...change })
  expect((shown as { notice?: { text: string } }).notice?.text).toBe(fault)
})

test.each(['Asia/Shanghai', 'UTC'])('the sign-in starts an hour before the training, on a phone set to %s', (zone) => {
  vi.stubEnv('TZ', zone)
  const form: CourseForm = { ...course, signInStartTime: '2026-01-01 08:00:00', examEndTime: '2026-03-06' }
  resetSignIn(form)
  // An hour before 00:30 falls on the previous day, and the instant must be the same in both
  // zones.
  expect(courseToSave(form)).toEqual({
    ...course,
    signInStartTime: Date.parse('2026-03-04T23:30:00+08:00'),
    signInEndTime: '2026-03-05 00:30:00',
    examEndTime: '2026-03-06 00:00:00',
  })
})
