import { useLoaded, type LoadOptions } from '@/kit/record/useLoaded'
import { http } from '@/service/http'
import { openExam } from './learningSite'
import type { StudentCourseFlags, TrainingCourse } from './records'

/** What the back end allows the user in a course, and the way from there into its exam. */
export function useFlags(id: string, options?: LoadOptions<StudentCourseFlags>) {
  const flags = useLoaded(() => http.get('/st/trainingStuRecord/validUserForTraining', { id }), options)

  /** The exam is offered once: a second tap must not use up a second attempt. */
  function handleExam(course: TrainingCourse) {
    if (flags.data?.canExamFlag !== true) return
    flags.data = { ...flags.data, canExamFlag: false }
    void openExam(course)
  }

  return { flags, handleExam }
}
